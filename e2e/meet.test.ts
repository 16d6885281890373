/*
 * Plays a whole meeting: a place is created, the user talks, a failed message is recovered, a
 * second friend joins, and the record is read afterwards. The input with its usual placeholder
 * serves as the signal that the characters are done, so each step that makes them speak is
 * followed by a wait for it.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser, openApp } from './fixtures'

/** The characters have said all that they had to say. */
const theirTurnIsOver = (page: Page) => page.getByPlaceholder('说点什么…').waitFor()

test('a friend is met at a place of the user’s own, talks, and is remembered', async ({ page }) => {
  // Triples the time limit, as several turns of the characters have to be waited for.
  test.slow()
  const { userId } = await newUser(page)
  await openApp(page, '见面')
  await page.locator('.jm-candidates').getByRole('button', { name: '林夏' }).click()
  await page.getByRole('button', { name: '去选择地点' }).click()
  await page.getByRole('button', { name: '创建专属地点' }).click()
  await page.getByLabel('地点名称').fill('海边')
  await page.getByLabel('地点描述').fill('潮水刚退的沙滩')
  await page.getByRole('button', { name: '保存' }).click()
  await page.getByRole('button', { name: '开始见面' }).click()

  await theirTurnIsOver(page)
  const said = page.locator('.jm-message--character')
  const before = await said.count()
  await page.getByPlaceholder('说点什么…').fill('（踩着水）今天有点累')
  await page.keyboard.press('Enter')
  await theirTurnIsOver(page)
  expect(await said.count()).toBeGreaterThan(before)

  // What couldn't be sent stands before what was typed since.
  const field = page.getByPlaceholder('说点什么…')
  // Armed right before the sending, so that it hits this message and not the earlier one.
  await page.request.post('/local/fault', { data: { userId, path: 'jianmian.user_message' } })
  await field.fill('再坐一会儿')
  await page.keyboard.press('Enter')
  // The text area is found through its dock here, because the placeholder that the other locator
  // relies on may be absent while a message is under way.
  await page.locator('.jm-composer-dock textarea').fill('好吗')
  await expect(page.locator('.jm-composer-dock textarea')).toHaveValue('再坐一会儿\n好吗')
  await field.fill('')

  await page.getByRole('button', { name: '更多', exact: true }).click()
  await page.getByRole('button', { name: '加人' }).click()
  await page.locator('.jm-invite').getByRole('button', { name: '周屿' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('周屿加入了这场见面。')).toHaveCount(1)
  await theirTurnIsOver(page)

  await page.getByRole('button', { name: '结束', exact: true }).click()
  await page.getByRole('button', { name: '结束见面' }).click()
  await page.getByRole('button', { name: '见面记录', exact: true }).click()
  await page.getByRole('button', { name: /和林夏、周屿的见面/ }).click()
  // The message was sent as （踩着水）今天有点累. An exact match on the second half means that the record
  // shows the spoken words apart from the action in brackets.
  await expect(page.getByText('今天有点累', { exact: true })).toBeVisible()
  await expect(page.getByRole('button', { name: '海边' })).toBeAttached()
})
