import type { TransitionDirection } from './route-stack'
import type { RouteEntry } from './route-entry'

/** When the browser never answers, going back works again after this long. */
const BACK_IN_FLIGHT_MS = 1200

/**
 * What a step back has left for the history event that answers it. The browser answers later, and the same event
 * also comes from the reader's own gestures.
 */
export const backTraversal = {
  inFlight: false,
  /** The reader has stepped back, and what lies above the page is being asked: to close the page takes one step less. */
  isAnswered: false,
  /** The transition that the caller of `goBack` asked for. */
  pendingPopTransition: null as TransitionDirection | null,
  /** A step back over several pages of one app. */
  pendingMultiBack: null as { from: string; to: string } | null,
  /** The stack has already changed; the next event only reports it. */
  suppressNextPopstate: false,
}

let releaseTimer: ReturnType<typeof setTimeout> | undefined

export function armBackInFlight(): void {
  clearTimeout(releaseTimer)
  backTraversal.inFlight = true
  releaseTimer = setTimeout(releaseBackInFlight, BACK_IN_FLIGHT_MS)
}

export function releaseBackInFlight(): void {
  clearTimeout(releaseTimer)
  backTraversal.inFlight = false
}

export function takePendingPopTransition(otherwise: TransitionDirection): TransitionDirection {
  const transition = backTraversal.pendingPopTransition ?? otherwise
  backTraversal.pendingPopTransition = null
  return transition
}

/** Leaving an app closes it; within an app the page slides away. */
export function popTransitionFor(
  top: RouteEntry | undefined,
  below: RouteEntry | undefined,
): 'app-close' | 'slide-backward' {
  return !top || !below?.appId || below.appId !== top.appId ? 'app-close' : 'slide-backward'
}
