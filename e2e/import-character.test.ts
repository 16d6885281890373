/*
 * Pastes a written character sheet, lets the app read it into a profile and makes the character
 * from it. Two things are put in the way: a reload before the import, and a lost answer when the
 * character is made. The server's own list then settles whether it exists once.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

const CARD = `姓名：沈砚
性别：男性
生日：1998年3月9日
职业：修表匠
性格：嘴硬，只有半夜才说真话
设定：在老城开一间只修机械表的铺子。`

test('what was pasted outlives a reload, and the character is made once though the answer is lost', async ({
  page,
}) => {
  const { userId, headers } = await newUser(page)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  // Begins with a full page load inside openApp, so the second call is the reload that the pasted
  // text has to survive.
  const openPasteBox = async () => {
    await openApp(page, '推荐')
    await button('创建角色').click()
    await button('导入已有设定').click()
    await button('粘贴已有设定').click()
  }
  await openPasteBox()
  await page.getByLabel('角色设定').fill(CARD)
  await openPasteBox()
  await expect(page.getByLabel('角色设定')).toHaveValue(CARD)
  await button('导入').click()
  await expect(page.locator('.readout-view').getByText(/半夜才说真话/)).toBeVisible()
  await button('确认资料').click()

  await page.request.post('/local/fault', { data: { userId, path: '/v1/tuijian/characters', mode: 'lose' } })
  await button('通过好友申请').click()
  // The button is usable again once the app has given up on the lost answer; the next click
  // repeats the request.
  await expect(button('通过好友申请')).toBeEnabled()
  await button('通过好友申请').click()
  await expect(page.locator('.wmb-fill', { hasText: '沈砚' }).first()).toBeVisible()

  const { items } = await (await page.request.get('/v1/characters', { headers })).json()
  const made = items.filter(({ displayName }: { displayName: string }) => displayName === '沈砚')
  // An array here must match in length too, so a second 沈砚 fails. 1998年3月9日 becomes birthday 03-09
  // and birth year 1998, and 男性 becomes 男.
  expect(made).toMatchObject([{ structuredProfile: { gender: '男', birthday: '03-09', birth_year: '1998' } }])
})
