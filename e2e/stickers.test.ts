/*
 * Makes stickers from pictures drawn in the browser, so no image files are needed. One test builds
 * a pack, sends from it and edits it; the other loses the answer to a save and checks that the
 * sticker is still there. Both enter through openStickers, which loads the app afresh, so whatever
 * shows after a second call did not come from the earlier page's memory.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

/** A picture of the user, one colour for each name. */
async function picture(page: Page, name: string, colour: string) {
  // The callback runs in the page, where a canvas exists, and cannot see variables of the test;
  // the colour is therefore passed as an argument. The data URL is cut at its comma, as only the
  // part behind it is base64.
  const base64 = await page.evaluate((fill) => {
    // 800 by 600 is deliberately not square and wider than a kept sticker, so both the 1:1 crop
    // and the scaling to 512 below leave a measurable change.
    const canvas = Object.assign(document.createElement('canvas'), { width: 800, height: 600 })
    const context = canvas.getContext('2d')!
    context.fillStyle = fill
    context.fillRect(0, 0, 800, 600)
    return canvas.toDataURL('image/png').split(',')[1]!
  }, colour)
  return { name, mimeType: 'image/png', buffer: Buffer.from(base64, 'base64') }
}

async function openStickers(page: Page): Promise<void> {
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await page.getByRole('button', { name: '表情包' }).click()
}

test('a pack of own pictures is made, sent from and changed', async ({ page }) => {
  await newUser(page)
  await openStickers(page)
  await page.getByRole('button', { name: '添加表情包' }).click()
  // The wait starts before the click and is awaited after it; started later, it could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加表情', exact: true }).click()
  await (await chooser).setFiles([await picture(page, 'a.png', '#f96'), await picture(page, 'b.png', '#69f')])
  const captions = page.getByRole('textbox', { name: '表情名称' })
  const save = page.getByRole('button', { name: '保存' })
  await captions.first().fill('早呀')
  // One caption is still empty here, and that alone has to hold the save back.
  await expect(save).toBeDisabled()
  // Two leading spaces, seven characters and a trailing space go in. The blanks are dropped and
  // the seventh character is cut, which leaves six.
  await captions.last().fill('  一二三四五六七 ')
  await expect(captions.last()).toHaveValue('一二三四五六')

  await page.getByRole('button', { name: '裁切' }).first().click()
  await page.getByLabel('裁切图片').getByRole('button', { name: '裁切' }).first().click()
  await page.getByRole('button', { name: '1:1' }).click()
  await page.getByRole('button', { name: '确认裁切' }).click()
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(page.getByRole('heading', { name: '添加表情包' })).toBeVisible()
  const { width, height } = await page
    .locator('.pack-editor li img')
    .first()
    .evaluate(({ naturalWidth, naturalHeight }: HTMLImageElement) => ({
      width: naturalWidth,
      height: naturalHeight,
    }))
  // The uncropped picture would give unequal sides, so equality shows that the crop reached the
  // image itself and not just its frame.
  expect(width).toBe(height)
  await save.click()

  // Back in the chat the panel shows the new pack.
  await expect(page.getByRole('tab', { name: '表情包#1' })).toHaveAttribute('aria-selected', 'true')
  await page.getByRole('button', { name: '早呀' }).click()
  await expect(page.locator('.side-user').getByAltText('早呀')).toBeVisible()

  await page.getByRole('button', { name: '编辑表情包' }).click()
  await page.getByRole('textbox', { name: '表情包名称' }).fill('小满的')
  // The last picture is the one captioned with six characters, whose absence is checked at the
  // end. The click opens a dialog, and the deletion has to be confirmed there.
  await page.getByRole('button', { name: '删除' }).last().click()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).click()
  await save.click()
  await expect(page.getByRole('tab', { name: '小满的' })).toBeVisible()
  await expect(page.getByRole('button', { name: '一二三四五六' })).toHaveCount(0)
})

test('a single sticker is kept when only the answer to it was lost', async ({ page }) => {
  await newUser(page)
  await openStickers(page)
  await page.getByRole('button', { name: '添加单个表情' }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加图片' }).click()
  await (await chooser).setFiles(await picture(page, 'a.png', '#9c6'))
  await page.getByRole('button', { name: '下一步' }).click()
  await page.getByRole('textbox', { name: '表情名称' }).fill('哈哈')

  // Listening starts before the save, so a clean-up request sent after the error would be recorded
  // too.
  const deleted: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'DELETE') deleted.push(request.url())
  })
  // fetch lets the server handle the request in full, and abort then hides the answer from the
  // page. To the user it looks like a network error although the sticker exists.
  await page.route('**/my-stickers', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await page.getByRole('button', { name: '完成' }).click()
  await expect(page.getByRole('alert')).toHaveText('网络错误，请重试')
  await page.unroute('**/my-stickers')
  // A DELETE here would mean the client took the missing answer for a failure and removed what the
  // server may have kept.
  expect(deleted).toEqual([])

  await page.getByRole('button', { name: '返回' }).last().click()
  await openStickers(page)
  const image = page.getByRole('button', { name: '哈哈' }).locator('img')
  // The 800 pixel wide source comes back 512 wide, so this is the processed picture and it has
  // really loaded.
  await expect(image).toHaveJSProperty('naturalWidth', 512)
})
