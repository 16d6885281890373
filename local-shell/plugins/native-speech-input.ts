/*
 * Takes down what the owner says and keeps the recorded sound for the app to read. Hold mode runs
 * the browser's recogniser beside the microphone, cloud_file only records, and system_activity is
 * refused by start and served by recognizeWithSystemActivity. A session lasts from start to stop
 * or abort, and stop's result carries the path that readAudioFile and deleteAudioFile take. On
 * iOS, transcribeFile looks up words by the sound's base64.
 */
import { createWebSpeechSession, isWebSpeechAvailable } from '../../src/ui/speech/web-speech-session'
import { base64Of } from '../base64'
import { wordsOf } from '../heard-files'
import { recordMicrophone } from '../microphone'
import { askOwner } from '../owner-question'
import { phonePlugin } from '../phone-plugin'

const CLOUD = 'local-phone.speech-cloud'

/** Recordings lie here until the app has read them. */
const recordings = new Map<string, Blob>()
let count = 0

function keep(sound: Blob) {
  const audioFilePath = `/tmp/speech-${++count}`
  recordings.set(audioFilePath, sound)
  const extension = sound.type.replace('audio/', '')
  return { audioFilePath, audioMimeType: sound.type, audioFilename: `speech-${count}.${extension}` }
}

/** Recognises with the browser's own means, while it records. */
async function listen(lang: string, inputMode: string, onLevel: (level: number) => void) {
  const recognises = inputMode === 'hold'
  if (recognises && !isWebSpeechAvailable()) throw new Error('speech_recognition_unavailable')
  const microphone = await recordMicrophone(onLevel)
  const words = recognises ? createWebSpeechSession(lang) : null
  // The microphone is already open here, so a recogniser that won't start must stop it, or it
  // would go on recording with nobody able to end it.
  await words?.start().catch(async () => {
    await microphone.stop()
    throw new Error('speech_recognition_unavailable')
  })
  return {
    async stop() {
      const [heard, { sound, durationMs }] = await Promise.all([words?.finish(), microphone.stop()])
      // Without a recogniser heard is undefined, and the transcript is empty rather than missing.
      const { transcript = '', errorCode } = heard ?? {}
      return { transcript, errorCode, durationMs, inputMode, ...keep(sound) }
    },
    abort: () => Promise.all([words?.abort(), microphone.stop()]),
  }
}

/** `?speech=system_activity` is an Android phone that recognises only on a screen of its own. */
export default phonePlugin({
  name: 'NativeSpeechInput',
  create({ platform, emit }) {
    // Holds the promise and not the finished session, so a stop that comes while the microphone is
    // still opening waits for it and then ends it.
    let current: ReturnType<typeof listen> | null = null
    let stopping = false
    const systemOnly =
      platform === 'android' && new URLSearchParams(location.search).get('speech') === 'system_activity'
    const wantsCloud = () => localStorage.getItem(CLOUD) === '1'
    // On Android the owner's choice of the cloud wins over the address's system_activity; iOS is
    // in hold mode whatever is stored.
    const mode = () => {
      if (platform === 'android' && wantsCloud()) return 'cloud_file'
      return systemOnly ? 'system_activity' : 'hold'
    }
    const setCloud = (on: boolean) => {
      localStorage.setItem(CLOUD, on ? '1' : '0')
      return { inputMode: mode(), userCloudOptIn: wantsCloud() }
    }
    // Empties current before anything is awaited, so stop and abort can't both end the same
    // session.
    const take = () => {
      const taken = current
      current = null
      return taken
    }

    const common = {
      isAvailable: () => ({ available: true, inputMode: mode(), systemActivityAvailable: systemOnly }),
      prepare: () => undefined,
      async start({ lang, inputMode = mode() }: Record<string, unknown>) {
        if (stopping) throw new Error('speech_stop_in_flight')
        if (current) throw new Error('speech_recording_active')
        if (inputMode === 'system_activity') throw new Error('speech_use_system_activity')
        const tellLevel = (level: number) => void emit('speechInputLevel', { level })
        current = listen(String(lang), String(inputMode), tellLevel)
        // current is already set while this waits, so a second start is refused. A failed start
        // empties it again, or no later one could begin.
        await current.catch((error: unknown) => {
          current = null
          throw error
        })
      },
      async stop() {
        // current is empty as soon as the session is taken, so this flag is what bars a new start
        // until the old microphone and recogniser are done. With no session to stop, the answer is
        // cancelled.
        stopping = true
        try {
          return (await (await take())?.stop()) ?? { cancelled: true }
        } finally {
          stopping = false
        }
      },
      async abort() {
        // A session whose start failed has nothing to abort, and its error was already given to
        // start's caller.
        await (await take()?.catch(() => null))?.abort()
      },
      async readAudioFile({ path }: Record<string, unknown>) {
        const sound = recordings.get(String(path))
        if (!sound) throw new Error('speech_audio_missing')
        return { base64: base64Of(new Uint8Array(await sound.arrayBuffer())), mimeType: sound.type }
      },
      deleteAudioFile: ({ path }: Record<string, unknown>) => void recordings.delete(String(path)),
      // A browser lends its sound to everyone at once.
      releaseWebMediaPlayback: () => ({}),
      preparePlayback: () => ({}),
    }
    if (platform === 'ios') {
      return { ...common, transcribeFile: ({ base64 }) => ({ transcript: wordsOf(String(base64)) }) }
    }

    return {
      ...common,
      getSpeechMode: () => ({ inputMode: mode(), userCloudOptIn: wantsCloud() }),
      setSpeechMode: ({ cachedMode }) => setCloud(cachedMode === 'cloud_file'),
      setSpeechUserCloudOptIn: ({ enabled }) => setCloud(enabled === true),
      async recognizeWithSystemActivity({ lang }) {
        const words = createWebSpeechSession(String(lang))
        // The question appears even if the recogniser fails to start; the owner's answer then
        // chooses between finishing and aborting.
        await words.start().catch(() => undefined)
        const done = await askOwner({ label: '语音识别', question: '请说话…', yes: '完成', no: '取消' })
        return done ? words.finish() : words.abort()
      },
    }
  },
})
