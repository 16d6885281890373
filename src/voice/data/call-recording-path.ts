/*
 * Asks the phone's plugin for the file path of a call's recording and reports any header repair it
 * did on the way. A missing plugin, a failed lookup and a blank path all end as '', so callers
 * need no error handling.
 */
import { getPlugin, isPluginAvailable } from '@/platform/bridge'
import { flushVoiceCallTelemetryNow, reportVoiceCallStep } from './call-telemetry'

interface RecordingAnswer {
  path?: string | null
  /** The phone found the file's header broken. */
  repair?: { ok?: boolean; reason?: string; samples?: number } | null
}

interface RealtimeVoicePlugin {
  getCallRecording(call: { voiceCallId: string }): Promise<RecordingAnswer>
}

/** Where the phone keeps a call's recording; '' when it has none. */
export async function getVoiceCallRecordingPath(voiceCallId: string): Promise<string> {
  if (!isPluginAvailable('RealtimeVoice')) return ''
  try {
    const plugin = getPlugin<RealtimeVoicePlugin>('RealtimeVoice')
    const { path, repair } = await plugin.getCallRecording({ voiceCallId })
    if (repair) reportRepair(voiceCallId, repair)
    return path?.trim() ?? ''
  } catch (error) {
    console.warn('[cw-voice] recording not found', error)
    return ''
  }
}

function reportRepair(
  voiceCallId: string,
  { ok, reason, samples }: NonNullable<RecordingAnswer['repair']>,
): void {
  // A missing `ok` counts as a failed repair and is reported as a warning.
  const step = ok ? 'recording.header.repaired' : 'recording.header.repair_failed'
  reportVoiceCallStep(step, { voiceCallId, reason, samples }, ok ? 'info' : 'warn')
  flushVoiceCallTelemetryNow()
}
