import { forgetWith } from '@/core/session/forgetting'
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { nativeAppVersionMeetsMinimum } from '@/platform/native-app-info'
import type { TarvoOrder, TarvoOrderProgress } from '../data/tarvo-records'

interface ProgressPlugin {
  start(attributes: TarvoOrderProgress & { orderId: string; shopName: string }): Promise<void>
  end(item: { orderId: string; hold?: boolean }): Promise<void>
}

export const IOS_PROGRESS_PLUGIN = 'TarvoLiveActivity'
export const ANDROID_PROGRESS_PLUGIN = 'TarvoDeliveryProgress'

/** What the phone was last told of each order. */
const sent = new Map<string, string>()

// The lock screen must not go on showing the food of somebody who has signed out.
forgetWith('user', () => {
  for (const orderId of sent.keys())
    plugin()
      .end({ orderId })
      .catch(() => undefined)
  sent.clear()
})

const isIos = () => detectPlatformRuntime().platform === 'ios'
const plugin = () => getPlugin<ProgressPlugin>(isIos() ? IOS_PROGRESS_PLUGIN : ANDROID_PROGRESS_PLUGIN)

export const isOrderOver = ({ status }: TarvoOrder): boolean =>
  status === 'completed' || status === 'cancelled'

/** On iOS the item of an order that has arrived stays for a while. */
export function endProgressItem({ id, status }: TarvoOrder): Promise<void> {
  return plugin().end({ orderId: id, ...(isIos() && { hold: status === 'completed' }) })
}

function signatureOf({ status, progress }: TarvoOrder): string {
  const { paidAt, acceptSeconds, prepSeconds, rideSeconds, preparingTitle, compactPreparing, detailAction } =
    progress ?? {}
  const parts = [
    paidAt,
    acceptSeconds,
    prepSeconds,
    rideSeconds,
    preparingTitle,
    compactPreparing,
    detailAction,
  ]
  return [status, ...parts.map((part) => part ?? '')].join('|')
}

/** Keeps the order on the phone's lock screen in step. Whatever the phone refuses is told again the next time. */
export async function syncTarvoDeliveryProgress(order: TarvoOrder): Promise<void> {
  const { id, shopName, progress } = order
  if (!detectPlatformRuntime().nativeShell || !id) return
  const tell = async (work: Promise<void>): Promise<void> => work.catch(() => void sent.delete(id))
  if (nativeAppVersionMeetsMinimum.value === false) return tell(plugin().end({ orderId: id }))
  const signature = signatureOf(order)
  if (sent.get(id) === signature) return
  if (isOrderOver(order)) {
    sent.set(id, signature)
    return tell(endProgressItem(order))
  }
  const { paidAt, acceptSeconds = 0, prepSeconds = 0, rideSeconds = 0 } = progress ?? {}
  if (!progress || !paidAt || acceptSeconds + prepSeconds + rideSeconds <= 0) return
  sent.set(id, signature)
  return tell(plugin().start({ ...progress, orderId: id, shopName: shopName || '店' }))
}
