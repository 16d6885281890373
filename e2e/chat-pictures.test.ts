/*
 * Sends pictures and speech from the chat and checks that they arrive intact. The pictures are
 * drawn in the browser and handed to the file chooser one after another; the page is then loaded
 * again while they may still be on their way. Speech comes from Chromium's fake microphone, and
 * the talk button is worked with raw mouse moves, because the distance slid decides whether the
 * recording is sent.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

test.use({
  permissions: ['microphone'],
  launchOptions: {
    executablePath: process.env.CHROMIUM_PATH || undefined,
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

const photos = (page: Page) => page.locator('.side-user .wmb--image')

async function openChat(page: Page): Promise<void> {
  await page.goto('/app/?shell=android')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(page.getByPlaceholder('发送消息...')).toBeVisible()
}

/** Each in a colour of its own. */
function draw(page: Page, count: number): Promise<string[]> {
  return page.evaluate(
    (wanted) =>
      Array.from({ length: wanted }, (_, at) => {
        const canvas = Object.assign(document.createElement('canvas'), { width: 600, height: 800 })
        const context = canvas.getContext('2d')!
        // Hues are 40 degrees apart, so nine pictures run from 0 to 320. A tenth would land on 360
        // and look like the first.
        context.fillStyle = `hsl(${at * 40} 80% 60%)`
        context.fillRect(0, 0, 600, 800)
        // A data URL has the type in front of the comma; only the base64 part behind it is
        // returned.
        return canvas.toDataURL('image/jpeg').split(',')[1]!
      }),
    count,
  )
}

test('nine photos are put into words and sent, each once, though the page is left in between', async ({
  page,
}) => {
  await newUser(page)
  await openChat(page)
  const pictures = await draw(page, 9)
  for (const [at, base64] of pictures.entries()) {
    await page.getByRole('button', { name: '更多', exact: true }).last().click()
    // The wait begins before the click that opens the chooser, and is awaited after it.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: '照片', exact: true }).click()
    const buffer = Buffer.from(base64, 'base64')
    await (await chooser).setFiles({ name: `${at}.jpg`, mimeType: 'image/jpeg', buffer })
    // Waiting for this bubble before choosing the next file keeps the pictures in order.
    await expect(photos(page)).toHaveCount(at + 1)
  }
  // A blob address exists only in the page that made it. A picture without one no longer depends
  // on this page, so the reload below may come.
  const isUploaded = () =>
    photos(page).evaluateAll((all) => all.every((each) => !each.querySelector('img[src^="blob:"]')))
  await expect.poll(isUploaded).toBe(true)

  await openChat(page)
  await expect(photos(page)).toHaveCount(9)
  // The sending marks must go away by themselves after the reload, without the pictures being
  // chosen again.
  await expect(page.getByRole('button', { name: '图片发送中' })).toHaveCount(0, { timeout: 30_000 })
  await expect(photos(page)).toHaveCount(9)
  const shown = await photos(page)
    .locator('img')
    .evaluateAll((all) => all.map((each) => (each as HTMLImageElement).src))
  // Nine different addresses: no picture is shown twice in place of another.
  expect(new Set(shown).size).toBe(9)

  await photos(page).last().click()
  const viewer = page.getByRole('dialog', { name: '聊天图片' })
  await expect(viewer.locator('.chat-image-preview-img')).toHaveAttribute('src', shown.at(-1)!)
  await page.keyboard.press('Escape')
  await expect(viewer).toBeHidden()
})

test('what is said into the phone is sent, and can be heard', async ({ page }) => {
  await newUser(page)
  // This phone records, and the server listens.
  await page.addInitScript(() => localStorage.setItem('local-phone.speech-cloud', '1'))
  await openChat(page)
  await page.getByRole('button', { name: '切换到语音输入' }).click()
  const { x, y, width } = (await page.getByRole('button', { name: '按住 说话' }).boundingBox())!
  // Presses, talks for 1.2 seconds, slides up by so many pixels and lets go. It waits for the
  // recording state first, so the time really is recorded, and for the overlay to vanish, so the
  // next hold can begin.
  const hold = async (slideUp: number) => {
    await page.mouse.move(x + width / 2, y + 20)
    await page.mouse.down()
    await expect(page.locator('.voice-capture.is-recording')).toBeVisible()
    await page.waitForTimeout(1200)
    await page.mouse.move(x + width / 2, y + 20 - slideUp, { steps: 4 })
    await page.mouse.up()
    await expect(page.locator('.voice-capture')).toBeHidden()
  }
  const mine = page.locator('.side-user')
  // The border lies between these two: sliding up 56 pixels throws the recording away, 55 still
  // sends it.
  await hold(56)
  await expect(mine).toHaveCount(0)
  await hold(55)
  await expect(mine.locator('.chat-time')).toBeVisible()

  const play = mine.getByRole('button', { name: /语音消息/ })
  await play.click()
  await expect(play).toHaveClass(/is-playing/)
  // Nothing stops the playback, so the mark has to disappear when the sound ends.
  await expect(play).not.toHaveClass(/is-playing/)
})
