/*
 * Fills in the creation form as an app of version 1.10.6 would show it. The first try stops at the
 * missing gender; the form is then opened again, still holds the name, and is completed until the
 * new character writes in the chat.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('an older phone makes a character by form, and what was typed outlives the page', async ({ page }) => {
  await newUser(page)
  // An init script runs before the page's own scripts on each load, so the app finds the version
  // when it starts.
  await page.addInitScript(() => localStorage.setItem('local-phone.app-version', '1.10.6'))
  const startCreating = async () => {
    await openApp(page, '推荐')
    await page.getByRole('button', { name: '创建', exact: false }).last().click()
    await page.getByRole('button', { name: '自己设定' }).click()
  }
  await startCreating()
  await page.getByLabel('角色姓名').fill('陆遥')
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByText('性别不能为空')).toBeVisible()
  await startCreating()
  await expect(page.getByLabel('角色姓名')).toHaveValue('陆遥')
  await page.getByRole('button', { name: '男', exact: true }).click()
  await page.getByRole('button', { name: /^关系/ }).click()
  await page.getByRole('button', { name: '朋友', exact: true }).last().click()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.locator('.wmb-fill', { hasText: '我是陆遥' })).toBeVisible()
})
