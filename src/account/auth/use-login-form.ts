/*
 * Drives the log-in form for both modes. A submit checks the fields of the chosen mode, passes the
 * consent gate and then starts one request, whose outcome lands in the `busy`, `error` and `info`
 * refs. The e-mail way takes two rounds: the first has a code sent and moves `step` to 'verify',
 * the second checks the code. A successful log-in goes through `finishLogIn` and then to
 * `onLoggedIn`.
 */
import { ref } from 'vue'
import { loginWithPassword, startEmailLogin, verifyEmailLogin } from '@/account/data/auth-api'
import { clientSurface } from '@/platform/api-origin'
import type { AuthSession } from '@/platform/auth-session'
import { getOrCreateDeviceId } from '@/platform/client-ids'
import { emailLoginErrorText, passwordLoginErrorText } from './auth-error-texts'
import { finishLogIn } from './finish-log-in'
import { useConsentGate } from './use-consent-gate'
import { useLogInRequest } from './use-log-in-request'

export type LoginMode = 'email' | 'password'

/** Log-in by a code sent to an e-mail address, or by a name and password. */
export function useLoginForm(initialMode: LoginMode, onLoggedIn: (session: AuthSession) => void) {
  const surface = clientSurface()
  const mode = ref(initialMode)
  const step = ref<'enter' | 'verify'>('enter')
  const email = ref('')
  const code = ref('')
  const identifier = ref('')
  const password = ref('')
  const request = useLogInRequest()
  // Only the native surface asks for agreement here; elsewhere `withConsent` runs the action at
  // once.
  const consent = useConsentGate(() => surface === 'native')
  const { busy, error, info, devCode, clearMessages, run } = request

  function submit(): void {
    // `run` doesn't refuse a second call by itself, so a double tap has to stop here.
    if (busy.value) return
    clearMessages()
    if (mode.value === 'email') submitEmail()
    else submitPassword()
  }

  function submitEmail(): void {
    const address = email.value.trim().toLowerCase()
    if (!address) error.value = '请输入邮箱'
    else if (step.value === 'verify' && !code.value.trim()) error.value = '请输入验证码'
    else consent.withConsent(() => (step.value === 'enter' ? requestCode(address) : verifyCode(address)))
  }

  const requestCode = (address: string) =>
    run({
      about: { surface, method: 'email', phase: 'code_request' },
      errorText: emailLoginErrorText,
      work: async () => {
        const answer = await startEmailLogin({ email: address })
        // Set only after the server accepted the request, so a refusal leaves the user at the
        // address.
        step.value = 'verify'
        info.value = '验证码已发送，请前往邮箱查收'
        devCode.value = answer.devCode ?? ''
      },
    })

  const verifyCode = (address: string) =>
    run({
      about: { surface, method: 'email', phase: 'code_verify' },
      errorText: emailLoginErrorText,
      work: async () => {
        const typed = { email: address, code: code.value.trim(), deviceId: getOrCreateDeviceId() }
        // Still inside `work`, so an error thrown while the session is finished is shown and
        // tracked like a refusal.
        onLoggedIn(finishLogIn(await verifyEmailLogin(typed)))
      },
    })

  function submitPassword(): void {
    // " Anna " is sent as "anna", while the password goes out exactly as typed.
    const name = identifier.value.trim().toLowerCase()
    if (!name) error.value = '请输入用户名或邮箱'
    else if (!password.value) error.value = '请输入密码'
    else consent.withConsent(() => checkPassword(name))
  }

  const checkPassword = (name: string) =>
    run({
      about: { surface, method: 'password' },
      errorText: passwordLoginErrorText,
      work: async () => {
        const typed = { identifier: name, password: password.value, deviceId: getOrCreateDeviceId() }
        onLoggedIn(finishLogIn(await loginWithPassword(typed)))
      },
    })

  function changeEmail(): void {
    if (busy.value) return
    step.value = 'enter'
    code.value = ''
    clearMessages()
  }

  function switchMode(next: LoginMode): void {
    if (busy.value) return
    // `step` is kept: whoever leaves at 'verify' and comes back to e-mail finds the code step
    // again.
    mode.value = next
    clearMessages()
  }

  return {
    ...request,
    ...consent,
    surface,
    mode,
    step,
    email,
    code,
    identifier,
    password,
    submit,
    changeEmail,
    switchMode,
  }
}
