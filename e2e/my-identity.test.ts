/*
 * Fills in the user's own profile through the settings page, one field of each kind: free text, a
 * picked option, a choice button and the full-screen editor. It saves once at the end and then
 * reads the stored persona from the server instead of trusting the page.
 */
import { expect, test } from '@playwright/test'
import { expectNotice, newUser } from './fixtures'

test('who I am is changed field by field and kept', async ({ page }) => {
  const { headers } = await newUser(page)
  await page.goto('/app/')
  const front = page.locator('.stack-viewport__frame.is-active')
  // Playwright ignores exact when the name is a regular expression, so the age row can be matched
  // by its beginning alone.
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
  await front.getByRole('button', { name: '首屏', exact: true }).click()
  await front.getByRole('button', { name: '设置', exact: true }).last().click()
  await front.getByText('我的身份', { exact: true }).click()

  await button('自定义性别').click()
  await page.getByPlaceholder('输入自定义内容').fill('星星')
  await page.keyboard.press('Enter')
  await button(/^年纪/).click()
  await page.getByRole('option', { name: '22' }).click()
  await button('确定').click()
  await button('医生').click()
  await button('全屏编辑').click()
  const summary = page.getByRole('dialog').getByRole('textbox')
  await expect(summary).toBeFocused()
  await summary.fill('喜欢看海')
  await button('完成').click()
  await button('保存').click()
  await expectNotice(page, '保存成功')

  const { items } = await (await page.request.get('/v1/characters?characterType=persona', { headers })).json()
  // The age is stored as text and the occupation as a list, even with a single choice.
  expect(items[0].structuredProfile).toMatchObject({
    gender: '星星',
    age: '22',
    occupation: ['医生'],
    role_summary: '喜欢看海',
  })
})
