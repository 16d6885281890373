/*
 * Mounts the small recovery root in one synchronous pass, with no wait between the preparations
 * and the mount. Errors thrown on the way and errors that Vue catches meet in the mount watch,
 * whose verdict picks the milestone. Its mode 'lite' tells it from that of the full start.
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
import { installNativeTextSelectionGuard } from '@/platform/text-selection-guard'
import LiteStartupRoot from './LiteStartupRoot.vue'
import { watchMount } from './mount-watch'

const TAG = '[cw-lite-startup]'

installFatalErrorHooks()
notifyStartupMilestone('web_js_started')
startWebHeartbeat()

const app = createApp(LiteStartupRoot)
installDisplayTextGlobal(app)
/**
 * Made before the try block, so that an error in the preparations is noted as well.
 */
const mountWatch = watchMount(app, TAG)
try {
  markDocumentRuntime()
  applyDisplayModeFromCache()
  initInterfaceLanguage()
  installNativeTextSelectionGuard(detectPlatformRuntime())
  preloadHaptics()
  app.mount('#app')
} catch (error) {
  mountWatch.note(error)
}

const invisible = mountWatch.finish()
// An error alone doesn't make the mount a failure: with something presentable in #app, finish()
// answers null and the start counts as mounted.
if (invisible) {
  console.error(TAG, 'mount failed', invisible)
  notifyStartupMilestone('web_mount_failed', { mode: 'lite', message: failureMessage(invisible) })
} else {
  notifyStartupMilestone('web_vue_mounted', { mode: 'lite' })
}
