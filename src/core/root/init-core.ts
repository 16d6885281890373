import { watch } from 'vue'
import { applyResolvedSlotsToDom } from '@/appearance/data/resolved-slots'
import { CharacterRefreshRequester } from '@/core/character-refresh'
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
import { installIdentityFetchWrapper } from '@/core/session/identity-headers'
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
import { authSession } from '@/platform/auth-session'
import { detectPlatformRuntime } from '@/platform/bridge'
import { BrowserWebSocketFactory } from '@/platform/browser-web-socket'
import { getOrCreateDeviceId } from '@/platform/client-ids'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'
import { LocalStorageAdapter, SessionStorageAdapter } from '@/platform/storage'
import { installVoiceCallTelemetrySink } from '@/voice/data/call-telemetry'
import { createAppServices } from './app-services'
import { gatewayState, letterScope } from './connection'
import { createDeliveryReceipt } from './delivery-receipt'
import { handleEngagementSummaryEvent, resetEngagement } from './engagement'
import { handleFriendcircleCommand, handleVerideziCommand } from './feed-events'
import { setCore, type CoreInstances } from './instances'
import { primeNativeVersion } from './native-version'
import { mirrors, mirrorStore } from './mirrors'
import { handleNotificationEvent, resetNotificationToast } from './notifications'
import { applySessionInvalidFromClient } from './session-lifecycle'
import { resolvedSlots } from './shell-profile'
import { handleTicketErrorEvent } from './ticket-errors'

/**
 * Builds the one instance of everything and joins it. Called once a page, before the App root is mounted.
 * The order matters: it is also the order in which the gateway's events reach their handlers.
 */
export function initCore(): void {
  primeNativeVersion()
  installVoiceCallTelemetrySink()
  installAppActiveTracking()
  const gateway = new GatewayClient(
    isNativeGatewayAvailable() ? new NativeGatewayTransport() : new BrowserWebSocketFactory(),
  )
  bindGatewayStreamClient(gateway)
  startMemorySync(gateway)

  const signal = createSignalSubmitter(gateway)
  installIdentityFetchWrapper()
  const commandRouter = new FrontendCommandRouter(gateway, new SessionStorageAdapter())
  const httpBase = apiOrigin()
  commandRouter.setReceiptHandler(createDeliveryReceipt(httpBase, getAccessToken))

  const characterRefresher = new CharacterRefreshRequester(
    signal,
    new LocalStorageAdapter(),
    httpBase,
    getAccessToken,
  )
  watch(authSession, (session) => session?.accessToken && void characterRefresher.refreshManifest(), {
    immediate: true,
  })

  const built: CoreInstances = {
    gateway,
    signal,
    characterRefresher,
    ...createAppServices({ signal, commandRouter, httpBase, getAccessToken }),
  }
  setCore(built)
  commandRouter.register('veridezi', handleVerideziCommand)
  commandRouter.register('vidavodidoraredezid', handleFriendcircleCommand)

  followGateway(built)
  bindMirrors(built)
  gateway.on('engagement.summary', handleEngagementSummaryEvent)
  gateway.on('notification.new', handleNotificationEvent)
  gateway.on('evt.ticket.error', handleTicketErrorEvent)
  onDisplayModeApplied(() => applyResolvedSlotsToDom(resolvedSlots.value))
  watch(sessionUserId, forgetFormerUser, { flush: 'sync' })
}

function startMemorySync(gateway: GatewayClient): void {
  configureMemorySync({
    httpBase: apiOrigin,
    getAccessToken,
    getUserId: () => sessionUserId.value,
    isActive: isPageVisible,
  })
  startMemorySyncTimer()
  registerQuietGateParticipant('memory', () => void requestMemorySync('catchup'))
  if (!isPageVisible()) pauseQuietGate()
  onPageVisibilityChange((active) => (active ? resumeQuietGate() : pauseQuietGate()))
  gateway.on('sync.hint', (event) => void requestMemorySync('hint', memoryRemovedIds(event)))
}

function createSignalSubmitter(gateway: GatewayClient): SignalSubmitter {
  const deviceId = getOrCreateDeviceId()
  const signal = new SignalSubmitter(gateway, '', deviceId)
  const follow = (userId: string) => (userId ? signal.setIdentity(userId, deviceId) : signal.clearIdentity())
  watch(sessionUserId, follow, { immediate: true, flush: 'sync' })
  signal.setClientSurface(clientSurface())
  if (detectPlatformRuntime().platform === 'android') {
    signal.setHttpFallback({ delayMsFor: httpFallbackDelayFor, post: postSignalHttpFallback })
  }
  signal.setRuntimeTimezoneProvider(deviceTimeZone)
  signal.setActingCharacterIdProvider(getChagangTargetCharacterId)
  signal.setVirtualAccountIdProvider(getActingVirtualAccountId)
  return signal
}

function followGateway({ gateway, chat, letters }: CoreInstances): void {
  gateway.onStateChange((state) => {
    gatewayState.value = state
    if (state !== 'connected') return
    queueMicrotask(noteGatewayConnected)
    letters.actions.invalidate()
    const { activeConversationId } = chat.store.getState()
    if (activeConversationId) chat.actions.refreshMessagesBestEffort(activeConversationId)
  })
  gateway.on('connect.rejected', ({ code, message }) => {
    const says = (value: unknown) => typeof value === 'string' && value.trim() === 'session_invalid'
    if (says(code) || says(message)) applySessionInvalidFromClient()
  })
}

function bindMirrors(built: CoreInstances): void {
  mirrorStore(mirrors.chat, built.chat.store)
  mirrorStore(mirrors.story, built.story.store)
  mirrorStore(mirrors.meet, built.meet.store)
  mirrorStore(mirrors.todo, built.todo.store)
  mirrorStore(mirrors.letters, built.letters.store)
  watch(letterScope, () => built.letters.actions.resetScope(), { flush: 'sync' })
  mirrorStore(mirrors.collect, built.collect.store)
  mirrorStore(mirrors.tarvo, built.tarvo.store)
  mirrorStore(mirrors.pet, built.pet.store)
  mirrorStore(mirrors.assistant, built.assistant.store)
}

/** The next user must see neither the badges nor the notice of the one before. */
function forgetFormerUser(): void {
  resetEngagement()
  resetNotificationToast()
}
