/*
 * Holds the state of the lock screen's PIN form and its sign-out. Opening the form first compares
 * the lock with the server, and submitting sends the PIN to end the mode. The flags keep a second
 * submit or a sign-out from starting while a PIN is being checked.
 */
import { ref, watch } from 'vue'
import { BRIEF_MS } from '@/account/refresh-me-briefly'
import { isValidYouthPin, YOUTH_PIN_INVALID_TEXT } from '@/account/data/youth-rules'
import { logoutCurrentSession } from '@/core/root/session-lifecycle'
import { within } from '@/platform/within'
import { youthModeErrorText } from './youth-mode-error-text'
import { disableYouthMode, reconcileYouthLockWithServer } from './youth-mode-requests'

/** The two ways out of the lock: the guardian's PIN, or signing out. */
export function useYouthLockPin() {
  const showPinForm = ref(false)
  const pin = ref('')
  const opening = ref(false)
  const submitting = ref(false)
  const loggingOut = ref(false)
  const error = ref('')

  // Watches the flag rather than relying on closePinForm, so the PIN is also cleared when the flag
  // is set directly.
  watch(showPinForm, (open) => {
    if (!open) pin.value = ''
  })

  async function openPinForm(): Promise<void> {
    // Another device may have ended the mode; then no PIN is needed.
    opening.value = true
    // Only a true result skips the form; otherwise the guardian can go on to type the PIN.
    const isFree = await within(reconcileYouthLockWithServer(), BRIEF_MS, false)
    opening.value = false
    if (isFree) return
    error.value = ''
    showPinForm.value = true
  }

  function closePinForm(): void {
    showPinForm.value = false
    error.value = ''
  }

  async function submitPin(): Promise<void> {
    if (submitting.value) return
    if (!isValidYouthPin(pin.value)) {
      error.value = YOUTH_PIN_INVALID_TEXT
      return
    }
    submitting.value = true
    error.value = ''
    const { ok, error: code, status } = await disableYouthMode(pin.value.trim())
    // On failure the form stays open with the PIN in it, so it can be corrected.
    if (ok) closePinForm()
    else error.value = youthModeErrorText(code, status)
    submitting.value = false
  }

  async function logOut(): Promise<void> {
    if (loggingOut.value || submitting.value) return
    loggingOut.value = true
    error.value = ''
    // Cleared on failure too, so signing out can be tried again.
    await logoutCurrentSession().finally(() => (loggingOut.value = false))
  }

  return {
    showPinForm,
    pin,
    opening,
    submitting,
    loggingOut,
    error,
    openPinForm,
    closePinForm,
    submitPin,
    logOut,
  }
}
