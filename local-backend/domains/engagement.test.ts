// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { TestPhone } from '../chat/test-phone'

let phone: TestPhone

// Each test signs up a phone of its own, so it doesn't build on the notices or batteries of the
// one before.
beforeEach(async () => {
  phone = await TestPhone.signUp()
})
afterEach(() => {
  phone.close()
  vi.useRealTimers()
})

interface Notice {
  id: string
  title: string
  body: string
  readAt: string | null
}
const notices = async (query = '') =>
  (await phone.call<{ items: Notice[] }>(`GET /v1/engagement/notifications?${query}`)).items
const fromLinxia = async () => (await notices('unreadOnly=true')).filter(({ title }) => title === '林夏')
const say = (body: string) => phone.call('POST /local/chat/say', { body })

test('messages are news for whoever is elsewhere, until their chat is read', async () => {
  await say('到家了吗？')
  await say('在吗')
  // Two messages from one sender leave a single unread notice, which carries the later text.
  expect(await fromLinxia()).toMatchObject([{ body: '在吗' }])
  await phone.call(
    `POST /v1/rerazozivuriv/conversations/${phone.chatId}/read?forVirtualAccountId=${phone.account}`,
  )
  expect(await fromLinxia()).toEqual([])

  // While the chat app is reported as active, here for 35 seconds, a new message leaves no unread
  // notice.
  await phone.call('POST /v1/engagement/active-app', { appId: 'rerazozivuriv', ttlSeconds: 35 })
  await say('你看得到吧')
  expect(await fromLinxia()).toEqual([])
})

test('pages of notices join without a gap, and only one’s own can be opened', async () => {
  // The first page holds c and b. Then d arrives, yet the second page goes on with a, because the
  // cursor marks a place in the order and not a count; counting two from the top would give b
  // twice.
  for (const title of ['a', 'b', 'c']) await phone.call('POST /local/notify', { title, target: 'home' })
  type Page = { items: Notice[]; nextCursor: string | null }
  const first = await phone.call<Page>('GET /v1/engagement/notifications?limit=2')
  await phone.call('POST /local/notify', { title: 'd', target: 'home' })
  const second = await phone.call<Page>(`GET /v1/engagement/notifications?limit=2&cursor=${first.nextCursor}`)
  // Cut to three, since older notices may follow a.
  expect([...first.items, ...second.items].map(({ title }) => title).slice(0, 3)).toEqual(['c', 'b', 'a'])

  const { notificationId } = await phone.call<{ notificationId: string }>('POST /local/notify', {
    userId: 'somebody else',
    target: 'home',
  })
  expect(await phone.call(`GET /v1/engagement/notifications/${notificationId}`)).toMatchObject({
    error: 'notification_not_found',
  })
})

test('the daily batteries are given once a day', async () => {
  const balance = async () =>
    (await phone.call<{ asset: { availableCoinBalance: number } }>('GET /v1/battery-store/assets')).asset
      .availableCoinBalance
  // Compared as a difference, so the test doesn't depend on what a new account starts with.
  const before = await balance()
  const claim = () => phone.call('POST /v1/marketing/daily-login-reward/claim')
  expect(await claim()).toMatchObject({ claimed: true, cycle: { dayIndex: 1 } })
  await claim()
  // Two is the amount of the first day; the second claim succeeds as a call but adds nothing.
  expect((await balance()) - before).toBe(2)
})
