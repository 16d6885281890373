/*
 * Walks the home screen as a user does: going into apps and back, starting while the server is
 * away, changing the persona, and setting up the widget. Failures are made by routing requests to
 * an abort or a 500 and then lifting the route, so a test sees both the error and the recovery by
 * retry. Most steps look inside the active frame, because other pages of the stack can be in the
 * document at the same time. Reopening waits for the stack to come to rest before anything else is
 * clicked.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser, openSecondScreen } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const front = (page: Page) => page.locator('.stack-viewport__frame.is-active')

/** One dark picture, as a camera might give it. */
const photo = (page: Page) =>
  page.evaluate(() => {
    // No fill style is set, so the canvas default, black, fills the picture. The part after the
    // comma of the data URL is the bare base64 that the test decodes into a file.
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 600, height: 400 })
    canvas.getContext('2d')!.fillRect(0, 0, 600, 400)
    return canvas.toDataURL('image/png').split(',')[1]!
  })

async function openHome(page: Page): Promise<void> {
  await newUser(page)
  await reopen(page)
}

/**
 * Loads the app anew with the same user, as the init script from newUser puts the session back on
 * each load. It must come after newUser, and it ends with the stack at rest, since a click during
 * the movement may be retried after scrolling and turn the screen.
 */
async function reopen(page: Page): Promise<void> {
  await page.goto('/app/')
  await front(page).getByRole('button', { name: '首屏' }).click()
  await expect(page.locator('.stack-viewport.is-moving')).toHaveCount(0)
}

test('every way back leads to where the user came from', async ({ page }) => {
  await openHome(page)
  const screens = page.getByRole('navigation', { name: '桌面分页' }).getByRole('button')
  await expect(screens).toHaveCount(2)
  await expect(button(page, '第 1 屏')).toHaveAttribute('aria-current', 'true')
  await openSecondScreen(page)
  await button(page, '查岗').click()
  // A locator is looked up again at each use, so this one follows whichever frame is active:
  // absent inside 查岗, present again on the home screen and in the settings.
  const dock = front(page).getByRole('navigation', { name: '系统 Dock' })
  await expect(dock).toHaveCount(0)
  await page.goBack()
  await expect(button(page, '第 2 屏')).toHaveAttribute('aria-current', 'true')
  await expect(button(page, '查岗')).toBeInViewport()

  await dock.getByRole('button', { name: '设置' }).click()
  await front(page).getByText('显示模式').click()
  await expect(dock).toHaveCount(0)
  await expect(page.locator('.stack-viewport.is-moving')).toHaveCount(0)
  // Two quick taps may go back by one page only. The settings list, where 显示模式 stands, must
  // remain; a second step would have left it. The wait before makes sure both taps fall on a page
  // at rest.
  await front(page).getByRole('button', { name: '返回' }).dblclick()
  await expect(front(page).getByText('显示模式')).toBeVisible()
  await dock.getByRole('button', { name: '首屏' }).click()
  await expect(button(page, '查岗')).toBeInViewport()
})

test('a start without the server tells so, and goes on when the server is back', async ({ page }) => {
  let isDown = false
  // The flag is read at each request and each new socket, so flipping it takes the server away or
  // brings it back without touching the routes.
  await page.route('**/v1/**', (route) => (isDown ? route.abort() : route.fallback()))
  await page.routeWebSocket('**', (socket) => void (isDown ? socket.close() : socket.connectToServer()))
  await openHome(page)

  isDown = true
  await page.evaluate(() => {
    // Object.keys gives a finished list, so removing entries does not disturb the loop. The
    // session key does not contain "shell" and stays, so the user is still signed in after the
    // reload.
    for (const key of Object.keys(localStorage)) if (key.includes('shell')) localStorage.removeItem(key)
  })
  await page.reload()
  await expect(page.getByRole('status', { name: '加载中' })).toBeVisible()
  const error = page.getByRole('alert')
  for (const line of ['网络错误', '请稍后重试', '错误码：1007']) await expect(error).toContainText(line)
  await button(page, '重试').click()
  // The error has to go away while the retry runs, and then return because the server is still
  // down. Checking only the second half would also pass if the button did nothing.
  await expect(error).toHaveCount(0)
  await expect(error).toContainText('错误码：', { timeout: 7000 })

  isDown = false
  await button(page, '重试').click()
  await expect(front(page).getByRole('button', { name: '首屏' })).toBeVisible()
})

test('the home screen of a persona just chosen is asked for again when it did not come', async ({ page }) => {
  const { headers } = await newUser(page)
  const data = { characterType: 'persona', displayName: '阿树', structuredProfile: { gender: '男' } }
  const { items } = await (await page.request.get('/v1/worldbooks', { headers })).json()
  // items[0] is the worldbook that newUser made, as a persona is created inside one.
  await page.request.post('/v1/characters', { headers, data: { ...data, worldbookId: items[0].id } })
  await reopen(page)
  await button(page, '身份').first().click()
  // Set after the identities page is open, so the failure meets the load that follows the choice.
  // An answer of 500 shows as 1003 on the home screen, while the aborted requests of the test
  // above show as 1007.
  await page.route(/shell\/profile/, (route) => route.fulfill({ status: 500 }))
  await page.locator('.mask-card', { hasText: '阿树' }).getByRole('button', { name: '设为主身份' }).click()
  await expect(page.getByText('操作失败，请重试')).toBeVisible()
  await button(page, '返回').click()
  await expect(front(page).getByRole('alert')).toContainText('错误码：1003')

  await page.unroute(/shell\/profile/)
  await button(page, '重试').click()
  await expect(button(page, '首屏')).toBeVisible()
  await expect(front(page).getByRole('alert')).toHaveCount(0)
})

test('a widget shows whom and what the user chose, also after a restart', async ({ page }) => {
  await openHome(page)
  await expect(page.getByText('和林夏已经')).toBeVisible()
  await button(page, '林夏').click()
  await button(page, '更换首屏角色').click()
  await page.getByText('周屿', { exact: true }).click()
  await button(page, '确认').click()

  await button(page, '周屿').click()
  // The waiting starts before the click, as an event that fired earlier would be missed.
  const chooser = page.waitForEvent('filechooser')
  await button(page, '更换背景').click()
  const buffer = Buffer.from(await photo(page), 'base64')
  await (await chooser).setFiles({ name: 'night.png', mimeType: 'image/png', buffer })
  const preview = page.getByRole('group', { name: '拖动图片，调整小组件里显示的位置' })
  // Drags from x 200 to x 10, which is 190 pixels to the left at the same height. That brings the
  // right end of the wide picture into view, so the position ends at 90 to 100% across and stays
  // at 50% down.
  await preview.hover({ position: { x: 200, y: 40 } })
  await page.mouse.down()
  await preview.hover({ position: { x: 10, y: 40 } })
  await page.mouse.up()
  await button(page, '保存').click()

  const widget = page.locator('article', { has: button(page, '周屿') })
  // The order of classes in the attribute is open, so both orders are accepted. The black picture
  // is what calls for the light text.
  const look = /text-tone-light.*has-custom-bg|has-custom-bg.*text-tone-light/
  await expect(widget).toHaveClass(look)
  await reopen(page)
  await expect(widget).toHaveClass(look)
  await expect(widget).toHaveCSS('background-position', /^(9\d|100)% 50%$/)
})

test('a widget whose friends did not come asks for them again when it is tapped', async ({ page }) => {
  await newUser(page)
  await page.route(/\/friendships\?/, (route) => route.fulfill({ status: 500 }))
  await reopen(page)
  const widget = button(page, '加载纪念日…')
  // The widget keeps its loading label after the failure, so the same locator finds it again for
  // the second tap.
  await widget.click()
  await expect(page.getByText('加载失败，请重试')).toBeVisible()
  await page.unroute(/\/friendships\?/)
  await widget.click()
  await expect(page.getByText('和林夏已经')).toBeVisible()
})
