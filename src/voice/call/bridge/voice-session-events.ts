/*
 * Subscribes one set of handlers to everything a phone session tells and returns a single handle
 * that undoes it all. Plugin events are mapped to handlers by name, and a drop of the page's own
 * gateway stream is fed into the same rebuild handler. Diagnostics are listened for first, and
 * either all registrations succeed or those made are taken back.
 */
import { trimmedText, type Dictionary } from '@/platform/read-values'
import { listenForNativeDiagnostics, reportNativeStep } from './native-steps'
import { onNativeVoice, requireNativeVoice } from './native-voice'
import { onVoiceStreamDropped } from './voice-relay'

type Handle = (event: Dictionary) => void

/** What a phone's session tells while it lasts. */
export interface RealtimeVoiceListeners {
  /** A control message of the server. */
  onVoiceJson: Handle
  onSessionEnded: Handle
  onPlaybackStarted: Handle
  onPlaybackEnded: Handle
  onError: (message: string, code: string) => void
  onWsReconnected: Handle
  onWsRebuildRequired: Handle
  onPcmStats?: Handle
  onNativeDiag?: Handle
}

export interface ListenerHandle {
  remove(): Promise<void>
}

export async function listenRealtimeVoiceSession(handlers: RealtimeVoiceListeners): Promise<ListenerHandle> {
  requireNativeVoice()
  await listenForNativeDiagnostics()
  const { onWsReconnected, onWsRebuildRequired, onError } = handlers
  const events: Record<string, Handle | undefined> = {
    voiceJson: handlers.onVoiceJson,
    voiceSessionEnded: handlers.onSessionEnded,
    playbackStarted: handlers.onPlaybackStarted,
    playbackEnded: handlers.onPlaybackEnded,
    // A message without text becomes 'native_error', so the handler has something to report or
    // compare.
    error: ({ message, code }) => onError(trimmedText(message) || 'native_error', trimmedText(code)),
    voiceWsReconnected(event) {
      reportNativeStep('voice_ws.reconnected_event', event)
      onWsReconnected(event)
    },
    voiceWsRebuildRequired(event) {
      reportNativeStep('voice_ws.rebuild_required_event', event)
      onWsRebuildRequired(event)
    },
    pcmStats: handlers.onPcmStats,
    nativeDiag: handlers.onNativeDiag,
  }
  // To the caller this looks like the phone's own rebuild event; only the reported source
  // 'gateway_stream' tells them apart.
  const forgetDrops = onVoiceStreamDropped((reason) => {
    reportNativeStep('voice_ws.rebuild_required_event', { reason, source: 'gateway_stream' })
    onWsRebuildRequired({ reason })
  })
  // An optional handler that was not given leaves undefined in the list, which counts as settled
  // and has nothing to remove.
  const listening = Object.entries(events).map(([event, handle]) => handle && onNativeVoice(event, handle))
  const stop = async () => {
    forgetDrops()
    // Waits for registrations still under way, so one that finishes after the stop was asked for
    // is removed too. Failed ones are skipped.
    for (const added of await Promise.allSettled(listening)) {
      if (added.status === 'fulfilled') added.value?.()
    }
  }
  try {
    await Promise.all(listening)
  } catch (error) {
    // The caller gets no handle when this throws, so the listeners already added have to be
    // removed here.
    await stop()
    throw error
  }
  return { remove: stop }
}
