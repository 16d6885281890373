/*
 * Looks up the local file of a call and exposes its address and a state for the page. A change of
 * the call id starts a new lookup, and while the state is `saving` a timer repeats it every 400
 * ms. `run` makes an older lookup stop after its next await.
 */
import { onScopeDispose, ref, watch } from 'vue'
import { convertFileSrc } from '@/platform/bridge'
import { setVoiceCallRecordingListening } from '../call/bridge/call-recorder'
import { getVoiceCallRecordingPath } from '../data/call-recording-path'
import { isCallRecordingPending, resolveVoiceCallPlaybackView } from '../data/call-recordings'

const CHECK_AGAIN_MS = 400

/** Finds the file of a call, also one that the phone is still writing. */
export function useRecordingFile(callId: () => string) {
  const view = ref<'checking' | 'ready' | 'saving' | 'missing'>('checking')
  const source = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined
  let listenedTo = ''
  let run = 0

  async function listenTo(voiceCallId: string): Promise<void> {
    if (voiceCallId === listenedTo) return
    if (listenedTo) void setVoiceCallRecordingListening(listenedTo, false)
    // Set before the await, so that the repeated lookups for the same call return at once instead
    // of switching the listening on again.
    listenedTo = voiceCallId
    if (voiceCallId) await setVoiceCallRecordingListening(voiceCallId, true)
  }

  async function resolve(): Promise<void> {
    const voiceCallId = callId().trim()
    clearTimeout(timer)
    if (!voiceCallId) return
    run += 1
    const own = run
    await listenTo(voiceCallId)
    if (own !== run) return
    const localPath = await getVoiceCallRecordingPath(voiceCallId)
    if (own !== run) return
    const pending = isCallRecordingPending(voiceCallId)
    view.value = resolveVoiceCallPlaybackView({ localPath, pending })
    source.value = view.value === 'ready' ? convertFileSrc(localPath) : ''
    if (view.value === 'saving') timer = setTimeout(resolve, CHECK_AGAIN_MS)
  }

  watch(
    callId,
    () => {
      view.value = 'checking'
      source.value = ''
      void resolve()
    },
    { immediate: true },
  )
  // Raising `run` keeps a lookup that is still waiting from setting a new timer after this one is
  // cleared. The empty id switches the listening off without choosing another call.
  onScopeDispose(() => {
    run += 1
    clearTimeout(timer)
    void listenTo('')
  })

  return {
    view,
    source,
    /** The file is there but can't be heard. */
    giveUp(): void {
      source.value = ''
      view.value = 'missing'
    },
  }
}
