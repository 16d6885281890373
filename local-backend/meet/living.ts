import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { activePersonaOf, findCharacter } from '../domains/characters'
import { markRead, noticesOf } from '../engagement/notices'
import { notify } from '../engagement/notify'
import { activeAppOf } from '../engagement/presence'
import { announceSummary, onBadgesAsked } from '../engagement/summary'
import { actUnasked, onActing } from '../life/acting'
import { MEETING_CALLS } from '../people/meeting-calls'
import { mannerKeyOf } from '../writer'
import { activeMeetingOf, isActive, meetIn, type Meeting } from './records'
import { addLine, fresh, lastRoundOf, send } from './writing'

const APP = 'jianmian'
const MINUTE_MS = 60_000
/** Somebody calls after the user once they have been gone for so long; later calls come in the characters' own time. */
const FIRST_CALL_MS = 5 * MINUTE_MS
/** Nobody talks on and on to an empty chair. */
const MOST_UNSEEN = 3

const isThere = (backend: Backend, { userId }: Meeting): boolean => activeAppOf(backend, userId) === APP

/** A meeting goes on while the user is away: now and then somebody says a line, and the phone tells of it. */
export function letMeetingsLive(backend: Backend): void {
  const state = meetIn(backend)
  onBadgesAsked(backend, (userId) => {
    const personaId = activePersonaOf(backend, userId)?.id
    const unseen = state.meetings
      .filter((each) => each.personaId === personaId)
      .reduce((sum, meeting) => sum + (meeting.unseen ?? 0), 0)
    return { [`shell.app.${APP}`]: unseen }
  })

  onActing(backend, APP, ({ character, persona }) => {
    const meeting = activeMeetingOf(backend, persona)
    if (!meeting?.characterIds.includes(character.id) || meeting.generation) return false
    if (isThere(backend, meeting) || (meeting.unseen ?? 0) >= MOST_UNSEEN) return false
    const { sessionId, userId, lines } = meeting
    const said = lines.map(({ text }) => text)
    const text = fresh(MEETING_CALLS[mannerKeyOf(character)]!, said)
    const round = lastRoundOf(meeting) + 1
    const line = addLine(meeting, { side: 'character', characterId: character.id, text, round })
    meeting.unseen = (meeting.unseen ?? 0) + 1
    send(backend, meeting, { ticketId: randomUUID(), round }, [line])
    notify(backend, userId, {
      source: APP,
      category: 'meeting',
      title: character.displayName,
      body: text,
      imageUrl: character.avatarUrl || null,
      target: 'jianmian_session',
      params: { sessionId },
      thread: `${APP}:${sessionId}`,
    })
    return true
  })

  function lookAround(): void {
    const running = state.meetings.filter((each) => isActive(backend, each))
    for (const meeting of running) {
      if (isThere(backend, meeting)) delete meeting.away
      else callAfter(backend, (meeting.away ??= { since: Date.now(), isCalled: false }), meeting)
    }
    if (running.length) backend.state.changed()
    backend.later(MINUTE_MS, lookAround)
  }
  // Tests have no time of their own and ask by the control side.
  if (!backend.settings.instant) backend.later(MINUTE_MS, lookAround)
}

function callAfter(backend: Backend, away: NonNullable<Meeting['away']>, { characterIds }: Meeting): void {
  if (away.isCalled || Date.now() - away.since < FIRST_CALL_MS) return
  away.isCalled = true
  const callers = [...characterIds].sort(() => Math.random() - 0.5)
  callers.some((id) => {
    const character = findCharacter(backend, id)
    return character && actUnasked(backend, character, APP)
  })
}

/** The user has looked: neither the icon nor the notices tell of it any longer. */
export function markMeetingSeen(backend: Backend, meeting: Meeting): void {
  const { userId, sessionId } = meeting
  delete meeting.away
  const told = noticesOf(backend, userId).filter(
    ({ readAt, target, params }) =>
      !readAt && target === 'jianmian_session' && params?.sessionId === sessionId,
  )
  if (!meeting.unseen && !told.length) return
  meeting.unseen = 0
  told.forEach(markRead)
  backend.state.changed()
  announceSummary(backend, userId)
}
