/*
 * Holds the state of the real-name page and sends its form. `phase` steers everything: `submit`
 * moves from `form` to `verifying`, and `takeAnswer` goes on to `success` or throws, which brings
 * the form back with an error. A watcher on the account record switches to `readonly` when the
 * user turns out to be verified already.
 */
import { reactive, readonly, ref, watch } from 'vue'
import { errorCode } from '@/account/auth/auth-error-texts'
import { errorSentence } from '@/core/error-sentence'
import { refreshMe, useMe } from '@/core/root/session-lifecycle'
import { getSessionUserId } from '@/core/session/access'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import { verifyRealName } from './real-name-api'
import { DEFAULT_CERT_TYPE, NAME_MESSAGE, normalizeCertType, validateRealNameInput } from './real-name-rules'
import { SESSION_GONE_TEXT } from './use-account-request'

type Phase = 'form' | 'verifying' | 'success' | 'readonly'

export function useRealNameVerification(onVerified: () => unknown) {
  const { user } = useMe()
  const phase = ref<Phase>('form')
  const certType = ref(DEFAULT_CERT_TYPE)
  const form = reactive({ realName: '', idNumber: '' })
  const errors = reactive({ name: '', id: '', general: '' })

  /** Somebody verified elsewhere has nothing to fill in here. */
  function followRecord(): void {
    if (!user.value?.realNameVerified) return
    phase.value = 'readonly'
    certType.value = normalizeCertType(user.value.realNameCertType) ?? certType.value
  }
  watch(
    () => user.value?.realNameVerified,
    () => {
      // Left alone while `verifying` and after `success`: `takeAnswer` itself updates the watched
      // record, and the success view would otherwise give way to `readonly`.
      if (phase.value === 'form' || phase.value === 'readonly') followRecord()
    },
    { immediate: true },
  )
  watch(
    () => form.realName,
    () => (errors.name = errors.general = ''),
  )
  watch(
    () => form.idNumber,
    () => (errors.id = errors.general = ''),
  )

  async function submit(): Promise<void> {
    if (phase.value !== 'form') return
    Object.assign(errors, { name: '', id: '', general: '' })
    const check = validateRealNameInput(form)
    if (!check.ok) {
      // The check returns only a message, so comparing it with `NAME_MESSAGE` tells which field it
      // belongs to; any other message goes under the number.
      errors[check.message === NAME_MESSAGE ? 'name' : 'id'] = check.message
      return
    }
    phase.value = 'verifying'
    try {
      // `takeAnswer` is inside the `try` because it throws on a lost session or an unverified
      // answer, and both must end in the form with an error.
      takeAnswer(await verifyRealName({ certType: certType.value, ...form }))
    } catch (failure) {
      phase.value = 'form'
      if (errorCode(failure) === 'real_name_already_verified') {
        // The server knows more than the local record, so that is fetched anew. If it still says
        // unverified, the code falls through and shows the error.
        await refreshMe()
        followRecord()
        if (user.value?.realNameVerified) return
      }
      errors.general = errorSentence(failure, '提交失败，请稍后重试')
      return
    }
    // Outside the `try`, so a failure in the callback isn't reported as a failed submission and
    // `success` stands.
    await onVerified()
  }

  function takeAnswer(answer: { user?: unknown }): void {
    const userId = getSessionUserId()
    if (!userId) throw new Error(SESSION_GONE_TEXT)
    const applied = applyMeFromLoginResponse(answer, userId)
    if (!applied?.realNameVerified) throw new Error('认证结果异常，请稍后重试')
    certType.value = normalizeCertType(applied.realNameCertType) ?? certType.value
    // Name and number aren't kept in memory once they have been accepted.
    form.realName = form.idNumber = ''
    phase.value = 'success'
  }

  return { phase: readonly(phase), certType: readonly(certType), form, errors, submit }
}
