/*
 * Follows things kept from a chat into the notebooks, and an entry written there through to the
 * search. The first test posts a text and a photo over the local endpoint, collects both from the
 * chat, and then checks where each ended up. The second writes straight into a notebook and
 * reopens the app between steps, so what it finds must have outlived the screen. Both rely on the
 * helpers for the slide that isn't inert.
 */
import { expect, test, type Page } from '@playwright/test'
import { expectNotice, newUser, openApp } from './fixtures'

const openMenu = (page: Page, text: string) => page.getByText(text).last().click({ button: 'right' })

test('a message and a photo are collected, found in their notebooks, moved and deleted', async ({ page }) => {
  const { userId } = await newUser(page)
  // Fields given by the caller are spread after userId, so a plain text needs only a body while
  // the photo adds its kind and metadata.
  const say = (data: object) => page.request.post('/local/chat/say', { data: { userId, ...data } })
  await say({ body: '窗外下雨了' })
  const metadata = { imageGenerateStatus: 'completed', imageUrl: '/media/images/generate/hills.svg' }
  await say({ messageKind: 'image', body: '山', metadata })

  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await openMenu(page, '窗外下雨了')
  await page.getByRole('menuitem', { name: '收藏' }).click()
  const bar = page.getByRole('status').filter({ hasText: '已收藏' })
  // The text lands in 日常手帐 first; pressing that name in the status bar opens the choice that moves
  // it to 小确幸. The photo collected later stays in 日常手帐, so each notebook ends with 1 entry, which
  // the button names below count on.
  await bar.getByRole('button', { name: '日常手帐' }).click()
  await page.getByRole('button', { name: '小确幸' }).click()
  await expectNotice(page, '已加入手帐')
  await openMenu(page, '窗外下雨了')
  await page.getByRole('menuitem', { name: '收藏' }).click()
  // Collecting the same message again adds nothing and names the notebook it was moved to.
  await expectNotice(page, '已经收藏，请在小确幸中查看')

  await page.locator('.wmb--image').last().click()
  await page.locator('.collect').click()
  await expectNotice(page, '已收藏')

  await openApp(page, '收藏')
  await page.getByRole('button', { name: '日常手帐，1 条收藏（默认）' }).click()
  await page.getByRole('img', { name: '收藏图片' }).click()
  await expect(page.getByRole('img', { name: '手帐图片' })).toBeVisible()
  await page.keyboard.press('Escape')

  const top = page.locator('.stack-viewport__frame.is-active')
  await blankPaper(page).click()
  await top.getByRole('button', { name: '返回' }).click()
  await page.getByRole('button', { name: '小确幸，1 条收藏' }).click()
  await longPress(page, '窗外下雨了')
  await page.getByRole('menuitem', { name: '删除' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).click()
  await expect(page.getByText('还没写过')).toBeVisible()
})

/**
 * The other slides stay in the page but are inert, so the selector leaves them out. The tests
 * above may use this constant because their bodies run after the whole module has loaded.
 */
const blankPaper = (page: Page) => page.locator('.slide:not([inert]) .album-page-number')

/**
 * Holds the mouse button down until the menu is there. Letting go sooner would be an ordinary
 * click, and no fixed delay has to match the app's own.
 */
async function longPress(page: Page, text: string): Promise<void> {
  await page.locator('.slide:not([inert])').getByText(text).hover()
  await page.mouse.down()
  await page.getByRole('menu').waitFor()
  await page.mouse.up()
}

test('an entry is written, decorated, answered by who was invited, and found again', async ({ page }) => {
  await newUser(page)
  await openApp(page, '收藏')
  await page.getByRole('button', { name: /日常手帐/ }).click()

  await page.getByRole('button', { name: '文字' }).click()
  await page.getByRole('textbox', { name: '正文' }).fill('傍晚的风很软')
  // Whatever happens to the page, what was written waits.
  await openApp(page, '收藏')
  await page.getByRole('button', { name: /日常手帐/ }).click()
  await page.getByRole('button', { name: '文字' }).click()
  await expect(page.getByRole('textbox', { name: '正文' })).toHaveValue('傍晚的风很软')
  await page.getByRole('button', { name: '谁可以看' }).click()
  await page.getByRole('option', { name: '林夏' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  // A locator is looked up anew at each use, so this one still fits after the app is reopened and
  // another slide is in front.
  const shown = page.locator('.slide:not([inert])')
  await expect(shown.getByText('傍晚的风很软')).toBeVisible()
  await expect(shown.locator('.album-entry--comment')).toContainText('林夏')

  await longPress(page, '傍晚的风很软')
  await page.getByRole('menuitem', { name: '美化' }).click()
  await page.getByRole('button', { name: '贴纸', exact: true }).click()
  await page.getByRole('button', { name: '草莓' }).click()
  await page.keyboard.press('Escape')
  await openApp(page, '收藏')
  await page.getByRole('button', { name: /日常手帐/ }).click()
  await expect(shown.getByRole('button', { name: '美化贴纸' })).toBeVisible()

  await blankPaper(page).click()
  await page.getByRole('button', { name: '搜索收藏' }).click()
  await page.getByRole('searchbox').fill('风很软')
  await page.locator('.result', { hasText: '傍晚' }).click()
  // The search has to be gone first, or its result list could be taken for the entry.
  await expect(page.getByRole('searchbox')).toBeHidden()
  await expect(shown.getByText('傍晚的风很软')).toBeVisible()
})
