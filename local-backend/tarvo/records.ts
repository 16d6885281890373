import type { Backend } from '../context'
import { activePersonaOf, ownCharacter, type CharacterRecord } from '../domains/characters'
import { ApiFailure, text } from '../http'
import type { Shop } from '../people/tarvo-shops'

export type OrderStatus = 'paid' | 'accepted' | 'delivering' | 'completed' | 'cancelled'
export type ThreadRole = 'merchant' | 'rider'

export interface ThreadLine {
  id: string
  sender: 'buyer' | ThreadRole
  body: string
  createdAt: string
  editedAt: string | null
  /** By the one it was written to. */
  read: boolean
}

export interface StoredOrder {
  id: string
  orderNo: string
  userId: string
  buyerId: string
  /** Who eats; the buyer, unless it is a gift. */
  receiverId: string
  shopId: string
  items: { skuId: string; title: string; quantity: number; priceCents: number }[]
  feeCents: number
  amountCents: number
  remark: string
  remarkZh?: string
  createdAt: string
  etaMinutes: number
  status: OrderStatus
  statusChangedAt: string
  riderName: string
  sharedAt: string | null
  receivedAt: string | null
  threads: Partial<Record<ThreadRole, ThreadLine[]>>
}

export interface StoredReview {
  id: string
  userId: string
  reviewerId: string
  orderId: string
  shopId: string
  skuIds: string[]
  rating: number
  body: string
  reply: string
  createdAt: string
}

export interface StoredWish {
  id: string
  userId: string
  text: string
  bossName: string
  phase: 'published' | 'opening' | 'open' | 'cancelled'
  shopId: string | null
  createdAt: string
  /** With the row of the batteries in the ledger. */
  paid: { kind: 'gold' | 'battery'; amount: number; entryId?: string }
}

interface TarvoSlice {
  carts: Record<string, { skuId: string; quantity: number }[]>
  orders: StoredOrder[]
  reviews: StoredReview[]
  blocked: Record<string, string[]>
  wishes: StoredWish[]
  /** Opened for a wish, by their id. */
  wishedShops: Record<string, Shop>
}

export const tarvoIn = (backend: Backend): TarvoSlice =>
  backend.state.slice<TarvoSlice>('tarvo', () => ({
    carts: {},
    orders: [],
    reviews: [],
    blocked: {},
    wishes: [],
    wishedShops: {},
  }))

/** As whom the user shops: the persona, or the character whose phone they look into. */
export function shopperOf(backend: Backend, userId: string, acting: unknown): CharacterRecord {
  const shopper = text(acting)
    ? ownCharacter(backend, userId, text(acting))
    : activePersonaOf(backend, userId)
  if (!shopper) throw new ApiFailure(409, 'persona_required')
  return shopper
}

/** Newest first: what somebody has ordered, and what others have ordered for them. */
export function ordersOf(backend: Backend, shopper: CharacterRecord): StoredOrder[] {
  return tarvoIn(backend)
    .orders.filter(({ buyerId, receiverId }) => buyerId === shopper.id || receiverId === shopper.id)
    .reverse()
}

export function orderOf(backend: Backend, shopper: CharacterRecord, id: unknown): StoredOrder {
  const found = ordersOf(backend, shopper).find((order) => order.id === id)
  if (!found) throw new ApiFailure(404, 'tarvo_order_not_found', '找不到这张订单')
  return found
}
