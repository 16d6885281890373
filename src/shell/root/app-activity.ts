import { readonly, ref } from 'vue'
import { notifyAppResumed, useWs } from '@/core/root/session-lifecycle'
import { useAppLifecycle } from '@/platform/app-lifecycle'
import { authSession } from '@/platform/auth-session'
import { appPhase } from './app-phase'

const active = ref(typeof document === 'undefined' || !document.hidden)

/** Whether the app is in front of the user. */
export const appLifecycleActive = readonly(active)

interface ActivityHooks {
  /** The page only answers a link from a mail. */
  isLanding: boolean
  onResume: () => void
  onPause: () => void
}

/** Coming back wakes the line and refreshes what is shown; that needs a session, being back doesn't. */
export function useAppActivity({ isLanding, onResume, onPause }: ActivityHooks): void {
  useAppLifecycle({
    onResume() {
      active.value = true
      if (isLanding || !authSession.value || appPhase.value === 'youth_locked') return
      notifyAppResumed()
      useWs().wake()
      onResume()
    },
    onPause() {
      active.value = false
      onPause()
    },
  })
}
