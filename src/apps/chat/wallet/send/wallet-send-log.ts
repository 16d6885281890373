import { postNativeLog } from '@/platform/native-log'

export type WalletSendSource = 'button' | 'keyboard'

/** The steps of sending money, for whoever has to find out later why some of it didn't arrive. */
export function logWalletSend(
  event: string,
  { source, ...fields }: { source?: WalletSendSource; [field: string]: unknown },
): void {
  const record = {
    source: 'rerazozivuriv.wallet_send',
    event,
    t: Date.now(),
    ...fields,
    ...(source && { triggerSource: source }),
  }
  console.info('[cw-wechat-wallet-send]', JSON.stringify(record))
  postNativeLog(record)
}

export function loggedError(error: unknown, fallback: string): string {
  return ((error instanceof Error && error.message) || fallback).slice(0, 300)
}
