/*
 * Checks loading, caching and changing the home screen when answers come out of order or after a
 * switch of persona. The fake fetch answers nothing by itself: it queues each request, and the
 * test decides when and how each is answered. A load sends two requests, the apps first and the
 * profile second, and answerLoad() relies on that order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { clearShell, hydrateShell, loadShell, patchShellProfile, useShell } from './shell-profile'

/** Requests on their way, oldest first, each with the way to answer it. */
const pending: { path: string; answer: (body: object, status?: number) => void }[] = []
vi.stubGlobal(
  'fetch',
  (address: string) =>
    new Promise<Response>((resolve) => {
      const answer = (body: object, status = 200) => resolve(Response.json(body, { status }))
      pending.push({ path: new URL(address, location.href).pathname, answer })
    }),
)
/**
 * Requests go out after some asynchronous preparation, so a test must wait for them before it
 * answers.
 */
const arrived = (count: number) => vi.waitFor(() => expect(pending).toHaveLength(count))

const profileOf = (characterId: string, extras: object = { dockAppIds: ['chat'] }) => ({
  characterId,
  wallpaperUrl: `${characterId}.jpg`,
  extras,
})

/** Answers the oldest load with a home screen of that persona. */
function answerLoad(mask: string, extras?: object): void {
  const [apps, profile] = pending.splice(0, 2)
  apps?.answer({ items: [{ appId: 'chat' }] })
  profile?.answer(profileOf(mask, extras))
}

const { wallpaperUrl, renderable, loading } = useShell()

beforeEach(() => {
  localStorage.clear()
  pending.length = 0
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  clearShell()
})

test('the home screen asked for last is shown, whichever answer comes last, and is there at the next start', async () => {
  const mia = loadShell('mia')
  await arrived(2)
  const zoe = loadShell('zoe')
  await arrived(4)
  // Takes out mia's two requests and puts zoe's back, so answerLoad(), which serves the front of
  // the queue, answers zoe first.
  const [first, second, ...rest] = pending.splice(0)
  pending.push(...rest)
  answerLoad('zoe')
  expect(await zoe).toEqual({ status: 'applied', appCount: 1, screenCount: 0 })
  // Even a failure of the overtaken load must be reported as superseded and not thrown.
  first?.answer({}, 500)
  second?.answer({}, 500)
  expect((await mia).status).toBe('superseded')
  expect([wallpaperUrl.value, loading.value]).toEqual(['zoe.jpg', false])

  clearShell()
  // Mia's home screen was never applied and so never stored; zoe's was, and comes back without a
  // request.
  expect([hydrateShell('mia'), hydrateShell('zoe'), wallpaperUrl.value]).toEqual([false, true, 'zoe.jpg'])
  setAuthSession({ accessToken: 'token', userId: 'ben' })
  // The same persona under another user finds nothing, since the cache is kept per user.
  expect(hydrateShell('zoe')).toBe(false)
})

test.each([
  ['of another persona', 'zoe', undefined],
  ['without any place for an app', 'mia', { dockAppIds: [], screenLayout: [[]] }],
])('an answer %s leaves the home screen as it is', async (_, mask, extras) => {
  const shown = loadShell('mia')
  await arrived(2)
  answerLoad('mia')
  await shown
  const reload = loadShell('mia')
  await arrived(2)
  answerLoad(mask, extras)
  expect((await reload).status).toBe('empty')
  expect([wallpaperUrl.value, renderable.value]).toEqual(['mia.jpg', true])
})

test('a change that is answered after a switch stays with the persona for whom it was made', async () => {
  const load = loadShell('mia')
  await arrived(2)
  answerLoad('mia')
  await load
  const change = patchShellProfile({ themePresetId: 'w' })
  await arrived(1)
  // Clearing drops the scope key that the change began with, so the answer goes to the caller but
  // not to the screen.
  clearShell()
  pending[0]?.answer(profileOf('mia'))
  expect(await change).toMatchObject({ characterId: 'mia' })
  expect([wallpaperUrl.value, useShell().profile.value]).toEqual([null, null])
})
