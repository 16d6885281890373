/*
 * Writes the rounds of a meeting from stock phrases and pushes them to the user. generate puts a
 * ticket on the meeting and schedules write, which narrates, lets the speakers add their lines,
 * sends them as one command and then goes on to a round for newcomers or clears the ticket. That
 * ticket object is the shared state: a delayed write does nothing once another has taken its
 * place. Foreign lines go out gated and are announced again when they are ready. resumeWriting
 * sets timers again for whatever the stored state still marks as unfinished.
 */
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
import { topicsOf } from '../people/topics'
import { translateToChinese } from '../people/translator'
import { writeReply, writesForeignLanguage } from '../writer'
import { isActive, lineToWire, meetIn, type Generation, type Line, type Meeting } from './records'

const FIRST_LINE_MS = 1500
const NEXT_SPEAKER_MS = 900
/**
 * How long a foreign line stays gated: send stamps readyAt this far ahead, and the timer in
 * prepare waits equally long.
 */
const PREPARE_MS = 700
const EVENT_AFTER_MS = 500
/** Something happens by itself after so many things that the user said. */
const ROUNDS_TO_EVENT = 4

/** What can be made to fail, for trials. */
export const FAILURES = ['answer', 'inspiration', 'description'] as const
type Failure = (typeof FAILURES)[number]
const failing = new Set<string>()
export const failNext = (userId: string, what: Failure): void => void failing.add(`${userId}:${what}`)
/**
 * Set.delete tells whether the mark was there, so asking also uses it up and the next attempt goes
 * through.
 */
export const takeFailure = (userId: string, what: Failure): boolean => failing.delete(`${userId}:${what}`)

/**
 * A match on the name wins over one on the description. The last place is the fallback, so PLACES
 * must not be empty.
 */
export const placeOf = ({ name, description }: { name: string; description: string }): MeetingPlace =>
  PLACES.find(({ about }) => about.test(name)) ??
  PLACES.find(({ about }) => about.test(description)) ??
  PLACES.at(-1)!

const nameOf = (backend: Backend, id: string | undefined): string =>
  findCharacter(backend, id ?? '')?.displayName ?? '对方'

/** One that hasn't been said in this meeting, if there is one left. */
export function fresh(choices: readonly string[], said: readonly string[]): string {
  // A choice counts as said when a line merely contains it, because speak may put a gesture in
  // front. Once all have been said, all are open again; choices itself must not be empty.
  const unused = choices.filter((choice) => !said.some((line) => line.includes(choice)))
  const from = unused.length ? unused : choices
  return from[Math.floor(Math.random() * from.length)]!
}

export function addLine(meeting: Meeting, line: Pick<Line, 'side' | 'text' | 'round'> & Partial<Line>): Line {
  // Order counts from 0 within each round: an empty round gives max(-1) + 1 = 0, and one that
  // holds 0 and 1 gives 2. Saving the state is left to the caller.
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

/**
 * Gives -1 for a meeting without lines, so the round after it is 0.
 */
export const lastRoundOf = ({ lines }: Meeting): number => Math.max(-1, ...lines.map(({ round }) => round))

/** What the speaker says now, with what they do meanwhile. */
function speak(meeting: Meeting, speaker: CharacterRecord, { kind, replaced }: Generation): string[] {
  const said = [...meeting.lines.map(({ text }) => text), ...replaced]
  const ownWords = meeting.lines.filter(({ side }) => side === 'user').map(({ text }) => text)
  // Stage directions in full or half width brackets are not speech: “（笑）你好呀” leaves “你好呀”.
  const latest = (ownWords.at(-1) ?? '').replace(/[（(][^）)]*[）)]/g, '').trim()
  // Whoever leaves must be out of characterIds before this runs, and must be named in speakers,
  // which otherwise defaults to those still there.
  const isLeaving = !meeting.characterIds.includes(speaker.id)
  if (writesForeignLanguage(speaker)) {
    // Outside an answer, a plain greeting or farewell takes the place of the user's latest line,
    // so the writer reacts to the occasion and not to old words.
    const heard = isLeaving ? 'bye' : kind === 'answer' ? latest : 'hi'
    return writeReply(speaker, { said: [...ownWords.slice(0, -1), heard], answered: said })
  }
  const gesture = Math.random() < 0.7 ? fresh(GESTURES, said.slice(-8)) : ''
  const greetings = { opening: HELLOS, join: JOINED, leave: AFTER_LEAVING, plot_event: AFTER_EVENT }
  if (isLeaving) return [gesture + fresh(LEAVING, said)]
  if (kind !== 'answer') return [gesture + fresh(greetings[kind], said)]
  // The last clause is what gets quoted: “今天好累，想睡觉。” splits into two clauses and gives “想睡觉”.
  const echo =
    latest
      .split(/[，。！？,.!?]/)
      .filter(Boolean)
      .at(-1) ?? ''
  const isQuotable = echo.length >= 2 && echo.length <= 14
  const recent = said.slice(-20)
  // Templates that quote are dropped when the echo is too short or too long. Recent lines hold the
  // user's words where the template has its placeholder, so only the part after the placeholder is
  // compared.
  const unsaid = topicsOf(latest)
    .flatMap((topic) => FACE_TO_FACE[topic] ?? [])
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
  // The name goes in before fresh compares, since the lines already told contain the name and not
  // the placeholder.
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

/** Has a round written; all of its lines are sent together. */
export function generate(
  backend: Backend,
  meeting: Meeting,
  asked: Pick<Generation, 'kind' | 'round' | 'clientEventId'> & Partial<Generation>,
): Generation {
  // What was asked is spread last, so a caller can replace defaults such as the speakers.
  const generation: Generation = {
    ticketId: randomUUID(),
    status: 'running',
    speakers: [...meeting.characterIds],
    newcomers: [],
    replaced: [],
    ...asked,
  }
  // This also cancels a round still being written, whose timer finds a different ticket. Both
  // fields hold the same object, so a later failure shows in last too.
  meeting.generation = generation
  meeting.last = generation
  backend.state.changed()
  // Three speakers take 1500 + 2 × 900 = 3300 ms.
  const writingMs = FIRST_LINE_MS + (generation.speakers.length - 1) * NEXT_SPEAKER_MS
  backend.later(writingMs, () => write(backend, meeting, generation))
  return generation
}

function write(backend: Backend, meeting: Meeting, generation: Generation): void {
  if (meeting.generation !== generation || !isActive(backend, meeting)) return
  // Checked before any line is added, so a failed round leaves nothing behind. The failed ticket
  // stays on the meeting, which generationToWire reports as retryable.
  if (generation.kind === 'answer' && takeFailure(meeting.userId, 'answer')) {
    generation.status = 'failed'
    backend.state.changed()
    return
  }
  const { round } = generation
  const told = narrate(backend, meeting, generation)
  const lines = told ? [addLine(meeting, { side: 'narration', text: told, round })] : []
  for (const characterId of generation.speakers) {
    const speaker = findCharacter(backend, characterId)
    // Each line joins the meeting at once, so the next speaker sees it as said and avoids
    // repeating it. A character that is not found says nothing.
    for (const text of speaker ? speak(meeting, speaker, generation) : []) {
      lines.push(addLine(meeting, { side: 'character', characterId, text, round }))
    }
  }
  send(backend, meeting, generation, lines)
  if (generation.newcomers.length) welcome(backend, meeting, generation)
  else finish(backend, meeting, generation)
  backend.state.changed()
}

/** After the farewell, the others come in: a round of its own. */
function welcome(backend: Backend, meeting: Meeting, generation: Generation): void {
  const names = generation.newcomers.map((id) => nameOf(backend, id)).join('、')
  // The same object is changed instead of a new one made: write compares by identity, and the
  // ticketId stays the same for both rounds. Emptying newcomers lets the second pass end in
  // finish.
  Object.assign(generation, {
    kind: 'join',
    round: generation.round + 1,
    speakers: generation.newcomers,
    newcomers: [],
    tells: `${names}加入了这场见面。`,
  })
  backend.later(NEXT_SPEAKER_MS, () => write(backend, meeting, generation))
}

export function send(
  backend: Backend,
  meeting: Meeting,
  { ticketId, round }: Pick<Generation, 'ticketId' | 'round'>,
  lines: Line[],
): void {
  if (!lines.length) return
  for (const line of lines) {
    const speaker = findCharacter(backend, line.characterId ?? '')
    if (!speaker || !writesForeignLanguage(speaker)) continue
    // Must be set before lineToWire runs below, or the line would go out as ready.
    line.readyAt = new Date(Date.now() + PREPARE_MS).toISOString()
    prepare(backend, meeting, line)
  }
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

/** A line in another language is shown once it is ready to be read, in Chinese when the user wants that. */
function prepare(backend: Backend, meeting: Meeting, line: Line): void {
  backend.later(PREPARE_MS, () => {
    // The line may have been taken out of the meeting, or made ready by another timer, in the
    // meantime.
    if (!line.readyAt || !meeting.lines.includes(line)) return
    delete line.readyAt
    if (userOf(backend, meeting.userId).autoTranslate) line.zhTranslation = translateToChinese(line.text)
    announceLine(backend, meeting, line)
  })
}

export function announceLine(backend: Backend, { userId, sessionId }: Meeting, line: Line): void {
  backend.state.changed()
  backend.hub.command(userId, {
    appId: 'jianmian',
    commandType: 'jianmian.message_updated',
    payload: { sessionId, message: lineToWire(backend, line) },
  })
}

function finish(backend: Backend, meeting: Meeting, { kind, round }: Generation): void {
  meeting.generation = null
  const prefs = userOf(backend, meeting.userId).uiPrefs.jianmian
  const wantsEvents = isRecord(prefs) && prefs.autoPlotEventsEnabled === true
  const told = meeting.lines.filter(({ side }) => side === 'user').length
  if (!wantsEvents || kind !== 'answer' || told % ROUNDS_TO_EVENT) return
  backend.later(EVENT_AFTER_MS, () => {
    // The user may have gone on during the pause: a new ticket, an ended meeting or a later round
    // cancels the event.
    if (meeting.generation || !isActive(backend, meeting) || lastRoundOf(meeting) !== round) return
    const speakers = meeting.characterIds.slice(0, 1)
    generate(backend, meeting, { kind: 'plot_event', round: round + 1, clientEventId: '', speakers })
  })
}

/** What was being written when the server stopped. */
export function resumeWriting(backend: Backend): void {
  for (const meeting of meetIn(backend).meetings) {
    const { generation, lines } = meeting
    // These get the full preparation time again, however much of it had passed.
    for (const line of lines) if (line.readyAt) prepare(backend, meeting, line)
    if (generation?.status !== 'running') continue
    // Makes both fields hold one object, so that a status set by write shows in both.
    meeting.last = generation
    backend.later(FIRST_LINE_MS, () => write(backend, meeting, generation))
  }
}
