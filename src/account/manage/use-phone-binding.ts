/*
 * Binds a phone number in two steps that share the purpose, the number and the proof. The first
 * has a code sent to the number; the second trades the typed code for a token and binds with that.
 * Both go through one useAccountRequest, so they can't overlap. begin resets everything and sets
 * the purpose.
 */
import { ref } from 'vue'
import {
  bindPhone,
  startPhoneChangeCode,
  verifyPhoneChangeCode,
  type PhoneChangePurpose,
} from '@/account/data/auth-api'
import { isMainlandMobile } from '@/account/auth/phone-digits'
import { refreshMe } from '@/core/root/session-lifecycle'
import { callOutcome } from '@/platform/call-outcome'
import { accountPhoneErrorText } from './account-error-texts'
import { useAccountRequest } from './use-account-request'

/** A number of one's own, proven by a code that is sent to it. */
export function usePhoneBinding(onBound: () => void) {
  const { busy, error, run } = useAccountRequest(accountPhoneErrorText)
  const purpose = ref<PhoneChangePurpose>('bind_phone')
  const phone = ref('')
  const code = ref('')
  const isCodeSent = ref(false)
  const info = ref('')
  /** The code itself, which only a development server tells. */
  const devCode = ref('')
  /** What the number was proven with. A code counts once, so it stays until the number is bound or refused. */
  let proof = ''

  function begin(next: PhoneChangePurpose): void {
    purpose.value = next
    phone.value = code.value = error.value = info.value = devCode.value = ''
    isCodeSent.value = false
    proof = ''
  }

  function startAccountPhoneCode(): Promise<void> {
    // Emptied before the check, so that the hint and code of an earlier sending don't stand beside
    // a new error.
    info.value = devCode.value = ''
    return run({
      problem: () => (isMainlandMobile(phone.value) ? '' : '请输入正确的手机号'),
      async work(token) {
        const answer = await startPhoneChangeCode({ purpose: purpose.value, phone: phone.value }, token)
        isCodeSent.value = true
        info.value = '验证码已发送'
        devCode.value = answer.devCode ?? ''
      },
    })
  }

  const confirmAccountPhoneCode = (): Promise<void> =>
    run({
      problem: () => (/^\d{6}$/.test(code.value) ? '' : '请输入 6 位验证码'),
      async work(token) {
        const asked = { purpose: purpose.value, phone: phone.value }
        // A kept proof skips the verification: after a 502 on binding, the next attempt goes
        // straight to bindPhone with the same token.
        proof ||= (await verifyPhoneChangeCode({ ...asked, code: code.value }, token)).verificationToken
        try {
          await bindPhone({ purpose: purpose.value, verificationToken: proof }, token)
        } catch (error) {
          // After a refusal the next attempt has to verify a code again; after any other failure
          // the proof stays. The error is thrown on so that run can show its text.
          if (callOutcome(error) === 'refused') proof = ''
          throw error
        }
        // The caller hears of the binding at once, without waiting for the refreshed user.
        onBound()
        void refreshMe()
      },
    })

  return {
    busy,
    error,
    purpose,
    phone,
    code,
    isCodeSent,
    info,
    devCode,
    begin,
    startAccountPhoneCode,
    confirmAccountPhoneCode,
  }
}
