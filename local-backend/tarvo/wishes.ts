/*
 * Lets a user pay for a wish for a shop and then brings that shop into being. A wish is priced,
 * paid and stored, after which a chain of timers takes it from published through opening to open,
 * adding the shop to the shared state on the way. Cancelling is possible while it is published and
 * gives back what was paid. Each timer checks that the wish still stands where it did when the
 * timer was set, so a cancelled wish simply stops moving.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { releaseBatteries, spendBatteries } from '../battery/assets'
import { notify } from '../engagement/notify'
import { ApiFailure, text } from '../http'
import { WISH_KITCHENS, WISH_WORDS } from '../people/tarvo-wishes'
import { moveMoney } from '../wallet/ledger'
import { shopPicture, type Address } from './menu'
import { tarvoIn, type StoredWish } from './records'

const LONGEST = 500
const GOLD_CENTS = 200
const BATTERIES = 2
const GOLD_A_DAY = 3
const WISHES_A_DAY = 5
const DAY_MS = 24 * 60 * 60_000
const STAGE_MS = 20_000

const LABELS = { published: '等人认领', opening: '开店中', open: '已开店', cancelled: '已取消' }

const wishesOf = (backend: Backend, userId: string) =>
  tarvoIn(backend).wishes.filter((wish) => wish.userId === userId)

/**
 * A rolling 24 hours, not a calendar day.
 */
const isToday = ({ createdAt }: StoredWish) => Date.now() - Date.parse(createdAt) < DAY_MS

/**
 * With three or fewer gold wishes allowed, the first three cost 200 cents each, the fourth and
 * fifth two batteries each, and a sixth gets null. Cancelled wishes count too.
 */
function priceOf(backend: Backend, userId: string): StoredWish['paid'] | null {
  const today = wishesOf(backend, userId).filter(isToday).length
  if (today >= WISHES_A_DAY) return null
  return today < GOLD_A_DAY ? { kind: 'gold', amount: GOLD_CENTS } : { kind: 'battery', amount: BATTERIES }
}

/**
 * The boss is settled when the wish is made, but withheld while it is still published. A null
 * quote goes with the reason it is blocked.
 */
export function wishesToWire(backend: Backend, userId: string, address: Address) {
  const price = priceOf(backend, userId)
  return {
    items: wishesOf(backend, userId)
      .reverse()
      .map(({ id, text: words, bossName, phase, shopId }) => ({
        id,
        text: words,
        ...(phase !== 'published' && { bossName }),
        phase,
        phaseLabel: LABELS[phase],
        cancellable: phase === 'published',
        ...(shopId && {
          shopId,
          shopName: tarvoIn(backend).wishedShops[shopId]?.name,
          shopAvatarUrl: shopPicture(shopId, address),
        }),
      })),
    quote: price && {
      kind: price.kind,
      ...(price.kind === 'gold' ? { amountCents: price.amount } : { batteryAmount: price.amount }),
      reason: 'daily',
    },
    quoteBlocked: price ? null : 'daily_limit',
    promptGroups: WISH_WORDS,
  }
}

export function makeWish(backend: Backend, userId: string, words: string): void {
  if (!words || words.length > LONGEST) throw new ApiFailure(400, 'tarvo_wish_text_invalid')
  const paid = priceOf(backend, userId)
  if (!paid) throw new ApiFailure(429, 'tarvo_wish_daily_limit')
  // Payment comes before storing: if it throws, no wish is left behind.
  const entryId = pay(backend, userId, paid)
  const wish: StoredWish = {
    id: randomUUID(),
    userId,
    text: words,
    bossName: kitchenFor(words).boss,
    phase: 'published',
    shopId: null,
    createdAt: new Date().toISOString(),
    paid: { ...paid, entryId },
  }
  tarvoIn(backend).wishes.push(wish)
  backend.state.changed()
  followWish(backend, wish)
}

/**
 * The first kitchen whose pattern fits wins, and the first in the list serves when none does.
 */
const kitchenFor = (words: string) =>
  WISH_KITCHENS.find(({ about }) => about.test(words)) ?? WISH_KITCHENS[0]!

/**
 * Returns the battery entry's id, which cancelling needs to release it; gold gives undefined, as
 * its refund is a new credit.
 */
function pay(backend: Backend, userId: string, { kind, amount }: StoredWish['paid']): string | undefined {
  if (kind === 'battery') {
    const shortage = new ApiFailure(402, 'tarvo_wish_insufficient_battery')
    return spendBatteries(backend, userId, amount, 'Tarvo许愿', shortage)
  }
  try {
    moveMoney(backend, userId, {
      title: 'Tarvo许愿',
      direction: 'debit',
      amount,
      sourceType: 'tarvo_wish',
      sourceIconType: 'tarvo',
    })
  } catch (error) {
    // The wallet's own shortage becomes this feature's error; other failures pass through
    // unchanged.
    const isShort = error instanceof ApiFailure && error.code === 'wechat_wallet_insufficient_balance'
    throw isShort ? new ApiFailure(402, 'tarvo_wish_insufficient_gold') : error
  }
}

export function cancelWish(backend: Backend, userId: string, id: unknown): void {
  const wish = wishesOf(backend, userId).find((each) => each.id === id)
  if (!wish) throw new ApiFailure(404, 'tarvo_wish_not_found')
  if (wish.phase !== 'published') throw new ApiFailure(409, 'tarvo_wish_not_cancellable')
  // Changed before the refund, so a repeated cancel fails the phase check and can't pay out twice.
  wish.phase = 'cancelled'
  // Refunds what this wish cost, not what the next one would.
  const { kind, amount, entryId = '' } = wish.paid
  if (kind === 'battery') {
    releaseBatteries(backend, userId, entryId)
  } else {
    moveMoney(backend, userId, {
      title: 'Tarvo许愿退款',
      direction: 'credit',
      amount,
      sourceType: 'tarvo_refund',
      sourceIconType: 'tarvo',
    })
  }
  backend.state.changed()
}

/** Somebody takes the wish up, fits out a shop, and opens it. */
export function followWish(backend: Backend, wish: StoredWish): void {
  // The phase and shop id seen now identify the step. If two chains follow one wish, the first to
  // fire moves it on and the other stops.
  const { phase, shopId } = wish
  if (phase === 'open' || phase === 'cancelled') return
  backend.later(STAGE_MS, () => {
    if (wish.phase !== phase || wish.shopId !== shopId || !tarvoIn(backend).wishes.includes(wish)) return
    // One step every 20 seconds: taken up after 20, shop fitted out after 40, open after 60.
    if (phase === 'published') wish.phase = 'opening'
    else if (!shopId) fitOut(backend, wish)
    else open(backend, wish, shopId)
    backend.state.changed()
    followWish(backend, wish)
  })
}

function fitOut(backend: Backend, wish: StoredWish): void {
  // The same words find the same kitchen as in makeWish, so the shop's boss is the one named on
  // the wish. The pattern is left out of the stored shop.
  const { about: _, ...kitchen } = kitchenFor(wish.text)
  // The "wish-" prefix is what reviewsOf looks for to leave out ready-made reviews.
  const id = `wish-${wish.id}`
  tarvoIn(backend).wishedShops[id] = {
    ...kitchen,
    id,
    serviceNotice: `因为你说：${wish.text.slice(0, 40)}`,
    badge: { kind: 'fresh', text: '你的心愿' },
    minOrderCents: 0,
    deliveryFeeCents: 0,
    distanceKm: 0.2,
    etaMinutes: 4,
    ratingAvg: 5,
  }
  wish.shopId = id
}

/** One whose shop has long been open. */
export function addPastWish(backend: Backend, userId: string, words: string, createdAt: string): void {
  const wish: StoredWish = {
    id: randomUUID(),
    userId,
    text: words,
    bossName: kitchenFor(words).boss,
    phase: 'open',
    shopId: null,
    createdAt,
    paid: { kind: 'gold', amount: GOLD_CENTS },
  }
  tarvoIn(backend).wishes.push(wish)
  fitOut(backend, wish)
}

function open(backend: Backend, wish: StoredWish, shopId: string): void {
  wish.phase = 'open'
  const shop = tarvoIn(backend).wishedShops[shopId]
  notify(backend, wish.userId, {
    source: 'tarvo',
    category: 'tarvo_wish',
    title: '你许愿的店开门了',
    body: `${shop?.boss ?? ''}在${shop?.name ?? ''}等你`,
    target: 'tarvo_shop',
    params: { shopId },
  })
}

export const wishText = (payload: Record<string, unknown>): string => text(payload.text)
