/*
 * Walks through the X app in a browser as a fresh user. The first test takes one post from a like
 * and a reply to following its author, three direct messages and an accepted request; the second
 * publishes a post, finds it on the own page and deletes it. Each step works on the screen the
 * step before it left, so their order matters.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a blogger is found, answered, written to, and becomes a friend', async ({ page }) => {
  await newUser(page)
  await openApp(page, 'X')
  const post = page.getByRole('article').filter({ hasText: '我说没有，是口罩松了' })
  await post.getByRole('button', { name: '喜欢' }).click()
  await expect(post.getByRole('button', { name: '喜欢' })).toHaveAttribute('aria-pressed', 'true')
  await post.getByRole('button', { name: '评论' }).click()
  // Nobody has spoken yet, so others begin.
  await page.getByRole('button', { name: '回复' }).first().click()
  await page.getByPlaceholder('写下你的回复…').fill('同感')
  await page.getByRole('button', { name: '发送' }).click()
  await expect(page.getByText('作者', { exact: true })).toBeVisible()

  // The name can stand on several buttons, and Playwright refuses to click a locator with more
  // than one match, so last() settles on one.
  await page.getByRole('article').getByRole('button', { name: '陆沉', exact: true }).last().click()
  await page.getByRole('button', { name: '关注', exact: true }).click()
  await expect(page.getByRole('button', { name: '已关注' })).toBeVisible()
  await page.getByRole('button', { name: '发私信' }).click()
  const field = page.getByPlaceholder('发私信…')
  // Waits for replies between messages: the rows that aren't the user's own must number 1 after
  // 你好, 2 after 在吗 and 3 after 聊聊 before the test goes on.
  for (const [index, text] of ['你好', '在吗', '聊聊'].entries()) {
    await field.fill(text)
    await field.press('Enter')
    await expect(page.locator('.row:not(.is-own)')).toHaveCount(index + 1)
  }
  await page.getByRole('button', { name: '同意' }).click()
  await expect(page.getByText('已同意')).toBeVisible()
})

test('an own post stands in both places until it is deleted', async ({ page }) => {
  await newUser(page)
  await openApp(page, 'X')
  await page.getByRole('button', { name: '发布' }).click()
  await page.getByPlaceholder('此刻有什么新鲜事？').fill('第一条')
  await page.getByRole('button', { name: '发布', exact: true }).last().click()
  // A locator is looked up anew at each use, so this one serves the feed, the own page and the
  // check after deletion.
  const own = page.getByRole('article').filter({ hasText: '第一条' })
  await expect(own).toBeVisible()
  await page.getByRole('button', { name: '我的', exact: true }).click()
  await expect(page.getByText('全部动态')).toBeVisible()
  await own.getByRole('button', { name: '删除帖子', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).click()
  await expect(own).toHaveCount(0)
})
