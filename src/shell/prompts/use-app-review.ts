/*
 * Starts the waiting time for a rating and runs the rating prompt once the user rests on the home
 * screen. Arriving there sets a two-second timer, then waits for an idle moment, then asks;
 * leaving, another user or the end of the scope cancels what is still pending. Apart from that,
 * changes of the loaded message lists go to the tally.
 */
import { onScopeDispose, watch } from 'vue'
import { syncAppReviewTally } from '@/core/engagement/review-tally'
import { mirrors } from '@/core/root/mirrors'
import { sessionUserId } from '@/core/session/access'
import { currentRoute } from '@/shell/navigation/route-stack'
import { appPhase } from '../root/app-phase'
import { noteFirstSeen, runAppReviewPrompt, type AppReviewContext } from './app-review-prompt'

const PAUSE_MS = 2000
const IDLE_LIMIT_MS = 3000

/** Counts what the user gets to read, and finds a quiet moment on the home screen to ask for a rating. */
export function useAppReview(): void {
  const contextNow = (): AppReviewContext => ({
    userId: sessionUserId.value,
    chatMessages: mirrors.chat.value.messages,
    meetMessages: mirrors.meet.value.messages as AppReviewContext['meetMessages'],
  })
  let timer: ReturnType<typeof setTimeout> | undefined
  let idle = 0

  function cancel(): void {
    clearTimeout(timer)
    if (idle) window.cancelIdleCallback(idle)
    idle = 0
  }

  function ask(): void {
    runAppReviewPrompt(contextNow()).catch((error: unknown) => console.debug('[cw-review]', error))
  }

  function schedule(): void {
    noteFirstSeen(sessionUserId.value)
    // One variable serves both timeouts, so cancel reaches whichever is pending.
    timer = setTimeout(() => {
      if (typeof window.requestIdleCallback !== 'function') timer = setTimeout(ask)
      else idle = window.requestIdleCallback(ask, { timeout: IDLE_LIMIT_MS })
    }, PAUSE_MS)
  }

  // Moving between other pages leaves the value at '', so nothing runs.
  watch(
    () => {
      const { appId, pageName } = currentRoute.value
      const isHome = !appId && pageName === 'HomeScreen'
      return appPhase.value === 'ready' && isHome ? sessionUserId.value : ''
    },
    (userId) => {
      cancel()
      if (userId) schedule()
    },
    { immediate: true },
  )
  // These getters aren't watched deeply: a list has to be replaced, not pushed to, for this to
  // run.
  watch([sessionUserId, () => mirrors.chat.value.messages, () => mirrors.meet.value.messages], () => {
    const { userId, chatMessages, meetMessages } = contextNow()
    if (userId) syncAppReviewTally(userId, chatMessages, meetMessages)
  })
  onScopeDispose(cancel)
}
