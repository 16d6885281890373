/*
 * Loads the app's page with its scripts and stylesheets held back and reads the two colours that
 * the bare HTML settles by itself: the root's background and the theme-color around it. Stored
 * settings are put into localStorage before the page runs, so a case is a mix of system scheme,
 * session and saved choice. Two further tests look at an inline script added from outside and at a
 * milestone that the page reports over the native bridge.
 */
import { expect, test, type Page } from '@playwright/test'

const signedIn = { corvane_auth_v1: '{"accessToken":"t","userId":"ann"}' }

/** Opens the page with none of its modules, as it is before they arrive. */
async function openBare(page: Page, stored: Record<string, string>): Promise<void> {
  await page.route(/\.(ts|js|css)(\?|$)|\/@vite\//, (route) => route.abort())
  // An init script runs before the page's own code, so the entries are already there when the
  // first frame is decided.
  await page.addInitScript((entries) => {
    for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value)
  }, stored)
  await page.goto('/app/', { waitUntil: 'domcontentloaded' })
}

const look = (page: Page) =>
  page.evaluate(() => ({
    ground: getComputedStyle(document.documentElement).backgroundColor,
    around: document.querySelector('meta[name="theme-color"]')?.getAttribute('content'),
  }))

/**
 * The ground is a computed style and comes as rgb(), while around is the raw attribute, so its
 * upper or lower case counts. By day the two differ; by night both are the same colour, as 1c, 1b,
 * 19 are 28, 27, 25.
 */
const day = { ground: 'rgb(250, 248, 244)', around: '#FFFDF4' }
const night = { ground: 'rgb(28, 27, 25)', around: '#1c1b19' }

for (const { name, system, stored, expected } of [
  {
    name: 'of a user who chose the night',
    system: 'light',
    stored: { 'cw.ui.colorScheme:ann': 'dark' },
    expected: night,
  },
  {
    name: 'of a user who follows a dark phone',
    system: 'dark',
    stored: { 'cw.ui.colorScheme:ann': 'system' },
    expected: night,
  },
  { name: 'of a user who chose the day on a dark phone', system: 'dark', stored: {}, expected: day },
  {
    name: 'without a user',
    system: 'dark',
    stored: { corvane_auth_v1: '', 'cw.ui.colorScheme': 'dark' },
    expected: day,
  },
] as const) {
  test(`the first frame ${name}`, async ({ page }) => {
    await page.emulateMedia({ colorScheme: system })
    // The later spread wins, so a case can replace ann's session by naming corvane_auth_v1 itself.
    await openBare(page, { ...signedIn, ...stored })
    expect(await look(page)).toEqual(expected)
  })
}

test('the page runs no script that the build did not put there', async ({ page }) => {
  await openBare(page, {})
  await page.evaluate(() => {
    const script = document.createElement('script')
    // An inline script runs at the moment it is appended, so if it were let through the title
    // would already be "foreign" when it is looked at.
    script.textContent = 'document.title = "foreign"'
    document.head.append(script)
  })
  await expect(page).toHaveTitle('Corvane')
})

test('the phone hears when the log-in page stands', async ({ page }) => {
  const heard: string[] = []
  await page.exposeFunction('hear', (name: string) => heard.push(name))
  await page.addInitScript(() => {
    type Call = (plugin: string, method: string, options: { name: string }) => Promise<unknown>
    let bridge: { nativePromise: Call }
    // The bridge is assigned to window.Capacitor after this script has run. The setter catches
    // that moment and wraps nativePromise before anybody can read the bridge through the getter.
    Object.defineProperty(window, 'Capacitor', {
      get: () => bridge,
      set(installed: typeof bridge) {
        const { nativePromise } = installed
        bridge = Object.assign(installed, {
          nativePromise: ((plugin, method, options) => {
            // The name is copied to the test's list, and the call still goes on to the real
            // method, so the page gets its usual answer.
            if (method === 'notifyMilestone') Reflect.get(window, 'hear')(options.name)
            return nativePromise(plugin, method, options)
          }) as Call,
        })
      },
    })
  })
  await page.goto('/app/?shell=android')
  await expect.poll(() => heard).toContain('first_surface_presented')
})
