/*
 * Sets up the backend side of a street of food shops: HTTP routes that turn the stored state into
 * JSON, signal handlers that change it, and control endpoints that move it on by hand. One state
 * object from `tarvoIn` is shared by them all, and creating the domain first sets gifts, threads,
 * reviews, stored orders and stored wishes going. A route finds who is asking through `asker`,
 * while a signal uses `shopper` and is wrapped in `saved`, which reports the change once the
 * handler has returned. Lists that can grow long leave through `pageOf`.
 */
import { drawDish, drawShop } from '../art/dishes'
import { svgAnswer } from '../art/svg-answer'
import type { CreateDomain, SignalHandler, SignalInput } from '../context'
import { announceSummary, onBadgesAsked } from '../engagement/summary'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { STREET } from '../people/tarvo-shops'
import { cartToWire, putInCart, takeFromCart } from '../tarvo/cart'
import { advanceOrder, followOrder, isUnderWay } from '../tarvo/delivery'
import { bringGiftsToLife, tellReceiver } from '../tarvo/gifts'
import {
  dishesToWire,
  dishPicture,
  findShop,
  findSku,
  openShopsOf,
  shopOf,
  shopToWire,
  skusOf,
  spuIdOf,
  type Address,
} from '../tarvo/menu'
import { mineOf } from '../tarvo/mine'
import { playTune } from '../tarvo/music'
import { orderToWire, unreadOf } from '../tarvo/order-words'
import { cancelOrder, checkout } from '../tarvo/ordering'
import { fillYear } from '../tarvo/past-year'
import { orderOf, ordersOf, shopperOf, tarvoIn } from '../tarvo/records'
import { answerOpenReviews, deleteReview, reviewsOf, submitReview } from '../tarvo/reviews'
import { bringThreadsToLife, sayInThread, threadSignals, threadToWire } from '../tarvo/threads'
import { wavAnswer } from '../wav-answer'
import { cancelWish, followWish, makeWish, wishesToWire, wishText } from '../tarvo/wishes'
import { activePersonaOf, charactersOf, onPeopleGone } from './characters'
import { areFriends } from './friends'

const ROOT = '/v1/tarvo'
const SHOPS_A_PAGE = 5
const DISHES_A_PAGE = 20
const REVIEWS_A_PAGE = 6

/** A street of small shops: food is ordered, cooked, brought, and now and then a present. */
export const tarvo: CreateDomain = (backend) => {
  // Keep reading the lists through `state` instead of copying them into constants: the handler for
  // people who are gone puts new arrays in place of `orders`, `reviews` and `wishes`, so a copy
  // would go stale.
  const state = tarvoIn(backend)
  bringGiftsToLife(backend)
  bringThreadsToLife(backend)
  answerOpenReviews(backend)
  // Runs once, at creation, over the orders and wishes the state already holds.
  for (const order of state.orders) followOrder(backend, order)
  for (const wish of state.wishes) followWish(backend, wish)
  onPeopleGone(backend, (userId) => {
    delete state.carts[userId]
    delete state.blocked[userId]
    state.orders = state.orders.filter((order) => order.userId !== userId)
    state.reviews = state.reviews.filter((review) => review.userId !== userId)
    // Has to come before the wishes themselves are filtered, because the shops to remove are known
    // only through them. A wish without a `shopId` has no shop to remove.
    for (const { shopId } of state.wishes.filter((wish) => wish.userId === userId)) {
      if (shopId) delete state.wishedShops[shopId]
    }
    state.wishes = state.wishes.filter((wish) => wish.userId !== userId)
    backend.state.changed()
  })
  // The badge adds delivered orders this persona has yet to confirm to the unread messages of both
  // threads. Two unconfirmed orders and three unread rider messages give 5. Without an active
  // persona the list is empty, so the reducer never runs, which is what makes `persona!` hold.
  onBadgesAsked(backend, (userId): Record<string, number> => {
    const persona = activePersonaOf(backend, userId)
    const orders = persona ? ordersOf(backend, persona) : []
    const waiting = orders.filter(
      ({ status, receiverId, receivedAt }) =>
        status === 'completed' && receiverId === persona?.id && !receivedAt,
    ).length
    const unread = orders.reduce(
      (sum, order) => sum + unreadOf(order, 'merchant', persona!) + unreadOf(order, 'rider', persona!),
      0,
    )
    return { 'shell.app.tarvo': waiting + unread }
  })

  // Gathers what a route needs to know about its caller. `address` resolves a path against the
  // request's own URL, so links carry the host the client used. `viewer` is a function so that the
  // acting character is looked up only by the routes that ask for it.
  const asker = (context: RequestContext) => {
    const { userId } = context.get('session')
    const address: Address = (path) => new URL(path, context.req.url).href
    const viewer = () => shopperOf(backend, userId, context.req.header('x-acting-character-id'))
    return { userId, address, viewer }
  }
  // Signals name the acting character in their envelope, where HTTP requests use a header; both
  // end in the same lookup.
  const shopper = ({ userId, envelope }: SignalInput) =>
    shopperOf(backend, userId, envelope.actingCharacterId)
  /** Saves what a handler has changed. */
  const saved =
    (handle: (input: SignalInput) => Record<string, unknown> | void): SignalHandler =>
    (input) => {
      // The handler has to finish its work synchronously, since `changed()` follows at once. If it
      // throws, `changed()` is skipped; if it returns nothing, the acknowledgement is an empty
      // object.
      const ack = handle(input) ?? {}
      backend.state.changed()
      return ack
    }

  return {
    routes(app) {
      app.get(`${ROOT}/health`, (context) => context.json({ ok: true }))
      app.get(`${ROOT}/streets`, (context) =>
        context.json({ items: [{ id: STREET.id, name: STREET.name, deliveryCopy: STREET.deliveryCopy }] }),
      )
      app.get(`${ROOT}/streets/:id`, (context) => {
        if (context.req.param('id') !== STREET.id) throw new ApiFailure(404, 'tarvo_street_not_found')
        const { userId, address } = asker(context)
        const { categoryId, shopId } = context.req.query()
        const shops = openShopsOf(backend, userId).filter(
          ({ category }) => !categoryId || category === categoryId,
        )
        // A `shopId` that is absent, or that the category filter has removed, falls back to the
        // first shop left. With no shops at all, the answer carries neither `shopId` nor `dishes`.
        const chosen = shops.find(({ id }) => id === shopId) ?? shops[0]
        const cards = shops.map((shop) => shopToWire(backend, shop, address))
        // The street's rating is the plain mean of its shops, not weighted by reviews: shops at
        // 4.0 and 5.0 give 4.5 however many reviews each has. An empty street gives null, as
        // dividing by zero shops would give NaN.
        const rated = shops.map(({ ratingAvg }) => ratingAvg)
        const { name, deliveryCopy, categories } = STREET
        return context.json({
          street: {
            name,
            deliveryCopy,
            ratingAvg: rated.length ? rated.reduce((sum, rating) => sum + rating, 0) / rated.length : null,
            reviewCount: cards.reduce((sum, { reviewCount }) => sum + Number(reviewCount), 0),
          },
          categories,
          shops: cards,
          ...(chosen && { shopId: chosen.id, dishes: dishesToWire(chosen, address) }),
        })
      })
      app.get(`${ROOT}/shops`, (context) => {
        const { userId, address } = asker(context)
        const q = text(context.req.query('q'))
        // Matching here is case-sensitive, and an empty `q` keeps every shop because any name
        // includes the empty string. The search route differs on both points.
        const shops = openShopsOf(backend, userId).filter(({ name }) => name.includes(q))
        const page = pageOf(shops, context.req.query('cursor'), SHOPS_A_PAGE)
        return context.json({ ...page, items: page.items.map((shop) => shopToWire(backend, shop, address)) })
      })
      app.get(`${ROOT}/shops/:id`, (context) => {
        const { userId, address } = asker(context)
        const shop = shopOf(backend, userId, context.req.param('id'))
        // Sends just the first page. The `/dishes` route below uses the same page size, so the
        // cursor given here continues there without a gap or a repeat.
        const { items, nextCursor } = pageOf(dishesToWire(shop, address), undefined, DISHES_A_PAGE)
        const sales = shop.dishes.map(({ monthlySales }) => monthlySales)
        // With no dishes this is -Infinity, and with no sales it is 0; both fail the `most > 0`
        // test, so no best seller is named. On a tie the first dish wins: sales of 3, 9, 9 pick
        // index 1.
        const most = Math.max(...sales)
        return context.json({
          shop: shopToWire(backend, shop, address),
          dishes: items,
          nextDishCursor: nextCursor ?? undefined,
          topSalesSpuId: most > 0 ? spuIdOf(shop, sales.indexOf(most)) : undefined,
        })
      })
      app.get(`${ROOT}/shops/:id/dishes`, (context) => {
        const { userId, address } = asker(context)
        const shop = shopOf(backend, userId, context.req.param('id'))
        return context.json(pageOf(dishesToWire(shop, address), context.req.query('cursor'), DISHES_A_PAGE))
      })
      app.get(`${ROOT}/shops/:id/reviews`, (context) => {
        const { userId, viewer } = asker(context)
        const { mine, rating, cursor } = context.req.query()
        // The filters add up, and a rating of 3 is neither good nor bad. They run before paging,
        // so a cursor counts filtered reviews and fits only a request with the same filters.
        const reviews = reviewsOf(backend, shopOf(backend, userId, context.req.param('id')), viewer())
          .filter((review) => mine !== '1' || review.mine)
          .filter((review) => rating !== 'good' || review.rating >= 4)
          .filter((review) => rating !== 'bad' || review.rating <= 2)
        return context.json(pageOf(reviews, cursor, REVIEWS_A_PAGE))
      })
      app.get(`${ROOT}/search`, (context) => {
        const { userId, address } = asker(context)
        const q = text(context.req.query('q')).toLowerCase()
        const open = openShopsOf(backend, userId)
        // The check for an empty `q` is needed because every title includes the empty string, and
        // a blank search would return the whole street.
        const found = (title: string) => q !== '' && title.toLowerCase().includes(q)
        const skus = open.flatMap((shop) =>
          shop.dishes.flatMap((dish, at) => {
            // A hit on the shop's name brings in all its dishes, even those whose own title
            // doesn't match.
            if (!found(dish.title) && !found(shop.name)) return []
            const spuId = spuIdOf(shop, at)
            // A dish is represented by its first sku, next to the dish's base price.
            const [sku] = skusOf(dish, spuId)
            const { title: spuTitle, priceCents } = dish
            return [
              { id: sku?.id, shopId: shop.id, spuTitle, priceCents, coverUrl: dishPicture(spuId, address) },
            ]
          }),
        )
        // A shop is listed when its name matches or when at least two of its dishes do. With a
        // single matching dish it shows up through that dish alone.
        const shops = open.filter(
          (shop) => found(shop.name) || skus.filter(({ shopId }) => shopId === shop.id).length > 1,
        )
        return context.json({ q, shops: shops.map((shop) => shopToWire(backend, shop, address)), skus })
      })
      app.get(`${ROOT}/skus/:id`, (context) => {
        const { address, viewer } = asker(context)
        const found = findSku(backend, context.req.param('id'))
        if (!found) throw new ApiFailure(404, 'tarvo_sku_not_found')
        const { shop, dish, spuId, sku } = found
        const reviews = skuReviews(sku.id, viewer())
        const stars = reviews.reduce((sum, { rating }) => sum + rating, 0)
        // The list price shifts by as much as the sku differs from the dish's base price. With a
        // base of 2000, a list price of 2500 and a sku at 2300, the answer is 2500 + 2300 - 2000 =
        // 2800, so the discount stays 500. A missing or zero list price passes through unchanged.
        // A sku without specs takes the dish's title.
        const { title: spuTitle, listPriceCents, monthlySales, tags = [], priceCents } = dish
        return context.json({
          sku: {
            ...sku,
            spuTitle,
            title: sku.specs.map(({ label }) => label).join('·') || spuTitle,
            shopId: shop.id,
            listPriceCents: listPriceCents && listPriceCents + sku.priceCents - priceCents,
            monthlySales,
            tags,
            coverUrl: dishPicture(spuId, address),
            reviewCount: reviews.length,
            ratingAvg: reviews.length ? stars / reviews.length : null,
          },
          reviews,
        })
      })
      app.get(`${ROOT}/skus/:id/reviews`, (context) =>
        context.json({ items: skuReviews(context.req.param('id'), asker(context).viewer()) }),
      )
      app.get(`${ROOT}/cart`, (context) => {
        const { userId, address } = asker(context)
        return context.json(cartToWire(backend, userId, address))
      })
      app.get(`${ROOT}/wishes`, (context) => {
        const { userId, address } = asker(context)
        return context.json(wishesToWire(backend, userId, address))
      })
      app.get(`${ROOT}/mine`, (context) => {
        const { address, viewer } = asker(context)
        return context.json(mineOf(backend, viewer(), timeZoneOf(context), address))
      })
      app.get(`${ROOT}/orders`, (context) => {
        const { address, viewer } = asker(context)
        const eater = viewer()
        return context.json({
          items: ordersOf(backend, eater).map((order) => orderToWire(backend, order, eater, address)),
        })
      })
      app.get(`${ROOT}/orders/:id`, (context) => {
        const { address, viewer } = asker(context)
        const order = orderOf(backend, viewer(), context.req.param('id'))
        return context.json(orderToWire(backend, order, viewer(), address))
      })
      app.get(`${ROOT}/orders/:id/thread`, (context) => {
        const { address, viewer } = asker(context)
        const order = orderOf(backend, viewer(), context.req.param('id'))
        // Any role other than `rider`, or none, opens the merchant's thread.
        const role = context.req.query('role') === 'rider' ? 'rider' : 'merchant'
        return context.json(threadToWire(backend, order, role, address))
      })
      app.post(`${ROOT}/orders/:id/live-activity-token`, (context) => {
        orderOf(backend, asker(context).viewer(), context.req.param('id'))
        return context.json({ ok: true })
      })
      app.get('/corvane/system-bgm/v1/:file', (context) => {
        const tune = playTune(context.req.param('file').replace(/\.mp3$/, ''))
        if (!tune) throw new ApiFailure(404, 'not_found')
        return wavAnswer(tune, context.req.header('range'))
      })
      app.get('/media/tarvo/dishes/:file', (context) => {
        // The file name is completed to a sku id with `.0`, so that the sku lookup can be used to
        // reach the dish and its look.
        const found = findSku(backend, `${context.req.param('file').replace(/\.svg$/, '')}.0`)
        if (!found) throw new ApiFailure(404, 'not_found')
        return svgAnswer(drawDish(found.dish.look))
      })
      app.get('/media/tarvo/shops/:file', (context) => {
        const shop = findShop(backend, context.req.param('file').replace(/\.svg$/, ''))
        if (!shop) throw new ApiFailure(404, 'not_found')
        // The shop's picture includes its first dish, so a shop needs at least one dish.
        return svgAnswer(drawShop({ ...shop.look, dish: shop.dishes[0]!.look }))
      })
    },
    signals: {
      ...threadSignals(backend),
      'tarvo.cart.upsert_item': saved(({ userId, payload }) => putInCart(backend, userId, payload)),
      'tarvo.cart.remove_item': saved(({ userId, payload }) =>
        takeFromCart(backend, userId, (skuId) => skuId === payload.skuId),
      ),
      'tarvo.checkout': saved((input) => {
        // One checkout can yield several orders, so the acknowledgement carries a list of ids.
        const orders = checkout(backend, shopper(input), input.payload)
        return { orderIds: orders.map(({ id }) => id) }
      }),
      'tarvo.order.confirm_receipt': saved((input) => {
        const eater = shopper(input)
        const order = orderOf(backend, eater, input.payload.orderId)
        // Confirming is up to the receiver, who need not be the buyer, and is possible only once
        // the order is completed.
        if (order.receiverId !== eater.id) throw new ApiFailure(403, 'tarvo_receipt_not_receiver')
        if (order.status !== 'completed') throw new ApiFailure(409, 'tarvo_receipt_not_delivered')
        // `??=` keeps the first time of receipt when the signal is repeated. The summary is
        // announced next because the badge counts completed orders that lack `receivedAt`.
        order.receivedAt ??= new Date().toISOString()
        announceSummary(backend, input.userId)
      }),
      'tarvo.order.share': saved((input) => {
        const buyer = shopper(input)
        const order = orderOf(backend, buyer, input.payload.orderId)
        // Sharing by someone other than the buyer, or a second time, is quietly ignored, so this
        // handler tells the receiver at most once per order.
        if (order.buyerId !== buyer.id || order.sharedAt) return
        order.sharedAt = new Date().toISOString()
        tellReceiver(backend, order)
      }),
      'tarvo.order.cancel': saved((input) => {
        const buyer = shopper(input)
        const order = orderOf(backend, buyer, input.payload.orderId)
        if (order.buyerId !== buyer.id) throw new ApiFailure(403, 'tarvo_order_not_buyer')
        cancelOrder(backend, order)
      }),
      'tarvo.shop_birth.wish': saved(({ userId, payload }) => makeWish(backend, userId, wishText(payload))),
      'tarvo.shop_birth.cancel': saved(({ userId, payload }) => cancelWish(backend, userId, payload.birthId)),
      'tarvo.shop.block': saved(({ userId, payload }) => {
        const { id } = shopOf(backend, userId, text(payload.shopId))
        // The set keeps each id once, so blocking the same shop again leaves the list as it was.
        state.blocked[userId] = [...new Set([...(state.blocked[userId] ?? []), id])]
      }),
      'tarvo.review.submit': saved((input) => submitReview(backend, shopper(input), input.payload)),
      'tarvo.review.delete': saved((input) => deleteReview(backend, shopper(input), input.payload.reviewId)),
    },
    control(app) {
      /** A year of meals, as if they had been eaten: `{userId, count?}`. */
      app.post('/tarvo/fill', async (context) => {
        const { userId, count } = await readJson(context)
        const persona = activePersonaOf(backend, text(userId))
        if (!persona) throw new ApiFailure(404, 'persona_required')
        // Friendship is recorded between virtual accounts, hence the comparison by
        // `virtualAccountId` and not by character id.
        const friends = charactersOf(backend, persona.ownerUserId).filter((other) =>
          areFriends(backend, persona.virtualAccountId, other.virtualAccountId),
        )
        // A missing, zero or non-numeric `count` becomes 60.
        fillYear(backend, persona, friends, Number(count) || 60)
        return context.json({})
      })
      /** Brings the user's newest order that is under way one stage on: `{userId}`. */
      app.post('/tarvo/advance', async (context) => {
        const { userId } = await readJson(context)
        // `findLast` yields the newest order only as long as new orders are added at the end of
        // the array.
        const order = state.orders.findLast((each) => each.userId === userId && isUnderWay(each))
        if (!order) throw new ApiFailure(404, 'tarvo_order_not_found')
        advanceOrder(backend, order)
        return context.json({ orderId: order.id, status: order.status })
      })
      /** The rider or the merchant of the newest order writes: `{userId, role, body}`. */
      app.post('/tarvo/say', async (context) => {
        const { userId, role, body } = await readJson(context)
        // Unlike the advance endpoint, this takes the newest order whatever its stage, even a
        // finished one.
        const order = state.orders.findLast((each) => each.userId === userId)
        if (!order) throw new ApiFailure(404, 'tarvo_order_not_found')
        // The default is the reverse of the thread route's: any role but `merchant` speaks as the
        // rider. An empty body becomes the stock phrase.
        sayInThread(backend, order, role === 'merchant' ? 'merchant' : 'rider', text(body) || '到啦')
        return context.json({ orderId: order.id })
      })
    },
  }

  // Finds the reviews that concern one sku, and throws a 404 for an unknown id. A review counts if
  // it was written for an order line with this sku or if its body mentions the dish's title, so a
  // review can appear under several skus.
  function skuReviews(skuId: string, viewer: ReturnType<typeof shopperOf>) {
    const found = findSku(backend, skuId)
    if (!found) throw new ApiFailure(404, 'tarvo_sku_not_found')
    // The `skuIds` are read from the stored reviews and carried over by review id to the list
    // `reviewsOf` prepares for the viewer.
    const written = new Set(state.reviews.filter(({ skuIds }) => skuIds.includes(skuId)).map(({ id }) => id))
    return reviewsOf(backend, found.shop, viewer).filter(
      ({ id, body }) => written.has(id) || body.includes(found.dish.title),
    )
  }
}

/**
 * The cursor is an offset written as a string. With 12 items and a size of 5, no cursor gives
 * items 0 to 4 and "5", while "10" gives the last two and null. Text that isn't a number and
 * negative values start from 0, and fractions are rounded down. Exactly 5 items give null at once,
 * since 5 < 5 is false.
 */
function pageOf<Item>(items: Item[], cursor: string | undefined, size: number) {
  const from = Math.max(0, Math.floor(Number(cursor) || 0))
  const to = from + size
  return { items: items.slice(from, to), nextCursor: to < items.length ? String(to) : null }
}

function timeZoneOf(context: RequestContext): string {
  const given = text(context.req.header('x-user-timezone'))
  try {
    // Built only for its check: the constructor throws a RangeError for a time zone it doesn't
    // know, and the catch then supplies the default.
    new Intl.DateTimeFormat('en', { timeZone: given })
    return given || 'Asia/Shanghai'
  } catch {
    return 'Asia/Shanghai'
  }
}
