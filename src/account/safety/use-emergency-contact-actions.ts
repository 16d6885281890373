/*
 * Opens the emergency contact page that suits the user, or dials the stored contact. The user
 * record decides between viewing and editing, while the number to dial is fetched at the moment of
 * the call. Failures while dialling end in a toast and false, so callers needn't catch them.
 */
import { closeCrisisModal } from '@/account/data/crisis-gate'
import { dialPhoneNumber, fetchEmergencyContactDialPhone } from '@/account/data/emergency-contact-api'
import { errorSentence } from '@/core/error-sentence'
import { useMe } from '@/core/root/session-lifecycle'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

export function useEmergencyContactActions() {
  const { user } = useMe()
  const { navigate } = useShellNavigation()

  /** From the crisis sheet, the page that opens lets the held text go when it is left. */
  function goEmergencyContact(fromCrisisGate = true): void {
    if (fromCrisisGate) closeCrisisModal()
    // Without a loaded user the flag is undefined, and the edit page opens.
    const page = user.value?.emergencyContactConfigured ? 'EmergencyContact' : 'EmergencyContactEdit'
    navigate('settings', page, fromCrisisGate ? { fromCrisisGate: true } : {})
  }

  /** True when the dialler opened. */
  async function dialEmergencyContact(): Promise<boolean> {
    try {
      const { phone } = await fetchEmergencyContactDialPhone()
      if (dialPhoneNumber(phone)) return true
      // Reached when a number came back but the dialler refused it; a failed request goes to the
      // catch and has its own wording.
      showCwGlobalToast('无法拨打电话')
    } catch (error) {
      showCwGlobalToast(errorSentence(error, '无法获取联系人电话'))
    }
    return false
  }

  return { goEmergencyContact, dialEmergencyContact }
}
