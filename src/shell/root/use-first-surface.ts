/*
 * Probes the screen until something presentable stands there, then reports it once as a milestone
 * and a tracking event and stops the forwarding of fatal errors. A change of phase, session user
 * or surface replaces the running probe with a new one. A timeout is reported at most once and
 * doesn't end the matter: a surface that comes later still counts.
 */
import { nextTick, onScopeDispose, ref, watch, type Ref } from 'vue'
import { sessionUserId } from '@/core/session/access'
import {
  isPresentableSurface,
  watchForPresentableSurface,
  type SurfaceWatch,
} from '@/platform/startup/surface-probe'
import {
  msSincePageLoad,
  notifyStartupMilestone,
  stopFatalErrorForwarding,
  trackFirstSurfacePresented,
  trackFirstSurfaceProbeTimeout,
  trackRecoverySucceeded,
} from '@/platform/startup-recovery'
import { currentRoute } from '@/shell/navigation/route-stack'
import { appPhase } from './app-phase'
import type { Activation } from './use-activation'

interface SurfaceReport {
  attempts: number
  waitedMs: number
}

/** Tells the phone, once a page, when something that a person can see or use stands on the screen. */
export function useFirstSurface(
  beforePhone: Readonly<Ref<HTMLElement | null>>,
  phone: () => HTMLElement | null,
  { hasPresentedAppSurface, safeStartStatus }: Activation,
  hadSessionAtStartup: boolean,
): void {
  const presented = ref(false)
  let timeoutReported = false
  let probe: SurfaceWatch | undefined

  const place = () => ({
    phase: appPhase.value,
    appId: currentRoute.value.appId ?? null,
    pageName: currentRoute.value.pageName ?? null,
  })
  const payload = ({ attempts, waitedMs }: SurfaceReport) => ({
    ...place(),
    safeStartStatus: safeStartStatus.value,
    hadSessionAtStartup,
    probeAttempts: attempts,
    probeWaitedMs: waitedMs,
    msSinceJsStart: msSincePageLoad(),
  })

  function onPresented(report: SurfaceReport): void {
    if (presented.value) return
    presented.value = true
    notifyStartupMilestone('first_surface_presented', payload(report))
    trackFirstSurfacePresented(payload(report))
    stopFatalErrorForwarding()
  }
  // The phone may say only afterwards that this start follows a crash.
  watch([presented, safeStartStatus], ([isPresented, status]) => {
    // Both sources are watched because either may come last: a surface presented first and a
    // status that turns 'requested' afterwards still count as a recovery.
    if (isPresented && status === 'requested') trackRecoverySucceeded(place())
  })

  function onTimeout(report: SurfaceReport): void {
    if (timeoutReported || presented.value) return
    timeoutReported = true
    trackFirstSurfaceProbeTimeout(payload(report))
  }

  // While beforePhone holds an element, that element alone is judged. The phone's own element
  // counts only after hasPresentedAppSurface is true.
  const isShown = () =>
    beforePhone.value
      ? isPresentableSurface(beforePhone.value)
      : hasPresentedAppSurface.value && isPresentableSurface(phone())

  watch(
    [appPhase, sessionUserId, hasPresentedAppSurface, beforePhone, phone],
    async () => {
      // Waits for Vue to patch the DOM, so that the probe looks at the elements of the new state.
      // The former probe may succeed meanwhile, hence the check of presented after the wait.
      await nextTick()
      if (presented.value) return
      probe?.cancel()
      probe = watchForPresentableSurface(isShown, onPresented, { onTimeout })
    },
    { immediate: true },
  )
  onScopeDispose(() => probe?.cancel())
}
