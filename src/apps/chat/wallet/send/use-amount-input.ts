/*
 * Holds the typed text and derives from it the cents, whether they may be sent, and what is
 * displayed. onAmountInput is the way in: malformed text is ignored, and text above the limit
 * raises the notice while the earlier text stays.
 */
import { computed, ref } from 'vue'
import { formatOrvilAmount } from '../../data/rules/orvil-amounts'
import {
  isOrvilAmountInputValid,
  isRedPacketAmountAllowed,
  normalizeOrvilAmountText,
  parseOrvilAmountCents,
  sanitizeOrvilAmountInput,
} from '../../data/rules/orvil-input'
import type { WalletKind } from '../../data/rules/wallet-cards'
import { walletSendConfigOf } from './wallet-send-config'

/** The amount as it is typed. One that is too large isn't taken, and the limit is told. */
export function useAmountInput(kind: WalletKind, isKeypadOpen: () => boolean) {
  // A kind without a limit gets Infinity, which no amount exceeds.
  const { maxAmountCents = Infinity } = walletSendConfigOf(kind)
  const amountInput = ref('')
  const amountLimitNotice = ref(false)
  const amountCents = computed(() =>
    parseOrvilAmountCents(normalizeOrvilAmountText(amountInput.value) ?? amountInput.value),
  )

  return {
    amountInput,
    amountLimitNotice,
    amountCents,
    canSubmitAmount: computed(
      () =>
        amountCents.value !== null && (kind !== 'red_packet' || isRedPacketAmountAllowed(amountCents.value)),
    ),
    amountDisplayText: computed(() => {
      const typed = sanitizeOrvilAmountInput(amountInput.value)
      // Only a red packet with nothing typed and the keypad closed shows a formatted zero.
      return typed || isKeypadOpen() || kind === 'transfer' ? typed : formatOrvilAmount(0)
    }),
    markAmountLimitNotice: () => void (amountLimitNotice.value = true),
    onAmountInput(text: string): void {
      // Empty text passes, or the field could not be cleared.
      if (text && !isOrvilAmountInputValid(text)) return
      // "0" and "0." are on the way to an amount.
      amountLimitNotice.value = (parseOrvilAmountCents(text) ?? 0) > maxAmountCents
      // With a limit of 200000 cents, "20000" after "2000" leaves "2000" standing.
      if (!amountLimitNotice.value) amountInput.value = text
    },
  }
}
