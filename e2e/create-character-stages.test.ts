/*
 * Walks the manual creation of a character through its five stages to the first message in the
 * chat. The first test goes into each stage and checks what it fills in. The second hurries
 * through with the defaults, but reopens the flow and loses the answer to the final request, so
 * the draft has to survive and the repeat must not create a second character.
 */
import { expect, test } from '@playwright/test'
import { newUser, openCreation } from './fixtures'

test('a character gets a description, a voice, a face and a relationship, and then writes first', async ({
  page,
}) => {
  await newUser(page)
  await openCreation(page, '手动创建')
  const next = page.getByRole('button', { name: '下一步' })
  await page.getByRole('button', { name: 'Velmora帮你补全' }).click()
  await expect(page.getByLabel('名字').first()).not.toHaveValue('')
  await next.click()

  await page.getByRole('button', { name: /^经历和故事/ }).click()
  // The heading in brackets starts a section of its own. After splitting, the three lines below it
  // belong to 秘密, and the last of them is looked for there to show that none was cut off.
  await page.getByLabel('详细设定内容').fill('在海边长大。\n【秘密】\n怕黑\n怕打雷\n从不承认')
  await page.getByRole('button', { name: '完成' }).click()
  await page.getByRole('button', { name: '拆开并继续' }).click()
  await expect(page.getByRole('button', { name: /^秘密/ })).toContainText('从不承认')
  await page.getByRole('button', { name: /^补全/ }).click()
  await page.getByRole('button', { name: '基于已填项补全' }).click()
  await expect(page.getByText('正在补全角色设定')).toBeVisible()
  const looks = page.getByRole('button', { name: /^外貌描述/ })
  await expect(looks).not.toContainText('标志性细节', { timeout: 20_000 })
  // Completion fills what is empty; a secret written by hand has to come through unchanged.
  await expect(page.getByRole('button', { name: /^秘密/ })).toContainText('从不承认')
  await expect(page.getByText('正在补全角色设定')).toBeHidden()
  await next.click()

  const voice = page.getByRole('button', { name: /^试听/ }).first()
  await voice.click()
  await expect(page.locator('.voice[aria-pressed=true]')).toBeVisible()
  await next.click()

  await page.getByRole('button', { name: '或者直接生成照片' }).click()
  await page.getByRole('button', { name: '确认生成' }).click()
  await page.getByRole('button', { name: '确认照片' }).click({ timeout: 20_000 })
  await page.getByRole('button', { name: '使用照片做头像' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByRole('button', { name: '更换头像' })).toBeVisible()
  await next.click()

  await expect(page.getByRole('radio', { name: '开启', exact: true })).toBeChecked()
  await page.getByRole('button', { name: '恋人' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await page.getByRole('button', { name: '通过好友申请' }).click()
  await expect(page.locator('.wmb-fill', { hasText: '我是' })).toBeVisible()
})

test('what is written outlives a reload, and a lost answer makes nobody twice', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  const openFlow = () => openCreation(page, '手动创建')
  const finish = async () => {
    // Four steps forward, for stages 1 to 4, lead to the fifth, where 完成 takes the place of 下一步.
    for (let stage = 1; stage < 5; stage += 1) await page.getByRole('button', { name: '下一步' }).click()
    await page.getByRole('button', { name: '完成' }).click()
    await page.getByRole('button', { name: '通过好友申请' }).click()
  }
  await openFlow()
  // The stage itself may still be on its way.
  await page.getByRole('button', { name: 'Velmora帮你补全' }).click()
  const name = page.getByRole('textbox', { name: '名字' })
  // inputValue reads once and doesn't wait, so the name has to be there before it is taken.
  await expect(name).not.toHaveValue('')
  const drawn = await name.inputValue()
  // Reopening while fields are still rolling could catch a draft that isn't finished.
  await expect(page.locator('.is-rolling')).toHaveCount(0)
  await openFlow()
  await expect(name).toHaveValue(drawn)
  await page.getByRole('button', { name: 'Velmora帮你补全' }).click()
  // Filling in again would replace what is there, so it asks first; cancelling keeps the drawn
  // name.
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  await expect(name).toHaveValue(drawn)

  await page.request.post('/local/fault', {
    data: { userId, path: '/v1/tuijian/characters', mode: 'lose' },
  })
  await finish()
  await expect(page.getByText('网络错误，请重试')).toBeVisible()
  await openFlow()
  // The draft is kept after the failed finish, which lets the second attempt send the same
  // character again.
  await expect(name).toHaveValue(drawn)
  await finish()
  await expect(page.locator('.wmb-fill', { hasText: `我是${drawn}` }).last()).toBeVisible()
  const mine = await (await page.request.get('/v1/tuijian/my-characters', { headers })).json()
  // The name was drawn in this run, so the filter counts this character and leaves out others of
  // the user.
  expect(mine.items.filter((one: { displayName: string }) => one.displayName === drawn)).toHaveLength(1)
})
