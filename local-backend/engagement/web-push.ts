/*
 * Sends one JSON message to one browser subscription, signed with the VAPID keys kept in the
 * backend state. A failed delivery doesn't reject: a subscription that is gone gets removed, and
 * other errors are only logged.
 */
import { generateVAPIDKeys, sendNotification, type VapidKeys } from 'web-push'
import type { Backend } from '../context'
import { removeTargets, type DeliveryTarget } from './delivery-targets'

const CONTACT = 'mailto:developer@localhost'
const LIFETIME_S = 24 * 60 * 60
/**
 * Push services answer with these for a subscription that has expired or was cancelled, so another
 * attempt would be useless.
 */
const GONE = [404, 410]

/** Made at the first start; every browser's subscription depends on them. */
export const vapidKeysOf = (backend: Backend): VapidKeys =>
  backend.state.slice('vapidKeys', generateVAPIDKeys)

/** Hands the message to the browser's push service. */
export async function sendWebPush(
  backend: Backend,
  target: DeliveryTarget,
  message: Record<string, string>,
): Promise<void> {
  const { p256dh, auth } = target.credentials
  const subscription = { endpoint: target.target, keys: { p256dh: String(p256dh), auth: String(auth) } }
  try {
    await sendNotification(subscription, JSON.stringify(message), {
      vapidDetails: { subject: CONTACT, ...vapidKeysOf(backend) },
      TTL: LIFETIME_S,
    })
  } catch (error) {
    const { statusCode } = error as { statusCode?: number }
    // An error without a status, such as a broken network, counts as 0 and keeps the target.
    // Targets are compared by identity, so `target` has to be the stored object, not a copy.
    if (GONE.includes(statusCode ?? 0)) removeTargets(backend, (known) => known === target)
    else console.warn('[local-backend] web push not delivered:', (error as Error).message)
  }
}
