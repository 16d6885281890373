/*
 * Runs voice calls between a user and a character. The phone's signals drive a call: `start` opens
 * it, the step table moves it along and `end` closes it, while `ring` lets a character begin one.
 * The open call held in the call records is the shared state; `connectedAt` tells ringing from
 * talking, and `isQuiet` marks a call whose talk time rests. Signals of the step table first look
 * up the call they name and then hand it to their step, whose result goes back as the answer. Chat
 * commands, wishes and acting characters all end in `ring`.
 */
import { ambientSound, sceneAt } from '../calls/ambient'
import { mayBeAnswered } from '../calls/heard'
import {
  callOf,
  endCall,
  forgetCall,
  namedCall,
  openCall,
  peerOf,
  showPhase,
  tipAck,
  type Call,
} from '../calls/records'
import { speak } from '../calls/speech'
import {
  BATTERIES_PER_MINUTE,
  payFirstMinute,
  payMinute,
  startTalkTime,
  stopTalkTime,
} from '../calls/talk-time'
import { serveVoice } from '../calls/voice-stream'
import { CHAT_APP, deliver, openDirectConversation } from '../chat/delivery'
import { membersOf, messagesIn, type Conversation } from '../chat/records'
import { openSending } from '../chat/sending'
import { onSmallCommand, onWish, type Told } from '../chat/small-commands'
import { voiceIdOf } from '../chat/voices'
import type { Backend, CreateDomain, SignalInput } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { onActing } from '../life/acting'
import { firstFriendOf } from '../people/first-friend'
import { openingOf, writesForeignLanguage } from '../writer'
import { onPeopleGone, ownCharacter, type CharacterRecord } from './characters'
import { onTranslationAsked } from './content-translations'
import { assertMayWrite, mayWrite } from './friends'

/**
 * An incoming call that nobody picks up ends as unanswered after this long.
 */
const RINGS_MS = 40_000
/**
 * The wait between a request in the chat and the ringing.
 */
const CALLS_AFTER_MS = 2500
/**
 * Counted from the moment the unanswered call was ended, not from its first ring.
 */
const MEMO_AFTER_MS = 10_000

/**
 * Handed out unchanged by the `client-tips` route. The billing text takes its price from the same
 * constant that talk time exports, so the two can't drift apart.
 */
const TIPS = {
  entryBilling: {
    title: '通话怎么计费',
    message: `接通后先用你的通话时长，用完后每分钟消耗 ${BATTERIES_PER_MINUTE} 电池。在「一起」里待着不计费。`,
    confirmText: '知道了',
  },
  together: {
    title: '一起待一会儿',
    message: '进入后不用说话，安静地待在一起就好。想聊了，滑动按钮就能回到通话。',
    confirmText: '知道了',
  },
}

/**
 * What a step returns becomes the answer to the signal, so a step with nothing to say returns an
 * empty object.
 */
type RunStep = (backend: Backend, call: Call, input: SignalInput) => Record<string, unknown>

/** The steps of a running call, by the end of their signal's kind. */
const STEPS: Record<string, RunStep> = {
  connected(backend, call, { payload }) {
    // Read before `connectedAt` is set below. The signal may come again for the same call, and
    // only the first one pays the first minute and lets the character speak first.
    const isFirst = call.connectedAt === null
    const talkTime = startTalkTime(backend, call)
    if (isFirst) payFirstMinute(backend, call)
    // A repeated signal keeps the first time, so the phone gets the same `connectedAt` back each
    // time.
    call.connectedAt ??= Date.now()
    // Only a literal `false` turns the opening off; a payload without the field still gets it.
    if (isFirst && payload.specialOpeningEnabled !== false) speak(backend, call, ['在吗'])
    const connectedAt = new Date(call.connectedAt).toISOString()
    return { connectedAt, ...talkTime, ...showPhase(backend, call, 'connected') }
  },
  utterance(backend, call, { payload }) {
    const sessionTurnId = text(payload.sessionTurnId)
    // Refused before anything changes: a turn without an id neither wakes a resting call nor
    // enters what was said.
    if (!sessionTurnId) throw new ApiFailure(400, 'session_turn_id_required')
    // A phone that was lost while the call rested takes it up again without saying so.
    const talkTime = call.isQuiet ? startTalkTime(backend, call) : {}
    // Cleared only after the line above has read it; the other way round, talk time would not
    // start again after a rest.
    call.isQuiet = false
    // A blocked sentence is not added to `said`, so later turns don't carry it to the character.
    // The talk time fields still go back, because the call may just have woken.
    if (!mayBeAnswered(text(payload.transcript))) return { ...talkTime, sensitiveBlocked: true }
    call.said.push(text(payload.transcript))
    // The whole list of what the user said goes along, not just the newest sentence.
    speak(backend, call, call.said, sessionTurnId)
    return talkTime
  },
  // Makes the character speak without a new sentence from the user. The prompt is added to a copy,
  // so `said` doesn't keep it and the next real turn is answered without it.
  endorse(backend, call) {
    speak(backend, call, [...call.said, '在干嘛'])
    return {}
  },
  // Brings the minute to a whole number from 0 upwards before it is paid: 2.9 gives 2, -3 gives 0,
  // and a missing or unreadable value becomes NaN and then 0.
  keepalive_minute: (backend, call, { payload }) =>
    payMinute(backend, call, Math.max(0, Math.floor(Number(payload.billableMinuteBoundary)) || 0)),
  // Works both ways: `frozen: true` rests the call and stops talk time, and anything else wakes it
  // and starts talk time again.
  duration_background(backend, call, { payload }) {
    call.isQuiet = payload.frozen === true
    return call.isQuiet ? pause(backend, call) : startTalkTime(backend, call)
  },
  together_start(backend, call) {
    // Marks the call as resting, so that an `utterance` arriving without a `together_end` starts
    // talk time by itself.
    call.isQuiet = true
    return { ...pause(backend, call), togetherAudioMode: 'ambient', togetherAudioNMinutes: 2 }
  },
  together_audio_beat(_backend, _call, { payload }) {
    // Sound is played only on a literal `true`.
    if (payload.audioEnabled !== true) return { togetherAudioAction: 'skip' }
    // The scene depends on the minute spent together; an unreadable minute counts as 0. The name
    // returned becomes the file name that the ambient route below takes apart again.
    const scene = sceneAt(Number(payload.togetherMinuteBoundary) || 0)
    return {
      togetherAudioAction: 'play',
      togetherAudioUrl: `/media/ambient/${scene}.wav`,
      togetherAudioKind: 'ambient',
      togetherAudioScene: scene,
      togetherAudioVolume: 0.4,
    }
  },
  together_end(backend, call) {
    call.isQuiet = false
    return startTalkTime(backend, call)
  },
  // Needs no work, but has to stand in the table: only kinds listed here are registered as
  // signals.
  npc_playback_terminal: () => ({}),
}

/**
 * The empty result lets callers return it as it is or spread it into a larger answer.
 */
function pause(backend: Backend, call: Call): Record<string, unknown> {
  stopTalkTime(backend, call)
  return {}
}

function start(backend: Backend, input: SignalInput): Record<string, unknown> {
  const { account, conversation } = openSending(backend, input)
  // The peer is the member who isn't the sending account. The check below refuses a conversation
  // where none is found, as well as one that isn't direct.
  const peer = membersOf(backend, conversation).find(({ virtualAccountId }) => virtualAccountId !== account)
  if (conversation.kind !== 'direct' || !peer) throw new ApiFailure(400, 'voice_call_direct_only')
  assertMayWrite(backend, conversation)
  const call = openCall(backend, input.userId, conversation, peer, true)
  return { voiceCallId: call.voiceCallId, ...tipAck(backend, call) }
}

function end(backend: Backend, { userId, payload }: SignalInput): Record<string, unknown> {
  const call = callOf(backend, userId)
  // Also covers a user without a call: the left side is then undefined and never equals the text.
  // An end that comes twice, or late for an older call, therefore leaves the present call alone.
  if (call?.voiceCallId !== text(payload.voiceCallId)) return { alreadyEnded: true }
  // The phone never heard that it was connected.
  if (payload.connectAccepted === false) call.connectedAt = null
  // `connectedAt` decides between a completed call and one that never came about, which is why it
  // has to be reset above first.
  if (call.connectedAt) return endCall(backend, call, 'completed')
  return endCall(backend, call, payload.endReason === 'rejected' ? 'rejected' : 'cancelled')
}

/** Who wasn't answered says it on tape. */
function leaveMemo(backend: Backend, conversation: Conversation, character: CharacterRecord): void {
  // Asked again here because the memo comes some seconds after the call, and the right to write
  // may have ended meanwhile.
  if (!mayWrite(backend, conversation)) return
  const { conversationLocalId } = conversation
  const answered = messagesIn(backend, conversationLocalId).map(({ body }) => body)
  // The opening comes in pieces. They are joined with a space for a character who writes a foreign
  // language and without one otherwise.
  const body = openingOf(character, { answered }, 'memo').join(writesForeignLanguage(character) ? ' ' : '')
  deliver(backend, conversation, {
    senderVirtualAccountId: character.virtualAccountId,
    messageKind: 'voice_memo',
    body,
    metadata: {},
  })
}

/** Rings on the user's phone; again on one that has just come back, which shows each call once. */
function announce(backend: Backend, call: Call): void {
  // Only reads the call, so it can be repeated while the phone is still ringing.
  const { voiceCallId, conversationLocalId } = call
  const { id: peerCharacterId, displayName: peerDisplayName } = peerOf(backend, call)
  backend.hub.command(call.userId, {
    appId: CHAT_APP,
    commandType: `${CHAT_APP}.voice_call_incoming`,
    payload: { voiceCallId, conversationLocalId, peerCharacterId, peerDisplayName },
  })
}

/** A character calls, unless the user is in a call already. */
function ring(backend: Backend, conversation: Conversation, userId: string): string | null {
  const peer = membersOf(backend, conversation).find(({ characterType }) => characterType === 'npc')
  // Gives null instead of throwing, since most callers are not requests that could show an error.
  // The character needs a voice, and a user with an open call is not rung a second time.
  if (conversation.kind !== 'direct' || !peer || !voiceIdOf(peer) || callOf(backend, userId)) return null
  if (!mayWrite(backend, conversation)) return null
  const call = openCall(backend, userId, conversation, peer, false)
  announce(backend, call)
  backend.later(RINGS_MS, () => {
    // Guards against a callback that runs early: before the full 40 seconds have passed it does
    // nothing.
    const isOver = Date.now() - call.startedAt >= RINGS_MS
    // Compared by identity, so that a newer call of the same user isn't ended by the timer of an
    // older one.
    if (isOver && !call.connectedAt && callOf(backend, userId) === call) {
      endCall(backend, call, 'failed_unanswered')
      backend.later(MEMO_AFTER_MS, () => leaveMemo(backend, conversation, peer))
    }
  })
  return call.voiceCallId
}

/** Voice calls between the user and a character: who rings, what is said, and what it costs. */
export const calls: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => forgetCall(backend, userId))
  backend.hub.streamTypes.set('realtime.voice', (stream) => serveVoice(backend, stream))
  // Shared by the command and the wish. The id from `ring` is dropped, since nobody waits for it
  // once the delay is over.
  const callBack = ({ persona, conversation }: Told) =>
    backend.later(CALLS_AFTER_MS, () => void ring(backend, conversation, persona.ownerUserId))
  onSmallCommand(backend, 'voice_call_request', callBack)
  onWish(backend, 'askCall', callBack)
  // Tells the asker whether the phone really rang, so a refused call counts as not done.
  onActing(
    backend,
    'voice',
    ({ persona, conversation }) => ring(backend, conversation, persona.ownerUserId) !== null,
  )
  onTranslationAsked(backend, ({ context, appId, kind, id }) => {
    if (appId !== CHAT_APP || kind !== 'voice_call_utterance') return null
    // Only lines of the user's open call are found; once it is over, its lines can't be reached
    // this way.
    return callOf(backend, context.get('session').userId)?.lines.find((line) => line.id === id)
  })

  return {
    routes(app) {
      const base = '/v1/rerazozivuriv/voice-call'
      app.get(`${base}/client-tips`, (context) => context.json(TIPS))
      app.get(`${base}/entry-precheck`, (context) => {
        const id = text(context.req.query('peerCharacterId'))
        // Somebody else's character is refused with a 404 by `ownCharacter`; only a missing voice
        // is reported as a reason.
        const hasVoice = voiceIdOf(ownCharacter(backend, context.get('session').userId, id)) !== null
        return context.json({ ok: hasVoice, blockReason: hasVoice ? null : 'voice_missing' })
      })
      app.get(`${base}/incoming-status`, (context) => {
        const call = callOf(backend, context.get('session').userId)
        const isMeant = call?.voiceCallId === text(context.req.query('voiceCallId'))
        // False for an unknown or finished call as well as for one already picked up, so the phone
        // can stop ringing in each case.
        return context.json({ ringing: isMeant && call.connectedAt === null })
      })
      app.get('/media/ambient/:file', (context) => {
        const sound = ambientSound(context.req.param('file').replace(/\.wav$/, ''))
        if (!sound) throw new ApiFailure(404, 'not_found')
        return new Response(sound, {
          headers: { 'content-type': 'audio/wav', 'cache-control': 'public, max-age=86400' },
        })
      })
    },
    signals: {
      [`${CHAT_APP}.voice_call_start`]: (input) => start(backend, input),
      [`${CHAT_APP}.voice_call_end`]: (input) => end(backend, input),
      ...Object.fromEntries(
        Object.entries(STEPS).map(([step, run]) => [
          `${CHAT_APP}.voice_call_${step}`,
          (input: SignalInput) =>
            run(backend, namedCall(backend, input.userId, input.payload.voiceCallId), input),
        ]),
      ),
    },
    control(app) {
      /** 林夏 calls the user: `{userId}`. */
      app.post('/calls/ring', async (context) => {
        const userId = text((await readJson(context)).userId)
        const { friend, persona } = firstFriendOf(backend, userId)
        const conversation = openDirectConversation(
          backend,
          persona.virtualAccountId,
          friend.virtualAccountId,
        )
        // The id is null when `ring` refused, for example because the user is in a call already.
        return context.json({ voiceCallId: ring(backend, conversation, userId) })
      })
    },
    connected(userId) {
      // A call that its phone has lost is over.
      const call = callOf(backend, userId)
      // Only a call from a character that nobody has picked up rings again. One that the user
      // started, or that is connected, is left as it is.
      if (call && !call.startedByUser && !call.connectedAt) announce(backend, call)
    },
  }
}
