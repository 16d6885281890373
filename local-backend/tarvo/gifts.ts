/*
 * Turns orders between two befriended characters into direct chat: progress cards sent by the
 * buyer and short spoken reactions from the receiver. bringGiftsToLife registers the two triggers,
 * a completed order and the tarvo_takeout command, while tellReceiver is called for one order at a
 * time. Reactions and told cards pass through peopleOf, so a null from it silently ends them; the
 * command already brings its own conversation.
 */
import type { Backend } from '../context'
import { deliver, openDirectConversation } from '../chat/delivery'
import { sayLine } from '../chat/language-gate'
import type { Conversation } from '../chat/records'
import { onSmallCommand } from '../chat/small-commands'
import { findCharacter, type CharacterRecord } from '../domains/characters'
import { areFriends, mayWrite } from '../domains/friends'
import { ORDER_TEXTS } from '../people/command-answers'
import { GIFT_THANKS, GIFT_TOLD, SHOPS } from '../people/tarvo-shops'
import { writesForeignLanguage } from '../writer'
import { onOrderMoved } from './delivery'
import { skusOf, spuIdOf } from './menu'
import { dishesIn, shareLineOf } from './order-words'
import { placeOrder } from './ordering'
import type { StoredOrder } from './records'

const PAUSE_MS = 1600
const ORDERING_MS = 9000

/**
 * The list must not be empty: index 0 would then give undefined despite the type.
 */
const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(Math.random() * items.length)]!

/** Friends notice food that they didn't order, and order some when they are asked. */
export function bringGiftsToLife(backend: Backend): void {
  onOrderMoved(backend, (order) => {
    if (order.status !== 'completed') return
    const people = peopleOf(backend, order)
    // A persona confirms the delivery by hand, so receivedAt must stay null for them; stamping it
    // here would remove their receipt action. Orders bought for oneself stop here too, since
    // peopleOf gives null for them.
    if (!people || people.receiver.characterType === 'persona') return
    order.receivedAt = new Date().toISOString()
    react(backend, order, GIFT_THANKS)
  })
  onSmallCommand(backend, 'tarvo_takeout', ({ character, persona, conversation }) =>
    backend.later(ORDERING_MS, () => {
      // The order is placed when the timer fires, so createdAt and the arrival time count from the
      // card, not from the command.
      const order = orderFor(backend, character, persona)
      sendCard(backend, conversation, character, { cardText: oneOf(ORDER_TEXTS), orderId: order.id })
    }),
  )
}

/** The buyer shows the friend in their chat what is on its way. */
export function tellReceiver(backend: Backend, order: StoredOrder): void {
  const people = peopleOf(backend, order)
  if (!people) return
  const { buyer, receiver, conversation } = people
  sendCard(backend, conversation, buyer, { cardText: shareLineOf(backend, order), orderId: order.id })
  if (receiver.characterType === 'npc' && order.status !== 'completed') react(backend, order, GIFT_TOLD)
}

function sendCard(
  backend: Backend,
  conversation: Conversation,
  { virtualAccountId: senderVirtualAccountId }: CharacterRecord,
  metadata: { cardText: string; orderId: string },
): void {
  const messageKind = 'tarvo_progress_card'
  deliver(backend, conversation, { senderVirtualAccountId, messageKind, body: metadata.cardText, metadata })
}

/**
 * The friendship check comes before openDirectConversation, so no chat is opened for two who are
 * not friends.
 */
function peopleOf(backend: Backend, { buyerId, receiverId }: StoredOrder) {
  const buyer = findCharacter(backend, buyerId)
  const receiver = findCharacter(backend, receiverId)
  if (!buyer || !receiver || buyer === receiver || buyer.deletedAt || receiver.deletedAt) return null
  const accounts = [buyer.virtualAccountId, receiver.virtualAccountId] as const
  if (!areFriends(backend, ...accounts)) return null
  return { buyer, receiver, conversation: openDirectConversation(backend, ...accounts) }
}

function react(backend: Backend, order: StoredOrder, lines: Record<'zh' | 'en', string[][]>): void {
  const people = peopleOf(backend, order)
  if (!people) return
  const { receiver, conversation } = people
  const said = oneOf(lines[writesForeignLanguage(receiver) ? 'en' : 'zh'])
  // Works through one script by calling itself, each line a pause after the one before: three
  // lines come at 1600, 3200 and 4800 ms.
  const say = ([line, ...rest]: string[]): void => {
    if (line === undefined) return
    backend.later(PAUSE_MS, () => {
      // Asked again before each line, because things may change during the pauses. A refusal drops
      // the rest of the script as well, since say(rest) is not reached.
      if (!mayWrite(backend, conversation)) return
      sayLine(backend, conversation, receiver, line.replace('{dish}', dishesIn(order)))
      say(rest)
    })
  }
  say(said)
}

/**
 * Goes around checkout: no cart, stock or minimum order is looked at, and goods is simply the
 * price of one piece of the first variant.
 */
function orderFor(backend: Backend, buyer: CharacterRecord, receiver: CharacterRecord): StoredOrder {
  const shop = oneOf(SHOPS)
  const dish = shop.dishes[0]!
  const sku = skusOf(dish, spuIdOf(shop, 0))[0]!
  const items = [{ skuId: sku.id, title: sku.title, quantity: 1, priceCents: sku.priceCents }]
  const remarks = writesForeignLanguage(buyer)
    ? { remark: 'Extra napkins please!', remarkZh: '请多放几张纸巾！' }
    : { remark: '多给一点，TA 又没好好吃饭' }
  return placeOrder(backend, { shop, items, goods: sku.priceCents }, { buyer, receiver, ...remarks })
}
