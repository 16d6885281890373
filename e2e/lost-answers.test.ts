/*
 * Checks that an action repeated after its answer got lost takes effect once. Each journey makes a
 * fresh user, arms the fault for one kind of call just before the tap that sends it, gets past the
 * failure, sends the same thing again and counts what is there. Journeys that have to sit out a
 * timeout install the fake clock before they open the app, so that its timers obey the jump.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser, openApp } from './fixtures'

/** The next call of this kind is done, but its answer never arrives. */
async function loseAnswer(page: Page, userId: string, path: string): Promise<void> {
  await page.request.post('/local/fault', { data: { userId, path, mode: 'lose' } })
}

/** Nobody waits that long for a signal that isn't answered. */
async function waitInVain(page: Page): Promise<void> {
  // Jumps 26 seconds ahead at once, so timers due within that span fire without real waiting. It
  // needs the clock to be installed on the page first.
  await page.clock.fastForward(26_000)
}

/** On the page in front. */
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()

test('a todo sent again after a lost answer is there once', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.clock.install()
  await openApp(page, '待办')
  await tap(page, '新建待办')
  await page.getByPlaceholder('输入待办内容').fill('买牛奶')
  await loseAnswer(page, userId, 'todo.create')
  await tap(page, '保存')
  // The disabled button shows that the first save is still pending. Only then may the clock jump,
  // since the jump is meant to end that very call.
  await expect(page.getByRole('button', { name: '保存' })).toBeDisabled()
  await waitInVain(page)
  await tap(page, '保存')
  await expect(page.getByPlaceholder('输入待办内容')).toBeHidden()
  await expect(page.getByRole('listitem').filter({ hasText: '买牛奶' })).toHaveCount(1)
})

test('a notebook entry sent again after a lost answer is there once', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.clock.install()
  await openApp(page, '收藏')
  await page.getByRole('button', { name: /日常手帐/ }).click()
  await tap(page, '文字')
  await page.getByRole('textbox', { name: '正文' }).fill('风很软')
  await loseAnswer(page, userId, 'collection.ingest')
  await tap(page, '完成')
  await waitInVain(page)
  await tap(page, '完成')
  await expect(page.getByRole('textbox', { name: '正文' })).toBeHidden()
  await expect(page.locator('.album-entry', { hasText: '风很软' })).toHaveCount(1)
})

test('a post sent again after a lost answer is there once', async ({ page }) => {
  const { userId } = await newUser(page)
  await openApp(page, 'X')
  // This tap opens the editor. The later taps of the same name send the post, because the last
  // matching button is then the one in the editor.
  await tap(page, '发布')
  await page.getByPlaceholder('此刻有什么新鲜事？').fill('只说一遍')
  await loseAnswer(page, userId, '/v1/x/posts')
  await tap(page, '发布')
  // No clock is needed here: the failure shows up by itself, and the text stays in the editor to
  // be sent again.
  await expect(page.getByText('发布失败，请稍后重试')).toBeVisible()
  await tap(page, '发布')
  await expect(page.getByPlaceholder('此刻有什么新鲜事？')).toBeHidden()
  await expect(page.getByRole('article').filter({ hasText: '只说一遍' })).toHaveCount(1)
})

test('money whose answer was lost is paid once', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  await page.request.post('/v1/wechat-wallet/open-card', { headers })
  await page.clock.install()
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await page.locator('.chat-plus-btn').click()
  await tap(page, '红包')
  await tap(page, '8')
  // The form and its confirmation dialog have buttons of the same name, so each is looked up
  // within its own container, and both have to be pressed to pay.
  const pay = async () => {
    await page.locator('.form').getByRole('button', { name: '塞入红包' }).click()
    await page.getByRole('dialog').getByRole('button', { name: '塞入红包' }).click()
  }
  await loseAnswer(page, userId, 'rerazozivuriv.message')
  await pay()
  await waitInVain(page)
  await tap(page, '知道了')
  await pay()
  await expect(page.locator('.wallet')).toHaveCount(1)
  await expect(page.locator('.wallet')).toHaveAccessibleName(/已被接收/)
  const { items } = await (await page.request.get('/v1/wechat-wallet/ledger', { headers })).json()
  // One opened card and one packet paid are expected to make two entries; a second payment would
  // add another.
  expect(items).toHaveLength(2)
})
