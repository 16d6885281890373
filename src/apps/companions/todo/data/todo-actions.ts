import type { MiniAppStore } from '@/core/app-store'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'
import { isStillThem } from '@/core/session/forgetting'
import type { TodoApi } from './todo-api'
import type { TodoState } from './todo-state'

const APP_ID = 'ziverorozuz'
/** What must not happen twice, or would be refused the second time. */
const ONCE = [
  'todo.create',
  'todo.delete',
  'todo.breakdown.request',
  'todo.breakdown_item.create',
  'todo.breakdown_item.delete',
]

export interface TodoStep {
  title: string
  detail?: string | null
}

/** Loads what the todo pages show, and sends what the user does there. */
export class TodoActions {
  constructor(
    private readonly signal: Pick<SignalSubmitter, 'submit'>,
    private readonly store: MiniAppStore<TodoState>,
    private readonly api: TodoApi,
  ) {}

  /**
   * The answer has the same field names as the state, so it is written as it is.
   */
  loadHome(): Promise<void> {
    return this.load('loading', () => this.api.fetchHome())
  }

  loadCompleted(): Promise<void> {
    return this.load('completedLoading', async () => ({ completedItems: await this.api.fetchCompleted() }))
  }

  /**
   * Shares its flag with loadCompanions but fills a list of its own.
   */
  loadRecentCompanions(): Promise<void> {
    return this.load('companionsLoading', async () => ({
      recentCompanions: await this.api.fetchCompanions({ recent: true, limit: 3 }),
    }))
  }

  loadCompanions(): Promise<void> {
    return this.load('companionsLoading', async () => ({
      companions: await this.api.fetchCompanions({ recent: false, limit: 100 }),
    }))
  }

  loadBreakdown(todoItemId: string): Promise<void> {
    const { store } = this
    // Reads the store on each call, not once: while plans a and b load together, a finishing must
    // give a: false, b: true and not bring back an older map.
    const mark = (loading: boolean) => ({
      breakdownsLoading: { ...store.getState().breakdownsLoading, [todoItemId]: loading },
    })
    return this.fetchInto(mark, async () => {
      const breakdown = await this.api.fetchBreakdown(todoItemId)
      // The map is read after the await, so plans that arrived meanwhile are kept.
      return { breakdowns: { ...store.getState().breakdowns, [todoItemId]: breakdown } }
    })
  }

  createTodo(
    todo: { title: string; companionCharacterId: string; plannedAt?: string | null },
    clientEventId?: string,
  ): Promise<SignalAck> {
    const { title, companionCharacterId, plannedAt } = todo
    // A null, undefined or empty plannedAt is left out of the payload altogether, unlike in
    // updateTodo.
    const payload = { title, companionCharacterId, ...(plannedAt && { plannedAt }) }
    return this.change('todo.create', payload, clientEventId)
  }

  completeTodo(todoItemId: string, clientEventId?: string): Promise<SignalAck> {
    return this.change('todo.complete', { todoItemId }, clientEventId)
  }

  updateTodo(
    { todoItemId, title, plannedAt }: { todoItemId: string; title: string; plannedAt?: string | null },
    clientEventId?: string,
  ): Promise<SignalAck> {
    // Without a plannedAt an explicit null is sent, so the field is in the payload of every
    // update.
    return this.change('todo.update', { todoItemId, title, plannedAt: plannedAt ?? null }, clientEventId)
  }

  reopenTodo(todoItemId: string, clientEventId?: string): Promise<SignalAck> {
    return this.change('todo.reopen', { todoItemId }, clientEventId)
  }

  deleteTodo(todoItemId: string, clientEventId?: string): Promise<SignalAck> {
    return this.change('todo.delete', { todoItemId }, clientEventId)
  }

  requestBreakdown(todoItemId: string, clientEventId?: string): Promise<SignalAck> {
    return this.changePlan('todo.breakdown.request', { todoItemId }, todoItemId, clientEventId)
  }

  refreshBreakdown(todoItemId: string, clientEventId?: string): Promise<SignalAck> {
    return this.changePlan('todo.breakdown.refresh', { todoItemId }, todoItemId, clientEventId)
  }

  /**
   * Checks the step in the store first, then sends the change. If that rejects, the former
   * checkedAt is put back, lastError is set and the error goes on to the caller.
   */
  async toggleBreakdownItem(
    breakdownItemId: string,
    checked: boolean,
    todoItemId?: string,
    clientEventId?: string,
  ): Promise<SignalAck> {
    const steps = todoItemId ? this.store.getState().breakdowns[todoItemId]?.items : undefined
    const before = steps?.find(({ id }) => id === breakdownItemId)
    const show = (checkedAt: string | null) =>
      todoItemId && before && this.patchBreakdownItemChecked(todoItemId, breakdownItemId, checkedAt)
    show(checked ? new Date().toISOString() : null)
    try {
      const payload = { breakdownItemId, checked }
      // The await matters: a bare return would let a rejection pass by the catch below.
      return await this.changePlan('todo.breakdown_item.toggle', payload, todoItemId, clientEventId)
    } catch (error) {
      // Puts back the earlier value and not simply null: a step checked at some time gets that
      // same time again when unchecking it fails.
      show(before?.checkedAt ?? null)
      // Signals don't run through fetchInto, so the error has to be stored here.
      this.store.update({ lastError: textOfError(error) })
      throw error
    }
  }

  createBreakdownItem(
    breakdownId: string,
    { title, detail }: TodoStep,
    todoItemId?: string,
    clientEventId?: string,
  ): Promise<SignalAck> {
    const payload = { breakdownId, title, detail: detail ?? null }
    return this.changePlan('todo.breakdown_item.create', payload, todoItemId, clientEventId)
  }

  updateBreakdownItem(
    breakdownItemId: string,
    { title, detail }: TodoStep,
    todoItemId?: string,
    clientEventId?: string,
  ): Promise<SignalAck> {
    const payload = { breakdownItemId, title, detail: detail ?? null }
    return this.changePlan('todo.breakdown_item.update', payload, todoItemId, clientEventId)
  }

  deleteBreakdownItem(
    breakdownItemId: string,
    todoItemId?: string,
    clientEventId?: string,
  ): Promise<SignalAck> {
    return this.changePlan('todo.breakdown_item.delete', { breakdownItemId }, todoItemId, clientEventId)
  }

  reorderBreakdownItems(
    breakdownId: string,
    itemIds: string[],
    todoItemId?: string,
    clientEventId?: string,
  ): Promise<SignalAck> {
    // The ids go out in the order given; the store keeps its old order until the plan is reloaded.
    const payload = { breakdownId, itemIds }
    return this.changePlan('todo.breakdown_items.reorder', payload, todoItemId, clientEventId)
  }

  /**
   * Copies the map, the plan and the step instead of changing them in place. Does nothing when the
   * plan is absent or null; an unknown step id leaves every step as it was.
   */
  patchBreakdownItemChecked(todoItemId: string, breakdownItemId: string, checkedAt: string | null): void {
    const { breakdowns } = this.store.getState()
    const breakdown = breakdowns[todoItemId]
    if (!breakdown) return
    const items = breakdown.items.map((step) => (step.id === breakdownItemId ? { ...step, checkedAt } : step))
    this.store.update({ breakdowns: { ...breakdowns, [todoItemId]: { ...breakdown, items } } })
  }

  private load(
    flag: 'loading' | 'completedLoading' | 'companionsLoading',
    fetch: () => Promise<Partial<TodoState>>,
  ): Promise<void> {
    return this.fetchInto((loading) => ({ [flag]: loading }), fetch)
  }

  /**
   * Raises the flag and clears lastError, then writes the result and the lowered flag in one
   * update, so that no state shows the new data as still loading. A failure lowers the flag too,
   * stores its text and is thrown again.
   */
  private async fetchInto(
    mark: (loading: boolean) => Partial<TodoState>,
    fetch: () => Promise<Partial<TodoState>>,
  ): Promise<void> {
    // Taken before the request, so that it speaks of whoever asked; every write below is checked
    // against it.
    const isStillHere = isStillThem('persona')
    // The next one must not find what was asked for the one before.
    const write = (change: Partial<TodoState>) => isStillHere() && this.store.update(change)
    write({ ...mark(true), lastError: null })
    try {
      const found = await fetch()
      write({ ...found, ...mark(false) })
    } catch (error) {
      write({ ...mark(false), lastError: textOfError(error) })
      throw error
    }
  }

  /** What the answer of a change makes visible comes in the background. */
  private async change(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    const ack = await this.submit(kind, payload, clientEventId)
    // Runs only after the submit has resolved. A failed reload doesn't fail the change, since
    // fetchInto has already put its error into lastError.
    this.loadHome().catch(() => undefined)
    return ack
  }

  private async changePlan(
    kind: string,
    payload: object,
    todoItemId?: string,
    clientEventId?: string,
  ): Promise<SignalAck> {
    // A rejected submit leaves here, so the plan is not reloaded in that case.
    const ack = await this.submit(kind, payload, clientEventId)
    if (todoItemId) this.loadBreakdown(todoItemId).catch(() => undefined)
    return ack
  }

  private submit(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    return this.signal.submit(APP_ID, kind, payload, clientEventId, { once: ONCE.includes(kind) })
  }
}

/**
 * Anything can be thrown, so what is not an Error is turned into a string.
 */
const textOfError = (error: unknown): string => (error instanceof Error ? error.message : String(error))
