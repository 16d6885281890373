/*
 * Reports which app is open, in a browser and on a phone alike, and in a native shell also whether
 * the phone is in use. Both reports ask isUsable first, which joins phase, presented surface and
 * session. Watchers and timers drive them until the surrounding effect scope ends, so the
 * composable has to be called inside one.
 */
import { onScopeDispose, watch, type Ref } from 'vue'
import { heartbeatActiveApp } from '@/core/engagement/presence-api'
import { getOrCreateNativePushDeviceId } from '@/core/push/push-store'
import { sessionUserId } from '@/core/session/access'
import { listenAndroidInteractionPresence } from '@/platform/android-interaction-presence'
import type { AndroidInteractionState } from '@/platform/android-interaction-presence'
import { detectPlatformRuntime } from '@/platform/bridge'
import { frameDrawn } from '@/platform/frame-drawn'
import { currentRoute } from '@/shell/navigation/route-stack'
import { isVoiceCallEngagementHeld, onVoiceCallEngagementHoldChange } from '@/voice/data/call-engagement'
import { appLifecycleActive } from '../root/app-activity'
import { appPhase } from '../root/app-phase'
import { createForegroundHeartbeat, PHONES } from './foreground-heartbeat'

const ACTIVE_APP_INTERVAL_MS = 25_000

/** Tells the server which app is open and whether the phone is in use, so that it notifies only who is away. */
export function useHeartbeats(hasPresentedAppSurface: Readonly<Ref<boolean>>): { onPause: () => void } {
  const isUsable = () =>
    appPhase.value === 'ready' && hasPresentedAppSurface.value && Boolean(sessionUserId.value)
  useActiveAppHeartbeat(isUsable)

  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform === 'web') return { onPause: () => undefined }

  // 'unsupported' counts as in hands, so an iPhone, or an Android phone that has not yet told its
  // state, is not held to be away.
  let interaction: AndroidInteractionState = 'unsupported'
  const inHands = () => interaction === 'interactive' || interaction === 'unsupported'
  const heartbeat = createForegroundHeartbeat(PHONES[platform], {
    // A held call outweighs a locked screen and a put-away app, but not a missing session or an
    // app that is not ready.
    isHere: () => isUsable() && (isVoiceCallEngagementHeld() || (inHands() && appLifecycleActive.value)),
    isActive: () => appLifecycleActive.value,
    isHeld: isVoiceCallEngagementHeld,
    hasSession: () => Boolean(sessionUserId.value),
    deviceId: getOrCreateNativePushDeviceId,
  })
  watch([isUsable, sessionUserId, appLifecycleActive], heartbeat.restart, { immediate: true })
  onScopeDispose(onVoiceCallEngagementHoldChange(heartbeat.settle))
  onScopeDispose(heartbeat.stop)
  if (platform === 'android') {
    followInteraction((state) => {
      interaction = state
      heartbeat.settle()
    })
  }
  // Watchers wait for Vue's next flush; this lets the caller settle within the pause event itself.
  return { onPause: heartbeat.settle }
}

function followInteraction(onState: (state: AndroidInteractionState) => void): void {
  let ended = false
  let remove: (() => void) | null = null
  void listenAndroidInteractionPresence((state) => {
    if (!ended) onState(state)
  }).then((remover) => {
    // The scope may end before the listener is set up; the remover is then called on arrival, as
    // the dispose handler had none to call.
    if (ended) remover?.()
    else remove = remover
  })
  onScopeDispose(() => {
    ended = true
    remove?.()
  })
}

function useActiveAppHeartbeat(isUsable: () => boolean): void {
  const appId = () => currentRoute.value.appId ?? 'home'
  // Whoever leaves a tab open in the background wants to hear of new messages.
  const isWatched = () => isUsable() && appLifecycleActive.value
  let isSending = false
  const send = async () => {
    if (isSending) return
    isSending = true
    await frameDrawn()
    isSending = false
    // Checked and read after the frame, so calls that came during the wait share one beat with the
    // newest app, and none goes out if the user has left meanwhile. A failed beat is dropped; the
    // interval brings the next.
    if (isWatched()) heartbeatActiveApp(appId()).catch(() => undefined)
  }
  // Another page of the same app is no news.
  watch([isWatched, sessionUserId, appId], send, { immediate: true })
  const timer = setInterval(send, ACTIVE_APP_INTERVAL_MS)
  onScopeDispose(() => clearInterval(timer))
}
