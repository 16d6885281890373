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
export function restoreMe(): Promise<void> {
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

/** Keeps the me record in step with the session, and offers a way on when that takes too long. */
export function useMeRestore() {
  const slow = ref(false)
  const retrying = ref(false)
  const loggingOut = ref(false)
  let slowTimer: ReturnType<typeof setTimeout> | undefined
  let recheckTimer: ReturnType<typeof setTimeout> | undefined
  const quietly = () => void restoreMe().catch(() => undefined)

  watch(sessionUserId, quietly, { immediate: true })
  watch(
    [sessionUserId, () => meUser.value?.id],
    () => {
      clearTimeout(recheckTimer)
      if (isMissing()) recheckTimer = setTimeout(quietly, RECHECK_MS)
    },
    { immediate: true },
  )
  watch(
    appPhase,
    (phase) => {
      clearTimeout(slowTimer)
      slow.value = false
      retrying.value = false
      if (phase !== 'restoring_me') return
      slowTimer = setTimeout(() => {
        slow.value = appPhase.value === 'restoring_me'
      }, SLOW_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => {
    clearTimeout(slowTimer)
    clearTimeout(recheckTimer)
  })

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
