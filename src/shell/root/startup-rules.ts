/*
 * Holds the startup decisions as pure functions of their inputs, without reactive state, so
 * use-activation can call them again whenever an input changes. The result of the blocking check
 * goes into the route decision as isBlocking.
 */
import type { AppPhase } from './app-phase'

export interface StartupBlockingInputs {
  runtimeReady: boolean
  hasRenderableShell: boolean
  wsState: 'disconnected' | 'connecting' | 'connected' | 'reconnecting'
  hasConnectedOnce: boolean
  shellLoading: boolean
  waitingMaskProjection: boolean
}

/** Whether the phone still waits for its first home screen. A cached one is enough. */
export function isStartupBlocking(inputs: StartupBlockingInputs): boolean {
  // A phone that isn't ready doesn't count as blocking here; decideInitialRoute defers on the
  // phase by itself.
  if (!inputs.runtimeReady || inputs.hasRenderableShell) return false
  return (
    (inputs.wsState === 'disconnected' && !inputs.hasConnectedOnce) ||
    (inputs.shellLoading && inputs.wsState !== 'reconnecting') ||
    inputs.waitingMaskProjection
  )
}

export type SafeStartStatus = 'checking' | 'requested' | 'none'

export interface InitialRouteInputs {
  phase: AppPhase
  isBlocking: boolean
  isNativeShell: boolean
  safeStartStatus: SafeStartStatus
  hasPendingNotificationNavigation: boolean
  hasPostOnboardingNavigation: boolean
  onHomeScreen: boolean
  hadSessionAtStartup: boolean
}

/** A warm start with nothing pending opens the conversations; everything else begins at home. */
export function decideInitialRoute(inputs: InitialRouteInputs): 'defer' | 'home' | 'wechat-list' {
  const checking = inputs.isNativeShell && inputs.safeStartStatus === 'checking'
  // This comes before the reasons for home, because use-activation takes home as final, while
  // defer lets it ask again.
  if (inputs.phase !== 'ready' || inputs.isBlocking || checking) return 'defer'
  // One reason is enough: a fresh login, with hadSessionAtStartup false, goes home even if nothing
  // is pending.
  const home =
    inputs.safeStartStatus === 'requested' ||
    inputs.hasPendingNotificationNavigation ||
    inputs.hasPostOnboardingNavigation ||
    !inputs.onHomeScreen ||
    !inputs.hadSessionAtStartup
  return home ? 'home' : 'wechat-list'
}
