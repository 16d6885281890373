/*
 * Holds the state of the contact form and saves it. A save passes the session check, then the
 * input rules, then the request, and counts as done only when the user record says that a contact
 * is configured. Until then the typed text stays in the form.
 */
import { reactive, ref, watch } from 'vue'
import { saveEmergencyContact } from '@/account/data/emergency-contact-api'
import { errorSentence } from '@/core/error-sentence'
import { refreshMe, useMe } from '@/core/root/session-lifecycle'
import { getSessionUserId } from '@/core/session/access'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import { validateEmergencyContactInput, type EmergencyContactRelationship } from './emergency-contact-rules'

/** Always starts empty: the phone only knows the stored contact masked. */
export function useEmergencyContactForm(onSaved: (isFirst: boolean) => void) {
  const { user } = useMe()
  const form = reactive({ name: '', phone: '', relationship: null as EmergencyContactRelationship | null })
  const errors = reactive({ name: '', phone: '', general: '' })
  const saving = ref(false)

  watch(
    () => form.name,
    () => (errors.name = errors.general = ''),
  )
  watch(
    () => form.phone,
    () => (errors.phone = errors.general = ''),
  )

  async function save(): Promise<void> {
    if (saving.value) return
    Object.assign(errors, { name: '', phone: '', general: '' })
    if (!getSessionUserId()) {
      errors.general = '会话已失效，请重新登录'
      return
    }
    const check = validateEmergencyContactInput(form)
    if (!check.ok) {
      // The wording picks the field: a message containing 姓名 goes under the name, any other under
      // the phone. New name messages must keep that word.
      errors[check.message.includes('姓名') ? 'name' : 'phone'] = check.message
      return
    }
    // Read before the request, since applying the answer can set the flag and a first contact
    // would no longer look like one.
    const isFirst = !user.value?.emergencyContactConfigured
    saving.value = true
    try {
      const answer = await saveEmergencyContact(form)
      const applied = applyMeFromLoginResponse(answer, getSessionUserId() ?? '')
      // The record is fetched again only when the answer itself doesn't confirm the contact.
      if (!applied?.emergencyContactConfigured && !(await refreshMe())?.emergencyContactConfigured) {
        // Caught just below, so it shows up as the general error.
        throw new Error('保存结果异常，请稍后重试')
      }
      form.name = form.phone = ''
      onSaved(isFirst)
    } catch (failure) {
      errors.general = errorSentence(failure, '保存失败，请稍后重试')
    } finally {
      saving.value = false
    }
  }

  return { form, errors, saving, save }
}
