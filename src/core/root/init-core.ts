/*
 * Creates the gateway client, the signal submitter and the command router, and connects them with
 * session, page visibility, memory sync and the app services. Gateway events flow from the one
 * client to the handlers registered here, some of which are loaded only when their first event
 * comes. Most collaborators are given functions instead of values, so that they read the token,
 * user or time zone at the moment of use. The result is stored for the rest of the program part of
 * the way through, once its members exist.
 */
import { watch } from 'vue'
import { applyResolvedSlotsToDom } from '@/appearance/data/resolved-slots'
import { setVoiceCallLogSink } from '@/apps/chat/data/calls/voice-call-log'
import { FrontendCommandRouter } from '@/core/gateway/command-router'
import { GatewayClient } from '@/core/gateway/gateway-client'
import { httpFallbackDelayFor, postSignalHttpFallback } from '@/core/gateway/http-fallback'
import { isNativeGatewayAvailable, NativeGatewayTransport } from '@/core/gateway/native-transport'
import {
  installAppActiveTracking,
  isPageVisible,
  onPageVisibilityChange,
} from '@/core/gateway/page-visibility'
import { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { bindGatewayStreamClient } from '@/core/gateway/stream-gateway'
import { deviceTimeZone } from '@/core/profile/device-time-zone'
import { getAccessToken, sessionUserId } from '@/core/session/access'
import { getActingVirtualAccountId, getChagangTargetCharacterId } from '@/core/session/acting-identity'
import { installIdentityHeaders } from '@/core/session/identity-headers'
import {
  configureMemorySync,
  memoryRemovedIds,
  requestMemorySync,
  startMemorySyncTimer,
} from '@/core/sync/memory-sync'
import {
  noteGatewayConnected,
  pauseQuietGate,
  registerQuietGateParticipant,
  resumeQuietGate,
} from '@/core/sync/quiet-gate'
import { apiOrigin, clientSurface } from '@/platform/api-origin'
import { detectPlatformRuntime } from '@/platform/bridge'
import { BrowserWebSocketFactory } from '@/platform/browser-web-socket'
import { getOrCreateDeviceId } from '@/platform/client-ids'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'
import { SessionStorageAdapter } from '@/platform/storage'
import { serviceInUse } from './app-services'
import { commandsOnceLoaded } from './command-gate'
import { gatewayState } from './connection'
import { createDeliveryReceipt } from './delivery-receipt'
import { handleEngagementSummaryEvent } from './engagement'
import { setCore } from './instances'
import { primeNativeVersion } from './native-version'
import { applySessionInvalidFromClient } from './session-lifecycle'
import { resolvedSlots } from './shell-profile'

/**
 * Builds the one instance of everything that the phone stands on, and joins it. Called once a page, before the
 * App root is mounted. The order matters: it is also the order in which the gateway's events reach their
 * handlers. The mini-apps' services come later, each with its first use.
 */
export function initCore(): void {
  primeNativeVersion()
  reportVoiceCallSteps()
  installAppActiveTracking()
  // One client serves everything below, so that all handlers hang on the same connection.
  const gateway = new GatewayClient(
    isNativeGatewayAvailable() ? new NativeGatewayTransport() : new BrowserWebSocketFactory(),
  )
  bindGatewayStreamClient(gateway)
  startMemorySync(gateway)

  const signal = createSignalSubmitter(gateway)
  installIdentityHeaders()
  const commandRouter = new FrontendCommandRouter(commandsOnceLoaded(gateway), new SessionStorageAdapter())
  const httpBase = apiOrigin()
  commandRouter.setReceiptHandler(createDeliveryReceipt(httpBase, getAccessToken))
  // Until this call core() throws, and subscribeGatewayMessage returns an empty function without
  // subscribing anything. Code that needs either must run after it.
  setCore({ gateway, signal, commandRouter, httpBase, getAccessToken })

  followGateway(gateway)
  gateway.on('engagement.summary', handleEngagementSummaryEvent)
  // The handler's module is loaded with the first event and taken from the module cache
  // afterwards. An event that comes during the load waits for it and is then handled.
  gateway.on('notification.new', async (event) => {
    const { handleNotificationEvent } = await import('./notifications')
    handleNotificationEvent(event)
  })
  gateway.on('evt.ticket.error', async (event) => {
    const { handleTicketErrorEvent } = await import('./ticket-errors')
    handleTicketErrorEvent(event)
  })
  // The slots are read inside the callback, so each change of display mode applies those of that
  // moment and not those of startup.
  onDisplayModeApplied(() => applyResolvedSlotsToDom(resolvedSlots.value))
}

/** Calls are rare: what reports on them is loaded with the first step of the first one. */
function reportVoiceCallSteps(): void {
  // The step that sets off the load is passed on once the module is there, so the first one is
  // reported too.
  setVoiceCallLogSink(async (...step) => {
    const telemetry = await import('@/voice/data/call-telemetry')
    telemetry.installVoiceCallTelemetrySink()
    telemetry.reportVoiceCallStep(...step)
  })
}

function startMemorySync(gateway: GatewayClient): void {
  // The user id is read through a function, so a sign-in or sign-out after startup needs no new
  // configuration.
  configureMemorySync({
    httpBase: apiOrigin,
    getAccessToken,
    getUserId: () => sessionUserId.value,
    isActive: isPageVisible,
  })
  startMemorySyncTimer()
  registerQuietGateParticipant('memory', () => requestMemorySync('catchup'))
  // The listener below is there for changes, so a page that starts hidden is paused here.
  if (!isPageVisible()) pauseQuietGate()
  onPageVisibilityChange((active) => (active ? resumeQuietGate() : pauseQuietGate()))
  // The ids that the event names as removed go along with the request.
  gateway.on('sync.hint', (event) => requestMemorySync('hint', memoryRemovedIds(event)))
}

function createSignalSubmitter(gateway: GatewayClient): SignalSubmitter {
  const deviceId = getOrCreateDeviceId()
  const signal = new SignalSubmitter(gateway, '', deviceId)
  // Without a user the identity is cleared, so that no signal goes out under the former one.
  const syncSignalIdentity = (userId: string) =>
    userId ? signal.setIdentity(userId, deviceId) : signal.clearIdentity()
  // The immediate run covers a user who is signed in already. The sync flush updates the identity
  // during the change itself; with Vue's default flush, a signal sent right after the change could
  // still carry the former user.
  watch(sessionUserId, syncSignalIdentity, { immediate: true, flush: 'sync' })
  signal.setClientSurface(clientSurface())
  // The HTTP way round the gateway is set up on Android only.
  if (detectPlatformRuntime().platform === 'android') {
    signal.setHttpFallback({ delayMsFor: httpFallbackDelayFor, post: postSignalHttpFallback })
  }
  // These three are asked again when needed, since the zone and the acting identity can change
  // while the page lives.
  signal.setRuntimeTimezoneProvider(deviceTimeZone)
  signal.setActingCharacterIdProvider(getChagangTargetCharacterId)
  signal.setVirtualAccountIdProvider(getActingVirtualAccountId)
  return signal
}

function followGateway(gateway: GatewayClient): void {
  gateway.onStateChange((state) => {
    // Every state is shown to screens; what follows is only for a connection that has come up, the
    // first as well as each later one.
    gatewayState.value = state
    if (state !== 'connected') return
    // Put off until the running synchronous code has ended, so the rest of this callback comes
    // before the quiet gate hears of the connection.
    queueMicrotask(noteGatewayConnected)
    // Only services already in use are brought up to date.
    serviceInUse('letters')?.actions.invalidate()
    const chat = serviceInUse('chat')
    const openId = chat?.store.getState().activeConversationId
    // Of the chat's messages only those of the open conversation are read again here.
    if (openId) chat.actions.refreshMessagesBestEffort(openId)
  })
  gateway.on('connect.rejected', ({ code, message }) => {
    // Either field may carry the word, but it must be the whole text apart from outer spaces: "
    // session_invalid " counts, "session_invalid: expired" does not. Other rejections do nothing
    // here.
    const says = (value: unknown) => typeof value === 'string' && value.trim() === 'session_invalid'
    if (says(code) || says(message)) applySessionInvalidFromClient()
  })
}
