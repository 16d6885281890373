/*
 * Simulates a store whose products, purchases and codes come from local endpoints, while the owner
 * confirms each step on a sheet. Bought transactions are stored in the browser until the page
 * finishes them, so they outlast a reload. A purchase either returns its transaction at once or,
 * when approval is asked for, answers pending and delivers it later as an event.
 */
import { askForOfferCode } from '../offer-code-sheet'
import { askWhich } from '../owner-choice'
import { phonePlugin, type Options } from '../phone-plugin'
import { postTo } from '../post'

interface Transaction extends Options {
  transactionId: string
  productId: string
}

const KEY = 'local-phone.unfinished-purchases'
/** How long a parent thinks about it. */
const APPROVED_AFTER_MS = 5000

const unfinished = (): Transaction[] => JSON.parse(localStorage.getItem(KEY) ?? '[]') as Transaction[]
const keep = (transactions: Transaction[]) => localStorage.setItem(KEY, JSON.stringify(transactions))

/** The App Store: sells what the local back end has on its shelf, and holds each purchase until it is finished. */
export default phonePlugin({
  name: 'BatteryStore',
  only: 'ios',
  create: ({ emit }) => ({
    getCapabilities: () => ({ schemaVersion: 1, appleUserUuidCheckout: 1, appleOfferCodeRedemption: 1 }),
    getProducts: ({ productIds }) => postTo('/local/apple/products', { productIds }),
    async purchase({ productId, appAccountToken }) {
      // Looked up anew for the name and price on the sheet; an unknown product fails before the
      // owner is asked anything.
      const { products } = await postTo('/local/apple/products', { productIds: [productId] })
      const [product] = products as { displayName: string; displayPrice: string }[]
      if (!product) return { status: 'failed', storeKitError: { message: 'product_unavailable' } }
      const question = `App Store　${product.displayName}　${product.displayPrice}`
      // Index 0 buys at once, 1 asks for approval, and -1 means that the owner cancelled.
      const answer = await askWhich(question, ['购买', '请求批准'], '取消')
      if (answer < 0) return { status: 'userCancelled' }
      const buy = async () => {
        const { transaction } = await postTo('/local/apple/purchase', { productId, appAccountToken })
        // The list is read again after the request, so a purchase stored in the meantime is not
        // overwritten. Storing comes before the page is told, and the transaction stays listed
        // until it is finished.
        keep([...unfinished(), transaction as Transaction])
        return transaction
      }
      if (answer === 0) return { status: 'success', transaction: await buy() }
      // The purchase is made when the timer fires and not when approval is requested, so nothing
      // is stored while the answer is still pending.
      setTimeout(async () => emit('purchaseUpdated', { transaction: await buy() }), APPROVED_AFTER_MS)
      return { status: 'pending' }
    },
    getUnfinished: ({ productIds }) => ({
      transactions: unfinished().filter(({ productId }) => (productIds as string[]).includes(productId)),
    }),
    // Finishing an unknown or already finished id leaves the list as it was.
    finishTransaction: ({ transactionId }) =>
      keep(unfinished().filter((transaction) => transaction.transactionId !== transactionId)),
    async redeemOfferCode() {
      const redeemed = await askForOfferCode((code) => postTo('/local/apple/redeem', { code }))
      // A sheet closed without a redeemed code gives null, which the page sees as the sheet merely
      // having been presented.
      return redeemed ? { status: 'TRANSACTION_OBSERVED', ...redeemed } : { status: 'UI_PRESENTED' }
    },
  }),
})
