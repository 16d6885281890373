/*
 * Reads letters by both ways in, from the letters app and from a chat in which one was asked for.
 * In each test the server is told to fail one action for this user, and the same action is then
 * tried again. Both end by going back, to see that the place the user came from still fits what
 * happened.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a letter is opened, read, put away and answered', async ({ page }) => {
  const { userId } = await newUser(page)
  await openApp(page, '信笺')
  await page.getByRole('button', { name: '林夏，未拆开' }).click()
  const open = page.getByRole('button', { name: '拆开看看' }).last()
  const text = page.getByRole('paragraph').filter({ hasText: '窗边那个位置还空着' })

  // Set right before the click, so the first opening fails and the second, after the dialog is
  // dismissed, succeeds.
  await page.request.post('/local/fault', { data: { userId, path: 'corvaneletter.open' } })
  await open.click()
  await page.getByRole('alertdialog', { name: '拆开失败，请重试' }).getByRole('button').click()
  await open.click()
  await expect(page.getByRole('button', { name: '回信' })).toBeVisible()
  // A tap on the text fades the footer out; the next one is meant to undo that before going on.
  await text.click()
  await expect(page.locator('.letter-reader__footer')).toHaveCSS('opacity', '0')
  await text.click()

  await page.getByRole('button', { name: '收起' }).click()
  // Exact, because the name is also the beginning of 拆开看看.
  await page.getByRole('button', { name: '拆开', exact: true }).last().click()
  await page.getByRole('button', { name: '回信' }).click()
  await expect(page.getByLabel('信件正文')).toBeVisible()
  await page.goBack()
  // Back from writing, the reader must show the same passage and not the closed letter.
  await expect(text).toBeInViewport()
})

test('a letter asked for in a chat takes an answer, sent again after a failure', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await page.getByPlaceholder('发送消息').fill('给我写封信吧')
  await page.getByRole('button', { name: '发送', exact: true }).click()
  // The friend has to write the letter first, hence the longer wait.
  await page.getByRole('button', { name: '拆开看看' }).click({ timeout: 20_000 })
  await page.locator('.stack-viewport.is-moving').waitFor({ state: 'detached' })
  await expect(page.getByRole('group', { name: '一封未拆开的Velmora' })).toBeVisible()
  // The chat's button has the same name, so the last one in the document is taken, which is the
  // reader's.
  await page.getByRole('button', { name: '拆开看看' }).last().click()

  const reply = page.getByRole('region', { name: '回信' })
  await reply.getByRole('button', { name: '来，给我留窗边的位置' }).click()
  await page.request.post('/local/fault', { data: { userId, path: 'rerazozivuriv.message_action' } })
  await reply.getByRole('button', { name: '把答案夹进信里' }).click()
  await expect(reply).toContainText('没有送到，请再试一次')
  await reply.getByRole('button', { name: '重新送出' }).click()
  await expect(reply).toContainText('寄')

  await page.getByRole('button', { name: '收起' }).click()
  await page.getByRole('button', { name: '返回' }).last().click()
  // The chat has to catch up with the reader: its letter is now marked as opened, and the
  // conversation has gone on.
  await expect(page.getByRole('button', { name: '已拆开' })).toBeVisible()
  await expect(page.getByRole('paragraph').filter({ hasText: '那我提前把灯擦亮' })).toBeVisible()
})
