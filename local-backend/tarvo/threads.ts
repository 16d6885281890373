/*
 * Runs the buyer's two conversations about an order, one with the shop and one with the rider.
 * Signal handlers find the order and thread, check whether writing is allowed and change the
 * lines; a sent message schedules an answer, which goes through sayInThread to be stored and
 * notified. The lines live on the order itself, and pending timers compare them by identity, so an
 * edit has to change a line in place. Startup schedules again whatever is still due.
 */
import { randomUUID } from 'node:crypto'
import type { Backend, SignalHandler, SignalInput } from '../context'
import { notify } from '../engagement/notify'
import { announceSummary } from '../engagement/summary'
import { ApiFailure, text } from '../http'
import { AT_DOOR } from '../people/tarvo-talk'
import { onOrderMoved } from './delivery'
import { findShop, shopPicture, type Address } from './menu'
import { answerInThread } from './thread-answers'
import { orderOf, shopperOf, tarvoIn, type StoredOrder, type ThreadLine, type ThreadRole } from './records'

const LONGEST = 1000
const ANSWER_MS = 3500
/**
 * Serves both as the time a thread stays open after delivery and as the limit for a belated
 * question at the door.
 */
const OPEN_AFTER_MS = 60 * 60_000
const AT_DOOR_MS = 40_000

const roleOf = (scene: unknown): ThreadRole => (scene === 'tarvo.rider' ? 'rider' : 'merchant')

/**
 * Null means the thread has no end yet. A cancelled order closes at once; one completed at 12:00
 * closes at 13:00.
 */
function closingOf({ status, statusChangedAt }: StoredOrder): number | null {
  if (status === 'cancelled') return Date.parse(statusChangedAt)
  return status === 'completed' ? Date.parse(statusChangedAt) + OPEN_AFTER_MS : null
}

/**
 * While an order is merely paid there is no rider to talk to.
 */
function assertPeer({ status }: StoredOrder, role: ThreadRole): void {
  if (role === 'rider' && status === 'paid') throw new ApiFailure(409, 'tarvo_thread_peer_missing')
}

export function threadToWire(backend: Backend, order: StoredOrder, role: ThreadRole, address: Address) {
  assertPeer(order, role)
  const shop = findShop(backend, order.shopId)
  const closing = closingOf(order)
  return {
    peerName: role === 'rider' ? order.riderName : (shop?.boss ?? ''),
    peerAvatarUrl: role === 'rider' ? null : shopPicture(order.shopId, address),
    noticeTitle: role === 'rider' ? '骑手在路上' : '在这里和店家说',
    noticeBody: role === 'rider' ? '骑车时回得慢，等红灯就看。' : '忌口、餐具、多加一勺，都可以说。',
    ...(closing !== null && {
      closed: Date.now() >= closing,
      closesAt: new Date(closing).toISOString(),
      closedText: '对话已结束',
    }),
    messages: order.threads[role] ?? [],
  }
}

/** The signals of an order's two conversations. */
export function threadSignals(backend: Backend): Record<string, SignalHandler> {
  const open = ({ userId, envelope, payload }: SignalInput) => {
    const order = orderOf(backend, shopperOf(backend, userId, envelope.actingCharacterId), payload.documentId)
    const role = roleOf(payload.scene)
    // A missing thread is created on the order itself, so lines pushed later are kept there.
    return { order, role, lines: (order.threads[role] ??= []) }
  }
  // Sending and editing need an open thread; reading and deleting go through `open` and still work
  // after closing.
  const openToWrite = (input: SignalInput) => {
    const thread = open(input)
    assertPeer(thread.order, thread.role)
    const closing = closingOf(thread.order)
    if (closing !== null && Date.now() >= closing) throw new ApiFailure(409, 'chat_composer_closed')
    return thread
  }
  const ownLine = (lines: ThreadLine[], id: unknown): ThreadLine => {
    const line = lines.find((each) => each.id === id)
    if (!line) throw new ApiFailure(404, 'chat_thread_missing')
    if (line.sender !== 'buyer') throw new ApiFailure(403, 'chat_message_not_owner')
    return line
  }
  const bodyOf = ({ payload }: SignalInput): string => {
    const body = text(payload.body)
    if (!body) throw new ApiFailure(400, 'chat_body_empty')
    if (body.length > LONGEST) throw new ApiFailure(400, 'chat_body_too_long')
    return body
  }

  return {
    'chat.send'(input) {
      const { order, role, lines } = openToWrite(input)
      const line = newLine('buyer', bodyOf(input))
      lines.push(line)
      backend.state.changed()
      // The timer keeps the line object, not its text, so an edit made within the 3.5 seconds is
      // what gets answered.
      backend.later(ANSWER_MS, () => answer(backend, order, role, line))
      return { chatMessageId: line.id }
    },
    'chat.edit'(input) {
      const line = ownLine(openToWrite(input).lines, input.payload.messageId)
      // The new body is checked before anything is assigned, so a refused edit leaves the line
      // untouched.
      Object.assign(line, { body: bodyOf(input), editedAt: new Date().toISOString() })
      backend.state.changed()
      return {}
    },
    'chat.delete_message'(input) {
      const { lines } = open(input)
      // ownLine throws for an unknown or foreign line, so indexOf can't give -1 here and splice
      // off the wrong one.
      lines.splice(lines.indexOf(ownLine(lines, input.payload.messageId)), 1)
      backend.state.changed()
      return {}
    },
    'chat.delete_thread'(input) {
      const { order, role } = open(input)
      // A pending answer then finds no last line and stays silent.
      order.threads[role] = []
      backend.state.changed()
      announceSummary(backend, input.userId)
      return {}
    },
    'chat.read'(input) {
      const { lines } = open(input)
      // An unknown id gives -1, the slice is empty and nothing is marked.
      const upTo = lines.findIndex(({ id }) => id === input.payload.messageId)
      for (const line of lines.slice(0, upTo + 1)) if (line.sender !== 'buyer') line.read = true
      backend.state.changed()
      announceSummary(backend, input.userId)
      return {}
    },
  }
}

const newLine = (sender: ThreadLine['sender'], body: string): ThreadLine => ({
  id: randomUUID(),
  sender,
  body,
  createdAt: new Date().toISOString(),
  editedAt: null,
  read: false,
})

/** Only the latest message is answered; whoever writes three in a row gets one answer. */
function answer(backend: Backend, order: StoredOrder, role: ThreadRole, asked: ThreadLine): void {
  const lines = order.threads[role] ?? []
  // Also drops the answer if the message was deleted in the meantime.
  if (lines.at(-1) !== asked) return
  for (const line of lines) if (line.sender === 'buyer') line.read = true
  sayInThread(backend, order, role, answerInThread(backend, order, role, asked.body))
}

export function sayInThread(backend: Backend, order: StoredOrder, role: ThreadRole, body: string): void {
  // The rider may speak first, before the thread exists.
  const lines = (order.threads[role] ??= [])
  lines.push(newLine(role, body))
  backend.state.changed()
  const shop = findShop(backend, order.shopId)
  notify(backend, order.userId, {
    source: 'tarvo',
    category: 'tarvo_thread',
    title: role === 'rider' ? `骑手${order.riderName}` : (shop?.name ?? '商家'),
    body,
    target: 'tarvo_thread',
    params: { orderId: order.id, role, shopName: shop?.name ?? '' },
    thread: `tarvo:${order.id}:${role}`,
  })
}

/** A rider whose food isn't fetched asks where to leave it; who was written to before a stop answers after it. */
export function bringThreadsToLife(backend: Backend): void {
  const follow = (order: StoredOrder): void => {
    const { status, statusChangedAt, buyerId, receiverId } = order
    // Checked when scheduling and again when the timer fires, since the food may be received, the
    // order removed or the question asked in between.
    const isWaiting = () =>
      !order.receivedAt &&
      tarvoIn(backend).orders.includes(order) &&
      !order.threads.rider?.some(({ body }) => body === AT_DOOR)
    // An order for somebody else is left out: the buyer isn't the one at the door.
    if (status !== 'completed' || buyerId !== receiverId || !isWaiting()) return
    const due = Date.parse(statusChangedAt) + AT_DOOR_MS
    // Nobody stands at the door for hours.
    if (Date.now() - due > OPEN_AFTER_MS) return
    // Completed 10 seconds ago, the question comes in 30; completed five minutes ago, it comes
    // without further delay.
    backend.later(Math.max(0, due - Date.now()), () => {
      if (isWaiting()) sayInThread(backend, order, 'rider', AT_DOOR)
    })
  }
  // Later moves are followed through the listener, existing orders through the loop below.
  onOrderMoved(backend, follow)
  for (const order of tarvoIn(backend).orders) {
    follow(order)
    for (const role of ['merchant', 'rider'] as const) {
      // A last line from the buyer means that nobody has answered it yet.
      const asked = order.threads[role]?.at(-1)
      if (asked?.sender === 'buyer') backend.later(ANSWER_MS, () => answer(backend, order, role, asked))
    }
  }
}
