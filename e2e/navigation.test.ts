/*
 * Drives the phone's page stack in a real browser, on a small stage served for these tests, and
 * checks which pages are mounted, in what order and where they sit. Pages are opened through the
 * phone object on the window; closing also goes through taps, raw touch events and the browser's
 * own back. After each step the mounted titles are compared from bottom to top once all movement
 * has ended. Every test loads the stage afresh and starts from Home alone.
 */
import { expect, test } from '@playwright/test'
import type { Page } from '@playwright/test'
import type { StageWindow } from './navigation/stage'
import { startStage } from './navigation/stage-server'

type Phone = StageWindow['phone']

let stage: Awaited<ReturnType<typeof startStage>>
test.beforeAll(async () => {
  stage = await startStage()
})
test.afterAll(() => stage.close())

// The width matters for the swipes, which use fixed positions, and touch has to be enabled for the
// taps on the back arrow.
test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })
test.beforeEach(async ({ page }) => {
  await page.goto(stage.url)
  await expectPages(page, ['Home'])
})

/** Acts as a page of the phone does. */
async function call<K extends keyof Phone>(page: Page, name: K, ...args: unknown[]): Promise<unknown> {
  // Only serialisable values cross into the page, so the method travels by its name together with
  // its arguments and is looked up on the phone there.
  return page.evaluate(
    ([method, input]) => {
      const { phone } = window as unknown as StageWindow
      const result = (phone[method] as (...input: unknown[]) => unknown)(...input)
      // A function can't be handed back out of the page, so null stands in for it.
      return typeof result === 'function' ? null : result
    },
    [name, args] as const,
  )
}

/** The mounted pages once nothing moves any more, the one on top last. */
async function expectPages(page: Page, titles: string[]): Promise<void> {
  // Pages on their way out may still be mounted during a transition, so the titles are compared
  // only after the movement has stopped.
  await expect(page.locator('.stack-viewport.is-moving')).toHaveCount(0)
  const mounted = () =>
    page.locator('[data-page]').evaluateAll((all) => all.map((one) => one.getAttribute('data-page')))
  await expect.poll(mounted, { intervals: [50] }).toEqual(titles)
}

const on = (page: Page, title: string) => page.locator(`[data-page="${title}"]`)
/** Opens pages at once: only what a journey is about has to move. */
const open = async (page: Page, ...titles: string[]): Promise<void> => {
  for (const title of titles) {
    // Of the titles used here, Mailbox alone belongs to another app, which lets a test cross from
    // one app to the next.
    const appId = title === 'Mailbox' ? 'letters' : 'settings'
    await call(page, 'navigate', appId, title, {}, { transition: 'none' })
    // Each page has to be there before the next is opened, so that the stack grows in the given
    // order.
    await on(page, title).waitFor()
  }
}

test('keeps what was written and read on the page below, and only two pages mounted', async ({ page }) => {
  await open(page, 'Settings')
  await page.getByLabel('Settings draft').fill('half a sentence')
  await on(page, 'Settings').evaluate((element) => (element.scrollTop = 3000))
  await open(page, 'Account')
  // Home has been unmounted by now. Going back mounts it again below Settings, while Settings
  // itself was never dropped and so keeps its draft and scroll position.
  await expectPages(page, ['Settings', 'Account'])

  await page.goBack()
  await expectPages(page, ['Home', 'Settings'])
  await expect(page.getByLabel('Settings draft')).toHaveValue('half a sentence')
  expect(await on(page, 'Settings').evaluate((element) => element.scrollTop)).toBe(3000)
})

test('hands a result to the page that asked for it', async ({ page }) => {
  await page.evaluate(() => {
    const { phone } = window as unknown as StageWindow
    // Reactive props, such as a page may pass by oversight, can't be written to the history as they are.
    phone.openPage('settings', 'Settings', new Proxy({ city: 'unknown' }, {}))
  })
  await expect(page).toHaveURL(/\?appId=settings&pageName=Settings$/)
  // The key names this one entry of the stack. It stays valid while Account is opened above it and
  // replaced by Phone, so the result can still be addressed to Settings.
  const opener = await on(page, 'Settings').getAttribute('data-route-key')
  await open(page, 'Account')
  await call(page, 'replace', 'settings', 'Phone')
  await call(page, 'patchRouteProps', opener, { city: 'Chengdu' })
  await call(page, 'goBack')
  await expectPages(page, ['Home', 'Settings'])
  // The patch has overwritten the city that the page was opened with, unknown, before the page
  // came back to the front.
  await expect(on(page, 'Settings').locator('output')).toHaveText('{"city":"Chengdu"}')
})

// The pauses put the second tap right after the first, shortly after it, and later still. It lands
// on the same spot, where the arrow of the page below may already be, and must not close that one
// as well.
for (const pause of [0, 60, 200]) {
  test(`closes one page for two taps on its back arrow, ${pause} ms apart`, async ({ page }) => {
    await open(page, 'Settings', 'Account', 'Phone')
    await expectPages(page, ['Account', 'Phone'])
    await page.touchscreen.tap(20, 20)
    await page.waitForTimeout(pause)
    await page.touchscreen.tap(20, 20)
    await expectPages(page, ['Settings', 'Account'])
  })
}

test('goes back over several pages of one app at once', async ({ page }) => {
  await open(page, 'Settings')
  // Read while Settings is still mounted: once Account and Phone are open, only those two are in
  // the document.
  const toRouteKey = await on(page, 'Settings').getAttribute('data-route-key')
  await open(page, 'Account', 'Phone')
  await call(page, 'goBack', { toRouteKey })
  await expectPages(page, ['Home', 'Settings'])
  // A single step of the browser now leads to Home, so the jump has also left the entries of
  // Account and Phone behind in the history.
  await page.goBack()
  await expectPages(page, ['Home'])
})

test('offers a swipe from the edge to an open sheet first', async ({ page }) => {
  await open(page, 'Settings')
  await page.evaluate(() => {
    const { phone } = window as unknown as StageWindow
    // The interceptor removes itself when it is asked and returns true to claim the gesture. The
    // first swipe is thus used up by the sheet, and the second reaches the page.
    const close = phone.registerBackInterceptor(phone.currentRoute.value.routeKey, () => {
      close()
      return true
    })
  })
  await swipeFromEdge(page)
  // The expected pages are the same as before the swipe, so the check could pass before anything
  // had happened. The pause gives a wrong step back time to show.
  await page.waitForTimeout(100)
  await expectPages(page, ['Home', 'Settings'])
  await swipeFromEdge(page)
  await expectPages(page, ['Home'])
})

async function touchesOf(page: Page) {
  // Touches are sent through the DevTools protocol, which Playwright offers for Chromium only,
  // because its touchscreen can tap but not drag.
  const client = await page.context().newCDPSession(page)
  // Each number is the x of one finger, and its position in the list is the finger's id: 230, 300
  // means finger 0 at 230 and finger 1 at 300. No numbers give an empty list, as the end of a
  // touch requires.
  return (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...fingers: number[]) =>
    client.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: fingers.map((x, id) => ({ id, x, y: 400 })),
    })
}

async function swipeFromEdge(page: Page, to = 120) {
  const touch = await touchesOf(page)
  // Starts 5 pixels from the left edge, so that the movement counts as a swipe back and not as one
  // inside the page.
  await touch('touchStart', 5)
  for (const x of [30, 70, to]) await touch('touchMove', x)
  await touch('touchEnd')
}

test('a page follows the swipe and is never left in between', async ({ page }) => {
  await open(page, 'Settings', 'Account')
  const left = (title: string) => on(page, title).evaluate((one) => Math.round(one.getBoundingClientRect().x))
  const touch = await touchesOf(page)
  const hold = async (): Promise<void> => {
    await touch('touchStart', 5)
    for (const x of [30, 130, 230]) await touch('touchMove', x)
    // The distance is counted from the first move, not from the touch at 5: 230 less 30 makes 200.
    // The page below is still shifted to the left at this point.
    await expect.poll(() => left('Account')).toBe(200)
    expect(await left('Settings')).toBeLessThan(0)
  }
  const stays = async (titles = ['Settings', 'Account']): Promise<void> => {
    // A finished or abandoned swipe must leave no mark on a page, and the page on top has to sit
    // exactly at the left edge again.
    await expect(page.locator('[data-swiped]')).toHaveCount(0)
    await expectPages(page, titles)
    expect(await left(titles.at(-1)!)).toBe(0)
  }

  await hold()
  await touch('touchCancel')
  await stays()

  await hold()
  // A second finger joins during the swipe and then all are lifted. That must not count as a
  // completed swipe.
  await touch('touchStart', 230, 300)
  await touch('touchEnd')
  await stays()

  await hold()
  // Removes the list rows in the middle of the swipe. Touch events keep going to the element they
  // began on, even once it has left the document, so the swipe has to be followed to its end all
  // the same.
  await on(page, 'Account').evaluate((one) => one.querySelector('ol')!.replaceChildren())
  await touch('touchMove', 20)
  await touch('touchEnd')
  await stays()

  await hold()
  // A page opened during the swipe takes precedence: lifting the finger must not close Phone or
  // Account.
  await call(page, 'navigate', 'settings', 'Phone')
  await touch('touchEnd')
  await stays(['Account', 'Phone'])

  await call(page, 'goBack')
  await stays()
  // The same hold, now ended normally, does go back. This shows that the cases above stayed
  // because of their interruption and not because the swipe was too short.
  await hold()
  await touch('touchEnd')
  await stays(['Home', 'Settings'])
})

test('takes a change of the address fragment for no step back', async ({ page }) => {
  await open(page, 'Settings', 'Account')
  const showDocument = () => on(page, 'Account').getByRole('link', { name: 'Privacy' }).click()
  await showDocument()
  await expect(page).toHaveURL(/#legal-privacy$/)
  await expectPages(page, ['Settings', 'Account'])
  // The browser drops only the fragment here, and both pages stay as they are.
  await page.goBack()
  await expect(page).not.toHaveURL(/#/)
  await expectPages(page, ['Settings', 'Account'])

  await showDocument()
  // With the fragment still in the address, one tap on the arrow has to leave the page and not
  // merely the fragment. The browser's next step then leads straight to Home.
  await on(page, 'Account').getByRole('button', { name: '返回' }).click()
  await expectPages(page, ['Home', 'Settings'])
  await page.goBack()
  await expectPages(page, ['Home'])
})

test('starts from the home screen after a reload and still goes back one page at a time', async ({
  page,
}) => {
  await open(page, 'Settings', 'Account')
  // The browser keeps its history across the reload, but the stack begins again with Home. Pages
  // opened afterwards must go back among themselves and not run into the older entries.
  await page.reload()
  await expectPages(page, ['Home'])
  await open(page, 'Mailbox', 'Settings')
  await page.goBack()
  await expectPages(page, ['Home', 'Mailbox'])
  await page.goBack()
  await expectPages(page, ['Home'])
})

test.describe('the chat', () => {
  // The names used to open these pages differ from the titles they show: Layout appears as
  // Conversations, ChatRoom as Chat and ChatInfo as Info.
  const chat = (page: Page, pageName: string, props?: object) =>
    call(page, 'navigate', 'rerazozivuriv', pageName, props)

  test('keeps its pages mounted and closes them one by one', async ({ page }) => {
    await chat(page, 'Layout')
    await chat(page, 'ChatRoom', { conversationLocalId: 'a' })
    await page.getByLabel('Chat draft').fill('hello')
    // Opening the same page twice makes two entries, each closed by its own step. All five pages
    // stay mounted, unlike in the other apps, where two remain.
    await chat(page, 'ChatInfo')
    await chat(page, 'ChatInfo')
    await expectPages(page, ['Home', 'Conversations', 'Chat', 'Info', 'Info'])
    // Two steps of the browser in quick succession both count, in contrast to two quick taps on
    // the arrow.
    await page.goBack()
    await page.goBack()
    await expectPages(page, ['Home', 'Conversations', 'Chat'])
    await expect(page.getByLabel('Chat draft')).toHaveValue('hello')
    await swipeFromEdge(page)
    await expectPages(page, ['Home', 'Conversations'])
    await page.goBack()
    await expectPages(page, ['Home'])
  })

  test('opens above its list from another app, with every page between them gone', async ({ page }) => {
    await chat(page, 'Layout')
    await chat(page, 'ChatRoom', { conversationLocalId: 'a' })
    await open(page, 'Mailbox', 'Settings')
    await call(page, 'openWechatChatAboveList', 'b')
    await expectPages(page, ['Home', 'Conversations', 'Chat'])
    // The chat in front shows conversation b, although one with a had been open further down.
    await expect(on(page, 'Chat').locator('output')).toHaveText('{"conversationLocalId":"b"}')
    await page.waitForTimeout(700)
    await page.goBack()
    await expectPages(page, ['Home', 'Conversations'])
    await page.goBack()
    await expectPages(page, ['Home'])
  })

  test('takes the place of the page that led to it', async ({ page }) => {
    await open(page, 'Mailbox')
    // The list was never opened in this test. It is put below the chat all the same, and Mailbox
    // gives up its place, so going back leads to the list and then to Home.
    await call(page, 'openWechatChatAboveList', 'b')
    await expectPages(page, ['Home', 'Conversations', 'Chat'])
    await page.goBack()
    await expectPages(page, ['Home', 'Conversations'])
    await page.goBack()
    await expectPages(page, ['Home'])
  })

  test('leaves no second chat behind when another app ends in one', async ({ page }) => {
    await chat(page, 'Layout')
    await open(page, 'Mailbox')
    await call(page, 'replaceTopWithWechatChat', 'b')
    // Waits until at least nine tenths of the newest chat are in view before going back; an older
    // one may still be mounted at that moment.
    await expect(on(page, 'Chat').last()).toBeInViewport({ ratio: 0.9 })
    await page.goBack()
    await expectPages(page, ['Home', 'Conversations'])
    await page.goBack()
    await expectPages(page, ['Home'])
  })
})

test('keeps the phone when a page cannot be fetched without a connection', async ({ page, context }) => {
  await open(page, 'Settings')
  await page.getByLabel('Settings draft').fill('half a sentence')
  await context.setOffline(true)
  // The code of this page is fetched when it is first opened, so being offline makes the opening
  // fail while Settings and its draft stay alive.
  await call(page, 'navigate', 'settings', 'Late')
  await expect(page.getByRole('alert')).toContainText('页面加载失败')
  await context.setOffline(false)
  await page.getByRole('button', { name: '重试' }).click()
  await expectPages(page, ['Settings', 'Late'])
  await page.goBack()
  await expect(page.getByLabel('Settings draft')).toHaveValue('half a sentence')
})

test('replaces a page only when it cannot be drawn, not when a button in it fails', async ({ page }) => {
  await call(page, 'navigate', 'settings', 'Broken')
  await expect(page.getByRole('alert')).toContainText('页面暂时无法显示')
  // The second attempt draws the page. The failing press that follows must leave it in place,
  // because an error in a handler doesn't mean that the page can't be shown.
  await page.getByRole('button', { name: '重试' }).click()
  await page.getByRole('button', { name: 'Press' }).click()
  await expectPages(page, ['Home', 'Broken'])
})

test('moves pages by transform and opacity alone', async ({ page }) => {
  const moved = await page.evaluate(async () => {
    const { phone } = window as unknown as StageWindow
    const properties = new Set<string>()
    for (const transition of [
      'app-open',
      'slide-forward',
      'sheet-forward',
      'app-close',
      'slide-backward',
    ] as const) {
      phone.openPage('settings', 'Settings', undefined, { transition })
      // The animations have to be running before they can be listed, and 50 ms is early enough to
      // catch them under way.
      await new Promise((resolve) => setTimeout(resolve, 50))
      const frames = document
        .getAnimations()
        .flatMap(({ effect }) => (effect as KeyframeEffect).getKeyframes())
      for (const name of frames.flatMap((frame) => Object.keys(frame))) properties.add(name)
    }
    // Keyframes also carry their own bookkeeping, such as offset and easing, which is no animated
    // property and is left out.
    return [...properties].filter(
      (name) => !['offset', 'computedOffset', 'easing', 'composite'].includes(name),
    )
  })
  // The exact comparison works both ways: another property such as left would fail it, and so
  // would transitions that never touch opacity. Sorting makes the order of discovery irrelevant.
  expect(moved.sort()).toEqual(['opacity', 'transform'])
})
