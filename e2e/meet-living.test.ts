/*
 * Checks that a character left in an open meeting reaches out once the user has gone. The same
 * trigger is tried while the meeting is on screen and again from the home screen; the message then
 * has to appear as a badge, as an unread notification and in the meeting itself.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('somebody left in a meeting calls after the user, who comes back to it', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  const act = async () =>
    (await page.request.post('/local/living/act', { data: { userId, channel: 'jianmian' } })).json()
  await openApp(page, '见面')
  await page.locator('.jm-candidates').getByRole('button', { name: '林夏' }).click()
  await page.getByRole('button', { name: '去选择地点' }).click()
  await page.getByRole('button', { name: '开始见面' }).click()
  await page.getByPlaceholder('说点什么…').waitFor()

  const settings = { jianmianGlobalEnabled: true, quietHoursEnabled: false }
  await page.request.patch('/v1/user/proactive-message/settings', { headers, data: settings })
  // While the user is still in the meeting, the trigger must choose no channel.
  expect(await act()).toMatchObject({ channel: null })

  await page.goto('/app/')
  await page.getByRole('button', { name: '首屏' }).first().click()
  const icon = page.getByRole('button', { name: /^见面/ }).first()
  // Every poll is another attempt to act, and polling ends with the first one that goes through,
  // so the badge below counts one message.
  await expect.poll(async () => (await act()).channel).toBe('jianmian')
  await expect(icon).toContainText('1')
  const notice = async () => {
    const { items } = await (await page.request.get('/v1/engagement/notifications', { headers })).json()
    return items.find(({ source }: { source: string }) => source === 'jianmian')
  }
  const { body, readAt } = await notice()
  expect(readAt).toBeNull()

  await icon.click()
  await expect(page.getByText(body)).toBeVisible()
  await page.getByPlaceholder('说点什么…').fill('我回来了')
  await expect(page.getByText('您有未完成的见面')).toHaveCount(0)
  // Opening the meeting marks the notification as read a little later, so it is fetched anew until
  // readAt is set.
  await expect.poll(async () => (await notice()).readAt).not.toBeNull()
})
