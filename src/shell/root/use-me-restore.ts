import { onScopeDispose, ref, watch } from 'vue'
import { bootstrapMeIfNeeded, logoutCurrentSession } from '@/core/root/session-lifecycle'
import { sessionUserId } from '@/core/session/access'
import { hydrateMeFromStorage, meUser } from '@/platform/me-record'
import { appPhase } from './app-phase'

const SLOW_MS = 30_000
const RECHECK_MS = 3000

let running: Promise<void> | null = null

const isMissing = () => Boolean(sessionUserId.value) && meUser.value?.id !== sessionUserId.value

/** Brings back the session user's me record: from the device, else from the server. One run at a time. */
function restoreMe(): Promise<void> {
  if (!isMissing()) return Promise.resolve()
  running ??= restore().finally(() => {
    running = null
  })
  return running
}

async function restore(): Promise<void> {
  hydrateMeFromStorage(sessionUserId.value)
  if (isMissing()) await bootstrapMeIfNeeded()
}

/** Keeps the me record in step with the session, whatever the phone shows. */
export function useMeRestore(): void {
  const quietly = () => void restoreMe().catch(() => undefined)
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(sessionUserId, quietly, { immediate: true })
  watch(
    [sessionUserId, () => meUser.value?.id],
    () => {
      clearTimeout(timer)
      if (isMissing()) timer = setTimeout(quietly, RECHECK_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))
}

/** The ways on when the account takes long to come back. Lives as long as the layer that offers them. */
export function useSlowRestore() {
  const slow = ref(false)
  const retrying = ref(false)
  const loggingOut = ref(false)
  const timer = setTimeout(() => (slow.value = true), SLOW_MS)
  onScopeDispose(() => clearTimeout(timer))

  async function retry(): Promise<void> {
    if (retrying.value || loggingOut.value) return
    retrying.value = true
    await restoreMe().catch(() => undefined)
    retrying.value = false
    if (appPhase.value === 'restoring_me') slow.value = true
  }

  async function logOut(): Promise<void> {
    if (loggingOut.value) return
    loggingOut.value = true
    await logoutCurrentSession()
    loggingOut.value = false
  }

  return { slow, retrying, loggingOut, retry, logOut }
}
