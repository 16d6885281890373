import { expect, type Page } from '@playwright/test'

/** Somebody new with a persona and three friends, signed in on this page from its next load on. */
export async function newUser(page: Page) {
  const account = {
    username: `u${crypto.randomUUID().slice(0, 12)}`,
    password: 'warm paper 1',
    deviceId: 'd',
  }
  const { accessToken, user } = await (await page.request.post('/v1/auth/register', { data: account })).json()
  const headers = { authorization: `Bearer ${accessToken}` }
  await createPersona(page, headers)
  const session = JSON.stringify({ accessToken, userId: user.id })
  await page.addInitScript((stored) => localStorage.setItem('corvane_auth_v1', stored), session)
  await page.addInitScript(rememberNotices)
  return { userId: user.id as string, headers }
}

/** Whoever has a persona sees the phone. */
export async function createPersona(page: Page, headers: { authorization: string }): Promise<void> {
  const create = async (path: string, data: object) =>
    (await page.request.post(path, { headers, data })).json()
  const world = await create('/v1/worldbooks', { name: '日常' })
  await create('/v1/characters', {
    characterType: 'persona',
    displayName: '小满',
    worldbookId: world.id,
    structuredProfile: { gender: '女' },
  })
}

/** Opens an app by its icon on the home screen, once the phone stands there. */
export async function openApp(page: Page, name: string): Promise<void> {
  await page.goto('/app/')
  await page.locator('.stack-viewport__frame.is-active').getByRole('button', { name: '首屏' }).click()
  // A click that comes too early is tried again after scrolling, which would turn the home screen's pages.
  await page.locator('.stack-viewport.is-moving').waitFor({ state: 'detached' })
  await page.getByRole('button', { name, exact: true }).first().click()
}

/** Of the home screen. A click on the way there is tried again after scrolling, which would turn it back. */
export async function openSecondScreen(page: Page): Promise<void> {
  await page.getByRole('button', { name: '第 2 屏' }).click()
  await expect(page.locator('.cw-home-screen .pages')).toHaveJSProperty('scrollLeft', 390)
}

/** One of the ways to make somebody new. */
export async function openCreation(page: Page, way: '手动创建' | '许愿创建'): Promise<void> {
  await openApp(page, '推荐')
  await page.getByRole('button', { name: '创建角色' }).click()
  await page.getByRole('button', { name: way }).click()
  // So long a closed menu takes away a second tap, which no hand means.
  await page.waitForTimeout(500)
}

/** Runs in the page. A notice is gone after two seconds, and a busy machine may look later than that. */
function rememberNotices(): void {
  const notices: string[] = []
  Object.assign(window, { notices })
  const shown = new Map<Element, string>()
  new MutationObserver(() => {
    for (const element of shown.keys()) if (!element.isConnected) shown.delete(element)
    for (const element of document.querySelectorAll('[role=status], [role=alert]')) {
      const text = element.textContent.trim()
      if (text && text !== shown.get(element)) notices.push(text)
      shown.set(element, text)
    }
  }).observe(document, { childList: true, characterData: true, subtree: true })
}

/** The phone has said this in a notice, now or a moment ago. Each notice counts once. */
export async function expectNotice(page: Page, text: string): Promise<void> {
  const take = (wanted: string) => {
    const notices = Reflect.get(window, 'notices') as string[]
    const at = notices.findIndex((notice) => notice.includes(wanted))
    if (at >= 0) notices.splice(0, at + 1)
    return at >= 0
  }
  await expect.poll(() => page.evaluate(take, text), { message: `the notice "${text}"` }).toBe(true)
}
