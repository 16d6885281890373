/*
 * Visits two tabs on a character's page: what the character is doing now, and how the bond has
 * grown. Both tests prepare the bond through the local server before the app is opened, then go
 * through the contacts to the character and keep something as a favourite. Steps that wait for the
 * character's content get up to 20 seconds, more than the usual limit.
 */
import { expect, test } from '@playwright/test'
import { expectNotice, newUser } from './fixtures'

test('what a character is doing: seen, heard, read in Chinese, kept, and found again', async ({ page }) => {
  const { userId } = await newUser(page)
  // Done before the app loads, so that the page starts out with the grown bond.
  await page.request.post('/local/bonds/grow', { data: { userId } })
  await page.goto('/app/')
  await expect(page.getByRole('heading', { name: '聊天' })).toBeVisible()
  await page.getByRole('button', { name: '通讯录' }).last().click()
  await page.getByRole('listitem').getByRole('button', { name: 'Mia' }).last().click()
  await page.getByRole('tab', { name: '此刻' }).click()
  // Searches below stay inside this region, because the rest of the page may have buttons of the
  // same name.
  const moment = page.getByRole('region', { name: '此刻' })
  await moment.getByRole('button', { name: '查看', exact: true }).click({ timeout: 20_000 })
  await expect(moment.getByText('查看', { exact: true })).toBeVisible({ timeout: 20_000 })
  await moment.getByRole('button', { name: '显示译文' }).click()
  // The button turning into its opposite shows that the translation has arrived and is on display.
  await expect(moment.getByRole('button', { name: '显示原文' })).toBeVisible({ timeout: 20_000 })

  await moment.getByRole('button', { name: '播放内心小剧场' }).click()
  const voice = page.getByRole('dialog')
  await voice.getByRole('button', { name: '收藏' }).click({ timeout: 20_000 })
  await expectNotice(page, '已收藏')
  await voice.getByRole('button', { name: '关闭' }).click()

  await moment.getByRole('button', { name: '记录' }).click()
  await page.getByRole('button', { name: '查看照片' }).click()
  await page.getByRole('button', { name: '收藏' }).click()
  await expectNotice(page, '已收藏')
  // Escape closes the photo, and the records of today must still be there behind it.
  await page.keyboard.press('Escape')
  await expect(page.getByRole('heading', { name: '今天' })).toBeVisible()
})

test('how a bond has grown', async ({ page }) => {
  const { userId } = await newUser(page)
  // Grown twice, where the test above needs it once, so that there is a step from level 1 to level
  // 2 to show.
  for (let time = 0; time < 2; time++) await page.request.post('/local/bonds/grow', { data: { userId } })
  await page.goto('/app/')
  await expect(page.getByRole('heading', { name: '聊天' })).toBeVisible()
  await page.getByRole('button', { name: '通讯录' }).last().click()
  await page.getByRole('listitem').getByRole('button', { name: '林夏' }).last().click()
  await page.getByRole('tab', { name: '羁绊' }).click()
  await page.getByRole('button', { name: '查看羁绊变化' }).click()
  // The change of level has to be listed before it can be kept as a favourite.
  await expect(page.getByText('Lv.1 → Lv.2')).toBeVisible()
  await page.getByRole('button', { name: '收藏' }).first().click()
  await expectNotice(page, '已收藏')
})
