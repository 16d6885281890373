/*
 * Connects this browser to web push and keeps the server's list of delivery targets in step with
 * it. Subscribing goes through support check, service worker, permission, server key, browser
 * subscription and registration of its endpoint; unsubscribing goes the other way, server first.
 * Most steps run inside failingAs, so callers get a WebPushError whose code names the stage that
 * failed. Nothing is stored here: the browser's registration under SCOPE is the state that the
 * functions read afresh.
 */
import {
  fetchVapidPublicKey,
  registerDeliveryTarget,
  unregisterDeliveryTarget,
} from '@/core/engagement/delivery-targets-api'
import { rejectAfter } from '@/platform/within'

export type WebPushErrorCode =
  | 'unsupported'
  | 'permission_denied'
  | 'service_worker_unavailable'
  | 'vapid_key_missing'
  | 'subscription_failed'
  | 'target_register_failed'
  | 'unsubscribe_failed'

export class WebPushError extends Error {
  override readonly name = 'WebPushError'

  constructor(
    readonly code: WebPushErrorCode,
    message: string = code,
  ) {
    super(message)
  }
}

const SCOPE = '/app/'
const SCRIPT = '/app/sw.js'
const ACTIVATION_MS = 12_000

export function isWebPushSupported(): boolean {
  return 'serviceWorker' in navigator && 'PushManager' in window
}

export function webPushPermission(): NotificationPermission | 'unsupported' {
  return 'Notification' in window ? Notification.permission : 'unsupported'
}

/** Lets a known failure pass and gives every other one this code. */
async function failingAs<T>(code: WebPushErrorCode, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    // The innermost code wins: an error that has already been given one passes through outer calls
    // unchanged.
    throw error instanceof WebPushError ? error : new WebPushError(code)
  }
}

function requireSupport(): void {
  if (!isWebPushSupported()) throw new WebPushError('unsupported')
}

export function ensurePushServiceWorker(): Promise<ServiceWorkerRegistration> {
  return failingAs('service_worker_unavailable', async () => {
    requireSupport()
    const { serviceWorker } = navigator
    const registration =
      (await serviceWorker.getRegistration(SCOPE)) ?? (await serviceWorker.register(SCRIPT, { scope: SCOPE }))
    if (registration.active) return registration
    // A fresh registration has no active worker yet; its worker is either still installing or
    // waiting to take over.
    const worker = registration.installing ?? registration.waiting
    if (!worker) throw new WebPushError('service_worker_unavailable')
    // whenActivated has no failing path, so a worker that is discarded during installation would
    // leave this pending without a limit.
    await rejectAfter(whenActivated(worker), ACTIVATION_MS, 'service_worker_unavailable')
    return registration
  })
}

function whenActivated(worker: ServiceWorker): Promise<void> {
  return new Promise((resolve) => {
    const check = () => worker.state === 'activated' && resolve()
    worker.addEventListener('statechange', check)
    // The worker may have been activated before the listener was added, and then no further event
    // would come.
    check()
  })
}

export function subscribeWebPush(): Promise<void> {
  return failingAs('subscription_failed', async () => {
    requireSupport()
    // The worker starts while the user reads the browser's question.
    const preparing = ensurePushServiceWorker()
    // Keeps a worker failure from being reported as unhandled while the question is open or after
    // a refusal. The await below still throws it.
    preparing.catch(() => undefined)
    // Nothing is awaited before this request, so it is made in the same turn as the call to
    // subscribeWebPush; browsers may insist on a user's gesture for it.
    if ((await Notification.requestPermission()) !== 'granted') throw new WebPushError('permission_denied')
    const { pushManager } = await preparing
    const publicKey = await fetchVapidPublicKey()
    if (!publicKey) throw new WebPushError('vapid_key_missing')

    // An existing subscription is reused and only registered again.
    const known = await pushManager.getSubscription()
    const subscription =
      known ??
      (await pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: bytesOf(publicKey) }))
    await failingAs('target_register_failed', () => register(subscription)).catch(async (error: unknown) => {
      // Only a subscription made in this call is undone; one that was known before stays. A
      // failure to undo it is swallowed so that the registration error reaches the caller.
      if (!known) await subscription.unsubscribe().catch(() => undefined)
      throw error
    })
  })
}

async function register(subscription: PushSubscription): Promise<void> {
  const { p256dh = '', auth = '' } = subscription.toJSON().keys ?? {}
  await registerDeliveryTarget({
    channel: 'web_push',
    platform: 'web',
    target: subscription.endpoint,
    credentials: { p256dh, auth },
  })
}

/** A server drops a browser at log-out: a subscription that outlived it belongs to whoever is signed in now. */
export async function renewWebPushTarget(): Promise<void> {
  // Unlike subscribeWebPush, a failed registration leaves the subscription alone and rejects with
  // the error as it came.
  const subscription = await (await ensurePushServiceWorker()).pushManager.getSubscription()
  if (subscription) await register(subscription)
}

export function unsubscribeWebPush(): Promise<void> {
  return failingAs('unsubscribe_failed', async () => {
    const registration = await navigator.serviceWorker.getRegistration(SCOPE)
    const subscription = await registration?.pushManager.getSubscription()
    if (!subscription) return
    // If the server refuses, the browser stays subscribed, so the status still says on and the
    // user can try again.
    await unregisterDeliveryTarget({ channel: 'web_push', target: subscription.endpoint })
    await subscription.unsubscribe()
  })
}

export function hasWebPushSubscription(): Promise<boolean> {
  return failingAs('service_worker_unavailable', async () => {
    requireSupport()
    const registration = await navigator.serviceWorker.getRegistration(SCOPE)
    return Boolean(registration?.active && (await registration.pushManager.getSubscription()))
  })
}

/** The key is base64url text. */
function bytesOf(key: string): Uint8Array<ArrayBuffer> {
  // atob knows only the "+" and "/" alphabet, but accepts text without padding.
  const text = atob(key.replaceAll('-', '+').replaceAll('_', '/'))
  return Uint8Array.from(text, (character) => character.charCodeAt(0))
}
