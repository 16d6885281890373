import { expect, test, type Page } from '@playwright/test'
import { newUser, openApp } from './fixtures'

const openMenu = (page: Page, text: string) => page.getByText(text).last().click({ button: 'right' })

test('a message and a photo are collected, found in their notebooks, moved and deleted', async ({ page }) => {
  const { userId } = await newUser(page)
  const say = (data: object) => page.request.post('/local/chat/say', { data: { userId, ...data } })
  await say({ body: '窗外下雨了' })
  const metadata = { imageGenerateStatus: 'completed', imageUrl: '/media/images/generate/hills.svg' }
  await say({ messageKind: 'image', body: '山', metadata })

  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await openMenu(page, '窗外下雨了')
  await page.getByRole('menuitem', { name: '收藏' }).click()
  const bar = page.getByRole('status').filter({ hasText: '已收藏' })
  await bar.getByRole('button', { name: '日常手帐' }).click()
  await page.getByRole('button', { name: '小确幸' }).click()
  await expect(page.getByText('已加入手帐')).toBeVisible()
  await openMenu(page, '窗外下雨了')
  await page.getByRole('menuitem', { name: '收藏' }).click()
  await expect(page.getByText('已经收藏，请在小确幸中查看')).toBeVisible()

  await page.locator('.wmb--image').last().click()
  await page.locator('.collect').click()
  await expect(page.getByText('已收藏')).toBeVisible()

  await openApp(page, '收藏')
  await page.getByRole('button', { name: '日常手帐，1 条收藏（默认）' }).click()
  await page.locator('.entry-row').click()
  await page.getByRole('button', { name: '查看收藏图片' }).click()
  await expect(page.getByRole('img', { name: '收藏图片预览' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('button', { name: '查看收藏图片' })).toBeFocused()

  const top = page.locator('.stack-viewport__frame.is-active')
  await top.getByRole('button', { name: '返回' }).click()
  await top.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '小确幸，1 条收藏' }).click()
  await page.locator('.entry-row', { hasText: '窗外下雨了' }).click()
  await top.getByRole('button', { name: '删除' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).click()
  await expect(page.getByText('还没写过')).toBeVisible()
})
