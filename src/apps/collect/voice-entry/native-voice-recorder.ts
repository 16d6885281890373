/*
 * Records through the phone's own plugin and gives the rest of the app a handle to steer it.
 * Starting checks what the plugin can do, listens for levels and then begins. Stopping turns the
 * plugin's file into a blob with a preview link, and the file stays on the phone until the
 * recording is cleaned up or reading it fails. A handle ends once, by stop or by abort.
 */
import { addPluginListener, getPlugin } from '@/platform/bridge'
import { base64ToBlob } from '@/ui/speech/speech-recording'
import { ALREADY_ENDED_TEXT, LevelListeners } from './level-listeners'
import type { VoiceRecorderHandle, VoiceRecording } from './voice-recording'

interface NativeAudioRecorderPlugin {
  capabilities(): Promise<{ available?: boolean; supportsPause?: boolean }>
  start(options: { maxDurationMs: number }): Promise<unknown>
  pause(): Promise<unknown>
  resume(): Promise<unknown>
  abort(): Promise<unknown>
  stop(): Promise<{ path?: string; mimeType?: string; durationMs?: number }>
  readAudioFile(options: { path: string }): Promise<{ base64?: string; mimeType?: string }>
  deleteAudioFile(options: { path: string }): Promise<unknown>
}

const PLUGIN = 'NativeAudioRecorder'
const DEFAULT_TYPE = 'audio/mp4'

export const RECORDER_MISSING_TEXT = '录音功能需要更新 App 后使用'
export const MICROPHONE_BUSY_TEXT = '麦克风正在使用，请先结束其他语音功能'
export const MICROPHONE_DENIED_TEXT = '请在系统设置中允许Velmora使用麦克风'

/** The phone clears its temporary files by itself, only later. */
const ignore = (): void => undefined

/** The phone records into a file of its own. */
export async function startNativeVoiceRecorder(maxDurationMs: number): Promise<VoiceRecorderHandle> {
  const plugin = getPlugin<NativeAudioRecorderPlugin>(PLUGIN)
  // A plugin that can't answer counts as unavailable and leads to the same error.
  const { available, supportsPause } = await plugin
    .capabilities()
    .catch(() => ({ available: false, supportsPause: false }))
  if (available !== true) throw new Error(RECORDER_MISSING_TEXT)

  const levels = new LevelListeners()
  // Listening begins before the recording, so the first levels aren't lost; what isn't a number
  // becomes 0, and the rest is held between 0 and 1.
  const stopListening = await addPluginListener<{ level?: unknown }>(PLUGIN, 'audioLevel', ({ level }) =>
    levels.tell(Math.min(1, Math.max(0, Number(level) || 0))),
  )
  let hasEnded = false
  function end(): void {
    hasEnded = true
    levels.clear()
    stopListening()
  }
  try {
    await plugin.start({ maxDurationMs })
  } catch (error) {
    // No handle is returned after a failed start, so the listener has to be removed here.
    end()
    throw startError(error)
  }

  return {
    supportsPause: supportsPause !== false,
    onLevel: levels.add,
    pause: async () => void (await plugin.pause()),
    resume: async () => void (await plugin.resume()),
    async stop() {
      if (hasEnded) throw new Error(ALREADY_ENDED_TEXT)
      // Marked as ended before the plugin answers, so a second stop throws at once instead of
      // reaching the plugin.
      end()
      return finish(plugin)
    },
    async abort() {
      // Does nothing after a stop, even a failed one: finish has then tidied up by itself.
      if (hasEnded) return
      end()
      await plugin.abort().catch(ignore)
    },
  }
}

async function finish(plugin: NativeAudioRecorderPlugin): Promise<VoiceRecording> {
  let path = ''
  // Reads the path when it is called, so it is of use only once the plugin has named its file.
  const forget = () => plugin.deleteAudioFile({ path }).catch(ignore)
  try {
    const file = await plugin.stop()
    path = file.path ?? ''
    // Minutes of speech aren't given up for one failed read.
    const { base64, mimeType: readType } = await readFile(plugin, path).catch(() => readFile(plugin, path))
    // The type reported on reading wins over the one reported on stopping.
    const mimeType = readType || file.mimeType || DEFAULT_TYPE
    const blob = base64ToBlob(base64, mimeType)
    const previewUrl = URL.createObjectURL(blob)
    return {
      blob,
      mimeType,
      durationMs: Math.max(0, Math.round(Number(file.durationMs) || 0)),
      previewUrl,
      cleanup() {
        URL.revokeObjectURL(previewUrl)
        void forget()
      },
    }
  } catch (error) {
    // With a path there is a file to delete; without one the plugin is told to abort. Neither can
    // hide the first error, as their own failures are ignored.
    await (path ? forget() : plugin.abort().catch(ignore))
    throw error
  }
}

async function readFile(plugin: NativeAudioRecorderPlugin, path: string) {
  const { base64, mimeType } = await plugin.readAudioFile({ path })
  if (!base64) throw new Error('voice_recording_empty')
  return { base64, mimeType }
}

function startError(error: unknown): Error {
  // Object() turns null or undefined into an empty object, so that reading the message can't
  // throw.
  const { message } = Object(error) as { message?: unknown }
  const text = String(message ?? error)
  if (text.includes('microphone_busy')) return new Error(MICROPHONE_BUSY_TEXT)
  if (text.includes('permission_denied')) return new Error(MICROPHONE_DENIED_TEXT)
  return error instanceof Error ? error : new Error('无法开始录音')
}
