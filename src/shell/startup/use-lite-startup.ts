/*
 * Leads from the bare recovery surface to the log-in page or the full app through refs that the
 * caller renders. The login and app loaders aren't called before the surface is presented. A
 * signed-in user is handed over after 300 ms, anyone else when the caller calls handOff after the
 * log-in. Failed loads and failed renders both end in fail().
 */
import {
  computed,
  nextTick,
  onErrorCaptured,
  onMounted,
  onUnmounted,
  ref,
  shallowRef,
  type Component,
} from 'vue'
import { hasAuthSession } from '@/platform/auth-session'
import { notifyStartupMilestone } from '@/platform/startup-recovery'
import {
  isPresentableSurface,
  watchForPresentableSurface,
  type SurfaceWatch,
} from '@/platform/startup/surface-probe'
import { prepareStyles } from './prepare-styles'

const TAG = '[cw-lite-startup]'
const BEFORE_HANDOFF_MS = 300

export interface LiteStartupModules {
  login: () => Promise<{ default: Component }>
  app: () => Promise<{ AppRoot: Component; buildApp: () => Promise<void>; followOutsideRequests: () => void }>
}

/**
 * The way back after a start that failed: a surface that needs almost nothing, then the log-in page if
 * nobody is signed in, then the full app. Whatever fails ends in a line and a reload.
 */
export function useLiteStartup(modules: LiteStartupModules, surface: () => Element | null) {
  // Shallow, since Vue shouldn't make component objects deeply reactive.
  const fullApp = shallowRef<Component | null>(null)
  const loginPage = shallowRef<Component | null>(null)
  const loading = ref(true)
  const errorText = ref('')
  let handoffStarted = false
  let handoffMounting = false
  let watch: SurfaceWatch | undefined
  let handoffTimer: ReturnType<typeof setTimeout> | undefined

  function fail(text: string, what: string, error: unknown): void {
    loading.value = false
    // A text keeps recovering true although loading is over, so the recovery surface stays to show
    // it.
    errorText.value = text
    console.error(TAG, what, error)
  }

  function onSurfacePresented(): void {
    notifyStartupMilestone('lite_surface_presented')
    if (hasAuthSession()) handoffTimer = setTimeout(handOff, BEFORE_HANDOFF_MS)
    else void openLogin()
  }

  async function openLogin(): Promise<void> {
    try {
      await prepareStyles()
      loginPage.value = (await modules.login()).default
      loading.value = false
    } catch (error) {
      fail('登录页面加载失败，请重新进入', 'auth load failed', error)
    }
  }

  async function handOff(): Promise<void> {
    // The flag never goes back, so repeated log-in reports start one handover, and a call after a
    // failed one does nothing.
    if (handoffStarted) return
    handoffStarted = true
    loading.value = true
    errorText.value = ''
    // With the log-in page gone and loading true, the recovery surface shows again until the app
    // is there.
    loginPage.value = null
    try {
      await prepareStyles()
      const { AppRoot, buildApp, followOutsideRequests } = await modules.app()
      await buildApp()
      followOutsideRequests()
      handoffMounting = true
      fullApp.value = AppRoot
      // Setting fullApp only schedules the render. Waiting for it keeps handoffMounting true
      // through the app's first render, so that onErrorCaptured can tell an error there from a
      // later one.
      await nextTick()
    } catch (error) {
      fail('完整页面恢复失败，请重试', 'handoff failed', error)
    } finally {
      handoffMounting = false
    }
  }

  onMounted(() => {
    watch = watchForPresentableSurface(() => isPresentableSurface(surface()), onSurfacePresented, {
      timeoutMs: 8000,
      stopAfterMs: 10_000,
    })
  })
  onUnmounted(() => {
    watch?.cancel()
    clearTimeout(handoffTimer)
  })
  onErrorCaptured((error) => {
    // Other errors go on to the app's error handler. One from the running app, after the handover,
    // thus doesn't tear it down.
    if (!loginPage.value && !handoffMounting) return true
    // Has to be emptied, as recovering is false while fullApp is set and the error text would stay
    // unseen.
    fullApp.value = null
    loginPage.value = null
    fail('页面恢复失败，请重新进入', 'render failed', error)
    return false
  })

  const recovering = computed(() => !fullApp.value && (loading.value || errorText.value !== ''))
  return { fullApp, loginPage, recovering, errorText, handOff }
}
