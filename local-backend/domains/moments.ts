/*
 * Manages the moments of characters: when a new one begins, what the owner reads, and the photo,
 * voice and translation made for a record. Chat messages, a refresh by the user and the daily
 * check all lead to beginMoment, and the work in progress shows up in the shared writing map until
 * it ends. The resting map holds the characters whose automatic refresh is off, which the chat and
 * daily paths respect but a refresh by the user does not. Handlers resolve the character or the
 * user's friends from the session before they touch any of this state.
 */
import { voiceIdOf } from '../chat/voices'
import { membersOf } from '../chat/records'
import { onUserMessage } from '../chat/sending'
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import {
  beginMoment,
  finishMoment,
  makePart,
  MOMENT_PARTS,
  momentsIn,
  momentToWire,
  RECORD_LIMIT,
  recordsOf,
} from '../life/moment-records'
import { charactersOf, findCharacter, onPeopleGone, ownCharacter } from './characters'
import { proactiveSettingsOf } from './proactive-settings'
import { referencePhotosOf } from './reference-photos'

const STALE_MS = 30 * 60 * 1000

/** What characters are doing right now, and all that they did before. */
export const moments: CreateDomain = (backend) => {
  const state = momentsIn(backend)
  // A server that stopped while somebody wrote.
  for (const id of Object.keys(state.writing)) {
    const character = findCharacter(backend, id)
    // Entries whose character no longer exists are passed over, as there is nobody to finish them
    // for.
    if (character) backend.later(0, () => finishMoment(backend, character))
  }
  onPeopleGone(backend, () => {
    // The three maps share the character's id as key, so one sweep clears whatever belongs to
    // characters that are gone.
    for (const byCharacter of [state.records, state.writing, state.resting]) {
      for (const id of Object.keys(byCharacter)) if (!findCharacter(backend, id)) delete byCharacter[id]
    }
  })
  onUserMessage(backend, (_message, conversation) => {
    if (conversation.kind !== 'direct') return
    const peer = membersOf(backend, conversation).find(({ characterType }) => characterType === 'npc')
    if (!peer || state.resting[peer.id]) return
    // Relies on the records being kept newest first, as do the other places here that take the
    // first one.
    const [latest] = recordsOf(backend, peer.id)
    if (!proactiveSettingsOf(backend, peer.ownerUserId).momentAutoRefreshEnabled) return
    // A chat begins a moment when there is none yet or the latest is over 30 minutes old: at 31
    // minutes it does, at 29 it does not.
    if (!latest || Date.now() - Date.parse(latest.createdAt) > STALE_MS) beginMoment(backend, peer, 'chat')
  })

  const characterOf = (context: RequestContext) =>
    ownCharacter(backend, context.get('session').userId, context.req.param('id') ?? '')
  const friendsOf = (context: RequestContext) =>
    charactersOf(backend, context.get('session').userId).filter(
      ({ characterType }) => characterType === 'npc',
    )
  const askedFriends = async (context: RequestContext) => {
    const { characterIds } = await readJson(context)
    // Filters the user's own friends instead of looking up the ids given, so foreign or unknown
    // ids drop out silently. Anything but an array gives an empty list.
    return friendsOf(context).filter(({ id }) => Array.isArray(characterIds) && characterIds.includes(id))
  }
  // The record is searched only among those of a character resolved for the session's user, so
  // knowing a record id alone is not enough.
  const recordOf = (context: RequestContext) => {
    const character = characterOf(context)
    const record = recordsOf(backend, character.id).find(
      ({ recordId }) => recordId === context.req.param('record'),
    )
    if (!record) throw new ApiFailure(404, 'character_moment_record_not_found', '这一刻已经更新')
    return { character, record }
  }
  // Only switched-off characters are stored. One without an entry counts as enabled, so new
  // characters need no setup.
  const setResting = (id: string, enabled: boolean) => {
    if (enabled) delete state.resting[id]
    else state.resting[id] = true
    backend.state.changed()
  }

  return {
    routes(app) {
      const base = '/v1/character-moments'
      app.post(`${base}/unread-summary`, async (context) => {
        const items = (await askedFriends(context)).map(({ id }) => {
          const unread = recordsOf(backend, id).filter(({ readAt }) => !readAt)
          return {
            characterId: id,
            unreadCount: unread.length,
            latestUnreadAt: unread[0]?.createdAt ?? null,
          }
        })
        return context.json({ items })
      })
      app.get(`${base}/auto-refresh-summary`, (context) => {
        const friends = friendsOf(context)
        const enabledCount = friends.filter(({ id }) => !state.resting[id]).length
        // The summary counts as enabled as soon as one friend is; with no friends it is off.
        return context.json({ totalCount: friends.length, enabledCount, enabled: enabledCount > 0 })
      })
      app.post(`${base}/auto-refresh-prefs`, async (context) => {
        const asked = await askedFriends(context)
        return context.json({
          items: asked.map(({ id }) => ({ characterId: id, enabled: !state.resting[id] })),
        })
      })
      app.patch(`${base}/auto-refresh-prefs`, async (context) => {
        // Only an explicit false switches off; a missing value counts as on.
        const enabled = (await readJson(context)).enabled !== false
        for (const { id } of friendsOf(context)) setResting(id, enabled)
        return context.json({ enabled })
      })
      app.get(`${base}/:id/auto-refresh-pref`, (context) => {
        const { id } = characterOf(context)
        return context.json({ characterId: id, enabled: !state.resting[id] })
      })
      app.patch(`${base}/:id/auto-refresh-pref`, async (context) => {
        const { id } = characterOf(context)
        const enabled = (await readJson(context)).enabled !== false
        setResting(id, enabled)
        return context.json({ characterId: id, enabled })
      })

      app.get(`${base}/:id`, (context) => {
        const character = characterOf(context)
        const [latest] = recordsOf(backend, character.id)
        const job = state.writing[character.id]
        // Stays undefined when the character has no record yet, and the answer then carries null.
        // Pending fields are filled separately, so a first moment still being written is visible
        // too.
        const moment = latest && {
          ...momentToWire(backend, character, latest),
          displayName: character.displayName,
          currentRecordId: latest.recordId,
          currentRecordCreatedAt: latest.createdAt,
          updatedAt: latest.createdAt,
        }
        return context.json({
          moment: moment ?? null,
          pendingRefresh: Boolean(job),
          pendingSource: job?.source ?? null,
          pendingSince: job?.since ?? null,
          pendingTicketId: job?.ticketId ?? null,
        })
      })
      app.get(`${base}/:id/records`, (context) => {
        const character = characterOf(context)
        // No limit, or 0, gives 50; negative numbers become 1, and RECORD_LIMIT is the ceiling.
        const limit = Math.min(RECORD_LIMIT, Math.max(1, Number(context.req.query('limit')) || 50))
        const records = recordsOf(backend, character.id).slice(0, limit)
        return context.json({ items: records.map((record) => momentToWire(backend, character, record)) })
      })
      app.post(`${base}/:id/refresh`, async (context) => {
        const character = characterOf(context)
        if (!text((await readJson(context)).clientEventId))
          throw new ApiFailure(400, 'client_event_id_required')
        beginMoment(backend, character, 'user')
        // Read back from the state after the call, so the answer tells whether a job is really
        // there instead of assuming that one began.
        return context.json({ pendingRefresh: Boolean(state.writing[character.id]) })
      })
      app.post(`${base}/:id/ensure-today`, (context) => {
        const character = characterOf(context)
        const [latest] = recordsOf(backend, character.id)
        // Compares calendar days in the server's time zone, not elapsed time: a moment from 23:59
        // no longer counts two minutes later.
        const isToday = latest && new Date(latest.createdAt).toDateString() === new Date().toDateString()
        if (isToday) return context.json({ skipped: true, reason: 'already_current' })
        const { momentAutoRefreshEnabled } = proactiveSettingsOf(backend, character.ownerUserId)
        // Either switch is enough to stop it, the character's own or the user's general one. This
        // comes after the check for today, so a current moment is reported as such even with
        // refresh off.
        if (state.resting[character.id] || !momentAutoRefreshEnabled) {
          return context.json({ skipped: true, reason: 'auto_refresh_disabled' })
        }
        beginMoment(backend, character, 'today')
        return context.json({ skipped: false })
      })

      app.post(`${base}/:id/read-all`, (context) => {
        const readAt = new Date().toISOString()
        // Records already read keep their first time, and the rest share a single one.
        for (const record of recordsOf(backend, characterOf(context).id)) record.readAt ??= readAt
        backend.state.changed()
        return context.json({})
      })
      const record = `${base}/:id/records/:record`
      app.patch(`${record}/read`, (context) => {
        recordOf(context).record.readAt ??= new Date().toISOString()
        backend.state.changed()
        return context.json({})
      })
      app.post(`${record}/photo`, (context) => {
        const { character, record } = recordOf(context)
        // Either an avatar or a reference photo will do; with neither, the request is refused
        // before any work starts.
        if (!character.avatarUrl && !referencePhotosOf(backend, character.id).length) {
          throw new ApiFailure(409, 'no_reference', '还没有 Ta 的照片')
        }
        makePart(backend, character, record, 'photo')
        // Converted after makePart has been called, so the answer reflects what that call set on
        // the record. The voice and translation routes keep the same order.
        return context.json(momentToWire(backend, character, record).momentPhoto)
      })
      app.post(`${record}/voice`, (context) => {
        const { character, record } = recordOf(context)
        if (!voiceIdOf(character)) throw new ApiFailure(409, 'character_moment_voice_missing')
        makePart(backend, character, record, 'voice')
        return context.json(momentToWire(backend, character, record).innerVoiceAudio)
      })
      app.post(`${record}/inner-voice-zh`, (context) => {
        const { character, record } = recordOf(context)
        // Refused unless the idea holds a zh text, which is checked before the part is requested.
        if (!record.idea.zh) throw new ApiFailure(409, 'translation_not_needed')
        makePart(backend, character, record, 'zh')
        return context.json(momentToWire(backend, character, record).innerVoiceZh)
      })
    },
    control(app) {
      /** How the next photo, voice or translation ends: `{userId, part, outcome, errorCode?}`. */
      app.post('/moments/next', async (context) => {
        const { userId, part, outcome, errorCode } = await readJson(context)
        // Looking the values up in the fixed lists narrows their types and turns anything unknown
        // into undefined, which the next check rejects.
        const asked = MOMENT_PARTS.find((each) => each === part)
        const end = (['failed', 'blocked', 'stuck'] as const).find((each) => each === outcome)
        if (!asked || !end) throw new ApiFailure(400, 'part_and_outcome_required')
        const id = text(userId)
        // Merges with what is already set for this user: after a failed photo, setting a blocked
        // voice keeps both, while a second photo outcome replaces the first. Spreading an
        // undefined value adds nothing, so the first call needs no special case.
        const next = { ...state.next?.[id], [asked]: { outcome: end, errorCode: text(errorCode) } }
        state.next = { ...state.next, [id]: next }
        backend.state.changed()
        return context.json({})
      })
    },
  }
}
