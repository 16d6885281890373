/*
 * Serves the shop: balances, packs, campaigns, the ledger, orders and the checks after paying. The
 * routes turn requests into calls to the battery modules, which keep orders and books, and trim
 * the answers for the client. An order is made first and its pay params go to the phone; an Apple
 * purchase is then credited through its verify route, while the WeChat one just reports the stored
 * status. The control routes change pay mode, campaign times and balances while the server runs.
 */
import { creditPurchase } from '../battery/apple'
import { batteryAssetsOf, giveAsset } from '../battery/assets'
import { cashierRoutes } from '../battery/cashier'
import { ledgerPage, sceneBillOf, type AssetType } from '../battery/ledger'
import {
  createOrder,
  mockBuyersIn,
  ordersOf,
  ownOrder,
  purchasedCount,
  type StoredOrder,
} from '../battery/orders'
import { payParamsOf } from '../battery/pay-params'
import { drawPack } from '../art/posters'
import { svgAnswer } from '../art/svg-answer'
import { campaignsOf, packForClient, SHELF } from '../battery/shelf'
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'

const PAY_MODE = {
  androidPayMode: 'wechat_h5',
  androidAlipayAppPayEnabled: true,
  androidAlipayAppPayMinVersionCode: 1,
  androidWechatAppPayEnabled: true,
  androidWechatAppPayMinVersionCode: 1,
  updatedAt: null,
}

/** What this server really takes. */
const PRICES = {
  basicTitle: '聊天',
  basicSubtitle: '每次回复按你选的模型计费，先用聊天电池',
  scalingTitle: '其他',
  scalingLines: ['语音通话：先用通话时长，之后每分钟 10', '见面：每轮 1', 'AI 生成或补全角色：每次 3'],
  multiplierNote: '暖光每次 2 个，轻风 1 个，深海 5 个',
  voiceNote: '语音消息和文字一样计费',
  footnote: '具体扣费以实际账单为准',
}

/**
 * Drops the three fields named here and passes on the rest, so a new field on StoredOrder reaches
 * the client unless it is added to this list.
 */
const orderForClient = ({
  userId: _user,
  reference: _reference,
  contents: _contents,
  ...order
}: StoredOrder) => order
/**
 * Missing, unreadable and zero values give the fallback, negative ones give 0 and fractions are
 * cut. For a limit with fallback 50, "0" becomes 50, "-5" becomes 0 and "2.7" becomes 2.
 */
const count = (value: string | undefined, otherwise: number) =>
  Math.max(0, Math.floor(Number(value) || otherwise))

/** Sells batteries and what else keeps the conversations going. */
export const batteryStore: CreateDomain = (backend) => {
  // The defaults are copied, so that the control route changes the state and not the constant.
  const payMode = backend.state.slice('batteryPayMode', () => ({ ...PAY_MODE }))
  const userOf = (context: RequestContext) => context.get('session').userId

  return {
    routes(app) {
      app.get('/v1/battery-store/assets', (context) => {
        const { asset, limitedReward } = batteryAssetsOf(backend, userOf(context))
        return context.json({ asset, limitedReward })
      })
      app.get('/v1/battery-store/products', (context) => context.json({ items: SHELF.map(packForClient) }))
      app.get('/v1/battery-store/purchase-campaigns', (context) => {
        // The raw packs are kept out of the campaign and sent as products instead, with the
        // picture name turned into a link.
        const items = campaignsOf(backend).map(({ packs, ...campaign }) => ({
          ...campaign,
          smallImageVisible: false,
          products: packs.map(({ picture, ...pack }) => ({
            ...packForClient(pack),
            imageUrl: new URL(`/media/store/${picture}.svg`, context.req.url).href,
            timeDisplayMode: 'end_at',
            purchasedCount: purchasedCount(backend, userOf(context), pack.purchaseCampaignProductId),
          })),
        }))
        return context.json({ serverNow: new Date().toISOString(), items })
      })
      app.get('/media/store/:file', (context) => {
        // Without the ending this is the picture name that the campaign links were built from.
        const drawing = drawPack(context.req.param('file').replace(/\.svg$/, ''))
        if (!drawing) throw new ApiFailure(404, 'not_found')
        return svgAnswer(drawing)
      })
      app.get('/v1/battery-store/price-description', (context) =>
        context.json({ config: { displayMode: 'rich', richSlots: PRICES } }),
      )
      app.get('/v1/battery-store/ledger', (context) => {
        const { limit, offset, kind } = context.req.query()
        // A page holds at most 100 entries, whatever the client asks for.
        const page = { limit: Math.min(100, count(limit, 50)), offset: count(offset, 0), kind: text(kind) }
        const { userId } = context.get('session')
        // The result isn't needed. Working out the balances comes before reading the page, so that
        // whatever it books is already listed.
        batteryAssetsOf(backend, userId)
        return context.json(ledgerPage(backend, userId, page))
      })
      app.get('/v1/battery-store/scene-bill', (context) => {
        const bill = sceneBillOf(backend, userOf(context), text(context.req.query('lockNo')))
        if (!bill) throw new ApiFailure(404, 'scene_bill_not_found')
        return context.json(bill)
      })
      app.get('/v1/battery-store/orders', (context) => {
        const status = context.req.query('status')
        // Without a status in the query, the whole list is kept.
        const orders = ordersOf(backend, userOf(context)).filter((each) => !status || each.status === status)
        return context.json({ items: orders.map(orderForClient) })
      })
      app.get('/v1/battery-store/orders/:orderNo', (context) =>
        context.json({
          order: orderForClient(ownOrder(backend, userOf(context), context.req.param('orderNo'))),
        }),
      )
      app.post('/v1/battery-store/orders', async (context) => {
        const order = createOrder(backend, userOf(context), await readJson(context))
        const isApple = order.paymentChannel === 'APPLE_IAP'
        // For channels other than Apple the token is undefined and so drops out of the JSON. For
        // Apple it is the order's reference, which orderForClient has removed.
        return context.json({
          ...orderForClient(order),
          channel: order.paymentChannel,
          payParams: payParamsOf(order, new URL(context.req.url).origin),
          appAccountToken: isApple ? order.reference : undefined,
        })
      })
      app.post('/v1/battery-store/apple/verify', async (context) => {
        const { orderNo, transactionJws } = await readJson(context)
        const userId = userOf(context)
        // The order number isn't passed on: which order gets credited follows from the signed
        // purchase, and can be another one than this.
        ownOrder(backend, userId, orderNo)
        const credited = creditPurchase(backend, userId, text(transactionJws))
        // The App Store forgets the purchase after this answer.
        await backend.state.written()
        return context.json(credited)
      })
      app.post('/v1/battery-store/wechat/verify', async (context) => {
        // Reads the stored status and settles nothing, so the phone can ask as often as it likes.
        const { status } = ownOrder(backend, userOf(context), (await readJson(context)).orderNo)
        return context.json({ ok: status === 'PAID', status })
      })
      app.get('/v1/invite-fission/store-banner', (context) =>
        context.json({ show: true, text: '邀请朋友来聊聊，你们都会收到小电池' }),
      )
      app.get('/v1/battery-store/android-pay-mode', (context) => context.json({ config: payMode }))
    },
    control(app) {
      cashierRoutes(backend, app)
      /** `{payMode?, campaign?: {startsAt, endsAt}, give?: {userId, assetType, amount}, mockFor?: userId}` */
      app.post('/battery-store', async (context) => {
        const { payMode: mode, campaign, give, mockFor } = await readJson(context)
        // The flag is set and never cleared here.
        if (mockFor) mockBuyersIn(backend)[text(mockFor)] = true
        // Merges in place, because payMode is the stored object that the pay mode route answers
        // with. A part missing from the body is undefined, which Object.assign skips, so each part
        // can be sent alone.
        Object.assign(payMode, mode)
        Object.assign(
          backend.state.slice('batteryCampaign', () => ({})),
          campaign,
        )
        if (give) {
          const { userId, assetType, amount } = give as {
            userId: string
            assetType: AssetType
            amount: number
          }
          giveAsset(backend, userId, { assetType, amount, kind: 'compensation', title: '客服补偿' })
        }
        backend.state.changed()
        return context.json({})
      })
    },
  }
}
