import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a wish brings somebody, who becomes a friend and stays among the wishes', async ({ page }) => {
  await newUser(page)
  await openApp(page, '推荐')
  await page.getByRole('button', { name: '创建角色' }).click()
  await page.getByRole('button', { name: '许愿创建' }).click()
  await page.getByLabel('写下你的愿望').fill('一个会做饭的同桌')
  await page.getByRole('button', { name: '许愿生成' }).click()
  await expect(page.getByRole('dialog', { name: '许愿中' })).toBeVisible()

  // Not watching, the user finds whoever came among the records.
  await page.getByRole('button', { name: '许愿记录' }).last().click()
  const record = page.getByRole('listitem').filter({ hasText: '出现' }).last()
  await expect(record).toContainText('厨师', { timeout: 20_000 })
  await record.getByRole('button').click()

  await page.getByRole('button', { name: '确认资料' }).click()
  const name = await page.getByRole('heading', { level: 1 }).last().innerText()
  await page.getByRole('button', { name: '通过好友申请' }).click()
  await expect(page.locator('.wmb-fill', { hasText: `我是${name}` })).toBeVisible()
})
