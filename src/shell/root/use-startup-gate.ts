/*
 * Runs three timers while activation is loading and no app surface has been presented: 140 ms to
 * the dots, 5 s to the general limit, 12 s to the limit of the Android shell. The limits work
 * through timedOut and the activation's recordedError, from which shownError decides what the user
 * gets to see. A retry clears both and projects the mask again.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { useShell } from '@/core/root/shell-profile'
import { useWs } from '@/core/root/session-lifecycle'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { detectPlatformRuntime } from '@/platform/bridge'
import {
  getCachedDeviceSnapshot,
  msSincePageLoad,
  notifyStartupMilestone,
  trackAndroidBlockingErrorShown,
} from '@/platform/startup-recovery'
import { appPhase } from './app-phase'
import {
  personaContext,
  reportShellLoadFailed,
  reportShellStartupTimeout,
  ShellErrorCode,
} from './startup-errors'
import type { Activation } from './use-activation'

const TIMEOUT_MS = 5000
const ANDROID_TIMEOUT_MS = 12_000
const DOTS_MS = 140

/** While the phone isn't usable yet: the loading layer, its time limits, the error with its code, the retry. */
export function useStartupGate(activation: Activation) {
  const { nativeShell, platform } = detectPlatformRuntime()
  const androidShell = nativeShell && platform === 'android'
  const { recordedError, appActivationLoading, hasPresentedAppSurface, initialRouteReady } = activation
  const timedOut = ref(false)
  const dotsVisible = ref(false)
  const loadingVisible = computed(() => appActivationLoading.value && !hasPresentedAppSurface.value)

  const shownError = computed(() => {
    const code = recordedError.value
    if (!code || !loadingVisible.value || (nativeShell && platform === 'ios')) return null
    // A code other than STARTUP_TIMEOUT is held back until the limit has passed: recorded after 1
    // s, it shows at 5 s if the phone is still loading. If loading ends before that, nobody sees
    // it.
    return code === ShellErrorCode.STARTUP_TIMEOUT || timedOut.value ? code : null
  })

  const situation = () => ({
    phase: appPhase.value,
    wsState: useWs().state.value,
    initialRouteReady: initialRouteReady.value,
  })

  async function reportTimeout(): Promise<void> {
    const report = { ...situation(), startupPhase: 'runtime' }
    notifyStartupMilestone('web_startup_timeout', report)
    const { characterId, virtualAccountId } = useEffectiveMask()
    // Collected before the wait for the snapshot, so that the report tells the state at the
    // timeout and not a later one.
    const details = {
      ...report,
      shellLoading: useShell().loading.value,
      existingErrorCode: recordedError.value,
      activeMaskCharacterId: characterId.value,
      virtualAccountId: virtualAccountId.value,
    }
    const snapshot = await getCachedDeviceSnapshot().catch(() => ({}))
    // A snapshot that failed adds nothing but doesn't stop the report. Where both have a key, the
    // details win, being spread last.
    reportShellStartupTimeout({ ...snapshot, ...details })
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  function armTimeout(): void {
    // Both the watch and a retry arm this timer; clearing it first leaves one running.
    clearTimeout(timer)
    timer = setTimeout(() => {
      if (!loadingVisible.value || timedOut.value) return
      timedOut.value = true
      // In a native shell the general limit records no code of its own; on Android the 12 s timer
      // does that. An error that is already recorded is kept, since it says more than a timeout.
      if (!nativeShell) recordedError.value ??= ShellErrorCode.STARTUP_TIMEOUT
      void reportTimeout()
    }, TIMEOUT_MS)
  }

  let dotsTimer: ReturnType<typeof setTimeout> | undefined
  watch(
    loadingVisible,
    (visible) => {
      clearTimeout(dotsTimer)
      clearTimeout(timer)
      dotsVisible.value = false
      if (!visible) return
      armTimeout()
      // Loading that ends within 140 ms shows no dots, as the next run of the watch clears the
      // timer.
      dotsTimer = setTimeout(() => {
        dotsVisible.value = true
      }, DOTS_MS)
    },
    { immediate: true },
  )

  let androidTimer: ReturnType<typeof setTimeout> | undefined
  watch(
    [loadingVisible, shownError],
    ([visible, error]) => {
      clearTimeout(androidTimer)
      // An error that is already shown makes this limit needless. Since shownError is watched too,
      // a retry that clears it starts the 12 s anew.
      if (!androidShell || !visible || error) return
      androidTimer = setTimeout(() => {
        recordedError.value ??= ShellErrorCode.STARTUP_TIMEOUT
        trackAndroidBlockingErrorShown({
          ...situation(),
          shellLoading: useShell().loading.value,
          errorCode: recordedError.value,
          msSinceJsStart: msSincePageLoad(),
        })
      }, ANDROID_TIMEOUT_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => [timer, dotsTimer, androidTimer].forEach(clearTimeout))

  /** Tries again; the time limit runs anew, so that a second failure shows its code too. */
  function retryShellLoad(): void {
    const id = activation.maskId.value
    if (!id) {
      recordedError.value = ShellErrorCode.ACTIVE_MASK_MISSING
      reportShellLoadFailed({
        ...personaContext('', 'retry_missing_mask'),
        errorCode: ShellErrorCode.ACTIVE_MASK_MISSING,
      })
      return
    }
    // Reset before the new attempt, or an error from it would show at once instead of after the
    // limit. The timer is armed by hand because loadingVisible may stay true through a retry, and
    // then its watch doesn't run.
    timedOut.value = false
    recordedError.value = null
    armTimeout()
    useWs().wake()
    void activation.projectMask(id, 'retry')
  }

  return { loadingVisible, dotsVisible, shownError, retryShellLoad }
}
