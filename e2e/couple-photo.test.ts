/*
 * Makes one joint photo from start to end in a browser that draws without a graphics card. The
 * composer is opened from the chat and tried without pictures, then given two; the job's first
 * answer is lost and an attempt to leave is cancelled. The photo must still appear, stand alone in
 * the server's list and open from the history.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

test.use({
  launchOptions: {
    executablePath: process.env.CHROMIUM_PATH || undefined,
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader'],
  },
})

const CALL = '/v1/couple-selfie/jobs'
const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)
/**
 * Exact names matter here: 合照 is also the beginning of 合照记录.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const photo = (page: Page) => page.getByRole('dialog', { name: '合照', exact: true })

async function openComposer(page: Page): Promise<void> {
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await page.locator('.chat-composer-trailing').getByRole('button', { name: '更多' }).click()
  await button(page, '合照').click()
  await expect(page.locator('.rudedir-stage[data-scene-ready]')).toBeVisible({ timeout: 60_000 })
}

test('a shot becomes one photo, paid once, though its answer is lost and the user wants to leave', async ({
  page,
}) => {
  test.slow()
  const { userId, headers } = await newUser(page)
  await openComposer(page)

  await button(page, '拍照').click()
  await button(page, '合影').click()
  await expect(page.getByText('请上传双方照片')).toBeVisible()
  for (const who of ['A', 'B']) {
    const tile = page.locator(`.shot-ref[data-who=${who}]`)
    await tile.locator('input').setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer: PICTURE })
    await expect(tile).toHaveClass(/has-image/)
  }

  // Limited to POST, because the list of jobs is read with GET from the same path. It must be set
  // before the click that starts the job.
  await page.request.post('/local/fault', { data: { userId, path: CALL, method: 'POST', mode: 'lose' } })
  await button(page, '合影').click()
  await expect(page.getByText('正在合照…')).toBeVisible()
  await page.locator('.rudedir-stage').getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('确认离开么？')).toBeVisible()
  await page.getByRole('dialog', { name: '确认离开' }).getByRole('button', { name: '取消' }).click()

  await expect(photo(page)).toBeVisible({ timeout: 60_000 })
  // The screen could hide a second job, so the server itself is asked.
  const { items } = await (await page.request.get(CALL, { headers })).json()
  expect(items).toHaveLength(1)

  await page.keyboard.press('Escape')
  await button(page, '合照记录').click()
  await page.locator('.photo-history-item').click()
  await expect(photo(page)).toBeVisible()
})
