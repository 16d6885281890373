/*
 * Tests the field where messages are written: sending over a line that breaks, typing with an
 * input method, and sharing the space below with keyboard and panels. The first test sits between
 * page and server on the web socket, the second speaks to the browser's devtools to compose text,
 * and the third measures where the field stands.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const field = (page: Page) => page.getByPlaceholder('发送消息...')
const mine = (page: Page, text: string) => page.locator('.side-user .chat-bubble', { hasText: text })

async function openChat(page: Page, address = '/app/'): Promise<void> {
  await page.goto(address)
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(field(page)).toBeVisible()
}

test('a message whose answer is lost with the line arrives once', async ({ page, context }) => {
  await newUser(page)
  let isDeaf = false
  let cut = () => {}
  // Messages from the page still go through to the server, as no handler is set for them. Frames
  // coming back are passed on by hand, so they can be dropped while `isDeaf` is true.
  await page.routeWebSocket(/gateway/, (socket) => {
    const server = socket.connectToServer()
    server.onMessage((frame) => {
      if (!isDeaf) socket.send(frame)
    })
    // Set again for each new connection, so `cut` closes the latest one.
    cut = () => void socket.close()
  })
  await openChat(page)
  await field(page).fill('你在店里吗')
  // Deaf before Enter is pressed, so the server gets the message but its confirmation is lost.
  isDeaf = true
  await page.keyboard.press('Enter')
  await expect(mine(page, '你在店里吗')).toHaveCount(1)
  await expect(field(page)).toHaveValue('')
  // Must come before the cut, or the next connection would be deaf as well and the message would
  // never be confirmed.
  isDeaf = false
  cut()
  // Only what the server has kept has a time.
  await expect(page.locator('.side-user .chat-time')).toBeVisible()
  await expect(mine(page, '你在店里吗')).toHaveCount(1)

  const otherTab = await context.newPage()
  // An init script runs before the app's own scripts, so the second tab starts with the first
  // one's session and is the same user.
  await otherTab.addInitScript(
    (stored) => localStorage.setItem('corvane_auth_v1', stored),
    await session(page),
  )
  await openChat(otherTab)
  await expect(mine(otherTab, '你在店里吗')).toHaveCount(1)
  await field(otherTab).fill('我马上到')
  await otherTab.keyboard.press('Enter')
  await expect(mine(page, '我马上到')).toHaveCount(1)
})

test('Enter belongs to the input method while it composes', async ({ page }) => {
  await newUser(page)
  await openChat(page)
  await field(page).focus()
  const devtools = await page.context().newCDPSession(page)
  // Both selection ends are 5, the length of 'nihao', which puts the cursor behind the text still
  // being composed.
  await devtools.send('Input.imeSetComposition', { text: 'nihao', selectionStart: 5, selectionEnd: 5 })
  await page.keyboard.press('Enter')
  await expect(page.locator('.side-user')).toHaveCount(0)
  // Inserting the text ends the composition, and the next Enter sends.
  await devtools.send('Input.insertText', { text: '你好' })
  await page.keyboard.press('Enter')
  await expect(mine(page, '你好')).toHaveCount(1)
})

test('the keyboard and the panels take turns below the field', async ({ page }) => {
  await newUser(page)
  await openChat(page, '/app/?shell=ios')
  // The lower edge of the field in whole pixels, so fractions do not disturb the comparison.
  const bottom = async () => {
    const box = await field(page).boundingBox()
    return Math.round(box!.y + box!.height)
  }
  await field(page).click()
  await expect(page.locator('.chat-composer-stack')).toHaveCSS('bottom', '336px')
  const aboveKeyboard = await bottom()
  await page.getByRole('button', { name: '更多', exact: true }).last().click()
  await expect(page.locator('.chat-plus-item', { hasText: '见面' })).toBeInViewport()
  await expect(field(page)).not.toBeFocused()
  // The panel takes exactly the keyboard's place: the field must not jump when one replaces the
  // other.
  expect(await bottom()).toBe(aboveKeyboard)
  // A tap on the messages closes the panel, and the field sinks to the bottom of the screen.
  await page.locator('.chat-scroll').click({ position: { x: 195, y: 20 } })
  await expect.poll(bottom).toBeGreaterThan(760)
})

/**
 * Defined below the tests that use it, which works because their bodies run after the whole module
 * has loaded.
 */
const session = (page: Page) => page.evaluate(() => localStorage.getItem('corvane_auth_v1')!)
