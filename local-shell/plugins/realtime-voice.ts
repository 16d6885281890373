/*
 * Carries a voice call between microphone, speaker and server. startRingback stores an owner token
 * that connecting, parking and disconnecting must repeat, so a late request from an earlier call
 * can't touch the present one. Sound and control messages leave as events for the app or, once
 * beginNativeVoiceCall has made a systemCall, over that call's own line. The server's messages
 * come in through hearServer, and its sound goes to the CharacterVoice. One CallAudio serves
 * ringing, talking and recording until closeAudio drops it.
 */
import { fromBase64, toBase64 } from '../voice/pcm-text'
import { routes, type Route } from '../voice/audio-outputs'
import { CallAudio } from '../voice/call-audio'
import { deleteRecording, recordingPath } from '../voice/call-recorder'
import { CharacterVoice } from '../voice/character-voice'
import { writeDown } from '../voice/dictation'
import { playCallSound } from '../voice/notes'
import { SystemCall } from '../voice/system-call'
import { phonePlugin, type Options } from '../phone-plugin'

/**
 * The side of the phone that holds calls: microphone, speaker, ringing, sounds and recordings.
 * `?call=system` is a phone that holds them whole; in others the app speaks with the server.
 */
export default phonePlugin({
  name: 'RealtimeVoice',
  create({ emit, onActiveChange }) {
    let owner = ''
    let audio: CallAudio | null = null
    let voice: CharacterVoice | null = null
    let stopWriting: (() => void) | null = null
    let isConnected = false
    // Microphone sound leaves only while this and isConnected are both true; each new connection
    // turns it on again.
    let isUplinkOn = true
    let route: Route['mode'] = 'speaker'
    let systemCall: SystemCall | null = null
    const holdsWholeCalls = new URLSearchParams(location.search).get('call') === 'system'

    const tellServer = (type: string, message: Options) => {
      if (systemCall) systemCall.line.control({ type, ...message })
      else emit('voiceControl', { payload: { type, ...message } })
    }
    const sendSound = (samples: Int16Array) => {
      if (systemCall) systemCall.line.sound(samples)
      else emit('voicePcm', { base64: toBase64(samples) })
    }
    const mute = (muted: boolean) => {
      if (audio) audio.isMicMuted = muted
    }
    onActiveChange((active) => emit('voiceAppPhase', { phase: active ? 'foreground' : 'background' }))
    navigator.mediaDevices?.addEventListener('devicechange', async () => {
      if (audio) emit('audioRouteChanged', { ...(await currentRoute()) })
    })

    async function currentRoute(): Promise<Route> {
      const known = await routes()
      // The chosen route may be gone with its device. The first known one is then reported, but
      // route keeps the choice in case it comes back.
      return known.find(({ mode }) => mode === route) ?? (known[0] as Route)
    }

    async function openAudio(): Promise<CallAudio> {
      // The callback looks at both flags for each batch of samples, so parking or switching the
      // uplink off takes effect without opening the microphone anew.
      audio ??= await CallAudio.open((samples) => {
        if (isConnected && isUplinkOn) sendSound(samples)
      })
      return audio
    }

    async function closeAudio(): Promise<void> {
      const closing = audio
      quieten()
      // Dropped before the awaits, so an openAudio meanwhile opens a new one and doesn't get the
      // one that is closing.
      audio = null
      await finishRecording(closing)
      await closing?.close()
    }

    // Ends the talking but leaves the microphone and the recorder open, so a parked call can go on
    // with the same audio.
    function quieten(): void {
      isConnected = false
      voice?.stop()
      voice = null
      stopWriting?.()
      stopWriting = null
    }

    async function finishRecording(from: CallAudio | null): Promise<void> {
      // No id from the recorder means there is no recording to report.
      const voiceCallId = await from?.recorder.stop()
      if (voiceCallId) emit('callRecordingFinished', { voiceCallId, ok: true })
    }

    function connect(from: CallAudio): void {
      // Must come before the lines below: it ends the former voice and dictation, but also sets
      // isConnected to false.
      quieten()
      isConnected = isUplinkOn = true
      voice = new CharacterVoice(from, {
        started: (speech) => void emit('playbackStarted', { ...speech }),
        ended(speech) {
          // A system call is told itself; otherwise both the server and the app hear that the
          // speech is over.
          if (systemCall) return systemCall.played(speech)
          tellServer('phone_played', speech)
          emit('playbackEnded', speech)
        },
        rejected: (generationId) =>
          void emit('nativeDiag', { step: 'tts.rejected', reason: 'unauthorized_or_stale', generationId }),
      })
      let writes = false
      // Tells the server only of a change, so many words in a row make one phone_writes message.
      const tellWriting = (active: boolean) => {
        if (writes !== active) tellServer('phone_writes', { active })
        writes = active
      }
      stopWriting = writeDown(
        (text, isFinal) => {
          tellWriting(true)
          // Dictation isn't given the CallAudio, so muting that doesn't reach it; this check keeps
          // the words back.
          if (!from.isMicMuted) tellServer('phone_heard', { text, isFinal })
        },
        () => tellWriting(false),
      )
    }

    // tts_start and tts_end frame one speech; its sound arrives between them by receiveVoiceBinary
    // or the system call's hearSound.
    function hearServer(message: Options): void {
      if (message.type === 'tts_start') voice?.begin(String(message.turnId), String(message.generationId))
      else if (message.type === 'tts_end') voice?.close()
      else if (message.type === 'session_ended') {
        // Read before quieten resets it, so a session that was already parked isn't reported as
        // ended.
        const wasConnected = isConnected
        quieten()
        if (wasConnected) emit('voiceSessionEnded', { reason: message.reason })
      }
      if (!systemCall) emit('voiceJson', message)
    }

    async function endSystemCall(reason: string): Promise<boolean> {
      const ending = systemCall
      quieten()
      // Emptied before hangUp is awaited, so a second hang-up finds no call and answers false.
      systemCall = null
      return (await ending?.hangUp(reason)) ?? false
    }

    return {
      isAvailable: () => ({
        available: true,
        voiceV2: true,
        backgroundVoiceV1: true,
        callRecordingV1: true,
        systemCallUiV1: holdsWholeCalls,
      }),
      async startRingback({ ringbackToken }) {
        // Audio left from an earlier call is closed with its recording before the new call opens
        // its own.
        await closeAudio()
        const opened = await openAudio()
        opened.ring()
        owner = String(ringbackToken)
        return { ringbackToken, ...(await currentRoute()) }
      },
      async stopRingback({ ringbackToken, preserveCapture }) {
        if (ringbackToken !== owner) return
        audio?.stopRinging()
        // The session talks through the same audio, so it stays open once connected, or when the
        // app means to go on capturing.
        if (preserveCapture !== true && !isConnected) await closeAudio()
      },
      async connectVoiceSession({ callOwnerToken }) {
        // Thrown, as the app waits for a session here; disconnecting or parking with a stale token
        // is passed over without an error.
        if (callOwnerToken !== owner) throw new Error('voice_call_owner_stale')
        const opened = await openAudio()
        opened.stopRinging()
        // Awaited before connect, which sets isConnected and so lets microphone sound out.
        await systemCall?.connect()
        connect(opened)
        return { playbackListenMode: 'aec_duplex', duplexVerified: true, aecVerified: true }
      },
      async disconnectVoiceSession({ callOwnerToken }) {
        if (callOwnerToken !== owner) return
        // With the owner gone, a repeated disconnect with the old token does nothing.
        owner = ''
        if (systemCall) await endSystemCall('cancelled')
        await closeAudio()
      },
      parkVoiceSession({ callOwnerToken }) {
        if (callOwnerToken !== owner) return { ownerKept: false, stopped: false }
        // Owner and audio stay, so the same token can connect again.
        quieten()
        return { ownerKept: true, stopped: true }
      },
      receiveVoiceJson: ({ payload }) => hearServer({ ...(payload as Options) }),
      // There is a voice only between connect and quieten; sound that comes outside that time is
      // dropped.
      receiveVoiceBinary: ({ base64 }) => voice?.add(fromBase64(String(base64))),
      setVoiceGeneration: ({ generationId }) => voice?.allow(String(generationId)),
      stopTts: () => voice?.stop(),
      setMicMuted: ({ muted }) => mute(muted === true),
      setVoiceUplinkEnabled({ enabled, callOwnerToken }) {
        if (callOwnerToken === owner) isUplinkOn = enabled === true
      },
      // Has to come before connectVoiceSession, which connects a system call only if there is one
      // by then.
      beginNativeVoiceCall(call) {
        systemCall = new SystemCall(call, {
          tell: (event, data = {}) => void emit('nativeVoiceCall', { event, data }),
          hearServer,
          hearSound: (samples) => voice?.add(samples),
          allow: (generationId) => voice?.allow(generationId),
          setMuted: mute,
        })
      },
      markNativeVoiceCallConnected: (details) => systemCall?.connected(details),
      async enterNativeVoiceCallTogether() {
        // The call is told first, while its line is still open. systemCall itself is kept, so
        // exitNativeVoiceCallTogether can still reach it.
        const ack = await systemCall?.enterTogether()
        quieten()
        systemCall?.line.close('together')
        return { ack }
      },
      exitNativeVoiceCallTogether: async ({ reason }) => ({
        ack: await systemCall?.exitTogether(String(reason)),
        ok: systemCall !== null,
      }),
      hangUpNativeVoiceCall: async ({ reason }) => ({ submitted: await endSystemCall(String(reason)) }),
      setNativeVoiceCallMuted: ({ muted }) => mute(muted === true),
      getAudioRoute: currentRoute,
      async setAudioRoute({ mode }) {
        // A mode that no known route has falls back to the speaker.
        route = (await routes()).find((known) => known.mode === mode)?.mode ?? 'speaker'
        audio?.useEarpiece(route === 'earpiece')
        return currentRoute()
      },
      async openAudioRoutePicker() {
        const known = await routes()
        // A sheet is worth showing only when some route has a device; otherwise a toggle will do.
        return known.some(({ hasDevice }) => hasDevice)
          ? { mode: 'sheet', routes: known }
          : { mode: 'toggle' }
      },
      playCallSfx: async ({ kind }) => ({
        played: await playCallSound(String(kind)),
        kind,
        via: 'speaker',
        sessionAlive: isConnected,
        standalone: !isConnected,
      }),
      startCallRecording({ voiceCallId }) {
        audio?.recorder.start(String(voiceCallId))
        // Without open audio nothing is recorded, and ok is false.
        return { ok: audio !== null }
      },
      pauseCallRecording: () => audio?.recorder.pause(true),
      resumeCallRecording: () => audio?.recorder.pause(false),
      stopCallRecording: () => finishRecording(audio),
      getCallRecording: async ({ voiceCallId }) => ({ path: await recordingPath(String(voiceCallId)) }),
      deleteCallRecording: ({ voiceCallId }) => deleteRecording(String(voiceCallId)),
      setCallRecordingListening: () => undefined,
    }
  },
})
