/*
 * Answers the questions from which a character is written, on an app set to version 1.10.6. It
 * starts over midway to see that the answers are kept, skips the optional questions, waits for the
 * result and gives it a picture. Creating is then done twice, the first time with its answer lost,
 * and the server's list must hold one such character.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

test('an older phone has somebody written from a few answers, and makes them once', async ({ page }) => {
  test.slow()
  const { userId, headers } = await newUser(page)
  await page.addInitScript(() => localStorage.setItem('local-phone.app-version', '1.10.6'))
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const lose = (path: string) =>
    page.request.post('/local/fault', { data: { userId, path, method: 'POST', mode: 'lose' } })
  const start = async () => {
    await openApp(page, '推荐')
    await page.getByRole('button', { name: '创建', exact: false }).last().click()
    await button('AI 生成').click()
  }

  await start()
  await button('男').click()
  await button('下一步').click()
  await page.getByLabel('TA叫什么名字？').fill('陆遥')
  await button('下一步').click()
  // Nobody has picked an age yet: 22 is selected from the start, so the step can simply be
  // confirmed.
  await expect(page.getByRole('option', { name: '22' })).toHaveAttribute('aria-selected', 'true')

  // The answers outlive the page.
  await start()
  await expect(page.getByRole('heading', { name: 'TA多大了？' })).toBeVisible()
  await button('下一步').click()
  // isVisible looks at this moment and doesn't wait. The loop therefore notes the question and
  // waits until it is gone, or it would press on a screen that is still changing. It ends at the
  // first step without 跳过.
  while (await button('跳过').isVisible()) {
    const question = await page.getByRole('heading', { level: 2 }).last().innerText()
    await button('跳过').click()
    await expect(page.getByRole('heading', { name: question })).toBeHidden()
  }
  await page.getByRole('button', { name: '生成角色' }).click()
  await expect(page.getByRole('progressbar', { name: '生成进度' })).toBeVisible()

  await expect(page.getByLabel('角色名称')).toHaveValue('陆遥', { timeout: 30_000 })
  // The wait is started before the click and awaited after it; started later, it could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await button('更换头像').click()
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: PICTURE })
  await expect(button('更换头像').locator('img')).toBeVisible()
  await lose('/v1/tuijian/characters')
  await button('创建').click()
  // The lost answer brings up a notice that has to be closed before 创建 can be pressed again.
  await button('知道了').click()
  await button('创建').click()
  await expect(page.locator('.wmb-fill', { hasText: '我是陆遥' })).toBeVisible()
  const mine = await (await page.request.get('/v1/tuijian/my-characters', { headers })).json()
  expect(mine.items.filter((one: { displayName: string }) => one.displayName === '陆遥')).toHaveLength(1)
})
