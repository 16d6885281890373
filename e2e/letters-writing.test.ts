/*
 * Writes a letter to 周屿, chooses its paper and sends it while the server fails that request. The
 * app cannot know whether it went out, so it asks the user to confirm, and the test checks that
 * the letter then stands once among the sent ones. In the end an answer arrives among those
 * received.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a letter whose sending was uncertain goes out once and is answered', async ({ page }) => {
  const { userId } = await newUser(page)
  await openApp(page, '信笺')
  await expect(page.getByRole('button', { name: '林夏，未拆开' })).toBeVisible()

  await page.getByRole('button', { name: '写信' }).click()
  await page.getByRole('button', { name: '日常信' }).click()
  await page.getByRole('button', { name: '周屿' }).click()
  const next = page.getByRole('button', { name: '下一步' })
  // A page's own styles count more than those of the parts it is made of.
  const { x, width } = (await next.boundingBox())!
  // The right edge of the button must lie within 390 pixels, the width by which the home screen
  // turns one page.
  expect(x + width).toBeLessThan(390)
  await next.click()
  await page.getByLabel('信件正文').fill('周末去爬山吧')
  await page.getByRole('button', { name: '信纸' }).click()
  await page.getByRole('button', { name: '枝叶' }).click()
  await page.getByRole('button', { name: '使用' }).click()

  await page.request.post('/local/fault', { data: { userId, path: 'corvaneletter.send' } })
  await page.getByRole('button', { name: '发送' }).click()
  await page.getByRole('alertdialog', { name: '寄出状态待确认，请重试' }).getByRole('button').click()
  // Locked while the outcome is open, so confirming cannot send a text that differs from the first
  // attempt.
  await expect(page.getByLabel('信件正文')).not.toBeEditable()
  await page.getByRole('button', { name: '确认寄出状态' }).click()
  await page.getByRole('button', { name: '返回列表' }).click()

  await expect(page.getByRole('tab', { name: '寄出' })).toHaveAttribute('aria-selected', 'true')
  // Two rows for 周屿 would mean that the confirmation had sent a second letter.
  await expect(page.getByRole('button', { name: /^周屿，/ })).toHaveCount(1)
  await page.getByRole('tab', { name: /收到/ }).click()
  // The friend's answer is written after the sending, so it gets up to thirty seconds.
  await expect(page.getByRole('button', { name: '周屿，未拆开' })).toBeVisible({ timeout: 30_000 })
})
