/*
 * Opens the notification centre from a banner, then removes one notice by swiping and another by
 * clearing what was read. The list already holds notices about 周屿 and Mia for a new user, and the
 * test adds one about feedback.
 */
import { expect, test } from '@playwright/test'
import { newUser } from './fixtures'

test('notices are opened, swiped away and cleared', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.goto('/app/')
  const tell = (title: string, target: string) =>
    page.request.post('/local/notify', { data: { userId, source: 'feedback', title, target } })
  // Sends another notice on each attempt until a banner could be clicked.
  await expect(async () => {
    await tell('看看通知', 'notification_center')
    await page.locator('.notification').click({ timeout: 2000 })
  }).toPass()
  const card = (title: string) => page.locator('.is-active .inbox-row', { hasText: title })
  await tell('反馈有回复了', 'settings_feedback')
  await expect(card('反馈有回复了')).toContainText('反馈')

  const chat = card('周屿')
  await chat.hover()
  const { x, y, width, height } = (await chat.boundingBox())!
  await page.mouse.down()
  // Drags 90 pixels left from the middle, where hover put the mouse. Five steps give the page a
  // movement to follow, not one leap.
  await page.mouse.move(x + width / 2 - 90, y + height / 2, { steps: 5 })
  await page.mouse.up()
  await chat.getByRole('button', { name: '删除' }).click()
  await expect(chat).toHaveCount(0)

  await card('反馈有回复了').locator('.card').click()
  await expect(page).toHaveURL(/appId=settings&pageName=Feedback/)
  await page.goBack()
  // The feedback notice was opened and so counts as read; Mia's was not and stays.
  await page.getByRole('button', { name: '清除已读通知' }).click()
  await expect(card('反馈有回复了')).toHaveCount(0)
  await expect(card('Mia')).toBeVisible()
  await expect(chat).toHaveCount(0)
})
