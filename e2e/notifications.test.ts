/*
 * Follows news from the server to the page it leads to: on a phone that was put away, on the home
 * screen, through a link and through a web push. Each test makes its own user and sets things off
 * through the /local endpoints with that user's id. Where a tap or link should lead somewhere, the
 * test reads the address or the stack of chat pages in the history state.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const openHome = async (page: Page) => {
  await page.goto('/app/')
  // Waits for the place where notifications appear, so that nothing is sent before the home screen
  // can show it.
  await page.locator('.stack-viewport__frame.is-active').getByRole('button', { name: '首屏' }).click()
  await expect(page.locator('.notification-place')).toBeAttached()
}
/**
 * Names the chat pages that are open, bottom first, as the history state lists them. Without such
 * a stack the list is empty.
 */
const openChats = (page: Page) =>
  page.evaluate(() =>
    (history.state?.wechatInnerStack ?? []).map((each: { pageName: string }) => each.pageName),
  )

for (const shell of ['android', 'ios']) {
  test(`a message reaches the ${shell} phone that was put away, and leads into its chat`, async ({
    page,
  }) => {
    const { userId } = await newUser(page)
    await page.goto(`/app/?shell=${shell}`)
    await page.getByText('开启推送通知').click()
    await button(page, '确认开启').click()
    await button(page, '允许').click()
    await expect(page.getByText('已开启通知')).toBeVisible()

    const putAway = 'localPhone.setActive(false)'
    // A string is evaluated in the page as an expression, so localPhone is looked up there and not
    // in the test.
    await page.evaluate(putAway)
    const notification = page.getByRole('region', { name: '手机通知' }).getByRole('button')
    // The whole block is repeated until it passes, so a message that came too early is followed by
    // another. Several notifications may therefore be standing, which is why the first one is
    // taken.
    await expect(async () => {
      await page.request.post('/local/chat/say', { data: { userId, body: '到家了吗？' } })
      await expect(notification.first()).toContainText('到家了吗？', { timeout: 1000 })
    }).toPass()
    await notification.first().click()
    await expect.poll(() => openChats(page)).toEqual(['ChatRoom'])
  })
}

test('a message shows on the home screen and leads into its chat, where none shows', async ({ page }) => {
  // Has to come before the app loads, so that the app's timers run on the clock that runFor moves
  // forward.
  await page.clock.install()
  const { userId } = await newUser(page)
  await openHome(page)
  const say = (body: string) => page.request.post('/local/chat/say', { data: { userId, body } })
  const toast = page.locator('.notification')
  await say('到家了吗？')
  await expect(toast).toHaveText(/^林夏\s*到家了吗？$/)
  await page.clock.runFor(3000)
  await expect(toast).toBeVisible()
  // The toast still stood after 3000 ms; after 3000 + 1500 = 4500 ms it has to be gone.
  await page.clock.runFor(1500)
  await expect(toast).toHaveCount(0)

  await say('晚安')
  await toast.click()
  await expect.poll(() => openChats(page)).toEqual(['ChatRoom'])
  // The chat is open now, so the message belongs in its rows and not in a toast. Waiting for the
  // row first proves that the message has arrived before the toasts are counted.
  await say('好梦')
  await expect(page.locator('.chat-msg-row', { hasText: '好梦' })).toBeVisible()
  await expect(toast).toHaveCount(0)
})

test('of six pieces of news at once the first shows, then the last three', async ({ page }) => {
  await page.clock.install()
  const { userId } = await newUser(page)
  await openHome(page)
  const toast = page.locator('.notification')
  for (const title of ['一', '二', '三', '四', '五', '六']) {
    const data = { userId, source: 'feedback', title, target: 'settings_feedback' }
    await page.request.post('/local/notify', { data })
  }
  // The first is on show when the others come in, and of those only the last three are kept: 二 and
  // 三 never appear. Each step of 4850 ms has to be long enough for one toast to go and the next to
  // take its place.
  for (const title of ['一', '四', '五', '六']) {
    await expect(toast).toHaveText(title)
    await page.clock.runFor(4850)
  }
  await expect(toast).toHaveCount(0)
})

test('a web notification opens its page in the app that it starts', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  const data = { userId, source: 'feedback', title: '有回复了', target: 'settings_feedback' }
  const { notificationId } = await (await page.request.post('/local/notify', { data })).json()
  await page.goto(`/app/#notificationId=${notificationId}`)
  // The pattern ends with the page name, so the hash with the notification id must be gone from
  // the address as well.
  await expect(page).toHaveURL(/appId=settings&pageName=Feedback$/)
  const read = async () =>
    (await (await page.request.get(`/v1/engagement/notifications/${notificationId}`, { headers })).json())
      .readAt
  // The page may be open before the server has noted the reading, so readAt is asked for until it
  // is set.
  await expect.poll(read).not.toBeNull()
})

test('a web push shows as a notification, whose tap leads the open page on', async ({ page, context }) => {
  await context.grantPermissions(['notifications'])
  const { userId } = await newUser(page)
  const browser = await context.newCDPSession(page)
  // The listener is in place before the domain is enabled and the page is opened, so the
  // registration cannot be missed. An update may list no registration at all, and then the promise
  // goes on waiting.
  const registered = new Promise<string>((resolve) => {
    browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [own] }) => {
      if (own) resolve(own.registrationId)
    })
  })
  await browser.send('ServiceWorker.enable')
  await page.goto('/app/')
  const registrationId = await registered
  // A registration exists before its worker is active, so the push is held back until the state
  // says activated.
  const activated = () =>
    page.evaluate(async () => (await navigator.serviceWorker.getRegistration('/app/'))?.active?.state)
  await expect.poll(activated).toBe('activated')

  const data = { userId, source: 'feedback', title: '有回复了', target: 'settings_feedback' }
  const { notificationId } = await (await page.request.post('/local/notify', { data })).json()
  await browser.send('ServiceWorker.deliverPushMessage', {
    origin: new URL(page.url()).origin,
    registrationId,
    data: JSON.stringify({ title: data.title, notificationId }),
  })
  // Runs inside the service worker and imitates the tap with an event that carries the
  // notification. As long as none is shown it returns undefined and dispatches nothing, so polling
  // does no harm; the first find ends the polling.
  const tap = () =>
    context.serviceWorkers()[0]!.evaluate(async () => {
      const worker = globalThis as unknown as { registration: ServiceWorkerRegistration } & EventTarget
      const [notification] = await worker.registration.getNotifications()
      const click = Object.assign(new Event('notificationclick'), { notification })
      if (notification) worker.dispatchEvent(click)
      return notification?.title
    })
  await expect.poll(tap).toBe('有回复了')
  await expect(page).toHaveURL(/appId=settings&pageName=Feedback$/)
})

test('the daily batteries are offered, and charged after a word of warning', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.request.post('/local/daily-reward', { data: { userId, offeredAtOnce: true } })
  await page.goto('/app/')
  // The first tap only brings the warning. Once that is dismissed, a second tap collects the
  // reward, and the offer disappears.
  await button(page, '点击充电').click()
  await button(page, '知道了').click()
  await button(page, '点击充电').click()
  await expect(page.getByText('奖励已到账')).toBeVisible()
  await expect(button(page, '点击充电')).toHaveCount(0)
})
