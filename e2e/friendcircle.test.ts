/*
 * Takes one post through its whole life as a new user: drafted, limited to one friend, published,
 * commented on by that friend and answered. On the way the post and the reply are each left
 * half-written and opened again, to see that the text is still there. The later steps build on the
 * earlier ones, since the audience chosen before publishing is what the last dialog is checked
 * for.
 */
import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('a post goes out, friends talk below it, and the user answers', async ({ page }) => {
  await newUser(page)
  await openApp(page, '朋友圈')
  await expect(page.getByRole('article').filter({ hasText: '收了它两根毛当房租' })).toBeVisible()

  await page.getByRole('button', { name: '发朋友圈' }).click()
  const text = page.getByPlaceholder('这一刻的想法...')
  await text.fill('风很软，适合散步')
  // A draft outlives its page.
  await page.getByRole('button', { name: '返回' }).last().click()
  await page.getByRole('dialog').getByRole('button', { name: '保留', exact: true }).click()
  await page.getByRole('button', { name: '发朋友圈' }).click()
  await expect(text).toHaveValue('风很软，适合散步')
  await page.getByRole('button', { name: '谁可以看' }).click()
  await page.getByRole('button', { name: '选择朋友' }).click()
  await page.getByRole('button', { name: '林夏' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await page.getByRole('button', { name: '返回' }).last().click()
  await expect(page.getByRole('button', { name: '谁可以看' })).toContainText('林夏')
  await page.getByRole('button', { name: '发表' }).click()

  // Found by a part of its text. A count of one also fails if the post went out twice.
  const own = page.getByRole('article').filter({ hasText: '风很软' })
  await expect(own).toHaveCount(1)
  // Nobody in the test writes this comment; the expectation waits until the friend's words appear
  // below the post.
  await expect(own).toContainText('林夏：')
  // Anchored at the start, so it takes the friend's own comment and not the user's later line,
  // which begins with 小满.
  await own.getByRole('button', { name: /^林夏：/ }).click()
  await page.getByPlaceholder('回复林夏：').fill('一起去吗')
  // So does a half-written comment.
  await page.getByRole('button', { name: '关闭回复框' }).click()
  await own.getByRole('button', { name: /^林夏：/ }).click()
  await expect(page.getByPlaceholder('回复林夏：')).toHaveValue('一起去吗')
  await page.getByRole('button', { name: '回复', exact: true }).click()
  // 小满 is the persona that newUser made. The line names the writer, then the one answered, then
  // the text.
  await expect(own).toContainText('小满 回复 林夏：一起去吗')
  await own.getByRole('button', { name: '查看谁可以看' }).click()
  await expect(page.getByRole('dialog')).toContainText('林夏')
})
