import { reactive, readonly } from 'vue'
import { classifySensitiveInput } from '@/core/guard/classify-sensitive-input'
import { reportSensitiveInputHit } from '@/core/guard/report-sensitive-input-hit'
import { forgetWith } from '@/core/session/forgetting'
import { isEditableTarget } from '@/shell/navigation/editable-targets'

interface HeldText {
  text: string
  /** Sends the text as the last attempt would have. */
  send: () => unknown
  /** The user has seen the emergency contact: the same text goes out when it is sent again. */
  gateReleased: boolean
  contactPageVisited: boolean
}

export interface CrisisGateState {
  modalOpen: boolean
  pending: HeldText | null
}

/** Only on `proceed` does the caller send. */
export type GateAnswer = 'held' | 'proceed' | 'blocked'

const state = reactive<CrisisGateState>({ modalOpen: false, pending: null })
/** Passes once, because a held text's own `send` may come through the gate again. */
let bypass: string | null = null
// A held text would go out in the name of whoever acts by then.
forgetWith('persona', () => {
  Object.assign(state, { modalOpen: false, pending: null })
  bypass = null
})

/**
 * Every text for a character or a person passes here first. `isSendable` runs the caller's own check
 * for blocked words and shows its notice.
 */
export function gateOutgoingText(text: string, send: () => unknown, isSendable: () => boolean): GateAnswer {
  const words = text.trim()
  const held = state.pending?.text.trim() === words ? state.pending : null
  const checked = (): GateAnswer => (isSendable() ? 'proceed' : 'blocked')

  if (held?.gateReleased) {
    bypass = words
    state.modalOpen = false
    state.pending = null
    held.send()
    return 'held'
  }
  if (bypass === words) {
    bypass = null
    return checked()
  }
  const verdict = classifySensitiveInput([text], 'send')
  if (verdict === 'none') return 'proceed'
  reportSensitiveInputHit({ hitType: verdict, context: 'send', text })
  if (verdict === 'block') return checked()

  if (held) {
    held.send = send
  } else {
    blurTextField()
    state.pending = { text, send, gateReleased: false, contactPageVisited: false }
  }
  state.modalOpen = true
  return 'held'
}

export function useCrisisGateState(): Readonly<CrisisGateState> {
  return readonly(state) as Readonly<CrisisGateState>
}

/** The held text stays held. */
export function closeCrisisModal(): void {
  state.modalOpen = false
}

export function markCrisisContactPageVisited(): void {
  if (state.pending) state.pending.contactPageVisited = true
}

/** When the contact's page is left. */
export function releaseCrisisGate(): void {
  if (!state.pending?.contactPageVisited) return
  state.pending.gateReleased = true
  state.modalOpen = false
}

function blurTextField(): void {
  const field = document.activeElement
  if (field instanceof HTMLElement && isEditableTarget(field)) field.blur()
}
