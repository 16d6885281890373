/*
 * Makes characters from wishes and follows them through the record list. The first test goes on to
 * a friendship; the second breaks the process by a lost answer, reloads and a failure, and
 * compares the battery balance with the one taken at the start. The records let a test pick up a
 * wish after leaving the page where it was made.
 */
import { expect, test } from '@playwright/test'
import { newUser, openCreation } from './fixtures'

test('a wish brings somebody, who becomes a friend and stays among the wishes', async ({ page }) => {
  await newUser(page)
  await openCreation(page, '许愿创建')
  await page.getByLabel('写下你的愿望').fill('一个会做饭的同桌')
  await page.getByRole('button', { name: '许愿生成' }).click()
  await expect(page.getByRole('dialog', { name: '许愿中' })).toBeVisible()

  // Not watching, the user finds whoever came among the records.
  await page.getByRole('button', { name: '许愿记录' }).last().click()
  const record = page.getByRole('listitem').filter({ hasText: '出现' }).last()
  // The record is there before its character is finished, so the text gets up to 20 seconds to
  // appear.
  await expect(record).toContainText('厨师', { timeout: 20_000 })
  await record.getByRole('button').click()

  await page.getByRole('button', { name: '确认资料' }).click()
  // The name is made up along with the character, so it is read from the page and then expected in
  // the greeting.
  const name = await page.getByRole('heading', { level: 1 }).last().innerText()
  await page.getByRole('button', { name: '通过好友申请' }).click()
  await expect(page.locator('.wmb-fill', { hasText: `我是${name}` })).toBeVisible()
})

test('a lost answer and a reload cost no second wish; one that fails is given back and can be made again', async ({
  page,
}) => {
  const { userId, headers } = await newUser(page)
  // Asks the server each time, so the number does not depend on what the app has cached or
  // displayed.
  const batteries = async () => {
    const answer = await page.request.get('/v1/battery-store/assets', { headers })
    return (await answer.json()).asset.availableCoinBalance as number
  }
  const before = await batteries()
  const wish = page.getByLabel('写下你的愿望')
  const send = page.getByRole('button', { name: '许愿生成' })
  const openBottle = () => openCreation(page, '许愿创建')
  await openBottle()
  await wish.fill('一个爱看书的人')
  await page.request.post('/local/fault', {
    data: { userId, path: 'tuijian.wish_character_draft_request', mode: 'lose' },
  })
  await send.click()
  // The answer is lost but the wish is charged, 12 batteries. Polling is needed because the page
  // gives no sign of when that has happened.
  await expect.poll(batteries).toBe(before - 12)
  await openBottle()
  // The wish text has to survive the reload, so that sending again repeats the same wish rather
  // than starting a new one.
  await expect(wish).toHaveValue('一个爱看书的人')
  await send.click()

  // A changed part outlives a reload as well.
  await page.getByRole('button', { name: '修改', exact: true }).first().click({ timeout: 30_000 })
  await page.getByRole('textbox', { name: '名字' }).fill('顾阿宁')
  await page.getByRole('button', { name: '保存' }).click()
  await openBottle()
  await page.getByRole('button', { name: '许愿记录' }).click()
  await page.getByRole('listitem').filter({ hasText: '书店店员' }).getByRole('button').click()
  await expect(page.getByText('顾阿宁')).toBeVisible()
  // Still one charge of 12 after two sends; a second wish would have brought it to 24.
  expect(await batteries()).toBe(before - 12)

  // Set before sending, so that the coming wish fails.
  await page.request.post('/local/wishes/fail', { data: { userId } })
  await openBottle()
  await wish.fill('一个不存在的人')
  await send.click()
  await expect(page.getByRole('alert')).toContainText('没有成形', { timeout: 30_000 })
  await page.getByRole('button', { name: '许愿记录' }).last().click()
  await page.getByRole('listitem').filter({ hasText: '未命名角色' }).getByRole('button').click()
  await page.getByRole('button', { name: '重新许愿' }).click()
  await expect(wish).toHaveValue('一个不存在的人')
  // The 12 missing are those of the first wish. The failed one has been returned, and filling the
  // form again costs nothing until it is sent.
  expect(await batteries()).toBe(before - 12)
})
