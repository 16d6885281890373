import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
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
    await page.evaluate(putAway)
    const notification = page.getByRole('region', { name: '手机通知' }).getByRole('button')
    await expect(async () => {
      await page.request.post('/local/chat/say', { data: { userId, body: '到家了吗？' } })
      await expect(notification.first()).toContainText('到家了吗？', { timeout: 1000 })
    }).toPass()
    await notification.first().click()
    await expect.poll(() => openChats(page)).toEqual(['ChatRoom'])
  })
}

test('news show on top of any page, and a tap opens what they are about', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.goto('/app/')
  await page.locator('.stack-viewport__frame.is-active').getByRole('button', { name: '首屏' }).click()
  await expect(page.locator('.notification-place')).toBeAttached()
  const tell = (title: string, target: string) =>
    page.request.post('/local/notify', { data: { userId, source: 'feedback', title, target } })
  const toast = page.locator('.notification')
  await tell('第一条', 'settings_feedback')
  await tell('第二条', 'notification_center')
  await expect(toast).toHaveText('第一条')
  await toast.click()
  await expect(page).toHaveURL(/appId=settings&pageName=Feedback/)
  await expect(toast).toHaveText('第二条')
})

test('a web notification opens its page in the app that it starts', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  const data = { userId, source: 'feedback', title: '有回复了', target: 'settings_feedback' }
  const { notificationId } = await (await page.request.post('/local/notify', { data })).json()
  await page.goto(`/app/#notificationId=${notificationId}`)
  await expect(page).toHaveURL(/appId=settings&pageName=Feedback$/)
  const read = async () =>
    (await (await page.request.get(`/v1/engagement/notifications/${notificationId}`, { headers })).json())
      .readAt
  await expect.poll(read).not.toBeNull()
})

test('the daily batteries are offered, and charged after a word of warning', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.request.post('/local/daily-reward', { data: { userId, offeredAtOnce: true } })
  await page.goto('/app/')
  await button(page, '点击充电').click()
  await button(page, '知道了').click()
  await button(page, '点击充电').click()
  await expect(page.getByText('奖励已到账')).toBeVisible()
  await expect(button(page, '点击充电')).toHaveCount(0)
})
