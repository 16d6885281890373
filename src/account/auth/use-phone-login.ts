/*
 * Runs the phone log-in in two steps, 'phone' and 'code'. `requestCode` checks the number, asks
 * the server for a code and starts the resend countdown; `verifyCode` sends number and code and
 * hands the session to `onLoggedIn`. A watcher calls `verifyCode` once six digits are in. `busy`
 * keeps requests apart, and `sent` together with the countdown decides whether going back to the
 * same number needs a new code.
 */
import { nextTick, ref, watch } from 'vue'
import { startPhoneLogin, verifyPhoneLogin } from '@/account/data/auth-api'
import type { AuthSession } from '@/platform/auth-session'
import { getOrCreateDeviceId } from '@/platform/client-ids'
import { phoneLoginErrorText } from './auth-error-texts'
import { finishLogIn } from './finish-log-in'
import { isMainlandMobile, normalizeCodeInput, normalizePhoneInput } from './phone-digits'
import { useCountdown } from './use-countdown'
import { useLogInRequest } from './use-log-in-request'
import { usePassingMessages } from './use-passing-messages'

const RESEND_SECONDS = 60

interface PhoneLoginOptions {
  onLoggedIn: (session: AuthSession) => void
  focusCode: () => void
}

/** Log-in, or first registration, by a code sent to a mobile number. */
export function usePhoneLogin({ onLoggedIn, focusCode }: PhoneLoginOptions) {
  const step = ref<'phone' | 'code'>('phone')
  const phone = ref('')
  const code = ref('')
  const request = useLogInRequest()
  const { busy, error, info, devCode, clearMessages, run } = request
  const resend = useCountdown()
  // The last full code that the watcher sent; it keeps the watcher from sending the same digits
  // twice in a row.
  let submittedByItself = ''
  /** Where the last code went, and what a development server told of it. */
  let sent = { to: '', devCode: '' }
  usePassingMessages(error, info)

  async function requestCode(): Promise<void> {
    if (busy.value) return
    clearMessages()
    submittedByItself = ''
    phone.value = normalizePhoneInput(phone.value)
    if (!isMainlandMobile(phone.value)) {
      error.value = '请输入正确的手机号'
      return
    }
    // With 40 seconds left, the same number goes straight to the code step without a request;
    // another valid number asks the server.
    if (phone.value === sent.to && resend.seconds.value > 0) {
      step.value = 'code' // that code still counts, and there is no other one yet
      devCode.value = sent.devCode
      return focusCodeAgain()
    }
    await run({
      about: { surface: 'native', method: 'phone', phase: 'code_request' },
      errorText: phoneLoginErrorText,
      work: async () => {
        const answer = await startPhoneLogin({ phone: phone.value, deviceId: getOrCreateDeviceId() })
        step.value = 'code'
        code.value = ''
        info.value = '验证码发送成功'
        devCode.value = answer.devCode ?? ''
        sent = { to: phone.value, devCode: devCode.value }
        // Reached only after a success, so a refused request can be repeated without the wait.
        resend.start(RESEND_SECONDS)
      },
    })
    // After a refused first request `step` is still 'phone', and no focus is moved.
    await focusCodeAgain()
  }

  function resendCode(): void {
    if (resend.seconds.value === 0) void requestCode()
  }

  async function verifyCode(): Promise<void> {
    if (busy.value) return
    clearMessages()
    const typed = { phone: normalizePhoneInput(phone.value), code: code.value.trim() }
    if (!isMainlandMobile(typed.phone)) {
      step.value = 'phone'
      error.value = '请重新输入手机号'
      return
    }
    if (!/^\d{6}$/.test(typed.code)) {
      error.value = '请输入 6 位验证码'
      focusCode()
      return
    }
    await run({
      about: { surface: 'native', method: 'phone', phase: 'code_verify' },
      errorText: phoneLoginErrorText,
      work: async () => {
        const answer = await verifyPhoneLogin({ ...typed, deviceId: getOrCreateDeviceId() })
        onLoggedIn(finishLogIn(answer))
      },
    })
    // `run` doesn't pass on a failure of `work`; it leaves its text in `error`. After a success
    // the focus isn't touched.
    if (error.value) await focusCodeAgain()
  }

  /** The field lost its focus while it was switched off. */
  async function focusCodeAgain(): Promise<void> {
    await nextTick()
    if (step.value === 'code') focusCode()
  }

  // A full code needs no tap. One that was refused isn't sent again by itself.
  watch(code, (value) => {
    const digits = normalizeCodeInput(value)
    // After 123456 was refused, deleting one digit clears the memory, so typing it again sends
    // 123456 once more.
    if (digits.length < 6) submittedByItself = ''
    if (step.value !== 'code' || digits.length < 6 || busy.value || digits === submittedByItself) return
    submittedByItself = digits
    void verifyCode()
  })

  function changePhone(): void {
    if (busy.value) return
    step.value = 'phone'
    code.value = ''
    // `sent` survives, so returning with the same number before the countdown ends needs no new
    // code.
    submittedByItself = ''
    clearMessages()
  }

  function clearPhone(): void {
    if (busy.value) return
    phone.value = code.value = ''
    clearMessages()
  }

  return {
    ...request,
    step,
    phone,
    code,
    resendSeconds: resend.seconds,
    requestCode,
    resendCode,
    verifyCode,
    changePhone,
    clearPhone,
  }
}
