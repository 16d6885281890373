/*
 * Deletes call recordings through the native plugin and does nothing where that plugin is
 * unavailable. A failed deletion is only logged, so one bad file doesn't stop the others when all
 * of a user's kept recordings are removed together.
 */
import { getPlugin, isPluginAvailable } from '@/platform/bridge'
import { keptCallRecordingsOf } from './call-recordings'

interface RealtimeVoicePlugin {
  deleteCallRecording(call: { voiceCallId: string }): Promise<unknown>
}

/** Removes the call's file from the phone, where there is one. */
export async function deleteVoiceCallRecording(voiceCallId: string): Promise<void> {
  if (!isPluginAvailable('RealtimeVoice')) return
  try {
    await getPlugin<RealtimeVoicePlugin>('RealtimeVoice').deleteCallRecording({ voiceCallId })
  } catch (error) {
    console.warn('[cw-voice] call recording not deleted', error)
  }
}

export async function deleteCallRecordingsOf(userId: string): Promise<void> {
  await Promise.all(keptCallRecordingsOf(userId).map(deleteVoiceCallRecording))
}
