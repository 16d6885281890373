/*
 * Checks which tapped notification opens, when it does, and which ones are marked as read. The
 * service worker, the server and the final action are replaced, so a test sends messages by hand
 * and reads off the targets that were opened.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { applyNotificationAction } from '@/core/root/apply-notification-action'

vi.mock('@/core/root/apply-notification-action', () => ({ applyNotificationAction: vi.fn() }))

const opened = () => vi.mocked(applyNotificationAction).mock.calls.map(([action]) => action?.target)
/**
 * A timer fires only after the promise callbacks already queued, which gives the routing time to
 * finish.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
let read: string[]
let onMessage: (event: { data: unknown }) => void

beforeEach(() => {
  // The waiting id and the ready and busy flags live in the module, so each test imports a fresh
  // one.
  vi.resetModules()
  vi.mocked(applyNotificationAction).mockReset()
  read = []
  const addEventListener = (_: string, listener: typeof onMessage) => (onMessage = listener)
  Object.defineProperty(navigator, 'serviceWorker', { configurable: true, value: { addEventListener } })
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    // A part after the id is taken as the request to mark it as read.
    const [id = '', verb] = String(url).split('/notifications/')[1]!.split('/')
    if (verb) read.push(id)
    if (id === 'gone') return new Response('{}', { status: 404 })
    const category = id === 'wish' ? 'tuijian_wish_ready' : 'chat'
    const readAt = id === 'old' ? '2026-12-22T10:00:00Z' : null
    return init?.method === 'PATCH'
      ? Response.json({})
      : Response.json({ id, category, readAt, action: { type: 'corvane.navigate', target: id } })
  })
})

test('what was tapped last opens once the app is ready, and is read then', async () => {
  const routing = await import('./notification-routing')
  window.location.hash = '#notificationId=%20first%20'
  const entries = history.length
  routing.listenSwPushNavigate()
  // The id is taken out of the address by replacing the history entry, so the history doesn't
  // grow.
  expect([window.location.hash, history.length - entries]).toEqual(['', 0])
  // Only the first message names an id, and second takes the place of first. The other two must
  // neither throw nor clear it.
  for (const data of [{ type: 'push.navigate', notificationId: 'second' }, { type: 'push.navigate' }, null]) {
    onMessage({ data })
  }
  await settled()
  expect([opened(), routing.hasPendingNotificationNavigation()]).toEqual([[], true])

  routing.setNotificationNavigationReady(true)
  await settled()
  expect([opened(), read, routing.hasPendingNotificationNavigation()]).toEqual([
    ['second'],
    ['second'],
    false,
  ])
})

test('one opens after the other; a lost one is passed over, and only news are marked as read', async () => {
  const { enqueueNotificationNavigation, setNotificationNavigationReady } =
    await import('./notification-routing')
  vi.spyOn(console, 'warn').mockReturnValue()
  setNotificationNavigationReady(true)
  // gone is fetched at once. While that runs, skipped waits and is then replaced by wish, which
  // opens after gone has failed.
  for (const id of ['gone', 'skipped', 'wish']) enqueueNotificationNavigation(id)
  await settled()
  enqueueNotificationNavigation('old')
  await settled()
  // Nothing is marked: wish is exempt by its category, and old already has a read time.
  expect([opened(), read]).toEqual([['wish', 'old'], []])
})
