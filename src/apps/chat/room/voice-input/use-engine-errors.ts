/*
 * Sorts out engine errors on Android and leads from an unusable recogniser to cloud recognition.
 * The returned function answers true when it has dealt with the error, so its caller adds no
 * message. isSwitching and hasFailed last as long as this instance: one keeps a second dialog
 * away, the other turns later errors into a toast.
 */
import type { Ref } from 'vue'
import { useDialog } from '@/ui/dialog/use-dialog'
import { persistCloudFileSpeechMode } from '@/ui/speech/speech-input-mode'
import type { SpeechInputMode } from '@/ui/speech/speech-types'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { isAndroidClient } from '../room-platform'

const SWITCH_FAILED = '无法切换到Velmora语音识别，请更新应用'
const UNUSABLE = ['speech_engine_denied', 'speech_recognition_unavailable']

/** Android phones whose own recogniser can't be used have another way, which is found here. */
export function useEngineErrors(
  speechInputMode: Readonly<Ref<SpeechInputMode>>,
  refreshSpeechInputMode: () => Promise<void>,
) {
  const { alert } = useDialog()
  let isSwitching = false
  let hasFailed = false

  function failSwitch(): void {
    hasFailed = true
    showCwGlobalToast(SWITCH_FAILED)
  }

  async function switchToCloud(): Promise<void> {
    isSwitching = true
    try {
      await alert('手机的语音识别不可用，将改为Velmora语音识别，首批机主限时免费')
      await persistCloudFileSpeechMode()
      await refreshSpeechInputMode()
      // Storing the choice isn't proof that it took effect; the mode read back decides.
      if (speechInputMode.value !== 'cloud_file') failSwitch()
    } catch {
      failSwitch()
    } finally {
      isSwitching = false
    }
  }

  /** True when the user has been told what to do. */
  return async function takeEngineError(error: string): Promise<boolean> {
    if (!isAndroidClient()) return false
    if (error.includes('speech_use_system_activity')) {
      await refreshSpeechInputMode()
      showCwGlobalToast('请点击说话，使用本机语音识别')
      return true
    }
    // In cloud mode, or with an unlisted code, the caller must tell the user itself.
    if (speechInputMode.value === 'cloud_file' || !UNUSABLE.some((code) => error.includes(code))) return false
    if (hasFailed) showCwGlobalToast(SWITCH_FAILED)
    else if (!isSwitching) await switchToCloud()
    return true
  }
}
