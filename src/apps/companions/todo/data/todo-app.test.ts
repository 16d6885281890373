import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AppServiceDeps } from '@/core/app-service'
import type { CommandHandler } from '@/core/gateway/command-router'
import { createTodoApp } from './todo-app'
import type { TodoItem } from './todo-records'

const submit = vi.fn()
let handle: CommandHandler
let app: ReturnType<typeof createTodoApp>
/**
 * Adds the app's prefix, so the tests name only the last part of a command.
 */
const command = (commandType: string, payload: Record<string, unknown>) =>
  handle({ type: 'cmd.frontend', appId: 'ziverorozuz', commandType: `ziverorozuz.${commandType}`, payload })
/**
 * Reads the store anew on each call, since an update replaces the plan object.
 */
const plan = () => app.store.getState().breakdowns.todo

beforeEach(() => {
  submit.mockReset().mockResolvedValue({ ok: true })
  // A new Response for each call, as a body can be read only once.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{}'))
  app = createTodoApp({
    signal: { submit },
    commandRouter: { register: (_: string, handler: CommandHandler) => (handle = handler) },
    httpBase: 'http://phone.test/',
    getAccessToken: () => null,
  } as unknown as AppServiceDeps)
})
afterEach(() => vi.restoreAllMocks())

test('a companion’s line reaches its todo in every list, a blank one none', () => {
  const item = { id: 'todo' } as TodoItem
  app.store.update({ activeItems: [item], completedItems: [item, { ...item, id: 'other' }] })
  command('encouragement_received', { todoItemId: 'todo', text: '  ' })
  expect(app.store.getState().activeItems).toEqual([item])
  command('encouragement_received', { todoItemId: 'todo', text: ' 加油 ' })
  const { activeItems, completedItems } = app.store.getState()
  expect([...activeItems, ...completedItems].map((each) => each.latestCompanionLine)).toEqual([
    '加油',
    '加油',
    undefined,
  ])
})

// Runs twice, once for each order of the halves; neither finds a stored plan, so the first has to
// create it.
test.each([false, true])('a plan is ready when both halves have come (words first: %s)', (wordsFirst) => {
  const ids = { todoItemId: 'todo', breakdownId: 'plan' }
  const halves = [
    () => command('breakdown_plan_ready', { ...ids, items: [{ id: 'step' }] }),
    () =>
      command('breakdown_encouragement_ready', { ...ids, openingLine: '来', encouragementLines: ['好', 3] }),
  ]
  const [first, second] = wordsFirst ? halves.reverse() : halves
  first?.()
  // One half alone must not make the plan ready.
  expect(plan()?.status).toBe('pending')
  second?.()
  expect(plan()).toMatchObject({
    status: 'ready',
    items: [{ id: 'step' }],
    openingLine: '来',
    encouragementLines: ['好'],
  })
})

test('a step is checked at once and unchecked again when the server refuses', async () => {
  // The command is the short way to a stored plan with one unchecked step.
  command('breakdown_plan_ready', {
    todoItemId: 'todo',
    breakdownId: 'plan',
    items: [{ id: 'step', checkedAt: null }],
  })
  submit.mockRejectedValue(new Error('offline'))
  // Not awaited yet: the check has to be visible while the signal is still under way.
  const toggled = app.actions.toggleBreakdownItem('step', true, 'todo')
  expect(plan()?.items[0]?.checkedAt).toEqual(expect.any(String))
  await expect(toggled).rejects.toThrow('offline')
  // The step was unchecked before, so going back means null.
  expect(plan()?.items[0]?.checkedAt).toBeNull()
  expect(app.store.getState().lastError).toBe('offline')
})
