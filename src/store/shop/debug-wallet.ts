import { LocalStorageAdapter } from '@/platform/storage'
import { debugFabUnlocked, isDebugToolsEnabled } from '@/ui/input/debug-tools'

const isSwitchedOn = readSwitch()

function readSwitch(): boolean {
  try {
    return new LocalStorageAdapter().getItem('cw.debug.chat_coin_wallet') === '1'
  } catch {
    return false
  }
}

/** Developers may look at a wallet with chat batteries without owning any. */
export function isDebugChatCoinWalletOn(): boolean {
  return isDebugToolsEnabled() && debugFabUnlocked.value && isSwitchedOn
}
