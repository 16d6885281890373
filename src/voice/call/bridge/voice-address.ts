/*
 * Works out the base address of the voice service and turns a given path into a WebSocket address.
 */
import { resolveRealtimeVoiceBase } from '@/apps/chat/data/voice-call-settings'
import { codedError } from '@/core/gateway/coded-error'
import { apiOrigin } from '@/platform/api-origin'

export function resolveProductRealtimeVoiceBase(): string {
  return resolveRealtimeVoiceBase(`${apiOrigin()}/realtime-voice`)
}

export function buildVoiceWsUrl(path: string, base: string): string {
  const given = path.trim()
  if (!given) throw codedError('voice_ws_path_missing')
  if (/^wss?:\/\//.test(given)) return given
  // The added slash keeps the base's last segment: 'ws' lands beneath it, while '/ws' starts from
  // the host's root. Replacing the leading 'http' also turns 'https' into 'wss'.
  return new URL(given, `${base}/`).href.replace(/^http/, 'ws')
}
