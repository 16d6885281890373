import type { MiniAppStore } from '@/core/app-store'
import type { FrontendCommand } from '@/core/gateway/frontend-command'
import { textOf } from '@/platform/read-values'
import type { TodoBreakdown, TodoBreakdownItem, TodoItem } from './todo-records'
import type { TodoState } from './todo-state'

type Payload = Record<string, unknown>
type TodoStore = MiniAppStore<TodoState>

/**
 * The functions are declarations further down and hoisted, so the table can name them here.
 */
const COMMANDS: Record<string, (store: TodoStore, payload: Payload) => void> = {
  'ziverorozuz.encouragement_received': takeCompanionLine,
  'ziverorozuz.breakdown_plan_ready': applyBreakdownPlanReady,
  'ziverorozuz.breakdown_encouragement_ready': applyBreakdownEncouragementReady,
}

/** What companions have written meanwhile. */
export function handleTodoCommand(store: TodoStore, { commandType, payload = {} }: FrontendCommand): void {
  // A type that is not in the table is ignored.
  COMMANDS[commandType]?.(store, payload)
}

function takeCompanionLine(store: TodoStore, { todoItemId, text }: Payload): void {
  const latestCompanionLine = textOf(text).trim()
  // A blank line must not wipe out an earlier one, so it is dropped.
  if (!textOf(todoItemId) || !latestCompanionLine) return
  const say = (items: TodoItem[]) =>
    items.map((item) => (item.id === todoItemId ? { ...item, latestCompanionLine } : item))
  const { activeItems, completedPreview, completedItems } = store.getState()
  store.update({
    activeItems: say(activeItems),
    completedPreview: say(completedPreview),
    completedItems: say(completedItems),
  })
}

function applyBreakdownPlanReady(store: TodoStore, payload: Payload): void {
  // Looks at the other half: if the words are already there, the plan is ready as a whole,
  // otherwise the status stays. Words first gives pending, then the steps give ready.
  changeBreakdown(store, payload, (old) => ({
    status: old.encouragementStatus === 'ready' ? 'ready' : old.status,
    planStatus: 'ready',
    ...(Array.isArray(payload.items) && { items: payload.items as TodoBreakdownItem[] }),
  }))
}

function applyBreakdownEncouragementReady(store: TodoStore, payload: Payload): void {
  const { openingLine, encouragementLines } = payload
  // The mirror image of the plan half. Fields of the wrong type are left out, so the old ones
  // stay; among the lines only strings are kept.
  changeBreakdown(store, payload, (old) => ({
    status: old.planStatus === 'ready' ? 'ready' : old.status,
    encouragementStatus: 'ready',
    ...(typeof openingLine === 'string' && { openingLine }),
    ...(Array.isArray(encouragementLines) && {
      encouragementLines: encouragementLines.filter((line) => typeof line === 'string'),
    }),
  }))
}

/** The two halves of a plan come in either order, even before it was ever fetched. */
function changeBreakdown(
  store: TodoStore,
  payload: Payload,
  change: (old: TodoBreakdown) => Partial<TodoBreakdown>,
): void {
  const todoItemId = textOf(payload.todoItemId)
  const id = textOf(payload.breakdownId)
  // Without both ids there is no plan to put this into.
  if (!todoItemId || !id) return
  const { breakdowns } = store.getState()
  const now = new Date().toISOString()
  // A missing entry and a stored null both start from an empty plan with everything pending.
  const old = breakdowns[todoItemId] ?? {
    id,
    todoItemId,
    requestId: '',
    status: 'pending',
    planStatus: 'pending',
    encouragementStatus: 'pending',
    openingLine: null,
    encouragementLines: [],
    createdAt: now,
    updatedAt: now,
    items: [],
  }
  // The order counts: the old fields come first, then the id and time of this command, and last
  // what the half itself changes.
  const breakdown = { ...old, id, updatedAt: now, ...change(old) }
  store.update({ breakdowns: { ...breakdowns, [todoItemId]: breakdown } })
}
