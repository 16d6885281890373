import { engagementRequest } from './engagement-request'

export type NativePushChannel = 'apns' | 'fcm' | 'xiaomi' | 'vivo' | 'oppo' | 'honor' | 'huawei'

/** Where the server can reach a device while the app is closed. */
export interface DeliveryTarget {
  channel: NativePushChannel | 'web_push'
  platform: 'ios' | 'android' | 'web'
  /** The push token, or the push service's address for this browser. */
  target: string
  credentials?: { androidBadgeSummaryVersion: number } | { p256dh: string; auth: string }
  deviceId?: string
}

type TargetToRemove = Pick<DeliveryTarget, 'channel'> & ({ target: string } | { deviceId: string })

export async function registerDeliveryTarget(target: DeliveryTarget): Promise<void> {
  await engagementRequest('POST', 'delivery-targets', target)
}

export async function unregisterDeliveryTarget(target: TargetToRemove): Promise<void> {
  await engagementRequest('DELETE', 'delivery-targets', target)
}

export async function fetchVapidPublicKey(): Promise<string> {
  const { publicKey } = await engagementRequest<{ publicKey?: string }>('GET', 'vapid-public-key')
  return publicKey || ''
}
