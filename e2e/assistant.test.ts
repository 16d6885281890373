/*
 * Goes through the assistant twice in one session: first on the user's own phone, then on the
 * phone of a character reached through the spy menu. The second half depends on the first, because
 * it checks that the user's conversation does not appear there.
 */
import { expect, test } from '@playwright/test'
import { newUser, openSecondScreen } from './fixtures'

test('the assistant answers, runs a small page in its sandbox, and shows what a character asked it', async ({
  page,
}) => {
  await newUser(page)
  await page.goto('/app/')
  // Waits until no page is sliding any more, since the app's button is looked for on the second
  // screen once that has been opened.
  const openApp = async (name: string) => {
    await page.locator('.stack-viewport.is-moving').waitFor({ state: 'detached' })
    await openSecondScreen(page)
    await page.getByRole('button', { name }).click()
  }
  await page.getByRole('button', { name: '首屏' }).last().click()
  await openApp('助手')
  await page.getByRole('button', { name: '替我回一句话' }).click()
  const field = page.getByLabel('给 DeepSeek 发送消息')
  // Nothing was typed here: the suggestion tapped just before has to supply what Enter sends.
  await field.press('Enter')
  await expect(page.getByText('深度思考')).toBeVisible()
  await field.fill('做一个网页')
  await field.press('Enter')
  const drawn = page.frameLocator('iframe[title=HTML]').getByRole('button', { name: '圆' })
  await drawn.dispatchEvent('click') // it never stands still
  await expect(drawn).toHaveAttribute('style', /background/)

  await page.goBack()
  await page.getByRole('button', { name: '查岗' }).dispatchEvent('click') // the home screen still glides in
  await page.getByRole('button', { name: '周屿' }).click()
  await page.getByRole('button', { name: 'Toggle Spy Menu' }).click()
  await openApp('助手')
  await expect(page.getByText('以上是对方的手机内容')).toBeVisible()
  // The user's own chat showed this label above, so its absence tells that the character's
  // assistant holds another conversation.
  await expect(page.getByText('深度思考')).toHaveCount(0)
  await page.getByRole('button', { name: '生成一段自动对话' }).click()
  await expect(page.locator('.assistant-message')).toHaveCount(4, { timeout: 15_000 })
})
