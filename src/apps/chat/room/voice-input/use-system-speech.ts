/*
 * Runs one system speech recognition at a time for a room and hands the result to `hear`, with the
 * conversation and send context captured at the click. A generation counter ties each request to
 * its start: switching conversation or disposing the scope raises it, and a request with an old
 * number ends without result, toast or flag change.
 */
import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { recognizeSpeechWithSystemActivity } from '@/ui/speech/speech-input-mode'
import type { SpeechInputMode, SpeechInputResult } from '@/ui/speech/speech-types'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { sendContextOf, type RoomConversation } from '../contracts'
import type { SpokenTo } from '../sending/use-voice-message'

const FAILURES: readonly [code: string, text: string][] = [
  ['speech_system_activity_busy', '系统语音识别正在处理中'],
  ['speech_system_activity_unavailable', '本机暂不支持系统语音识别'],
]

/** Phones that recognise only on a screen of their own. What is said there belongs to the chat it was opened in. */
export function useSystemSpeech(
  room: RoomConversation,
  speechInputMode: Readonly<Ref<SpeechInputMode>>,
  hear: (spoken: SpeechInputResult, to: SpokenTo) => Promise<void>,
) {
  const systemSpeechInFlight = ref(false)
  let generation = 0

  function forget(): void {
    generation += 1
    systemSpeechInFlight.value = false
  }
  watch(room.conversationId, forget, { flush: 'sync' })
  onScopeDispose(forget)

  async function onVoiceSystemActivityClick(): Promise<void> {
    const conversationId = room.conversationId.value
    if (room.isReadOnly.value || room.quoteTarget.value || !conversationId) return
    if (speechInputMode.value !== 'system_activity' || systemSpeechInFlight.value) return
    // Compared again after the wait; a mismatch means the chat changed, the scope ended or a newer
    // request began.
    const asked = ++generation
    const context = sendContextOf(room)
    systemSpeechInFlight.value = true
    try {
      const spoken = await recognizeSpeechWithSystemActivity()
      if (asked === generation) await hear(spoken, { conversationId, context })
    } catch (error) {
      if (asked !== generation) return
      const text = String(error)
      showCwGlobalToast(FAILURES.find(([code]) => text.includes(code))?.[1] ?? '无法启动系统语音识别')
    } finally {
      // After a chat switch the flag may belong to a newer request, which an old one must not
      // clear.
      if (asked === generation) systemSpeechInFlight.value = false
    }
  }

  return { systemSpeechInFlight, onVoiceSystemActivityClick }
}
