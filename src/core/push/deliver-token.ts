import {
  registerDeliveryTarget,
  unregisterDeliveryTarget,
  type NativePushChannel,
} from '@/core/engagement/delivery-targets-api'
import { createDeliveryWriteQueue } from './delivery-write-queue'
import {
  clearNativePushUserDisabled,
  getOrCreateNativePushDeviceId,
  isPushUserDisabled,
  storePushUserDisabled,
  storeToken,
} from './push-store'

const androidWrites = createDeliveryWriteQueue(isPushUserDisabled)

export const whenNativePushDeliverySettled = androidWrites.whenSettled

/** From now on nothing that is still on its way may bring notifications back. */
export function markNativePushUserDisabled(): void {
  storePushUserDisabled()
  androidWrites.dropWaiting()
}

/** Tells the server where this phone can be reached. */
export function deliverPushToken(channel: NativePushChannel, token: string): Promise<void> {
  if (channel === 'apns') return writeDeliveryTarget(channel, token)
  return androidWrites.enqueue(() => writeDeliveryTarget(channel, token))
}

async function writeDeliveryTarget(channel: NativePushChannel, target: string): Promise<void> {
  if (isPushUserDisabled()) return
  await registerDeliveryTarget({
    channel,
    platform: channel === 'apns' ? 'ios' : 'android',
    target,
    ...(channel === 'fcm' && { credentials: { androidBadgeSummaryVersion: 1 } }),
    deviceId: getOrCreateNativePushDeviceId(),
  })
  if (!isPushUserDisabled()) return storeToken(channel, target)
  try {
    await unregisterDeliveryTarget({ channel, target })
  } catch {
    // The server goes on delivering, so the phone must not say that it is off.
    storeToken(channel, target)
    clearNativePushUserDisabled()
  }
}
