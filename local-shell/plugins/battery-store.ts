import { askOwner } from '../owner-question'
import { phonePlugin, type Options } from '../phone-plugin'
import { postTo } from '../post'

interface Transaction extends Options {
  transactionId: string
  productId: string
}

const KEY = 'local-phone.unfinished-purchases'

const unfinished = (): Transaction[] => JSON.parse(localStorage.getItem(KEY) ?? '[]') as Transaction[]
const keep = (transactions: Transaction[]) => localStorage.setItem(KEY, JSON.stringify(transactions))

/** The App Store: sells what the local back end has on its shelf, and holds each purchase until it is finished. */
export default phonePlugin({
  name: 'BatteryStore',
  only: 'ios',
  create: () => ({
    getCapabilities: () => ({ schemaVersion: 1, appleUserUuidCheckout: 1, appleOfferCodeRedemption: 1 }),
    getProducts: ({ productIds }) => postTo('/local/apple/products', { productIds }),
    async purchase({ productId, appAccountToken }) {
      const { products } = await postTo('/local/apple/products', { productIds: [productId] })
      const [product] = products as { displayName: string; displayPrice: string }[]
      if (!product) return { status: 'failed', storeKitError: { message: 'product_unavailable' } }
      const isBought = await askOwner({
        label: 'App Store',
        question: `${product.displayName}　${product.displayPrice}`,
        yes: '购买',
        no: '取消',
      })
      if (!isBought) return { status: 'userCancelled' }
      const { transaction } = await postTo('/local/apple/purchase', { productId, appAccountToken })
      keep([...unfinished(), transaction as Transaction])
      return { status: 'success', transaction }
    },
    getUnfinished: ({ productIds }) => ({
      transactions: unfinished().filter(({ productId }) => (productIds as string[]).includes(productId)),
    }),
    finishTransaction: ({ transactionId }) =>
      keep(unfinished().filter((transaction) => transaction.transactionId !== transactionId)),
    async redeemOfferCode() {
      await askOwner({ label: 'App Store', question: '兑换优惠代码', yes: '完成', no: '取消' })
      return { status: 'UI_PRESENTED' }
    },
  }),
})
