import { expect, test, type Page } from '@playwright/test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const front = (page: Page) => page.locator('.stack-viewport__frame.is-active')

/** One dark picture, as a camera might give it. */
const photo = (page: Page) =>
  page.evaluate(() => {
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 600, height: 400 })
    canvas.getContext('2d')!.fillRect(0, 0, 600, 400)
    return canvas.toDataURL('image/png').split(',')[1]!
  })

/** Signs in somebody who already has a persona, and goes to the home screen. */
async function openHome(page: Page): Promise<void> {
  const account = {
    username: `h${Math.random().toString(36).slice(2)}`,
    password: 'warm paper 1',
    deviceId: 'd',
  }
  const { accessToken, user } = await (await page.request.post('/v1/auth/register', { data: account })).json()
  const headers = { authorization: `Bearer ${accessToken}` }
  const create = async (path: string, data: object) =>
    (await page.request.post(path, { headers, data })).json()
  const world = await create('/v1/worldbooks', { name: '日常' })
  await create('/v1/characters', {
    characterType: 'persona',
    displayName: '阿禾',
    worldbookId: world.id,
    structuredProfile: { gender: '女', role_summary: '写字的人' },
  })
  const session = JSON.stringify({ accessToken, userId: user.id })
  await page.addInitScript((stored) => localStorage.setItem('corvane_auth_v1', stored), session)
  await reopen(page)
}

async function reopen(page: Page): Promise<void> {
  await page.goto('/app/')
  await front(page).getByRole('button', { name: '首屏' }).click()
  await expect(page.locator('.stack-viewport.is-moving')).toHaveCount(0)
}

test('the way back from an app leads to the screen from which it was opened', async ({ page }) => {
  await openHome(page)
  await button(page, '第 2 屏').click()
  await button(page, '查岗').click()
  await expect(front(page).getByRole('navigation', { name: '系统 Dock' })).toHaveCount(0)
  await page.goBack()
  await expect(button(page, '第 2 屏')).toHaveAttribute('aria-current', 'true')
  await expect(button(page, '查岗')).toBeInViewport()
})

test('a widget shows whom and what the user chose, also after a restart', async ({ page }) => {
  await openHome(page)
  await expect(page.getByText('和林夏已经')).toBeVisible()
  await button(page, '林夏').click()
  await button(page, '更换首屏角色').click()
  await page.getByText('周屿', { exact: true }).click()
  await button(page, '确认').click()

  await button(page, '周屿').click()
  const chooser = page.waitForEvent('filechooser')
  await button(page, '更换背景').click()
  const buffer = Buffer.from(await photo(page), 'base64')
  await (await chooser).setFiles({ name: 'night.png', mimeType: 'image/png', buffer })
  const preview = page.getByRole('group', { name: '拖动图片，调整小组件里显示的位置' })
  await preview.hover({ position: { x: 200, y: 40 } })
  await page.mouse.down()
  await preview.hover({ position: { x: 10, y: 40 } })
  await page.mouse.up()
  await button(page, '保存').click()

  const widget = page.locator('article', { has: button(page, '周屿') })
  const look = /text-tone-light.*has-custom-bg|has-custom-bg.*text-tone-light/
  await expect(widget).toHaveClass(look)
  await reopen(page)
  await expect(widget).toHaveClass(look)
  await expect(widget).toHaveCSS('background-position', /^(9\d|100)% 50%$/)
})
