/*
 * Brings a signed-in user's phone to its first usable page and tells the caller when loading is
 * over. The persona id drives it: a cached home screen is tried at once, and when the connection
 * stands the shell is loaded and the companions are told. Connection, load and persona state are
 * condensed into blocking, which the route decision waits for; initialRouteReady then ends the
 * loading state. Watchers and a timer start with the call, so it belongs in a setup scope, and
 * reset prepares the same instance for another user.
 */
import { computed, nextTick, onScopeDispose, ref, watch } from 'vue'
import { useConnectedOnce } from './use-connected-once'
import { isPetEnabled } from '@/apps/companions/pet/data/pet-state'
import { loadShell, useShell } from '@/core/root/shell-profile'
import { askAssistant, askPet } from '@/core/root/companions'
import { useWs } from '@/core/root/session-lifecycle'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { authSession } from '@/platform/auth-session'
import { detectPlatformRuntime } from '@/platform/bridge'
import { meUser } from '@/platform/me-record'
import { consumeNativeSafeStart } from '@/platform/startup-recovery'
import { takePageAfterReload } from '@/shell/navigation/page-after-reload'
import { CHAT_APP_ID } from '@/shell/navigation/route-entry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { appPhase } from './app-phase'
import { personaContext, reportShellLoadFailed, ShellErrorCode } from './startup-errors'
import { decideInitialRoute, isStartupBlocking, type SafeStartStatus } from './startup-rules'

const SAFE_START_MS = 900

interface ActivationInputs {
  hadSessionAtStartup: boolean
  /** A mail's link has its own page, and its address, until the user leaves it. */
  isLanding: () => boolean
  hasPendingNotificationNavigation: () => boolean
  hasPostOnboardingNavigation: () => boolean
}

/** From a signed-in user to a usable phone: the persona's home screen and the first page. */
export function useActivation(inputs: ActivationInputs) {
  const { nativeShell } = detectPlatformRuntime()
  const shell = useShell()
  const { state: wsState } = useWs()
  const { currentRoute, openDockApp, openPage } = useShellNavigation()
  const mask = useEffectiveMask()
  const connectedOnce = useConnectedOnce()
  const maskId = computed(() => mask.characterId.value?.trim() ?? '')

  const recordedError = ref<ShellErrorCode | null>(null)
  const projectedMask = ref('')
  // With a session at startup the persona's projection is awaited; after a fresh login it starts
  // out as done.
  const maskProjectionReady = ref(!inputs.hadSessionAtStartup)
  const safeStartStatus = ref<SafeStartStatus>(nativeShell ? 'checking' : 'none')
  const initialRouteReady = ref(false)
  const hasPresentedAppSurface = ref(false)

  const blocking = computed(() =>
    isStartupBlocking({
      runtimeReady: appPhase.value === 'ready',
      hasRenderableShell: shell.renderable.value,
      wsState: wsState.value,
      hasConnectedOnce: connectedOnce.value,
      shellLoading: shell.loading.value,
      waitingMaskProjection: Boolean(
        authSession.value && meUser.value?.activeMaskCharacterId && !maskProjectionReady.value,
      ),
    }),
  )
  // Even when nothing blocks, the phone counts as loading until the first route is chosen. An open
  // landing page holds that choice back, and this stays true in phase ready for as long.
  const appActivationLoading = computed(
    () => appPhase.value === 'ready' && (blocking.value || !initialRouteReady.value),
  )

  // Resolves to whether the caller may go on with this persona. A superseded load gives false and
  // records nothing, so it can't overwrite the outcome of a newer one.
  async function loadShellForMask(id: string, reason: string): Promise<boolean> {
    try {
      const { status, appCount, screenCount } = await loadShell(id)
      if (status === 'superseded') return false
      if (status === 'applied') {
        recordedError.value = null
        return true
      }
      recordedError.value = ShellErrorCode.SHELL_EMPTY_CONFIG
      reportShellLoadFailed({
        ...personaContext(id, reason),
        errorCode: ShellErrorCode.SHELL_EMPTY_CONFIG,
        appCount,
        screenCount,
      })
    } catch (error) {
      recordedError.value = ShellErrorCode.SHELL_LOAD_FAILED
      reportShellLoadFailed({
        ...personaContext(id, reason),
        errorCode: ShellErrorCode.SHELL_LOAD_FAILED,
        error,
      })
    }
    // After an empty or failed load, a shell that can already be rendered for this id is good
    // enough, though the error stays recorded.
    return shell.isRenderableFor(id)
  }

  async function projectMask(id: string, reason: string): Promise<void> {
    if (!(await loadShellForMask(id, reason))) return
    projectedMask.value = id
    maskProjectionReady.value = true
    if (isPetEnabled(meUser.value?.uiPrefs)) askPet((actions) => actions.setMask(id))
    askAssistant((actions) => actions.setConversation(mask.virtualAccountId.value))
  }

  watch(
    maskId,
    (id) => {
      if (id && shell.hydrateShell(id)) maskProjectionReady.value = true
    },
    { immediate: true },
  )
  watch([() => wsState.value === 'connected', maskId], ([connected, id]) => {
    // A reconnect with the persona already projected needs no second load.
    if (connected && id && id === projectedMask.value) {
      maskProjectionReady.value = true
      return
    }
    // Until the projection is through, a renderable shell is enough to stop waiting.
    maskProjectionReady.value = shell.renderable.value
    if (!connected) return
    if (id) return void projectMask(id, 'effective_mask_changed')
    // Connected without a persona, there is nothing to project, so the wait is ended here by hand.
    shell.clearShell()
    projectedMask.value = ''
    maskProjectionReady.value = true
  })

  let routeDecided = false
  const onHomeScreen = () => !currentRoute.value.appId && currentRoute.value.pageName === 'HomeScreen'
  async function applyInitialRoute(): Promise<void> {
    // Several triggers can be waiting here at the same time, so routeDecided is checked after the
    // await; the first to decide shuts out the rest.
    await nextTick()
    if (routeDecided || inputs.isLanding()) return
    const route = decideInitialRoute({
      phase: appPhase.value,
      isBlocking: blocking.value,
      isNativeShell: nativeShell,
      safeStartStatus: safeStartStatus.value,
      hasPendingNotificationNavigation: inputs.hasPendingNotificationNavigation(),
      hasPostOnboardingNavigation: inputs.hasPostOnboardingNavigation(),
      onHomeScreen: onHomeScreen(),
      hadSessionAtStartup: inputs.hadSessionAtStartup,
    })
    // Leaves routeDecided false, so the next change of a watched input tries again.
    if (route === 'defer') return
    routeDecided = true
    const asked = takePageAfterReload()
    if (route === 'wechat-list' && asked) openPage(asked.appId, asked.pageName, asked.props)
    else if (route === 'wechat-list') openDockApp(CHAT_APP_ID, { transition: 'none' })
    initialRouteReady.value = true
  }
  watch(
    [
      appPhase,
      blocking,
      () => currentRoute.value.appId,
      () => currentRoute.value.pageName,
      inputs.hasPostOnboardingNavigation,
      inputs.isLanding,
      safeStartStatus,
    ],
    () => void applyInitialRoute(),
    { immediate: true },
  )

  // The flag stays true when loading returns later; reset takes it back.
  watch(
    [appPhase, appActivationLoading],
    ([phase, loading]) => {
      if (phase === 'ready' && !loading) hasPresentedAppSurface.value = true
    },
    { immediate: true },
  )

  if (nativeShell) {
    // Bounds the wait at 900 ms. A later answer still sets the status but can't change a route
    // that is already decided.
    const timer = setTimeout(() => {
      if (safeStartStatus.value === 'checking') safeStartStatus.value = 'none'
    }, SAFE_START_MS)
    onScopeDispose(() => clearTimeout(timer))
    consumeNativeSafeStart().then(
      (requested) => {
        safeStartStatus.value = requested ? 'requested' : 'none'
      },
      () => {
        safeStartStatus.value = 'none'
      },
    )
  }

  /** The next user starts over. */
  function reset(): void {
    recordedError.value = null
    projectedMask.value = ''
    // Has to go back together with initialRouteReady: if it stayed true, applyInitialRoute would
    // return early and the loading state would not end.
    routeDecided = false
    initialRouteReady.value = false
    hasPresentedAppSurface.value = false
  }

  return {
    maskId,
    recordedError,
    safeStartStatus,
    initialRouteReady,
    hasPresentedAppSurface,
    appActivationLoading,
    projectMask,
    reset,
  }
}

export type Activation = ReturnType<typeof useActivation>
