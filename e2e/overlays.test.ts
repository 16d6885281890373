/*
 * Checks what may appear above an open page: a card for a bond that has grown, an incoming call
 * and the notice of a new version. The first two are set off through /local endpoints while the
 * page is open; the third comes from a version file whose answer the test controls.
 */
import { expect, test } from '@playwright/test'
import { newUser } from './fixtures'

test('a bond that grows shows a card, which leads to the character', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.goto('/app/')
  await page.request.post('/local/bonds/grow', { data: { userId } })
  const card = page.getByRole('status').getByRole('button', { name: '林夏' })
  await expect(card).toContainText(/羁绊 \+\d/)
  await card.click()
  await expect(card).toHaveCount(0)
  await expect(page).toHaveURL(/appId=char_manager&pageName=Profile/)
})

test('a call rings above whatever is open, until it is turned down', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.goto('/app/#legal-privacy')
  await expect(page.getByRole('dialog', { name: '隐私政策' })).toBeVisible()
  await page.request.post('/local/calls/ring', { data: { userId } })
  const call = page.getByRole('dialog', { name: '来电' })
  await expect(call).toContainText('林夏')
  await call.getByRole('button', { name: '拒绝' }).click()
  await expect(call).toHaveCount(0)

  // Closing the dialog must take the hash out of the address without adding an entry to the
  // history, so the length is compared before and after.
  const entries = await page.evaluate(() => history.length)
  await page.getByRole('button', { name: '关闭' }).click()
  await expect(page).not.toHaveURL(/#/)
  expect(await page.evaluate(() => history.length)).toBe(entries)
})

test('a page that was left open asks once to be loaded anew when there is a new version', async ({
  page,
}) => {
  await newUser(page)
  const { buildId } = await (await page.request.get('/app/version.json')).json()
  // The route reads this variable at each request, so changing it later is enough to make a new
  // build appear.
  let deployed = buildId
  await page.route('**/app/version.json*', (route) => route.fulfill({ json: { buildId: deployed } }))
  await page.goto('/app/')
  // Counting starts after the first load, so the one load expected at the end is the refresh that
  // the button causes.
  let loads = 0
  page.on('domcontentloaded', () => {
    loads++
    deployed = buildId // what has come now is what is deployed
  })
  const notice = page.getByRole('alertdialog', { name: '发现新版本' })
  const comeBack = async () => {
    // Returning to the window is what makes the page ask for the version. The wait is begun before
    // the event, and its end means that the answer is there, so a missing notice is not merely an
    // early look.
    const answer = page.waitForResponse('**/version.json*')
    await page.evaluate(() => window.dispatchEvent(new Event('focus')))
    await answer
  }
  await comeBack()
  await expect(notice).toHaveCount(0)
  deployed = 'the next build'
  await comeBack()
  await notice.getByRole('button', { name: '立即刷新' }).click()
  await expect(notice).toHaveCount(0)
  await expect(page.getByRole('button', { name: '首屏' }).first()).toBeVisible()
  // The page now runs the build that is deployed, so coming back again must neither show the
  // notice nor load anything.
  await comeBack()
  await expect(notice).toHaveCount(0)
  expect(loads).toBe(1)
})
