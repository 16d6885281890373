import { randomUUID } from 'node:crypto'
import type { Backend, CreateDomain, SignalHandler, SignalInput } from '../context'
import { ApiFailure, text, type RequestContext } from '../http'
import { ENCOURAGEMENT, OPENING, planFor, REACTIONS } from '../people/todo-lines'
import { charactersOf, findCharacter, onPeopleGone, type CharacterRecord } from './characters'
import { assertIdentity } from './identities'

interface Step {
  id: string
  title: string
  detail: string | null
  checkedAt: string | null
}

interface Plan {
  id: string
  requestId: string
  planStatus: 'pending' | 'ready'
  encouragementStatus: 'pending' | 'ready'
  openingLine: string | null
  encouragementLines: string[]
  createdAt: string
  updatedAt: string
  items: Step[]
}

interface Todo {
  id: string
  userId: string
  account: string
  title: string
  plannedAt: string | null
  companionId: string
  line: string | null
  createdAt: string
  completedAt: string | null
  plan: Plan | null
}

const APP = 'ziverorozuz'
const BASE = `/v1/${APP}`
const PREVIEW = 20
const MAX_TITLE = 200

/** The user's todos, each with a character who keeps them company. */
export const todo: CreateDomain = (backend) => {
  const state = backend.state.slice('todos', () => ({ todos: [] as Todo[] }))
  onPeopleGone(backend, (userId) => {
    state.todos = state.todos.filter((each) => each.userId !== userId)
    backend.state.changed()
  })
  // Plans that were being written when the server stopped.
  for (const each of state.todos) {
    // The timers ended with the old process. Both stages run again from the beginning, even if
    // only the encouragement was still due.
    if (each.plan && statusOf(each.plan) === 'pending') writePlan(backend, each, each.plan)
  }

  const accountOf = (context: RequestContext): string => {
    const virtualAccountId = text(context.req.header('x-virtual-account-id')).toLowerCase()
    assertIdentity(backend, context.get('session').userId, { virtualAccountId })
    return virtualAccountId
  }
  const todosOf = (context: RequestContext): Todo[] => {
    const account = accountOf(context)
    const { userId } = context.get('session')
    return state.todos.filter((each) => each.userId === userId && each.account === account)
  }
  const wire = (each: Todo) => toWire(each, findCharacter(backend, each.companionId))
  // Latest completion first. The times are ISO strings in UTC, so comparing them as text orders
  // them by time. The filter makes a new array, which keeps the sort from reordering the stored
  // list.
  const completedOf = (todos: Todo[]) =>
    todos
      .filter(({ completedAt }) => completedAt)
      .sort((a, b) => String(b.completedAt).localeCompare(String(a.completedAt)))

  /** Of the persona who acts, also when another one of the same user knows the id. */
  const ownOf = ({ userId, envelope }: SignalInput): Todo[] => {
    const account = text(envelope.virtualAccountId).toLowerCase()
    assertIdentity(backend, userId, { virtualAccountId: account })
    return state.todos.filter((each) => each.userId === userId && each.account === account)
  }
  const find = (input: SignalInput): Todo => {
    const found = ownOf(input).find(({ id }) => id === input.payload.todoItemId)
    if (!found) throw new ApiFailure(404, 'todo_item_not_found')
    return found
  }
  // Finds a plan by the id of one of its steps or by its own id. If only the plan's id matches,
  // step is undefined, and callers that change a step have to check for that.
  const findPlan = (input: SignalInput): { plan: Plan; step: Step | undefined } => {
    for (const { plan } of ownOf(input)) {
      const step = plan?.items.find(({ id }) => id === input.payload.breakdownItemId)
      if (plan && (step || plan.id === input.payload.breakdownId)) return { plan, step }
    }
    throw new ApiFailure(404, 'todo_breakdown_not_found')
  }
  const react = (each: Todo, about: keyof typeof REACTIONS) =>
    backend.later(1500, () => {
      const lines = REACTIONS[about]
      // The title is read when the timer fires, so a change made within the 1.5 seconds already
      // shows in the line.
      each.line = fill(lines[Math.floor(Math.random() * lines.length)], each)
      backend.state.changed()
      const payload = { todoItemId: each.id, text: each.line }
      backend.hub.command(each.userId, {
        appId: APP,
        commandType: `${APP}.encouragement_received`,
        payload,
      })
    })
  /** Saves what a handler has changed. */
  const saved =
    (handle: (input: SignalInput) => Record<string, unknown> | void): SignalHandler =>
    (input) => {
      // A handler that throws leaves before the state is marked as changed. One that returns
      // nothing is acknowledged with an empty object.
      const ack = handle(input) ?? {}
      backend.state.changed()
      return ack
    }
  const startPlan = (each: Todo) => {
    const now = new Date().toISOString()
    // A refresh puts a new object here and doesn't alter the old plan. Timers still running for
    // the old one notice this by identity and send nothing.
    each.plan = {
      id: randomUUID(),
      requestId: randomUUID(),
      planStatus: 'pending',
      encouragementStatus: 'pending',
      openingLine: null,
      encouragementLines: [],
      createdAt: now,
      updatedAt: now,
      items: [],
    }
    writePlan(backend, each, each.plan)
  }

  return {
    routes(app) {
      app.get(`${BASE}/items`, (context) => {
        const todos = todosOf(context)
        const completed = completedOf(todos)
        return context.json({
          activeItems: todos.filter(({ completedAt }) => !completedAt).map(wire),
          completedPreview: completed.slice(0, PREVIEW).map(wire),
          completedTotal: completed.length,
        })
      })
      // A limit that is missing, zero or not a number falls back to 100.
      app.get(`${BASE}/completed`, (context) =>
        context.json({
          items: completedOf(todosOf(context))
            .slice(0, Number(context.req.query('limit')) || 100)
            .map(wire),
        }),
      )
      app.get(`${BASE}/companions`, (context) => {
        const recent = todosOf(context)
          .map(({ companionId }) => companionId)
          .reverse()
        const friends = charactersOf(backend, context.get('session').userId).filter(
          ({ characterType }) => characterType === 'npc',
        )
        const rank = ({ id }: CharacterRecord) => (recent.includes(id) ? recent.indexOf(id) : recent.length)
        return context.json({
          items: friends
            .sort((a, b) => rank(a) - rank(b))
            .slice(0, Number(context.req.query('limit')) || 100)
            .map(companionOf),
        })
      })
      app.get(`${BASE}/items/:id/breakdown`, (context) => {
        const found = todosOf(context).find(({ id }) => id === context.req.param('id'))
        if (!found) throw new ApiFailure(404, 'todo_item_not_found')
        const { plan } = found
        return context.json({
          breakdown: plan && { ...plan, todoItemId: found.id, status: statusOf(plan) },
        })
      })
    },
    signals: {
      'todo.create': saved(({ userId, envelope, payload }) => {
        const companion = charactersOf(backend, userId).find(({ id }) => id === payload.companionCharacterId)
        if (!companion) throw new ApiFailure(404, 'todo_companion_not_found')
        const virtualAccountId = text(envelope.virtualAccountId).toLowerCase()
        assertIdentity(backend, userId, { virtualAccountId })
        // titleAndTime throws on a bad title while the object is still being built, so nothing has
        // been stored by then.
        const each: Todo = {
          id: randomUUID(),
          userId,
          account: virtualAccountId,
          ...titleAndTime(payload),
          companionId: companion.id,
          line: null,
          createdAt: new Date().toISOString(),
          completedAt: null,
          plan: null,
        }
        state.todos.push(each)
        react(each, 'created')
        return { todoItemId: each.id }
      }),
      'todo.update': saved((input) => {
        const each = Object.assign(find(input), titleAndTime(input.payload))
        react(each, 'changed')
      }),
      'todo.complete': saved((input) => {
        const each = find(input)
        each.completedAt ??= new Date().toISOString()
        react(each, 'completed')
      }),
      'todo.reopen': saved((input) => {
        const each = find(input)
        each.completedAt = null
        react(each, 'reopened')
      }),
      'todo.delete': saved((input) => {
        state.todos.splice(state.todos.indexOf(find(input)), 1)
      }),
      'todo.breakdown.request': saved((input) => {
        const each = find(input)
        // Asking again leaves a plan alone, whether pending or ready. Only a refresh starts over.
        if (!each.plan) startPlan(each)
      }),
      'todo.breakdown.refresh': saved((input) => startPlan(find(input))),
      'todo.breakdown_item.toggle': saved((input) => {
        const { step } = findPlan(input)
        // Only a literal true checks the step; any other value, or none, unchecks it.
        if (step) step.checkedAt = input.payload.checked === true ? new Date().toISOString() : null
      }),
      'todo.breakdown_item.create': saved((input) => {
        const { plan } = findPlan(input)
        plan.items.push({ id: randomUUID(), ...stepTexts(input.payload), checkedAt: null })
      }),
      'todo.breakdown_item.update': saved((input) => {
        const { step } = findPlan(input)
        if (step) Object.assign(step, stepTexts(input.payload))
      }),
      'todo.breakdown_item.delete': saved((input) => {
        const { plan, step } = findPlan(input)
        plan.items = plan.items.filter((each) => each !== step)
      }),
      'todo.breakdown_items.reorder': saved((input) => {
        const { plan } = findPlan(input)
        const order = Array.isArray(input.payload.itemIds) ? input.payload.itemIds : []
        // A step that the sender didn't know yet stays, at the end.
        const rank = ({ id }: Step) => (order.includes(id) ? order.indexOf(id) : order.length)
        // The sort is stable, so steps of equal rank keep their order. With steps a, b, c, d and
        // the order c, a, the ranks are 1, 2, 0, 2 and the result is c, a, b, d.
        plan.items.sort((a, b) => rank(a) - rank(b))
      }),
    },
  }
}

/** The steps come first, then what the companion says beside them. */
function writePlan(backend: Backend, each: Todo, plan: Plan): void {
  const announce = (commandType: string, payload: object) => {
    backend.state.changed()
    if (each.plan !== plan) return
    backend.hub.command(each.userId, {
      appId: APP,
      commandType: `${APP}.${commandType}`,
      payload: { todoItemId: each.id, breakdownId: plan.id, ...payload },
    })
  }
  backend.later(2200, () => {
    plan.items = planFor(each.title).map(([title, detail]) => ({
      id: randomUUID(),
      title,
      detail,
      checkedAt: null,
    }))
    plan.planStatus = 'ready'
    announce('breakdown_plan_ready', { items: plan.items })
    // Started inside the first timer, so the encouragement can't overtake the steps. It follows
    // 3.4 seconds after the plan was begun.
    backend.later(1200, () => {
      const { openingLine, encouragementLines } = Object.assign(plan, {
        openingLine: fill(OPENING, each),
        encouragementLines: ENCOURAGEMENT,
        encouragementStatus: 'ready',
      })
      announce('breakdown_encouragement_ready', { openingLine, encouragementLines })
    })
  })
}

/** People name a thing in a few words. */
function fill(line = '', { title }: Todo): string {
  // Takes the first part that isn't blank: "买牛奶，回家" gives "买牛奶". A title of nothing but such marks
  // has no part like that and is used whole.
  const first = title.split(/[，。！？；,!?;\n]/).find((part) => part.trim()) ?? title
  // Spreading counts code points, so an emoji made of a surrogate pair isn't cut in half. A name
  // of 14 stays; one of 15 becomes 13 and the ellipsis.
  const short = [...first].length > 14 ? `${[...first].slice(0, 13).join('')}…` : first
  // As a plain string, a "$&" in the title would be read as a replacement pattern; what a function
  // returns is inserted as it is.
  return line.replace('{todo}', () => short)
}

const statusOf = ({ planStatus, encouragementStatus }: Plan) =>
  planStatus === 'ready' && encouragementStatus === 'ready' ? 'ready' : 'pending'

const companionOf = ({ id, displayName, avatarUrl }: CharacterRecord) => ({
  characterId: id,
  name: displayName,
  avatarUrl,
})

/**
 * A companion who can't be found is sent with empty strings, which keeps the shape the same. The
 * summary waits only for the steps, not for the encouragement: five steps with two checked give
 * checked 2 and total 5.
 */
function toWire({ id, title, plannedAt, completedAt, line, plan }: Todo, companion: CharacterRecord | null) {
  return {
    id,
    title,
    plannedAt,
    status: completedAt ? 'completed' : 'active',
    companion: companion ? companionOf(companion) : { characterId: '', name: '', avatarUrl: '' },
    latestCompanionLine: line,
    breakdownSummary:
      plan?.planStatus === 'ready'
        ? { checked: plan.items.filter(({ checkedAt }) => checkedAt).length, total: plan.items.length }
        : null,
  }
}

/**
 * A title that is blank or longer than 200 after trimming is refused, not cut. A time that can't
 * be parsed becomes null without an error; one that can is stored in UTC, so 10:00+02:00 becomes
 * 08:00Z.
 */
function titleAndTime({ title, plannedAt }: Record<string, unknown>): Pick<Todo, 'title' | 'plannedAt'> {
  const given = text(title).trim()
  if (!given || given.length > MAX_TITLE) throw new ApiFailure(400, 'todo_title_invalid')
  const time = Date.parse(text(plannedAt))
  return { title: given, plannedAt: Number.isNaN(time) ? null : new Date(time).toISOString() }
}

function stepTexts({ title, detail }: Record<string, unknown>): Pick<Step, 'title' | 'detail'> {
  const given = text(title).trim().slice(0, 120)
  if (!given) throw new ApiFailure(400, 'todo_breakdown_title_required')
  return { title: given, detail: text(detail).trim().slice(0, 300) || null }
}
