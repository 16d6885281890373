/*
 * Follows a second persona from its creation to its deletion and checks at each stage what the
 * phone shows for it. Page and server are compared: the cards tell what the user sees, and a
 * request for the personas tells what was really stored. Moving between the identities and the
 * chats goes by the home screen, so the helpers expect to start from the page they name. The final
 * state is the same as the first, with 小满 alone and current.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const front = (page: Page) => page.locator('.stack-viewport__frame.is-active')
/**
 * Searches the active frame, so a button of the same name on a page beneath is not hit. Whatever
 * may stand outside that frame, such as a dialog, is looked up on the page instead.
 */
const button = (page: Page, name: string) => front(page).getByRole('button', { name, exact: true })
const nameField = (page: Page) => page.getByPlaceholder('填写扮演身份的姓名')
const card = (page: Page, name: string) => page.locator('.mask-card', { hasText: name })

/** From the identities, by the home screen. */
async function openChats(page: Page): Promise<void> {
  await button(page, '返回').click()
  await button(page, '聊天').click()
}

async function openIdentities(page: Page): Promise<void> {
  await button(page, '首屏').click()
  // A click while the stack still moves may be retried after scrolling, which would turn the home
  // screen.
  await expect(page.locator('.stack-viewport.is-moving')).toHaveCount(0)
  await button(page, '身份').first().click()
}

/** One bright picture, as it comes from a gallery. */
async function chooseAvatar(page: Page): Promise<void> {
  // The canvas exists only in the browser, so the picture is drawn there and comes back as base64
  // text, from which the buffer is made.
  const buffer = Buffer.from(
    await page.evaluate(() => {
      const canvas = document.createElement('canvas')
      canvas.width = canvas.height = 240
      const brush = canvas.getContext('2d')!
      brush.fillStyle = '#f9bfc3'
      brush.fillRect(0, 0, 240, 240)
      return canvas.toDataURL('image/png').split(',')[1]!
    }),
    'base64',
  )
  // Awaited after the click but begun before it, so the chooser cannot open unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await button(page, '上传头像').click()
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer })
  await page.getByRole('button', { name: '完成' }).click()
}

test('a second persona is written, lived as, changed and let go', async ({ page }) => {
  const { headers } = await newUser(page)
  // Asks the server, so a persona made twice or left behind shows even if the page hides it.
  const personas = async () => {
    const { items } = await (
      await page.request.get('/v1/characters?characterType=persona', { headers })
    ).json()
    return (items as { displayName: string }[]).map(({ displayName }) => displayName)
  }
  await page.goto('/app/')
  await openIdentities(page)
  await front(page).locator('.world-picker').click()
  await page.locator('.world', { hasText: /^日常$/ }).click()
  await button(page, '创造身份').click()
  await nameField(page).fill('阿树')
  await page.getByRole('button', { name: '男', exact: true }).click()
  await chooseAvatar(page)

  // The persona is there when its picture is lost, and the next try finishes it.
  await page.route('**/v1/media/upload', (route) => route.fulfill({ status: 500 }), { times: 1 })
  // The route fails one upload and then steps aside, so the first save loses the picture and the
  // second one reaches the server.
  await button(page, '保存').click()
  await expect(page.getByText('头像未保存')).toBeVisible()
  await button(page, '保存').click()
  await expect(nameField(page)).toBeHidden()
  // Exactly two names: the second save completed the persona from the first and did not make
  // another 阿树.
  expect(await personas()).toEqual(['小满', '阿树'])
  await expect(card(page, '阿树').locator('img')).toBeVisible()

  await card(page, '阿树').getByRole('button', { name: '设为主身份' }).click()
  await expect(page.getByText('已成功连接至「阿树」')).toBeVisible()
  await expect(card(page, '阿树')).toContainText('当前身份')

  await card(page, '阿树').click()
  await nameField(page).fill('阿木')
  await button(page, '保存').click()
  await expect(nameField(page)).toBeHidden()
  // A new name must not cost the persona its place as the current one.
  await expect(card(page, '阿木')).toContainText('当前身份')
  await openChats(page)
  // Conversations belong to a persona. The new one has none, and 林夏 appears again at the end under
  // 小满.
  await expect(page.getByText('暂无会话')).toBeVisible()

  await openIdentities(page)
  await card(page, '阿木').getByRole('button', { name: '编辑阿木' }).click()
  await button(page, '删除该身份').click()
  await page.getByRole('dialog').last().getByRole('button', { name: '删除', exact: true }).click()
  await expect(nameField(page)).toBeHidden()
  // Deleting the current persona hands the place back to the one that remains.
  await expect(card(page, '小满')).toContainText('当前身份')
  await openChats(page)
  await expect(page.locator('.conversation-row', { hasText: '林夏' })).toBeVisible()
  expect(await personas()).toEqual(['小满'])
})
