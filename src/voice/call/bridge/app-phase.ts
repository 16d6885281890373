import { oneOf, trimmedText } from '@/platform/read-values'
import { isRealtimeVoiceNativeAvailable, onNativeVoice } from './native-voice'

const PHASES = ['foreground', 'inactive', 'background'] as const
export type VoiceAppPhase = (typeof PHASES)[number]

let appPhase: VoiceAppPhase = 'foreground'
let together = false
let tracking: Promise<unknown> | null = null

/** The call's page says whether both only keep each other company. */
export function setRealtimeVoiceTogetherActive(on: boolean): void {
  together = on === true
}

/** Whether a lost voice stream comes back with the connection; otherwise the page rebuilds it in time. */
export function isRealtimeVoiceStreamAutoReopenAllowed(): boolean {
  return !together && appPhase !== 'background'
}

const onAppPhase = (tell: (phase: VoiceAppPhase) => void = () => undefined) =>
  onNativeVoice('voiceAppPhase', (data) => {
    const phase = oneOf(PHASES, data.phase)
    if (!phase) return
    appPhase = phase
    tell(phase)
  })

/** Follows the phone for as long as the app runs. */
export async function trackVoiceAppPhase(): Promise<void> {
  if (!isRealtimeVoiceNativeAvailable()) return
  tracking ??= onAppPhase().catch((error: unknown) => {
    tracking = null
    console.debug('[voice-call] app phase unknown:', error)
  })
  await tracking
}

/** Resolves with the function that stops listening. */
export async function listenRealtimeVoiceAppPhase(handlers: {
  onPhase?: (phase: VoiceAppPhase) => void
  /** Something took the call's sound away; its media must be looked after. */
  onMediaNeedsEnsure?: (reason: string) => void
}): Promise<() => void> {
  const { onPhase, onMediaNeedsEnsure } = handlers
  if (!isRealtimeVoiceNativeAvailable()) return () => undefined
  const stops = await Promise.all([
    onPhase && onAppPhase(onPhase),
    onMediaNeedsEnsure &&
      onNativeVoice('voiceMediaNeedsEnsure', ({ reason }) =>
        onMediaNeedsEnsure(trimmedText(reason) || 'media_needs_ensure'),
      ),
  ])
  return () => stops.forEach((stop) => stop?.())
}
