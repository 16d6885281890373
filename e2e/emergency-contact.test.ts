/*
 * Takes an emergency contact through its whole life: empty, refused for a bad number, saved, shown
 * masked and cleared. The account screen's row is read before and after, as it tells whether a
 * contact is filled in.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

/**
 * Screens underneath stay in the page, so rows are looked up in the active frame only.
 */
const front = (page: Page) => page.locator('.stack-viewport__frame.is-active')
const row = (page: Page, name: RegExp) => front(page).getByRole('button', { name })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a contact is checked, kept, shown masked and cleared', async ({ page }) => {
  await newUser(page)
  await page.goto('/app/')
  await row(page, /^设置$/).click()
  await row(page, /^账号管理/).click()
  await expect(row(page, /^紧急联系人/)).toContainText('未填写')
  await row(page, /^紧急联系人/).click()

  await page.getByRole('textbox', { name: '姓名' }).fill('林夏')
  await page.getByRole('textbox', { name: '手机号' }).fill('12800138000')
  await page.keyboard.press('Enter')
  await expect(page.getByText('请输入正确的手机号')).toBeVisible()
  await page.getByRole('textbox', { name: '手机号' }).fill('13800138000')
  await row(page, /^关系/).click()
  await button(page, '朋友').click()
  await button(page, '保存').click()
  // For 13800138000 this expects 138****8000 and one character of the name; the s flag lets the
  // gaps span line breaks.
  await expect(front(page)).toContainText(/林\*.*朋友.*138\*{4}8000/s)

  // The form, which lies between, is no longer of use.
  await page.goBack()
  await expect(row(page, /^紧急联系人/)).toContainText('已填写')
  await row(page, /^紧急联系人/).click()
  await button(page, '清除联系人').click()
  await button(page, '清除').click()
  await expect(row(page, /^紧急联系人/)).toContainText('未填写')
})
