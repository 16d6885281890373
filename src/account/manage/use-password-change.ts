/*
 * Holds the form for setting a first password or changing an existing one. begin picks the mode
 * and empties the form; submitting sends a request only when problem finds nothing to say. Success
 * marks the form as done and wipes the typed passwords.
 */
import { ref } from 'vue'
import { changePassword } from '@/account/data/auth-api'
import { refreshMeBriefly } from '@/account/refresh-me-briefly'
import { accountPasswordErrorText } from './account-error-texts'
import { useAccountRequest } from './use-account-request'

type PasswordMode = 'set' | 'change'

/** What is typed counts as typed: blanks may belong to a password. */
export function usePasswordChange() {
  const { busy, error, run } = useAccountRequest(accountPasswordErrorText)
  const mode = ref<PasswordMode>('set')
  const isDone = ref(false)
  const current = ref('')
  const next = ref('')
  const repeated = ref('')

  // Leaves mode and isDone alone, so the success still shows after the fields are wiped.
  function forget(): void {
    current.value = next.value = repeated.value = error.value = ''
  }

  function begin(hasPassword: boolean): void {
    forget()
    mode.value = hasPassword ? 'change' : 'set'
    isDone.value = false
  }

  // The first problem found is the one shown. Without an existing password the current one is
  // neither asked for nor compared.
  function problem(): string {
    const changes = mode.value === 'change'
    if (changes && !current.value) return '请输入当前密码'
    if (next.value.length < 8) return '新密码至少 8 位'
    if (next.value !== repeated.value) return '两次输入的新密码不一致'
    return changes && next.value === current.value ? '新密码不能与当前密码相同' : ''
  }

  const submitPasswordChange = (): Promise<void> =>
    run({
      problem,
      async work(token) {
        // When a first password is set, the field is left out instead of being sent empty.
        const proof = mode.value === 'change' ? { currentPassword: current.value } : {}
        await changePassword({ ...proof, newPassword: next.value }, token)
        await refreshMeBriefly()
        isDone.value = true
        forget()
      },
    })

  return { busy, error, mode, isDone, current, next, repeated, begin, forget, submitPasswordChange }
}
