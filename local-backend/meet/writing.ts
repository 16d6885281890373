import { randomUUID } from 'node:crypto'
import { userOf } from '../accounts/users'
import type { Backend } from '../context'
import { findCharacter, type CharacterRecord } from '../domains/characters'
import { isRecord } from '../http'
import {
  AFTER_EVENT,
  AFTER_LEAVING,
  FACE_TO_FACE,
  GESTURES,
  HELLOS,
  JOINED,
  LEAVING,
  PLACES,
  type MeetingPlace,
} from '../people/meetings'
import { topicOf } from '../people/topics'
import { writeReply, writesForeignLanguage } from '../writer'
import { isActive, lineToWire, meetIn, type Generation, type Line, type Meeting } from './records'

const FIRST_LINE_MS = 1500
const NEXT_SPEAKER_MS = 1900
const EVENT_AFTER_MS = 500
/** Something happens by itself after so many things that the user said. */
const ROUNDS_TO_EVENT = 4

/** The next answers that fail, for trials. */
const failing = new Map<string, number>()
export const failNextAnswer = (userId: string): void =>
  void failing.set(userId, (failing.get(userId) ?? 0) + 1)

export const placeOf = ({ name, description }: { name: string; description: string }): MeetingPlace =>
  PLACES.find(({ about }) => about.test(name)) ??
  PLACES.find(({ about }) => about.test(description)) ??
  PLACES.at(-1)!

const nameOf = (backend: Backend, id: string | undefined): string =>
  findCharacter(backend, id ?? '')?.displayName ?? '对方'

/** One that hasn't been said in this meeting, if there is one left. */
function fresh(choices: readonly string[], said: readonly string[]): string {
  const unused = choices.filter((choice) => !said.some((line) => line.includes(choice)))
  const from = unused.length ? unused : choices
  return from[Math.floor(Math.random() * from.length)]!
}

export function addLine(meeting: Meeting, line: Pick<Line, 'side' | 'text' | 'round'> & Partial<Line>): Line {
  const order = meeting.lines.filter(({ round }) => round === line.round).map((each) => each.displayOrder)
  const added: Line = {
    messageId: randomUUID(),
    displayOrder: Math.max(-1, ...order) + 1,
    characterId: null,
    zhTranslation: null,
    voice: null,
    voiceUrl: null,
    createdAt: new Date().toISOString(),
    ...line,
  }
  meeting.lines.push(added)
  return added
}

export const lastRoundOf = ({ lines }: Meeting): number => Math.max(-1, ...lines.map(({ round }) => round))

/** What the speaker says now, with what they do meanwhile. */
function speak(meeting: Meeting, speaker: CharacterRecord, { kind, replaced }: Generation): string[] {
  const said = [...meeting.lines.map(({ text }) => text), ...replaced]
  const ownWords = meeting.lines.filter(({ side }) => side === 'user').map(({ text }) => text)
  const latest = (ownWords.at(-1) ?? '').replace(/[（(][^）)]*[）)]/g, '').trim()
  if (writesForeignLanguage(speaker)) {
    return writeReply(speaker, {
      said: ownWords.length ? [...ownWords.slice(0, -1), latest] : ['hi'],
      answered: said,
    })
  }
  const gesture = Math.random() < 0.7 ? fresh(GESTURES, said.slice(-8)) : ''
  const greetings = { opening: HELLOS, join: JOINED, leave: AFTER_LEAVING, plot_event: AFTER_EVENT }
  if (!meeting.characterIds.includes(speaker.id)) return [gesture + fresh(LEAVING, said)]
  if (kind !== 'answer') return [gesture + fresh(greetings[kind], said)]
  const topic = topicOf(latest)
  const echo =
    latest
      .split(/[，。！？,.!?]/)
      .filter(Boolean)
      .at(-1) ?? ''
  const isQuotable = echo.length >= 2 && echo.length <= 14
  const recent = said.slice(-20)
  const unsaid = (FACE_TO_FACE[topic] ?? [])
    .filter((line) => isQuotable || !line.includes('{echo}'))
    .filter((line) => !recent.some((each) => each.includes(line.replace(/^.*{echo}/, ''))))
    .map((line) => line.replace('{echo}', echo))
  if (unsaid.length) return [gesture + fresh(unsaid, recent)]
  const [first = '嗯。', ...more] = writeReply(speaker, { said: ownWords, answered: said })
  return [gesture + first, ...more].slice(0, 2)
}

/** What is told before the first of them speaks. */
function narrate(backend: Backend, meeting: Meeting, { kind, replaced, tells }: Generation): string | null {
  const place = placeOf(meeting.scene)
  const said = [...meeting.lines.map(({ text }) => text), ...replaced]
  const tell = (choices: string[]) =>
    fresh(
      choices.map((line) => line.replaceAll('{ta}', nameOf(backend, meeting.characterIds[0]))),
      said,
    )
  if (tells) return tells
  if (kind === 'opening') return tell(place.arrival)
  if (kind === 'plot_event') return tell(place.events)
  return kind === 'answer' && Math.random() < 0.45 ? tell(place.beats) : null
}

/** Has lines written, one speaker after the other, each sent as soon as it stands. */
export function generate(
  backend: Backend,
  meeting: Meeting,
  asked: Pick<Generation, 'kind' | 'round' | 'clientEventId'> & Partial<Generation>,
): Generation {
  const generation: Generation = {
    ticketId: randomUUID(),
    status: 'running',
    speakers: [...meeting.characterIds],
    newcomers: [],
    replaced: [],
    ...asked,
  }
  meeting.generation = generation
  meeting.last = generation
  backend.state.changed()
  backend.later(FIRST_LINE_MS, () => step(backend, meeting, generation, true))
  return generation
}

function step(backend: Backend, meeting: Meeting, generation: Generation, isFirst: boolean): void {
  if (meeting.generation !== generation || !isActive(backend, meeting)) return
  const fails = failing.get(meeting.userId) ?? 0
  if (fails && generation.kind === 'answer') {
    failing.set(meeting.userId, fails - 1)
    generation.status = 'failed'
    backend.state.changed()
    return
  }
  const lines: Line[] = []
  const { round } = generation
  const told = isFirst ? narrate(backend, meeting, generation) : null
  if (told) lines.push(addLine(meeting, { side: 'narration', text: told, round }))
  const speaker = findCharacter(backend, generation.speakers.shift() ?? '')
  for (const text of speaker ? speak(meeting, speaker, generation) : []) {
    lines.push(addLine(meeting, { side: 'character', characterId: speaker!.id, text, round }))
  }
  send(backend, meeting, generation, lines)
  if (generation.speakers.length) {
    backend.later(NEXT_SPEAKER_MS, () => step(backend, meeting, generation, false))
  } else if (generation.newcomers.length) welcome(backend, meeting, generation)
  else finish(backend, meeting, generation)
  backend.state.changed()
}

/** After the farewell, the others come in. */
function welcome(backend: Backend, meeting: Meeting, generation: Generation): void {
  const names = generation.newcomers.map((id) => nameOf(backend, id)).join('、')
  Object.assign(generation, {
    kind: 'join',
    round: generation.round + 1,
    speakers: generation.newcomers,
    newcomers: [],
  })
  const line = addLine(meeting, {
    side: 'narration',
    text: `${names}加入了这场见面。`,
    round: generation.round,
  })
  send(backend, meeting, generation, [line])
  backend.later(NEXT_SPEAKER_MS, () => step(backend, meeting, generation, false))
}

function send(backend: Backend, meeting: Meeting, { ticketId, round }: Generation, lines: Line[]): void {
  if (!lines.length) return
  const command = {
    appId: 'jianmian',
    commandType: 'jianmian.scene_response',
    ticketId,
    payload: {
      sessionId: meeting.sessionId,
      round,
      messages: lines.map((line) => lineToWire(backend, line)),
    },
  }
  backend.hub.command(meeting.userId, command)
}

function finish(backend: Backend, meeting: Meeting, { kind, round }: Generation): void {
  meeting.generation = null
  const prefs = userOf(backend, meeting.userId).uiPrefs.jianmian
  const wantsEvents = isRecord(prefs) && prefs.autoPlotEventsEnabled === true
  const told = meeting.lines.filter(({ side }) => side === 'user').length
  if (!wantsEvents || kind !== 'answer' || told % ROUNDS_TO_EVENT) return
  backend.later(EVENT_AFTER_MS, () => {
    if (meeting.generation || !isActive(backend, meeting) || lastRoundOf(meeting) !== round) return
    const speakers = meeting.characterIds.slice(0, 1)
    generate(backend, meeting, { kind: 'plot_event', round: round + 1, clientEventId: '', speakers })
  })
}

/** What was being written when the server stopped. */
export function resumeWriting(backend: Backend): void {
  for (const meeting of meetIn(backend).meetings) {
    const { generation } = meeting
    if (generation?.status !== 'running') continue
    meeting.last = generation
    const hasBegun = meeting.lines.some(({ side, round }) => side !== 'user' && round === generation.round)
    backend.later(FIRST_LINE_MS, () => step(backend, meeting, generation, !hasBegun))
  }
}
