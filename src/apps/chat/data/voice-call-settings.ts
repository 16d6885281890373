import { LocalStorageAdapter } from '@/platform/storage'

/** How long connecting may take before the call gives up on the first way. */
export const VOICE_CALL_CONNECT_RACE_TIMEOUT_MS = 5000
/** How long a call waits before it rings or connects. */
export const VOICE_CALL_RING_WAIT_MS = 3000

type ReadableStorage = Pick<LocalStorageAdapter, 'getItem'>

/** On, unless it was turned off by hand on this device. */
export function isVoiceCallSpecialOpeningEnabled(
  storage: ReadableStorage = new LocalStorageAdapter(),
): boolean {
  const value = read(storage, 'cw_voice_call_special_opening').toLowerCase()
  return !['0', 'false', 'off'].includes(value)
}

/** The address set by hand on this device, else the configured one. */
export function resolveRealtimeVoiceBase(
  configured: string,
  storage: ReadableStorage = new LocalStorageAdapter(),
): string {
  const base = [read(storage, 'cw_realtime_voice_base'), configured.trim()]
    .map((address) => address.replace(/\/+$/, ''))
    .find(Boolean)
  if (!base) throw new Error('realtime_voice_base_required')
  return base
}

/** Every server can take calls; kept as the one place to ask. */
export function isVoiceCallEntryAvailable(_options: { apiOrigin: string }): boolean {
  return true
}

function read(storage: ReadableStorage, key: string): string {
  try {
    return storage.getItem(key)?.trim() ?? ''
  } catch {
    // A device without storage has no settings of its own.
    return ''
  }
}
