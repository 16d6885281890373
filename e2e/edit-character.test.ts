/*
 * Edits a character part by part and makes a copy of another. Both tests enter through the
 * contacts and set a lost answer just before the request it is meant for, then repeat the action
 * and count the outcome. The first also runs on a clock it controls, so that waiting for the draft
 * to be kept and for the invitation to give up doesn't take real time.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function openHomeOf(page: Page, name: string): Promise<void> {
  await page.goto('/app/')
  await page.getByRole('button', { name: '通讯录' }).last().click()
  await page.locator('.stack-viewport__frame.is-active').getByRole('button', { name }).first().click()
}

/** The next call of this kind is done, but its answer never arrives. */
async function loseAnswer(page: Page, userId: string, path: string): Promise<void> {
  await page.request.post('/local/fault', { data: { userId, path, mode: 'lose' } })
}

test('a character is rewritten part by part, and asked before the relationship changes', async ({ page }) => {
  const { userId } = await newUser(page)
  // Installed before the app is opened, so that the app's timers are set on this clock.
  await page.clock.install()
  await openHomeOf(page, '林夏')
  await button(page, '编辑').click()
  // The parts are told apart only by position: 0 holds the name, 1 the description and 3 the
  // relationship. A new part in between would shift these numbers.
  const change = (part: number) => button(page, '修改').nth(part).click()
  const save = () => button(page, '保存').click()

  await change(0)
  await page.getByLabel('名字').first().fill('林秋')
  await page.getByRole('button', { name: '返回' }).last().click()
  // Going back without saving drops the change, so 林秋 must not show up in the overview.
  await expect(page.getByText('林秋')).toBeHidden()
  await change(0)
  await page.getByLabel('名字').first().fill('林冬')
  await save()
  await expect(page.locator('.readout-view').getByText('林冬')).toBeVisible()

  await change(1)
  await page.getByRole('button', { name: /^外貌描述/ }).click()
  await page.getByLabel('详细设定内容').fill('短发，总背着帆布包')
  await button(page, '完成').click()
  // What is written outlives a reload, and is saved from there.
  await page.clock.runFor(400)
  await openHomeOf(page, '林冬')
  await button(page, '编辑').click()
  await expect(page.getByRole('button', { name: /^外貌描述/ })).toContainText('帆布包')
  await save()
  const overview = page.locator('.readout-view')
  await expect(overview.getByText('短发，总背着帆布包')).toBeVisible()
  // Only the looks were rewritten; the rest of the description has to survive the save.
  await expect(overview.getByText(/在街角的旧书店上班/)).toBeVisible()

  const invite = async () => {
    await change(3)
    await page.getByRole('button', { name: '恋人' }).click()
    await save()
    await button(page, '发送').click()
  }
  await loseAnswer(page, userId, 'rerazozivuriv.relationship_change_invite')
  await invite()
  await expect(page.getByText('正在发起邀请')).toBeVisible()
  // It has to reach the server first, or the second one would lose its answer.
  await page.waitForTimeout(2000)
  // Jumps 26 seconds ahead, past the time the app waits for an answer, so that the notice with 知道了
  // appears.
  await page.clock.fastForward(26_000)
  await button(page, '知道了').click()
  await page.getByRole('button', { name: '返回' }).last().click()
  await invite()
  await expect(page.getByText('有些话，想写给你')).toBeVisible({ timeout: 15_000 })
  // Two were sent, but the first had reached the server, so the chat must show one invitation.
  await expect(page.getByText('邀请关系变化')).toHaveCount(1)
  await page.goto('/app/')
  await expect(page.locator('.conversation-row', { hasText: '林冬' })).toBeVisible()
})

test('a copy of a character is made once, though the first answer is lost', async ({ page }) => {
  const { userId } = await newUser(page)
  await openHomeOf(page, '周屿')
  await page.getByRole('banner').getByRole('button', { name: '设置' }).click()
  await page.getByRole('button', { name: /克隆角色/ }).click()
  await button(page, '确定').click()
  await expect(page.locator('.readout-view').getByText('周屿的分身')).toBeVisible()
  await button(page, '确认资料').click()
  await loseAnswer(page, userId, '/v1/tuijian/characters/')
  await button(page, '通过好友申请').click()
  // The button becoming usable again shows that the first attempt is over and the second can
  // begin.
  await expect(button(page, '通过好友申请')).toBeEnabled()
  await button(page, '通过好友申请').click()
  await expect(page.locator('.chat-plus-btn')).toBeVisible()
  await page.goto('/app/')
  await expect(page.locator('.conversation-row', { hasText: '周屿的分身' })).toHaveCount(1)
})
