import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a todo is written, taken apart by its companion, done and taken back', async ({ page }) => {
  await newUser(page)
  await openApp(page, '待办')

  await page.getByRole('button', { name: '新建待办' }).click()
  await page.getByPlaceholder('输入待办内容').fill('写完周五的报告')
  await page.getByRole('button', { name: '保存' }).click()
  const todo = page.getByRole('listitem').filter({ hasText: '写完周五的报告' })
  // The bubble fills in after saving, and its wording is left open; any text will do.
  await expect(todo.locator('.bubble')).not.toBeEmpty()

  await todo.getByRole('button', { name: '去拆解 >' }).click()
  await page.getByRole('button', { name: '开始' }).click()
  await page.getByRole('checkbox').first().click()
  await expect(page.getByRole('checkbox').first()).toBeChecked()
  await page.goBack()
  // The split made four steps and one was ticked, hence 1/4. Seeing it on the list shows that the
  // tick was carried back from the steps page.
  await expect(todo.getByRole('button', { name: '1/4 >' })).toBeVisible()

  await todo.getByRole('button', { name: '完成', exact: true }).click()
  await expect(page.getByRole('list', { name: '已完成' }).getByRole('listitem')).toHaveCount(1)
  await page.getByRole('button', { name: '撤销' }).click()
  await expect(todo.getByRole('button', { name: '完成', exact: true })).toBeVisible()
})
