/*
 * Covers two ways in which contacts change: picking friends for a group, and answering a friend
 * request. Both end by reading the app's inner page stack out of history.state, which tells that a
 * chat room really opened and not merely that something looks like one. The second test makes
 * further personas through the API and enters through a notice, so that there is a request to
 * answer under each of them.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Gives the names of the open inner pages, or an empty list while the history entry has no stack.
 * It reads once, so callers poll it.
 */
const openChats = (page: Page) =>
  page.evaluate(() =>
    (history.state?.wechatInnerStack ?? []).map((each: { pageName: string }) => each.pageName),
  )

test('friends become a group, named in the order in which they were chosen', async ({ page }) => {
  await newUser(page)
  await page.goto('/app/')
  await button(page, '更多').click()
  await button(page, '发起群聊').click()
  // A click on a label toggles it. 林夏 goes on, Mia on, 林夏 off and on again, which leaves two
  // chosen with Mia first; hence 创建（2人） and the title Mia、林夏的群 below.
  for (const name of ['林夏', 'Mia', '林夏', '林夏']) await page.locator('label', { hasText: name }).click()
  await button(page, '创建（2人）').click()
  await expect(page.getByText('多人互动提示')).toBeVisible()
  await button(page, '知道了').click()
  await expect.poll(() => openChats(page)).toEqual(['ChatRoom'])
  await page.goBack()
  await expect(page.locator('.conversation-row .title').first()).toHaveText('Mia、林夏的群')
})

test('somebody who asks is turned down, or becomes a friend', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  const post = async (path: string, data: object) => (await page.request.post(path, { headers, data })).json()
  const { id: worldbookId } = await post('/v1/worldbooks', { name: '日常' })
  // Makes a persona, turns it into the active one on the server, and then loads the app and enters
  // the requests through a notice.
  const meetAgain = async (displayName: string) => {
    // The phone turns to another identity by itself, which would cross the load below.
    await page.goto('about:blank')
    const structuredProfile = { gender: '男' }
    const persona = { characterType: 'persona', displayName, worldbookId, structuredProfile }
    const { id: activeMaskCharacterId } = await post('/v1/characters', persona)
    await page.request.patch('/v1/me', { headers, data: { activeMaskCharacterId } })
    await page.goto('/app/')
    // The whole block is repeated until it passes, so a notice that gave nothing to click within
    // two seconds is followed by a fresh one.
    await expect(async () => {
      const notice = { userId, source: 'wechat', title: '新的好友申请', target: 'wechat_friend_requests' }
      await page.request.post('/local/notify', { data: notice })
      await page.locator('.notification').click({ timeout: 2000 })
    }).toPass()
  }

  await meetAgain('阿树')
  await button(page, '拒绝').click()
  // Backing out of the refusal must leave the request pending, so that it can still be refused
  // with a reason below.
  await button(page, '取消').click()
  await expect(page.getByText('待处理')).toBeVisible()
  await button(page, '林夏').click()
  await expect(page.getByText('对方申请加你为好友')).toBeVisible()
  await button(page, '拒绝').last().click()
  await page.getByPlaceholder('拒绝说明（可选）').fill('最近有点忙')
  await page.getByRole('dialog').getByRole('button', { name: '拒绝' }).click()
  await expect(page.getByText('拒绝说明：最近有点忙')).toBeVisible()

  // A second new identity has a request to agree to, and agreeing leads straight into the chat
  // room.
  await meetAgain('小舟')
  await button(page, '同意').click()
  await expect.poll(() => openChats(page)).toEqual(['ChatRoom'])
})
