/*
 * Turns the phone's loosely typed answers about sound output into AudioRoute records, and a wished
 * route into the mode and kind that the phone is sent. Routes that were asked for, set, picked or
 * announced by an event all pass through readAudioRoute, so they share the same fallbacks. Asking
 * and setting give null when tryNativeVoice brings no answer, while the picker insists on the
 * native side first.
 */
import { isDictionary, trimmedText, type Dictionary } from '@/platform/read-values'
import {
  callNativeVoice,
  isRealtimeVoiceNativeAvailable,
  onNativeVoice,
  requireNativeVoice,
  tryNativeVoice,
} from './native-voice'

export type AudioRouteMode = 'speaker' | 'earpiece' | 'device'

/** Where the character's voice comes out. */
export interface AudioRoute {
  mode: AudioRouteMode
  kind: 'speaker' | 'earpiece' | 'headset'
  label: string
  deviceName: string | null
  /** Something besides the phone's own speakers is there to choose. */
  hasDevice: boolean
  hasExternalRoutes: boolean
  id: string
}

export interface AudioRoutePicker {
  /** `sheet`: show these routes; `system`: the phone showed its own; `toggle`: there is none. */
  mode: string
  routes?: AudioRoute[]
}

const LABELS = { speaker: '扬声器', earpiece: '听筒', device: '设备' }

/**
 * Unknown input falls back to the speaker, so the result can be sent to the phone as it is:
 * 'headset' gives 'device', 'moon' gives 'speaker'.
 */
export function audioRouteMode(wanted: unknown): AudioRouteMode {
  if (wanted === 'earpiece') return 'earpiece'
  return wanted === 'device' || wanted === 'headset' ? 'device' : 'speaker'
}

export const audioRouteKind = (mode: AudioRouteMode): AudioRoute['kind'] =>
  mode === 'device' ? 'headset' : mode

export function readAudioRoute(answer: Dictionary): AudioRoute {
  const mode = audioRouteMode(answer.mode || answer.kind)
  const deviceName = trimmedText(answer.deviceName) || null
  const hasDevice = answer.hasDevice === true || answer.hasExternalRoutes === true
  // A device without a label but with deviceName 'Buds' is labelled 'Buds'; a speaker skips the
  // deviceName and gets its fixed label. Without an id the mode stands in, so two such devices
  // share the id 'device'.
  return {
    mode,
    kind: audioRouteKind(mode),
    label: trimmedText(answer.label) || (mode === 'device' && deviceName) || LABELS[mode],
    deviceName,
    hasDevice,
    hasExternalRoutes: hasDevice,
    id: trimmedText(answer.id) ? String(answer.id) : mode,
  }
}

const routeOrNull = (answer: Dictionary | null) => answer && readAudioRoute(answer)

export async function getRealtimeVoiceAudioRoute(): Promise<AudioRoute | null> {
  return routeOrNull(await tryNativeVoice('getAudioRoute'))
}

export async function setRealtimeVoiceAudioRoute(wanted: string): Promise<AudioRoute | null> {
  const mode = audioRouteMode(wanted)
  return routeOrNull(await tryNativeVoice('setAudioRoute', { mode, kind: audioRouteKind(mode) }))
}

export async function openRealtimeVoiceAudioRoutePicker(): Promise<AudioRoutePicker> {
  requireNativeVoice()
  // A failing picker counts as an empty answer and ends as 'toggle' without routes; only
  // requireNativeVoice above can still reject.
  const answer = await callNativeVoice('openAudioRoutePicker').catch((): Dictionary => ({}))
  const mode = trimmedText(answer.mode) || 'toggle'
  if (!Array.isArray(answer.routes)) return { mode }
  return { mode, routes: answer.routes.filter(isDictionary).map(readAudioRoute) }
}

/** Resolves with the function that stops listening. */
export async function listenRealtimeVoiceAudioRouteChanged(
  tell: (route: AudioRoute) => void,
): Promise<() => void> {
  if (!isRealtimeVoiceNativeAvailable()) return () => undefined
  return onNativeVoice('audioRouteChanged', (data) => tell(readAudioRoute(data)))
}
