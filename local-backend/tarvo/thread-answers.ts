/*
 * Picks the reply to a chat message from tables of patterns and lines. The order's stage decides
 * which tables apply, a question about the whereabouts goes before them, and placeholders are
 * filled in before repeats are ruled out.
 */
import type { Backend } from '../context'
import {
  ASKS_WHERE,
  AT_DOOR,
  DOOR_ANSWERS,
  TALK_ANSWERS,
  TOO_LATE_ANSWERS,
  WHERE_ANSWERS,
  type OrderStage,
} from '../people/tarvo-talk'
import { findShop } from './menu'
import { dishesIn } from './order-words'
import type { StoredOrder, ThreadRole } from './records'

const MINUTE_MS = 60_000

const stageOf = ({ status, receivedAt }: StoredOrder): OrderStage => {
  if (status !== 'completed') return status
  return receivedAt ? 'received' : 'atDoor'
}

/** What the cook or the rider says to a message; they know how far the food is, and don't repeat themselves. */
export function answerInThread(
  backend: Backend,
  order: StoredOrder,
  role: ThreadRole,
  asked: string,
): string {
  const stage = stageOf(order)
  const said = new Set((order.threads[role] ?? []).map(({ body }) => body))
  const isAtDoor = role === 'rider' && stage === 'atDoor' && said.has(AT_DOOR)
  const hasLeftKitchen = role === 'merchant' && (stage === 'delivering' || stage === 'atDoor')
  // The first match wins, so the lines for special situations precede the general ones, which must
  // match whatever is left.
  const fitting = [
    ...(isAtDoor ? DOOR_ANSWERS : []),
    ...(hasLeftKitchen ? TOO_LATE_ANSWERS : []),
    ...TALK_ANSWERS[role],
  ]
  const answers = ASKS_WHERE.test(asked)
    ? WHERE_ANSWERS[role][stage]
    : fitting.find(([about]) => about.test(asked))![1]

  // Rounded up and at least 1: 6.2 minutes left gives 7, a late order 1.
  const arrivesAt = Date.parse(order.createdAt) + order.etaMinutes * MINUTE_MS
  const words: Record<string, string> = {
    minutes: String(Math.max(1, Math.ceil((arrivesAt - Date.now()) / MINUTE_MS))),
    shop: findShop(backend, order.shopId)?.name ?? '店里',
    rider: order.riderName,
    dish: dishesIn(order),
  }
  const lines = answers.map((line) => line.replace(/{(\w+)}/g, (_, word: string) => words[word] ?? ''))
  // Compared after filling in, so a line with a new number of minutes counts as unsaid.
  return lines.find((line) => !said.has(line)) ?? lines.at(-1)!
}
