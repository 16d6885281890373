/*
 * Watches the app's phase together with the youth flag of the me record, logs changes of both, and
 * drives the gateway connection from the phase. A change of the flag alone only leaves a log
 * entry; pausing and resuming depend on the phase. The watcher also runs once at the start, so a
 * phone that starts locked is paused just like one that gets locked later.
 */
import { watch, type Ref } from 'vue'
import { meHasYouthMode } from '@/core/compliance/compliance-rules'
import { logYouthModeDiagnostic, type MeUser } from '@/platform/me-record'
import { notifyStartupMilestone } from '@/platform/startup-recovery'

interface YouthLockDeps {
  meUser: Readonly<Ref<MeUser | null>>
  hasAuthSession: () => boolean
  pauseGatewayConnection: () => void
  onUnlockFromYouthLock: () => Promise<void>
}

/** A locked phone is offline; once the guardian has freed it, it goes on from its home screen. */
export function watchYouthLockPhase(phase: Readonly<Ref<string>>, deps: YouthLockDeps): void {
  const { meUser, hasAuthSession, pauseGatewayConnection, onUnlockFromYouthLock } = deps

  function reportYouthLockPresented(fromPhase: 'initial' | 'transition', youthEnabled: boolean): void {
    notifyStartupMilestone('youth_mode_lock_presented', { fromPhase, youthEnabled })
    logYouthModeDiagnostic('lock_surface_presented', { fromPhase })
  }

  async function applyYouthPhaseTransition(from: string | undefined, to: string): Promise<void> {
    // Pausing needs no session. Going on needs one, and needs the step from the lock straight to
    // `ready`; leaving it for another phase calls nothing.
    if (to === 'youth_locked') pauseGatewayConnection()
    else if (from === 'youth_locked' && to === 'ready' && hasAuthSession()) await onUnlockFromYouthLock()
  }

  watch(
    [phase, () => meHasYouthMode(meUser.value)] as const,
    async ([to, youthEnabled], [from, wasEnabled]) => {
      // The immediate run has no old values, so `from` is undefined and nothing is logged as a
      // change.
      const isFirst = from === undefined
      if (!isFirst && youthEnabled !== wasEnabled) {
        logYouthModeDiagnostic('me_youth_flag_changed', { enabled: youthEnabled, phase: to })
      }
      // Without this, a change of the flag during the lock would report and pause a second time.
      if (to === from) return
      if (!isFirst) {
        const known = { hasSession: hasAuthSession(), hasMe: meUser.value !== null }
        logYouthModeDiagnostic('phase_changed', { from, to, youthEnabled, ...known })
      }
      if (to === 'youth_locked') reportYouthLockPresented(isFirst ? 'initial' : 'transition', youthEnabled)
      await applyYouthPhaseTransition(from, to)
    },
    { immediate: true },
  )
}
