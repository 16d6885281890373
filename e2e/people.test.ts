/*
 * Follows the user's dealings with characters: finding one in the marketplace, befriending and
 * removing them, and editing and deleting what a character remembers. Everything is done through
 * the screens after newUser, and each result is read from the next screen that should show it.
 */
import { expect, test } from '@playwright/test'
import { newUser } from './fixtures'

test('somebody from the marketplace becomes a friend, writes, and stands among the contacts', async ({
  page,
}) => {
  await newUser(page)
  await page.goto('/app/')
  await page.getByRole('button', { name: '推荐' }).last().click()
  await expect(page.getByRole('tab', { name: '我的' })).toHaveAttribute('aria-selected', 'true')
  await page.getByRole('tab', { name: '推荐' }).click()
  await page.getByRole('button', { name: '苏晚' }).click()
  await page.locator('.cw-button', { hasText: '加好友' }).click()
  // The test has sent nothing, so this greeting comes from the new friend. Going back then shows
  // the same profile, whose button now offers a message in place of the friendship.
  await expect(page.locator('.wmb-fill', { hasText: '喂喂，听得到吗' })).toBeVisible()
  await page.goBack()
  await expect(page.locator('.cw-button', { hasText: '发消息' })).toBeVisible()
  await page.goBack()

  await page.getByRole('button', { name: '通讯录' }).last().click()
  // A locator is looked up afresh at each use, so this one serves before the chat, after the
  // return and for the final count of zero.
  const friend = page.getByRole('listitem').filter({ hasText: '苏晚' })
  await expect(friend).toContainText('今天成为好友')
  await friend.getByRole('button', { name: '发消息' }).click()
  await expect(page.locator('.wmb-fill', { hasText: '喂喂，听得到吗' })).toBeVisible()
  await page.goBack()
  // Focus and Enter in place of a click: the button has to work from the keyboard too.
  await friend.getByRole('button', { name: '删除' }).focus()
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).click()
  await expect(friend).toHaveCount(0)
})

test('a character remembers what the user writes down, and can be let go', async ({ page }) => {
  await newUser(page)
  await page.goto('/app/')
  await page.getByRole('button', { name: '通讯录' }).last().click()
  await page.getByRole('listitem').getByRole('button', { name: '周屿' }).last().click()
  await expect(page.getByText('山地向导')).toBeVisible()
  await page.getByRole('tab', { name: '记忆' }).click()
  await page.getByRole('button', { name: '新增' }).click()
  await page.getByLabel('记忆内容').fill('小满怕高，但从不承认。')
  await page.getByRole('button', { name: '保存' }).click()
  const memory = page.locator('[data-memory-id]')
  // No choice was made when saving, so this is the setting that a new memory starts with.
  await expect(memory).toContainText('自然想起')

  await memory.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('radio', { name: '更容易想起' }).click()
  await page.getByRole('button', { name: '保存' }).click()
  await expect(memory).toContainText('更容易想起')

  await page.getByRole('button', { name: '设置' }).last().click()
  await page.getByRole('button', { name: '删除角色' }).click()
  // Names match by part unless exact is set, and 删除 is also part of 删除角色. The last match is the
  // one to confirm.
  await page.getByRole('button', { name: '删除', exact: true }).last().click()
  await expect(page.getByRole('listitem').filter({ hasText: '周屿' })).toHaveCount(0)
  await expect(page.getByRole('listitem').filter({ hasText: '林夏' })).toBeVisible()
})
