/*
 * Runs meetings between one of the user's personas and their characters, from the first scene to
 * the end. Changes arrive as signals, which check the request, alter the meeting in the shared
 * state and mostly hand over to `generate`, while routes answer what can be read and speak single
 * lines. Lines are grouped in rounds: the opening is round 0, and each message or change of people
 * starts the next. One generation runs at a time, so handlers that start a round call
 * `assertQuiet` first. Handlers wrapped in `saved` have the state saved for them, whereas routes
 * and delayed work call `changed` themselves.
 */
import { randomUUID } from 'node:crypto'
import { userOf } from '../accounts/users'
import { releaseBatteries } from '../battery/assets'
import { chatIn } from '../chat/records'
import { voiceIdOf } from '../chat/voices'
import type { CreateDomain, SignalHandler, SignalInput } from '../context'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import { letMeetingsLive, markMeetingSeen } from '../meet/living'
import { payBattery, placeRoutes, placesOf } from '../meet/places'
import {
  activeMeetingOf,
  generationToWire,
  lineOf,
  lineToWire,
  meetIn,
  meetingOf,
  meetingToWire,
  runningMeetingOf,
  sceneToWire,
  viewerOf,
  type Generation,
  type Line,
  type Meeting,
} from '../meet/records'
import {
  addLine,
  announceLine,
  FAILURES,
  failNext,
  generate,
  lastRoundOf,
  resumeWriting,
  takeFailure,
} from '../meet/writing'
import { IDEAS, PLACES } from '../people/meetings'
import {
  charactersOf,
  findByVirtualAccount,
  findCharacter,
  onPeopleGone,
  ownCharacter,
  type CharacterRecord,
} from './characters'
import { onTranslationAsked } from './content-translations'
import { areFriends } from './friends'
import { mediaUrl, onMediaUseAsked } from './media'

/**
 * Route paths and outgoing command types are built from this, but the signal names further down
 * are written out and have to be kept in step by hand.
 */
const APP = 'jianmian'
const ROOT = `/v1/${APP}`
/**
 * How long suggestions take to arrive after they were asked for.
 */
const IDEAS_MS = 1800
/**
 * Speaking pace, from which `speak` works out how long a recording has to be.
 */
const CHARACTERS_PER_SECOND = 3.8

/** Where the first friends like to be. */
const FAVOURITE_PLACES: Record<string, number> = { linxia: 0, zhouyu: 1, mia: 3 }

/** Meetings of the user's persona with characters: told here, line by line. */
export const meet: CreateDomain = (backend) => {
  const state = meetIn(backend)
  onPeopleGone(backend, (userId) => {
    // The array is replaced, not emptied, so code here must reach it through `state.meetings` and
    // not hold on to an older reference.
    state.meetings = state.meetings.filter((each) => each.userId !== userId)
    delete state.described[userId]
  })
  onTranslationAsked(backend, ({ context, appId, kind, id }) => {
    // Null leaves the request to other domains, since translations of other apps' texts come by
    // here as well.
    if (appId !== APP || kind !== 'message') return null
    const { meeting, line } = lineOf(backend, context.get('session').userId, id)
    return {
      text: line.text,
      translated(zhTranslation) {
        line.zhTranslation = zhTranslation
        announceLine(backend, meeting, line)
      },
    }
  })
  // Saved places hold object keys, but a meeting holds finished addresses, so the key is turned
  // into an address for the second comparison. A meeting goes on needing its picture after the
  // place it was copied from has changed.
  onMediaUseAsked(
    backend,
    (key) =>
      Object.values(state.places).some((places) => places.some((each) => each.imageObjectKey === key)) ||
      state.meetings.some(({ scene, backgroundUrl }) =>
        [scene.imageUrl, backgroundUrl].includes(mediaUrl(key)),
      ),
  )
  resumeWriting(backend)
  letMeetingsLive(backend)

  // Routes name the acting persona in a header; signals carry it in their envelope, as `begin`
  // shows.
  const viewer = (context: RequestContext): CharacterRecord =>
    viewerOf(backend, context.get('session').userId, context.req.header('x-virtual-account-id'))
  const ofRequest = (context: RequestContext): Meeting =>
    meetingOf(backend, context.get('session').userId, context.req.param('id'))
  // Each command carries the session id, so the app can tell which meeting it belongs to.
  const send = ({ userId, sessionId }: Meeting, type: string, payload: Record<string, unknown>) =>
    backend.hub.command(userId, {
      appId: APP,
      commandType: `${APP}.${type}`,
      payload: { sessionId, ...payload },
    })
  // A character who no longer exists yields an empty name instead of an error.
  const nameOf = (id: string): string => findCharacter(backend, id)?.displayName ?? ''
  const namesOf = (ids: string[]): string => ids.map(nameOf).join('、')

  // Friendship belongs to the persona, so two personas of one user can have different friends to
  // meet.
  const friendsOf = (persona: CharacterRecord): CharacterRecord[] =>
    charactersOf(backend, persona.ownerUserId)
      .filter(({ characterType }) => characterType === 'npc')
      .filter((each) => areFriends(backend, persona.virtualAccountId, each.virtualAccountId))
  // The persona is left out of the members. Accounts without a character and deleted characters
  // drop out too, so a group can end up with no members at all.
  const groupsOf = ({ virtualAccountId }: CharacterRecord) =>
    Object.values(chatIn(backend).conversations)
      .filter(({ kind, deletedAt }) => kind === 'group' && !deletedAt)
      .filter(({ memberAccounts }) => memberAccounts.includes(virtualAccountId))
      .map((group) => ({
        group,
        members: group.memberAccounts
          .filter((account) => account !== virtualAccountId)
          .flatMap((account) => findByVirtualAccount(backend, account) ?? [])
          .filter(({ deletedAt }) => !deletedAt),
      }))
  const personToWire = ({ id, displayName, avatarUrl }: CharacterRecord) => ({
    characterId: id,
    name: displayName,
    avatarUrl,
  })

  /** Whom the target names, each checked against the user's own people. */
  function invited(persona: CharacterRecord, target: unknown): string[] {
    // A target that isn't an object leaves `kind` and the ids undefined, and `ownFriends` then
    // refuses the empty list with 400.
    const { kind, characterId, characterIds, groupId } = isRecord(target) ? target : {}
    if (kind === 'group') {
      // Searched among the persona's own groups, so a group that the persona isn't in counts as
      // not found. Its members are invited as they are, without having to be friends one by one.
      const found = groupsOf(persona).find(({ group }) => group.conversationLocalId === groupId)
      if (!found) throw new ApiFailure(404, 'jianmian_group_not_found', '这个群聊已经不在了')
      return found.members.map(({ id }) => id)
    }
    return ownFriends(persona, kind === 'friends' ? characterIds : [characterId])
  }
  function ownFriends(persona: CharacterRecord, ids: unknown): string[] {
    // Takes a single id or a list, drops empty values and repeats, and keeps the order. The order
    // matters, as the first person decides the place and is named in suggestions.
    const unique = [...new Set([ids].flat().map(text).filter(Boolean))]
    const people = unique.map((id) => ownCharacter(backend, persona.ownerUserId, id))
    // Refuses an empty choice, and also a persona, since only an npc can be met.
    if (!people.length || people.some(({ characterType }) => characterType !== 'npc')) {
      throw new ApiFailure(400, 'jianmian_people_required', '先选一个见面的人吧')
    }
    return unique
  }

  function sceneFor(
    persona: CharacterRecord,
    characterIds: string[],
    { sceneId, sceneInline }: Record<string, unknown>,
  ): Meeting['scene'] {
    // A saved place goes first, then one described in the request, then the first guest's
    // favourite and at last a random one. An unknown `sceneId` is an error and doesn't fall
    // through to the next choice.
    if (text(sceneId)) {
      const place = placesOf(backend, persona.id).find((each) => each.sceneId === sceneId)
      if (!place) throw new ApiFailure(404, 'scene_not_found')
      const { name, description, imageObjectKey } = place
      // Name, description and picture are copied, so a later change to the saved place leaves this
      // meeting as it was. A place without a picture keeps its empty value instead of getting an
      // address.
      return { name, description, imageUrl: imageObjectKey && mediaUrl(imageObjectKey) }
    }
    if (isRecord(sceneInline) && text(sceneInline.name)) {
      return { name: text(sceneInline.name), description: text(sceneInline.description), imageUrl: null }
    }
    const [host] = characterIds.map((id) => findCharacter(backend, id))
    // `??` is needed because 0 is a valid place: for the manner `linxia` an `||` would go on to a
    // random one. A first guest of manner `mia` gives index 3 and the picture `/media/meet/3.svg`.
    const index = FAVOURITE_PLACES[host?.manner ?? ''] ?? Math.floor(Math.random() * PLACES.length)
    const { name, description } = PLACES[index]!
    return { name, description, imageUrl: `/media/meet/${index}.svg` }
  }

  function begin({ userId, envelope, payload }: SignalInput): Record<string, unknown> {
    const persona = viewerOf(backend, userId, envelope.virtualAccountId)
    // A persona can be in one active meeting at a time. The check comes before the guests and the
    // scene are worked out.
    if (activeMeetingOf(backend, persona)) throw new ApiFailure(409, 'active_session_exists')
    const characterIds = invited(persona, payload.target)
    const scene = sceneFor(persona, characterIds, payload)
    const prefs = userOf(backend, userId).uiPrefs.jianmian
    // The picture becomes the background unless the user has switched that off explicitly; missing
    // preferences count as on.
    const showsPlace = !isRecord(prefs) || prefs.autoSwitchWallpaperEnabled !== false
    const meeting: Meeting = {
      sessionId: randomUUID(),
      userId,
      personaId: persona.id,
      characterIds,
      status: 'active',
      displayTitle: null,
      scene,
      backgroundUrl: showsPlace ? scene.imageUrl : null,
      lines: [],
      generation: null,
      last: null,
      inspiration: null,
      createdAt: new Date().toISOString(),
    }
    // Put in front, so the list of sessions comes out newest first without sorting.
    state.meetings.unshift(meeting)
    // No message of the user stands behind an opening, hence the empty `clientEventId`, which the
    // status route reports as null.
    generate(backend, meeting, { kind: 'opening', round: 0, clientEventId: '' })
    return { ...meetingToWire(backend, meeting), ...sceneToWire(meeting) }
  }

  function assertQuiet({ generation }: Meeting): void {
    // Only a running generation blocks. A failed one doesn't, so the user can speak on or try
    // again.
    if (generation?.status === 'running') throw new ApiFailure(409, 'jianmian_generation_in_progress')
  }

  function say({ userId, clientEventId, payload }: SignalInput): Record<string, unknown> {
    const meeting = runningMeetingOf(backend, userId, payload.sessionId)
    // Longer messages are cut to 1000 characters without an error; an empty one is refused.
    const words = text(payload.text).slice(0, 1000)
    if (!words) throw new ApiFailure(400, 'text_required')
    assertQuiet(meeting)
    const round = lastRoundOf(meeting) + 1
    // The line takes the client's event id as its message id, so the app can match it to the
    // message it already shows. The answer gets the same round, which keeps the two together when
    // they are sorted or rewritten.
    addLine(meeting, { messageId: clientEventId, side: 'user', text: words, round })
    generate(backend, meeting, { kind: 'answer', round, clientEventId })
    return { messageId: clientEventId, messageRound: round }
  }

  function changePeople({ userId, clientEventId, payload }: SignalInput): Record<string, unknown> {
    const meeting = runningMeetingOf(backend, userId, payload.sessionId)
    assertQuiet(meeting)
    const persona = findCharacter(backend, meeting.personaId)!
    // The request holds the complete new list, not the difference. With a and b present and b and
    // c asked for, c joins and a leaves.
    const next = ownFriends(persona, payload.characterIds)
    const joined = next.filter((id) => !meeting.characterIds.includes(id))
    const left = meeting.characterIds.filter((id) => !next.includes(id))
    // The same people in another order change nothing and are refused.
    if (!joined.length && !left.length) throw new ApiFailure(400, 'participant_list_unchanged')
    // Set before `generate`, so the meeting already has its new people when the round is written.
    meeting.characterIds = next
    const round = lastRoundOf(meeting) + 1
    const asked = { round, clientEventId }
    if (left.length) {
      const tells = `${namesOf(left)}先走一步，走到门口，又回头挥了挥手。`
      // If somebody also joins, the first of those who leave speaks and the newcomers are passed
      // along; otherwise the first of those who stay does. With a and b present and only b kept, b
      // speaks after a has gone.
      const speakers = joined.length ? left.slice(0, 1) : next.slice(0, 1)
      generate(backend, meeting, { ...asked, kind: 'leave', tells, speakers, newcomers: joined })
      // No message id is answered here: the sentence about leaving travels to `generate` as
      // `tells`, and no line has been added for it in this function.
      return { messageRound: round, characterIds: next, participantNames: next.map(nameOf) }
    }
    // With nobody leaving, the narration becomes a line at once, so its id can go into the answer.
    const line = addLine(meeting, { side: 'narration', text: `${namesOf(joined)}加入了这场见面。`, round })
    generate(backend, meeting, { ...asked, kind: 'join', speakers: joined })
    const { messageId } = line
    return { messageId, messageRound: round, characterIds: next, participantNames: next.map(nameOf) }
  }

  /** The last round once more, in other words. */
  function rewrite(meeting: Meeting, clientEventId: string): void {
    // Finds the latest round in which something other than the user's words stands. The -1 covers
    // a meeting without such lines, where `Math.max` would give minus infinity.
    const round = Math.max(
      -1,
      ...meeting.lines.filter(({ side }) => side !== 'user').map((line) => line.round),
    )
    const former = meeting.lines.filter((line) => line.side !== 'user' && line.round === round)
    if (!former.length) throw new ApiFailure(409, 'nothing_to_retry')
    // The old lines go before the new ones are written, while the user's own words in that round
    // stay.
    meeting.lines = meeting.lines.filter((line) => !former.includes(line))
    const isAnswer = meeting.lines.some((line) => line.round === round)
    // Words of the user left in the round make it an answer. Without them round 0 is the opening,
    // and a later round takes the kind of the last generation, such as `join`; if that is unknown,
    // `answer` serves.
    const kind = isAnswer ? 'answer' : round === 0 ? 'opening' : (meeting.last?.kind ?? 'answer')
    const isChange = kind === 'join' || kind === 'leave'
    // The same people speak again, each once however many lines they had, and `replaced` passes on
    // the former texts so that the new ones can differ.
    generate(backend, meeting, {
      kind,
      round,
      clientEventId,
      speakers: [...new Set(former.flatMap(({ characterId }) => characterId ?? []))],
      replaced: former.map((line) => line.text),
      // Who came or left did so all the same.
      ...(isChange && { tells: former.find(({ side }) => side === 'narration')?.text }),
    })
  }

  // Keyed by the `action` of a message signal. The caller has looked up the meeting already and
  // saves the state afterwards.
  const changes: Record<string, (meeting: Meeting, input: SignalInput) => void> = {
    edit(meeting, { userId, payload }) {
      const { line } = lineOf(backend, userId, payload.messageId)
      const words = text(payload.text)
      if (!words) throw new ApiFailure(400, 'text_required')
      // Translation and voice belong to the old words. If `voiceUrl` stayed, `speak` would go on
      // returning the recording of the former text.
      Object.assign(line, { text: words, zhTranslation: null, voice: null, voiceUrl: null })
      announceLine(backend, meeting, line)
    },
    delete(meeting, { payload: { messageId } }) {
      // Any line can be removed, the user's own included. An id that isn't there changes nothing,
      // and the command is sent all the same.
      meeting.lines = meeting.lines.filter((line) => line.messageId !== messageId)
      send(meeting, 'message_deleted', { messageId })
    },
    retry_last_round(meeting, { clientEventId }) {
      assertQuiet(meeting)
      rewrite(meeting, clientEventId)
    },
    retry_failed_round(meeting, { clientEventId }) {
      const { generation } = meeting
      if (generation?.status !== 'failed') throw new ApiFailure(409, 'generation_not_failed')
      // The same kind is tried again in the same round, under the event id of this request, so a
      // failed try leaves no gap in the numbering.
      const { kind, round } = generation as Generation
      generate(backend, meeting, { kind, round, clientEventId })
    },
  }

  function inspire({ userId, payload }: SignalInput): Record<string, unknown> {
    const meeting = runningMeetingOf(backend, userId, payload.sessionId)
    // `Math.max` keeps the round at 0 or above even when the meeting has no lines yet.
    const round = Math.max(0, lastRoundOf(meeting))
    // Suggestions for the current round are given again without payment. A new round, or an
    // explicit `refresh`, pays for new ones.
    if (payload.mode !== 'refresh' && meeting.inspiration?.round === round) {
      return { cached: true, suggestions: meeting.inspiration.lines }
    }
    // Paid before the wait; `paid` is kept so that exactly this payment can be given back if the
    // generation fails.
    const paid = payBattery(backend, userId)
    const ticket = { ticketId: randomUUID(), npcStimulusType: `${APP}.inspiration` }
    // Put off, so that this handler can return its own answer before the ticket is announced.
    backend.later(0, () => backend.hub.push(userId, { type: 'evt.ticket.accepted', ...ticket }))
    backend.later(IDEAS_MS, () => {
      // A failure prepared on the control side is used up here. The payment is released before the
      // app hears of the error.
      if (takeFailure(userId, 'inspiration')) {
        releaseBatteries(backend, userId, paid)
        backend.hub.push(userId, { type: 'evt.ticket.error', code: 'generation_failed', ...ticket })
        return
      }
      // Leaves out what was suggested last time and what has been said in the meeting, so a
      // refresh brings other ideas.
      const used = new Set([...(meeting.inspiration?.lines ?? []), ...meeting.lines.map((line) => line.text)])
      // The name goes in before the comparison, because `used` holds finished sentences and not
      // patterns. At most three remain, fewer or none once the ideas run out.
      const lines = IDEAS.map((idea) => idea.replaceAll('{ta}', nameOf(meeting.characterIds[0] ?? '')))
        .filter((idea) => !used.has(idea))
        .sort(() => Math.random() - 0.5)
        .slice(0, 3)
      // Stored with the round in which they were asked for. If the user has spoken during the
      // wait, that round is over, and the next request doesn't take them from here.
      meeting.inspiration = { round, lines }
      // This runs after the signal was answered, when `saved` has long finished, so the state has
      // to be marked here.
      backend.state.changed()
      send(meeting, 'inspiration_suggestions', { lines, round })
    })
    return { pending: true }
  }

  /** Has a line spoken; `isAgain` when it was spoken before, in another voice. */
  function speak(userId: string, messageId: unknown, isAgain: boolean, confirmed: boolean) {
    const { meeting, line } = lineOf(backend, userId, messageId)
    const speaker = line.characterId ? findCharacter(backend, line.characterId) : null
    const voice = speaker && voiceIdOf(speaker)
    // A finished recording is returned before the other checks, so it can still be heard after the
    // meeting has ended or the speaker has lost their voice.
    if (!isAgain && line.voiceUrl) return lineToWire(backend, line)
    if (meeting.status === 'ended') throw new ApiFailure(409, 'jianmian_voice_tts_ended_session')
    if (!voice) throw new ApiFailure(409, 'jianmian_voice_tts_voice_missing')
    // Speaking again is only for a changed voice; with the same one the result would be equal, and
    // it would cost a payment.
    if (isAgain && line.voice === voice) throw new ApiFailure(409, 'jianmian_voice_tts_settings_unchanged')
    // Stage directions in full-width or plain brackets aren't read aloud: `（笑）你好` leaves `你好`. A
    // line made of nothing else has no words to speak and is refused.
    const spoken = line.text.replace(/[（(][^）)]*[）)]/g, '').trim()
    if (!spoken) throw new ApiFailure(409, 'jianmian_voice_tts_empty_spoken_text')
    // Checked last, so the user is asked to confirm only what would otherwise go through.
    if (isAgain && !confirmed) throw new ApiFailure(409, 'jianmian_voice_tts_revoice_confirmation_required')
    // The first recording is free, and the payment comes after all refusals.
    if (isAgain) payBattery(backend, userId)
    // Ten characters at 3.8 a second make 2.6, rounded up to 3 seconds. The length stays between 1
    // and 60.
    const seconds = Math.min(60, Math.max(1, Math.ceil(spoken.length / CHARACTERS_PER_SECOND)))
    line.voice = voice
    // The address itself names voice and length, so no media file is stored for the recording.
    line.voiceUrl = `/media/speech/${encodeURIComponent(voice)}/${seconds}.wav`
    backend.state.changed()
    return lineToWire(backend, line)
  }

  const saved =
    (handle: (input: SignalInput) => Record<string, unknown> | void): SignalHandler =>
    (input) => {
      // A handler that throws ends here, with neither an answer nor a mark on the state. One that
      // returns nothing is answered with an empty object.
      const ack = handle(input) ?? {}
      backend.state.changed()
      return ack
    }

  const addPlaceRoutes = placeRoutes(backend)
  return {
    routes(app) {
      addPlaceRoutes(app)
      app.get(`${ROOT}/candidates`, (context) => {
        const persona = viewer(context)
        const friends = friendsOf(persona).map((friend) => ({ kind: 'friend', ...personToWire(friend) }))
        // A group in which nobody but the persona is left can't be met, so it isn't offered.
        const groups = groupsOf(persona)
          .filter(({ members }) => members.length)
          .map(({ group, members }) => ({
            kind: 'group',
            groupId: group.conversationLocalId,
            name: group.groupName,
            members: members.map(personToWire),
          }))
        return context.json({ items: [...friends, ...groups] })
      })
      app.get(`${ROOT}/active-session`, (context) => {
        const meeting = activeMeetingOf(backend, viewer(context))
        return context.json({ session: meeting && meetingToWire(backend, meeting) })
      })
      app.patch(`${ROOT}/active-session/background`, async (context) => {
        const meeting = activeMeetingOf(backend, viewer(context))
        // Without an active meeting this is no error; the answer is a null session and nothing is
        // saved.
        if (!meeting) return context.json({ session: null })
        // An empty address takes the background away. The picture of the scene is kept apart from
        // it and stays.
        meeting.backgroundUrl = text((await readJson(context)).backgroundUrl) || null
        backend.state.changed()
        return context.json({ session: meetingToWire(backend, meeting) })
      })
      app.get(`${ROOT}/sessions`, (context) => {
        const { id } = viewer(context)
        // Only meetings of the viewing persona, in the stored order, which `begin` keeps newest
        // first.
        const own = state.meetings.filter(({ personaId }) => personaId === id)
        return context.json({ sessions: own.map((meeting) => meetingToWire(backend, meeting)) })
      })
      app.get(`${ROOT}/sessions/:id/messages`, (context) => {
        const meeting = ofRequest(context)
        // Rounds lie 1000 apart and the user's line comes first in its round: in round 2 it gets
        // 1999, and the answers follow from 2000 upwards by `displayOrder`. This needs fewer than
        // 999 lines in a round.
        const order = (line: Line) => line.round * 1000 + (line.side === 'user' ? -1 : line.displayOrder)
        // Sorts a copy, since sorting in place would reorder the stored meeting.
        const lines = [...meeting.lines].sort((a, b) => order(a) - order(b))
        // The line named by `before` is not part of the page. An absent or unknown id gives -1,
        // and the page then ends with the newest line.
        const before = lines.findIndex(({ messageId }) => messageId === context.req.query('before'))
        const end = before < 0 ? lines.length : before
        const start = Math.max(0, end - (Number(context.req.query('limit')) || lines.length))
        const { displayTitle, participantNames } = meetingToWire(backend, meeting)
        return context.json({
          messages: lines.slice(start, end).map((line) => lineToWire(backend, line)),
          hasMoreOlder: start > 0,
          currentGeneration: generationToWire(meeting),
          backgroundUrl: meeting.backgroundUrl,
          ...sceneToWire(meeting),
          displayTitle,
          participantNames,
        })
      })
      app.get(`${ROOT}/sessions/:id/generation-status`, (context) => {
        const meeting = ofRequest(context)
        const { last, lines } = meeting
        // Both lookups take the newest line from the round of the last generation, so the app can
        // see how far that round has come. Narration doesn't count as spoken.
        const spoken = lines.filter((line) => line.side === 'character' && line.round === last?.round).at(-1)
        const asked = lines.filter((line) => line.side === 'user' && line.round === last?.round).at(-1)
        // `||` on the event ids turns the empty one of an opening into null, which `??` would let
        // through.
        return context.json({
          currentGeneration: generationToWire(meeting),
          observedUserMessageId: asked?.messageId ?? null,
          observedUserRound: asked?.round ?? null,
          observedGenerationFactId: last?.clientEventId || null,
          observedGenerationClientEventId: last?.clientEventId || null,
          observedGenerationTicketId: last?.ticketId ?? null,
          observedNpcMessageId: spoken?.messageId ?? null,
          observedNpcRound: spoken?.round ?? null,
        })
      })
      app.post(`${ROOT}/sessions/:id/living-line-read`, (context) => {
        markMeetingSeen(backend, ofRequest(context))
        return context.json({ ok: true })
      })
      app.post(`${ROOT}/messages/:id/tts`, (context) => {
        const { userId } = context.get('session')
        return context.json({ item: speak(userId, context.req.param('id'), false, false) })
      })
      app.post(`${ROOT}/messages/:id/tts/revoice`, async (context) => {
        const { userId } = context.get('session')
        // Only a literal true counts as consent, so a missing or otherwise filled field brings the
        // request for confirmation.
        const { confirmed } = await readJson(context)
        return context.json({ item: speak(userId, context.req.param('id'), true, confirmed === true) })
      })
    },
    control(app) {
      /** The next `answer`, `inspiration` or `description` of a picture fails: `{userId, what?}`. */
      app.post('/meet/fail-next', async (context) => {
        const { userId, what } = await readJson(context)
        // An unknown or missing `what` makes the next answer fail.
        failNext(text(userId), FAILURES.find((each) => each === what) ?? 'answer')
        return context.json({ ok: true })
      })
    },
    signals: {
      'jianmian.session_create': saved(begin),
      'jianmian.user_message': saved(say),
      'jianmian.change_participants': saved(changePeople),
      'jianmian.message_action': saved((input) => {
        const change = changes[text(input.payload.action)]
        if (!change) throw new ApiFailure(400, 'unknown_action')
        change(meetingOf(backend, input.userId, input.payload.sessionId), input)
      }),
      'jianmian.session_end': saved(({ userId, payload }) => {
        const meeting = meetingOf(backend, userId, payload.sessionId)
        // Clearing the generation leaves nothing marked as running in an ended meeting. The ended
        // status also makes `speak` refuse new recordings.
        Object.assign(meeting, { status: 'ended', generation: null })
        markMeetingSeen(backend, meeting)
      }),
      'jianmian.session_action': saved(({ userId, payload }) => {
        const meeting = meetingOf(backend, userId, payload.sessionId)
        // An empty title removes the user's own and leaves null.
        if (payload.action === 'set_title') meeting.displayTitle = text(payload.title) || null
        else if (payload.action === 'delete') {
          // Marked as seen while the meeting is still in the list, since afterwards it could no
          // longer be found there.
          markMeetingSeen(backend, meeting)
          state.meetings.splice(state.meetings.indexOf(meeting), 1)
        } else throw new ApiFailure(400, 'unknown_action')
      }),
      'jianmian.inspiration_request': saved(inspire),
    },
  }
}
