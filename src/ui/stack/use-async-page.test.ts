/*
 * Tests useAsyncPage with fake timers, a made-up loader and a stubbed fetch that plays the server.
 * open() runs the composable and lets a second pass, so the tests look at the state after the
 * automatic attempt; later steps move the clock themselves.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope, nextTick, shallowRef, type Component } from 'vue'
import { lazyPage } from '@/shell/navigation/app-registry'
import type { AppPage, PageModule } from '@/shell/navigation/app-registry'
import { useAsyncPage } from './use-async-page'

/**
 * Worded like a browser's error for a missing file, which is what makes a reload of the document
 * worth considering.
 */
const STALE = new TypeError('Failed to fetch dynamically imported module: /app/assets/page.js')
const Page = { render: () => null }
const loads: PageModule = { default: Page }

beforeEach(() => {
  vi.useFakeTimers()
  // The mark of a used reload lives here; left over, it would deny the next test its reload.
  sessionStorage.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** A page whose loads end like this, one after the other. */
function pageThat(...outcomes: (PageModule | Error)[]): AppPage {
  const load = vi.fn(async () => {
    // The last outcome stays and repeats: pageThat(STALE) fails every time, pageThat(STALE, loads)
    // only once.
    const outcome = outcomes.length > 1 ? outcomes.shift()! : outcomes[0]!
    if (outcome instanceof Error) throw outcome
    return outcome
  })
  return lazyPage(load)
}

/**
 * `answer` is what the version check gets; by default the server is reachable.
 */
async function open(page: AppPage, answer: () => Promise<Response> = async () => new Response('{}')) {
  vi.stubGlobal('fetch', vi.fn(answer))
  const component = shallowRef(page)
  const reports: Record<string, unknown>[] = []
  const reloadDocument = vi.fn()
  // Takes the place of a component, so that the watcher and the clean-up have a scope to belong
  // to.
  const scope = effectScope()
  const state = scope.run(() =>
    useAsyncPage({
      page: () => component.value,
      loadingDelayMs: () => 600,
      onResolved: () => undefined,
      report: (fields) => reports.push(fields),
      reloadDocument,
    }),
  )!
  // Long enough for the automatic attempt after 250 ms and for the label after 600 ms.
  await vi.advanceTimersByTimeAsync(1000)
  return { ...state, component, reports, reloadDocument, scope }
}

describe('a page that is loaded when it is opened', () => {
  it('gets a second attempt by itself', async () => {
    const page = await open(pageThat(STALE, loads))
    expect(page.failure.value).toBeNull()
    expect(page.resolved.value).toBe(Page)
    expect(page.reports).toEqual([{ error: STALE.message, phase: 'loader', autoRetry: true }])
  })

  it('that a new release has removed loads the document anew, once a session', async () => {
    expect((await open(pageThat(STALE))).reloadDocument).toHaveBeenCalledOnce()
    // Storage is not cleared within a test, so this page finds the reload used and shows the
    // error.
    const again = await open(pageThat(STALE))
    expect(again.reloadDocument).not.toHaveBeenCalled()
    expect(again.failure.value).toBe('loader')
  })

  // The first two have the right error but no server that answers well; the third has a good
  // server, but an error that a reload would not mend.
  it.each([
    ['the connection is lost', STALE, async () => Promise.reject(new TypeError('Failed to fetch'))],
    ['the server is down', STALE, async () => new Response('', { status: 502 })],
    ['its own code is at fault', new Error('x is not a function'), async () => new Response('{}')],
  ])('shows an error when %s, and keeps the document', async (_, error, answer) => {
    const page = await open(pageThat(error), answer)
    expect(page.reloadDocument).not.toHaveBeenCalled()
    expect(page.failure.value).toBe('loader')
  })

  it('comes back after a retry', async () => {
    // Opening uses up both errors, one for the first load and one for the automatic attempt; the
    // retry gets the module.
    const page = await open(pageThat(new Error('one'), new Error('two'), loads))
    expect(page.failure.value).toBe('loader')
    const shownBefore = page.attempt.value
    page.retry()
    await vi.advanceTimersByTimeAsync(0)
    expect(page.failure.value).toBeNull()
    expect(page.resolved.value).toBe(Page)
    expect(page.attempt.value).toBeGreaterThan(shownBefore)
  })

  it('shows its label only when it takes long, and drops what comes after another page', async () => {
    let finish: (module: PageModule) => void = () => undefined
    const slow = lazyPage<Component>(() => new Promise((resolve) => (finish = resolve)))
    const page = await open(slow)
    expect(page.isLabelVisible.value).toBe(true)
    const Other = { render: () => null }
    // A plain component needs no loading and shows at once. The old load finishes after it and
    // must not replace it.
    page.component.value = Other
    await nextTick()
    finish(loads)
    await vi.advanceTimersByTimeAsync(1000)
    expect(page.resolved.value).toBe(Other)
    expect(page.isLabelVisible.value).toBe(false)
  })

  it('that fails to render keeps its error when the rest of it is ready', async () => {
    const page = await open(pageThat(loads))
    page.failRendering(new Error('no data'))
    // The end of the setup would normally clear the failure.
    page.finishSetup()
    expect(page.failure.value).toBe('render')
  })
})
