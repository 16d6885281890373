/*
 * Keeps the list of push targets, each tied to the user and session that registered it. addTarget
 * checks a registration, clears older ones for the same target or device and appends the new one,
 * and deliveryTargetsOf is what finds them for sending.
 */
import type { Backend } from '../context'
import type { Session } from '../domains/sessions'
import { ApiFailure, isRecord, text } from '../http'

/** Where a signed-in device can be reached while the app is closed. */
export interface DeliveryTarget {
  channel: string
  target: string
  deviceId: string
  credentials: Record<string, unknown>
  userId: string
  sessionId: string
}

const CHANNELS = ['apns', 'fcm', 'xiaomi', 'vivo', 'oppo', 'honor', 'huawei', 'web_push']

const targetsIn = (backend: Backend) =>
  backend.state.slice<{ all: DeliveryTarget[] }>('deliveryTargets', () => ({ all: [] }))

export function deliveryTargetsOf(backend: Backend, userId: string): DeliveryTarget[] {
  return targetsIn(backend).all.filter((target) => target.userId === userId)
}

export function removeTargets(backend: Backend, matches: (target: DeliveryTarget) => boolean): void {
  const targets = targetsIn(backend)
  targets.all = targets.all.filter((target) => !matches(target))
  backend.state.changed()
}

/** A device belongs to whoever signed in on it last. */
export function addTarget(backend: Backend, session: Session, body: Record<string, unknown>): void {
  const channel = text(body.channel)
  const target = text(body.target)
  const deviceId = text(body.deviceId)
  // Both checks come before removeTargets, so a refused registration leaves the known targets as
  // they were.
  if (!CHANNELS.includes(channel) || !target) throw new ApiFailure(400, 'invalid_delivery_target')
  if (channel === 'web_push' && !target.startsWith('https://')) {
    throw new ApiFailure(400, 'invalid_push_endpoint')
  }
  const credentials = isRecord(body.credentials) ? body.credentials : {}
  // If a second user registers device d1, the first user's target for d1 goes. An empty device id
  // matches nothing, or devices without an id would push each other out.
  removeTargets(
    backend,
    (known) => known.target === target || (deviceId !== '' && known.deviceId === deviceId),
  )
  const { userId, id: sessionId } = session
  // The slice is read anew because removeTargets has put a new array in its place.
  targetsIn(backend).all.push({ channel, target, deviceId, credentials, userId, sessionId })
}
