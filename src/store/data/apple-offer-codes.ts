/*
 * Finds out whether the system's offer code sheet can be used and opens it through the StoreKit
 * plugin. Support is read from the app's capabilities and, when missing, comes with a reason to
 * show. Redeeming checks support again itself, then accepts two kinds of answer and throws on
 * anything else.
 */
import {
  batteryStorePlugin,
  isStoreKitAvailable,
  readCapabilities,
  type StoreKitTransaction,
} from './storekit-bridge'

type UnsupportedReason = 'ios_16_3_required' | 'app_upgrade_required' | 'unsupported_platform'

export type OfferCodeRedemptionSupport = { supported: true } | { supported: false; reason: UnsupportedReason }

export type OfferCodeRedemptionResult =
  { status: 'UI_PRESENTED' } | { status: 'TRANSACTION_OBSERVED'; transaction: StoreKitTransaction }

export async function getOfferCodeRedemptionSupport(): Promise<OfferCodeRedemptionSupport> {
  if (!isStoreKitAvailable()) return { supported: false, reason: 'unsupported_platform' }
  const { schemaVersion, appleOfferCodeRedemption, appleOfferCodeRedemptionReason } = await readCapabilities()
  if (schemaVersion === 1 && appleOfferCodeRedemption === 1) return { supported: true }
  // The system is blamed only when the app knows the feature and names that reason. Any other
  // answer, such as a different `schemaVersion`, asks for an app upgrade.
  const isOldSystem =
    schemaVersion === 1 &&
    appleOfferCodeRedemption === 0 &&
    appleOfferCodeRedemptionReason === 'ios_16_3_required'
  return { supported: false, reason: isOldSystem ? 'ios_16_3_required' : 'app_upgrade_required' }
}

/** Opens the system's own sheet. `isCurrent` says whether the user still waits for it. */
export async function redeemAppleOfferCode(
  isCurrent: () => boolean = () => true,
): Promise<OfferCodeRedemptionResult> {
  const goOn = () => {
    if (!isCurrent()) throw new Error('apple_offer_code_operation_cancelled')
  }
  goOn()
  const support = await getOfferCodeRedemptionSupport()
  // Asked again after the wait, since the user may have left meanwhile; this is the last chance to
  // stop before the sheet opens.
  goOn()
  // The reason itself becomes the error's message, so a caller can tell it from a failing sheet.
  if (!support.supported) throw new Error(support.reason)
  const answer = await batteryStorePlugin()
    .redeemOfferCode()
    .catch((error: unknown) => {
      throw new Error('apple_offer_code_sheet_unavailable', { cause: error })
    })
  goOn()
  if (answer?.status === 'UI_PRESENTED') return { status: 'UI_PRESENTED' }
  // The cast below rests on this check: an observed transaction without its fields ends in the
  // error at the bottom.
  if (answer?.status === 'TRANSACTION_OBSERVED' && isComplete(answer.transaction)) {
    return answer as OfferCodeRedemptionResult
  }
  throw new Error('apple_offer_code_sheet_unavailable')
}

function isComplete(transaction: StoreKitTransaction | undefined): boolean {
  const { transactionId, productId, signedTransactionInfo } = transaction ?? {}
  // An empty string fails as well as a missing field, and so does a transaction that isn't there.
  return [transactionId, productId, signedTransactionInfo].every((each) => typeof each === 'string' && each)
}
