/*
 * Asks for the spoken form of a message and hands back the recording's address. Failures split in
 * two: an empty battery raises a flag that the room can show, and everything else becomes a toast.
 * Requests under way are shared by message id through a map, so a second tap joins the first, and
 * a tap after the end asks anew.
 */
import { ref } from 'vue'
import { openBatteryStoreWithCompliance } from '@/core/compliance/battery-store-access'
import { useWechat } from '@/core/root/use-wechat'
import { trimmedText } from '@/platform/read-values'
import { errorCodeOf, voiceMessageErrorText } from '@/ui/chat/voice-error-texts'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { RoomFacts } from '../page/use-room-conversation'

/** Has characters speak their messages aloud. Each is asked for once, however often it is tapped. */
export function useRoomVoice({ isHistoryOnly }: Pick<RoomFacts, 'isHistoryOnly'>) {
  const { generateVoiceTts } = useWechat()
  const isBatteryEmpty = ref(false)
  const running = new Map<string, Promise<string>>()

  async function generate(messageId: string): Promise<string> {
    isBatteryEmpty.value = false
    try {
      const { metadata } = await generateVoiceTts(messageId)
      return trimmedText(metadata?.voiceUrl)
    } catch (error) {
      if (errorCodeOf(error) === 'battery_insufficient') isBatteryEmpty.value = true
      else showCwGlobalToast(voiceMessageErrorText(error, 'play') ?? '')
      // Thrown on, because whoever awaits the shared promise must learn that there is no
      // recording.
      throw error
    } finally {
      running.delete(messageId)
    }
  }

  function hideBatteryLine(): void {
    isBatteryEmpty.value = false
  }

  return {
    isBatteryEmpty,
    hideBatteryLine,
    async charge(): Promise<void> {
      hideBatteryLine()
      await openBatteryStoreWithCompliance()
    },
    /** The address of the recording; '' when there is nothing to play. */
    requestRoomVoiceTts(messageId: string): Promise<string> {
      // Rooms with history only and empty ids get '' without a request, so no flag or toast
      // changes.
      if (isHistoryOnly.value || !messageId) return Promise.resolve('')
      const request = running.get(messageId) ?? generate(messageId)
      running.set(messageId, request)
      return request
    },
  }
}
