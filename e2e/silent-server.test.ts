/*
 * Opens one app after another while requests to the server hang, waits for the retry button, then
 * lets requests through and expects the app's content. The page runs on an installed clock, so
 * long limits pass in moments. Blocking, opening, unblocking and retrying must keep this order,
 * and going back to the desktop prepares the next round.
 */
import { expect, test } from '@playwright/test'
import { newUser } from './fixtures'

/** What each app shows once the server answers again. */
const APPS = [
  ['信笺', '林夏'],
  ['故事', '书写你的专属故事'],
  ['Tarvo', '老槐树面馆'],
  ['收藏', '日常手帐'],
  ['X', '顾砚'],
  ['见面', '林夏'],
] as const

test('with a silent server each app says so within its limit, and goes on once it answers', async ({
  page,
}) => {
  await newUser(page)
  await page.clock.install()
  await page.goto('/app/')
  const dock = page.getByRole('navigation', { name: '系统 Dock' })
  // A locator is looked up anew at each use, so this one follows whichever frame is on top at the
  // time.
  const top = page.locator('.stack-viewport__frame.is-active').last()
  await dock.getByRole('button', { name: '首屏' }).click()

  for (const [app, content] of APPS) {
    await page.locator('.stack-viewport.is-moving').waitFor({ state: 'detached' })
    // A handler that neither fulfils, continues nor aborts leaves the request pending, which is
    // silence rather than an error.
    await page.route('**/v1/**', () => undefined)
    await page.getByRole('button', { name: app, exact: true }).first().click()
    const retry = top.getByRole('button', { name: '重试' }).first()
    await expect(async () => {
      // The jump is repeated inside toPass because the app may start its timer only after an
      // earlier jump; a single one could come too soon.
      await page.clock.fastForward(21_000)
      await expect(retry, app).toBeVisible({ timeout: 1000 })
    }).toPass({ timeout: 20_000 })

    // Must come before the retry, or that request would hang like the first.
    await page.unroute('**/v1/**')
    await retry.click()
    await expect(top.getByText(content).first(), app).toBeVisible()
    await page.goBack()
    await expect(top.getByRole('navigation', { name: '桌面分页' })).toBeVisible()
  }
})
