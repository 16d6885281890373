/*
 * Keeps the reviews users write, shows them ahead of a shop's ready-made ones, and has the shop's
 * boss reply after a delay. A submitted review is pushed into the shared Tarvo state and its
 * answer is scheduled; when the timer fires, the reply is written into that same object and the
 * user is notified. A review can be deleted while its answer is pending, so the answering step
 * first checks that the object is still stored.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { findCharacter, type CharacterRecord } from '../domains/characters'
import { notify } from '../engagement/notify'
import { ApiFailure, text } from '../http'
import { REVIEWS, type Shop } from '../people/tarvo-shops'
import { REVIEW_ANSWERS } from '../people/tarvo-talk'
import { findShop } from './menu'
import { orderOf, tarvoIn, type StoredReview } from './records'

const LONGEST = 200
const ANSWER_MS = 25_000
const DAY_MS = 24 * 60 * 60_000

interface ShownReview {
  id: string
  reviewerName?: string
  avatarUrl?: string
  rating: number
  body: string
  reply: string
  createdAt: string
  mine: boolean
}

/** The newest first: what users wrote, then what the street has said before them. */
export function reviewsOf(backend: Backend, shop: Shop, viewer: CharacterRecord): ShownReview[] {
  // Reviews are pushed at the end, so reversing gives newest first; filter has already made a new
  // array, so the stored order stays as it is.
  const written = tarvoIn(backend)
    .reviews.filter(({ shopId }) => shopId === shop.id)
    .map((review) => toWire(backend, review, viewer))
    .reverse()
  // Shops fitted out for a wish have ids starting with "wish-" and start without ready-made
  // reviews.
  return [...written, ...(shop.id.startsWith('wish-') ? [] : firstReviews(shop))]
}

function toWire(backend: Backend, review: StoredReview, viewer: CharacterRecord): ShownReview {
  const { id, reviewerId, rating, body, reply, createdAt } = review
  const reviewer = findCharacter(backend, reviewerId)
  return {
    id,
    ...(reviewer && { reviewerName: reviewer.displayName }),
    ...(reviewer?.avatarUrl && { avatarUrl: reviewer.avatarUrl }),
    rating,
    body,
    reply,
    createdAt,
    mine: reviewerId === viewer.id,
  }
}

function firstReviews({ id, boss, dishes }: Shop): ShownReview[] {
  // The sum of the id's character codes rotates REVIEWS, so shops tend to open with different ones
  // while one shop keeps its order. With 10 entries and a sum of 1234, the list would start at
  // entry 4. The shop needs at least one dish.
  const start = [...id].reduce((sum, sign) => sum + sign.charCodeAt(0), 0)
  return REVIEWS.map((_, at) => {
    const [reviewerName, rating, body, reply = ''] = REVIEWS[(at + start) % REVIEWS.length]!
    const dish = dishes[at % dishes.length]!.title
    return {
      id: `${id}.review.${at}`,
      reviewerName,
      rating,
      body: body.replace('{dish}', dish).replace('{boss}', boss),
      reply,
      createdAt: new Date(Date.now() - (at * 3 + 1) * DAY_MS).toISOString(),
      mine: false,
    }
  })
}

export function submitReview(
  backend: Backend,
  reviewer: CharacterRecord,
  payload: Record<string, unknown>,
): void {
  const order = orderOf(backend, reviewer, payload.orderId)
  const { reviews } = tarvoIn(backend)
  // One review per order; deleting it makes the order reviewable again.
  if (reviews.some(({ orderId }) => orderId === order.id))
    throw new ApiFailure(409, 'tarvo_review_already_exists')
  if (order.status !== 'completed') throw new ApiFailure(409, 'tarvo_review_order_not_completed')
  // Number turns a missing rating into NaN and an empty one into 0, and both are refused below;
  // "4" passes as 4.
  const rating = Number(payload.rating)
  if (!Number.isInteger(rating) || rating < 1 || rating > 5)
    throw new ApiFailure(400, 'tarvo_review_rating_invalid')
  const body = text(payload.body)
  if (body.length > LONGEST) throw new ApiFailure(400, 'tarvo_review_body_too_long')
  const review: StoredReview = {
    id: randomUUID(),
    userId: reviewer.ownerUserId,
    reviewerId: reviewer.id,
    orderId: order.id,
    shopId: order.shopId,
    skuIds: order.items.map(({ skuId }) => skuId),
    rating,
    body,
    reply: '',
    createdAt: new Date().toISOString(),
  }
  reviews.push(review)
  backend.state.changed()
  answerLater(backend, review)
}

export function answerOpenReviews(backend: Backend): void {
  for (const review of tarvoIn(backend).reviews) answerLater(backend, review)
}

function answerLater(backend: Backend, review: StoredReview): void {
  // A rating without words gets no answer, and an empty reply marks a review as still open.
  if (review.body && !review.reply) backend.later(ANSWER_MS, () => answerReview(backend, review))
}

function answerReview(backend: Backend, review: StoredReview): void {
  const shop = findShop(backend, review.shopId)
  // The shop or the review may have gone during the wait.
  if (!shop || !tarvoIn(backend).reviews.includes(review)) return
  // Four and five stars count as happy, one to three as unhappy.
  const fitting = REVIEW_ANSWERS[review.rating >= 4 ? 'happy' : 'unhappy']
  const { orders, reviews } = tarvoIn(backend)
  const rider = orders.find(({ id }) => id === review.orderId)?.riderName ?? '骑手'
  const answers = fitting
    .filter(([about]) => about.test(review.body))
    .flatMap(([, lines]) => lines.map((line) => line.replace('{rider}', rider)))
  // Replies this user has already had, from whichever shop, are passed over; once all fitting
  // lines are used up, the first is repeated. At least one entry must match the text, or there is
  // no line to fall back on.
  const said = new Set(reviews.filter(({ userId }) => userId === review.userId).map(({ reply }) => reply))
  review.reply = answers.find((line) => !said.has(line)) ?? answers[0]!
  backend.state.changed()
  notify(backend, review.userId, {
    source: 'tarvo',
    category: 'tarvo_review',
    title: shop.name,
    body: `${shop.boss}回复了你的评价`,
    target: 'tarvo_shop',
    params: { shopId: shop.id, initialTab: 'reviews' },
  })
}

export function deleteReview(backend: Backend, reviewer: CharacterRecord, id: unknown): void {
  const { reviews } = tarvoIn(backend)
  // Another character's review gives the same 404 as an unknown id.
  const at = reviews.findIndex((review) => review.id === id && review.reviewerId === reviewer.id)
  if (at < 0) throw new ApiFailure(404, 'tarvo_review_not_found')
  reviews.splice(at, 1)
  backend.state.changed()
}
