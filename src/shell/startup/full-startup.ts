/*
 * Starts the full app as soon as the module is evaluated: error hooks and heartbeat first, then
 * the Vue app with its mount watch, then start(). mountApp prepares the document step by step and
 * mounts last. start turns the outcome into milestones, and passes a thrown error on through the
 * exported promise.
 */
import { createApp } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { applyDisplayModeFromCache } from '@/platform/display/color-scheme'
import { installDisplayTextGlobal } from '@/platform/display/display-text'
import { initInterfaceLanguage } from '@/platform/display/interface-language'
import { preloadHaptics } from '@/platform/haptics'
import {
  installFatalErrorHooks,
  notifyStartupMilestone,
  startWebHeartbeat,
} from '@/platform/startup-recovery'
import { markDocumentRuntime } from '@/platform/startup/document-runtime'
import { failureMessage } from '@/platform/startup/failure-message'
import { loadLegacyAndroidStylesIfNeeded } from '@/platform/startup/legacy-android-styles'
import { installNativeTextSelectionGuard } from '@/platform/text-selection-guard'
import './global-styles'
import { AppRoot, buildApp, followOutsideRequests } from './app-parts'
import { watchMount } from './mount-watch'

const runtime = detectPlatformRuntime()
installFatalErrorHooks()
notifyStartupMilestone('web_js_started')
startWebHeartbeat()

const app = createApp(AppRoot)
installDisplayTextGlobal(app)
const mountWatch = watchMount(app, '[cw-startup]')

/** Done when the App root is mounted; fails when a step on the way to it threw. */
export const fullAppStartup: Promise<void> = start()

async function start(): Promise<void> {
  // The reason is wrapped in an object so that even a thrown null or undefined counts as a stop.
  let stopped: { reason: unknown } | null = null
  try {
    await mountApp()
  } catch (reason) {
    stopped = { reason }
    // Has to come before finish(), after which the watch takes no more errors.
    mountWatch.note(reason)
  }
  const invisible = mountWatch.finish()
  if (invisible) notifyStartupMilestone('web_mount_failed', { message: failureMessage(invisible) })
  // Apart from the milestone: a step may throw while #app still has something to show. Then no
  // failed mount is reported, yet the promise rejects and outside requests aren't followed.
  if (stopped) throw stopped.reason
  if (!invisible) notifyStartupMilestone('web_vue_mounted')
  followOutsideRequests()
}

async function mountApp(): Promise<void> {
  markDocumentRuntime()
  if (runtime.nativeShell && runtime.platform === 'android') {
    const { applyAndroidSafeAreaInsetsToDocument } = await import('@/platform/display/status-bar')
    // Awaited, like the legacy styles below, so that the mount doesn't begin before it is done.
    await applyAndroidSafeAreaInsetsToDocument()
  }
  const { cwNoColorMix, cwNoDvh } = document.documentElement.dataset
  if (cwNoColorMix === 'true' || cwNoDvh === 'true') await loadLegacyAndroidStylesIfNeeded()
  applyDisplayModeFromCache()
  initInterfaceLanguage()
  installNativeTextSelectionGuard(runtime)
  preloadHaptics()
  await buildApp()
  app.mount('#app')
}
