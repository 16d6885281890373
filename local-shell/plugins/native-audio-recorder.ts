/*
 * Records the microphone while the browser's speech recognition, where there is one, listens
 * along. start opens a take, stop ends it and files the sound with its transcript under a made-up
 * path, and readAudioFile hands the bytes over as base64. Reading also gives the transcript to
 * rememberWords together with that base64, which ties the words to the bytes the app now holds.
 */
import { createWebSpeechSession, isWebSpeechAvailable } from '../../src/ui/speech/web-speech-session'
import { base64Of } from '../base64'
import { rememberWords } from '../heard-files'
import { recordMicrophone, type MicrophoneRecording } from '../microphone'
import { phonePlugin } from '../phone-plugin'

interface Take {
  microphone: MicrophoneRecording
  words: ReturnType<typeof createWebSpeechSession> | null
}

/** Records into files that lie here until the app deletes them. */
export default phonePlugin({
  name: 'NativeAudioRecorder',
  create({ emit }) {
    const files = new Map<string, { sound: Blob; transcript: string }>()
    let current: Take | null = null
    let limit: ReturnType<typeof setTimeout> | undefined
    let count = 0

    async function end() {
      clearTimeout(limit)
      const ending = current
      // Cleared before the first await, so a second stop meanwhile throws recording_missing and a
      // second abort does nothing.
      current = null
      if (!ending) throw new Error('recording_missing')
      // Failed recognition costs only the transcript, which becomes empty; a microphone that fails
      // to stop fails the whole call.
      const [heard, recording] = await Promise.all([
        ending.words?.finish().catch(() => null),
        ending.microphone.stop(),
      ])
      return { ...recording, transcript: heard?.transcript ?? '' }
    }

    return {
      capabilities: () => ({ available: 'mediaDevices' in navigator, supportsPause: true }),
      async start({ maxDurationMs }) {
        if (current) throw new Error('microphone_busy')
        const microphone = await recordMicrophone((level) => void emit('audioLevel', { level })).catch(() => {
          throw new Error('permission_denied')
        })
        const words = isWebSpeechAvailable() ? createWebSpeechSession('zh-CN') : null
        // Not awaited: the recording goes on whether or not recognition gets started.
        words?.start().catch(() => undefined)
        current = { microphone, words }
        // The file is full; it is handed over when the app asks for it.
        limit = setTimeout(() => microphone.pause(), Number(maxDurationMs))
      },
      pause: () => current?.microphone.pause(),
      resume: () => current?.microphone.resume(),
      async stop() {
        const { sound, transcript, durationMs } = await end()
        const path = `/tmp/recording-${++count}`
        files.set(path, { sound, transcript })
        return { path, mimeType: sound.type, durationMs }
      },
      async abort() {
        // Ends the take like stop does, but files nothing.
        if (current) await end()
      },
      async readAudioFile({ path }) {
        const file = files.get(String(path))
        if (!file) throw new Error('recording_missing')
        const base64 = base64Of(new Uint8Array(await file.sound.arrayBuffer()))
        rememberWords(base64, file.transcript)
        return { base64, mimeType: file.sound.type }
      },
      deleteAudioFile: ({ path }) => void files.delete(String(path)),
    }
  },
})
