/*
 * Shows and switches the route on which the character is heard. A tap first offers the phone's
 * picker if a device or an external route is there, and otherwise flips between speaker and
 * earpiece. `state.route` is what the page shows: a flip sets it at once, and the phone's answer
 * or a reported change then corrects it. The press, the sheet and the headphone hint are kept here
 * for as long as this object lives.
 */
import { shallowReactive } from 'vue'
import {
  audioRouteKind,
  getRealtimeVoiceAudioRoute,
  openRealtimeVoiceAudioRoutePicker,
  setRealtimeVoiceAudioRoute,
  type AudioRoute,
} from '../../call/bridge/audio-route'
import { errorText } from '../../call/bridge/native-steps'
import { setRealtimeVoiceMicMuted } from '../../call/bridge/voice-connection'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'

const NOISY_INTERRUPTIONS = new Set(['speaking_barge_final', 'thinking_superseded'])

/** Where the character is heard. */
export function createAudioOutput({ state, tip }: CallParts) {
  /** Its routes stay while it closes. */
  const sheet = shallowReactive({ isOpen: false, routes: [] as AudioRoute[] })
  // Numbers the taps, so that the answer to an earlier one can be told from the latest.
  let toggles = 0
  let isHintGiven = false
  let press: { at: number; pointerType: string; pointerId: number } | null = null

  const isOver = () => state.hangingUp || state.phase === 'ended'

  async function readRoute(): Promise<void> {
    // Without an answer the route already shown is kept.
    state.route = (await getRealtimeVoiceAudioRoute()) ?? state.route
  }

  /** False when the page is to switch between the phone's own two itself. */
  async function openPicker(): Promise<boolean> {
    try {
      const { mode, routes = [] } = await openRealtimeVoiceAudioRoutePicker()
      logCallStep('speaker.route_picker', { mode, routes: routes.length })
      // The call may have ended while the picker was open. True keeps `tap` from going on to
      // `toggle`.
      if (isOver()) return true
      // A sheet without routes falls through to false, and the page flips the route itself.
      if (mode === 'sheet' && routes.length) Object.assign(sheet, { isOpen: true, routes })
      else if (mode === 'system') await readRoute()
      else return false
    } catch (error) {
      logCallStep('speaker.route_picker.fail', { err: errorText(error) }, 'error')
    }
    // A picker that failed also counts as handled, so that tap leaves the route alone.
    return true
  }

  async function toggle(): Promise<void> {
    toggles += 1
    const own = toggles
    const before = state.route
    const mode = before.mode === 'speaker' ? 'earpiece' : 'speaker'
    const label = mode === 'speaker' ? '扬声器' : '听筒'
    // Shown before the phone has agreed, so the button reacts at once.
    state.route = { ...before, mode, kind: audioRouteKind(mode), label, id: mode }
    logCallStep('speaker.toggle.optimistic', { mode })
    const route = await setRealtimeVoiceAudioRoute(mode)
    // Two quick taps from speaker ask for earpiece, then speaker. The first answer finds `own` 1
    // and `toggles` 2 and is dropped, or it would undo the second.
    if (own !== toggles) return
    // `before` can itself be the guess of an earlier tap, so after a failure the phone is asked as
    // well.
    state.route = route ?? before
    if (!route) await readRoute()
    logCallStep(route ? 'speaker.toggle' : 'speaker.toggle.fail', { mode }, route ? 'info' : 'error')
  }

  return {
    sheet,
    applyMicAndRoute: async (): Promise<void> => {
      await setRealtimeVoiceMicMuted(!state.micOn).catch(() => undefined)
      await readRoute()
    },
    routeChanged(route: AudioRoute): void {
      state.route = route
      const { mode, label, hasDevice } = route
      logCallStep('speaker.route_changed', { mode, label, hasDevice })
    },

    pressDown({ pointerType, pointerId }: PointerEvent): void {
      press = { at: Date.now(), pointerType: pointerType || 'unknown', pointerId }
      logCallStep('speaker.pointer_down', { pointerType: press.pointerType, pointerId })
    },
    pressCancelled(): void {
      logCallStep('speaker.pointer_cancel', { ...press }, 'warn')
      press = null
    },
    async tap({ isTrusted, detail }: MouseEvent): Promise<void> {
      const { phase, sessionState, route } = state
      const { at, ...pointer } = press ?? {}
      // Null for a click without a remembered press.
      const pointerAgeMs = at === undefined ? null : Date.now() - at
      press = null
      const where = { phase, sessionState, route: route.mode }
      logCallStep('speaker.click', { isTrusted, detail, pointerAgeMs, ...pointer, ...where })
      if (isOver()) return
      if ((route.hasDevice || route.hasExternalRoutes) && (await openPicker())) return
      await toggle()
    },

    async choose({ mode }: AudioRoute): Promise<void> {
      sheet.isOpen = false
      if (isOver()) return
      const route = await setRealtimeVoiceAudioRoute(mode)
      if (route) state.route = route
      else await readRoute()
      logCallStep('speaker.route_select', { mode })
    },
    closeSheet: (): void => void (sheet.isOpen = false),

    resetHint: (): void => void (isHintGiven = false),
    /** Once a call: what was heard besides the user made the character stop. */
    suggestHeadphones(reason: string): void {
      // Headphones help just where the speaker is in use, and only the listed reasons count. Any
      // other leaves the hint unspent.
      if (isHintGiven || state.route.mode !== 'speaker' || !NOISY_INTERRUPTIONS.has(reason)) return
      isHintGiven = true
      tip.showBriefly('建议使用耳机，可减少环境干扰')
      logCallStep('headphone_tip', { reason })
    },
  }
}

export type AudioOutput = ReturnType<typeof createAudioOutput>
