/*
 * Checks the font catalogue, the loading of fonts and the steps of font size, with fetch, FontFace
 * and document.fonts replaced by stubs. The font modules keep state between calls, so start loads
 * them afresh for each scenario. The stubbed FontFace notes every source it is asked to load, and
 * the tests count those notes.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * Shared with the FontFace stub, so it is emptied in place before each test and not replaced.
 */
const requested: string[] = []
const font = (id: string, more = {}) => ({
  id,
  displayName: id,
  cssFamily: `Cw${id}`,
  stack: `"Cw${id}"`,
  files: [{ url: `https://files.example/${id}.woff2` }],
  ...more,
})

/** Each test is a new run of the app. */
async function start(items: unknown[]) {
  // Without the reset the imports below would return the modules already loaded, with the
  // catalogue and fonts of an earlier run.
  vi.resetModules()
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Response.json({ items })),
  )
  return { ...(await import('./ui-fonts')), ...(await import('./font-catalog')) }
}

beforeEach(() => {
  requested.length = 0
  vi.stubGlobal(
    'FontFace',
    class {
      constructor(
        readonly family: string,
        readonly source: string,
      ) {}
      async load() {
        // Noted before the failure is thrown, so that failed attempts are counted too.
        requested.push(this.source)
        if (this.source.includes('broken')) throw new Error('no such file')
        return this
      }
    },
  )
  // It must be configurable, or defining it again before the next test would throw.
  Object.defineProperty(document, 'fonts', { value: { add: () => undefined }, configurable: true })
})

test('the server says which fonts there are; useless answers change nothing', async () => {
  const late = font('late', { sortOrder: 'soon' })
  const first = font('first', { sortOrder: 1, enabled: false })
  const fonts = await start([late, first, font('default'), font('empty', { files: [] }), null])
  expect(await fonts.refreshUiFontCatalog()).toBe(true)
  expect(await fonts.refreshUiFontCatalog()).toBe(true)
  expect(fetch).toHaveBeenCalledOnce()
  // 'first' is disabled and so not offered, though it can still be found by id. The server's
  // 'default', the font without files and the null add nothing.
  expect(fonts.listUiFontChoices().map(({ id }) => id)).toEqual(['default', 'late'])
  expect(fonts.findUiFont(' first ')).toMatchObject({ sortOrder: 1 })
  expect(await fonts.loadUiFont('first')).toBe(false)
  expect(fonts.isUiFontReady('first')).toBe(true)

  // An answer without a single usable font doesn't count as a catalogue, so the next refresh asks
  // again: two fetches here, against one above.
  const builtIn = await start([font('empty', { files: [] })])
  expect(await builtIn.refreshUiFontCatalog()).toBe(false)
  await builtIn.refreshUiFontCatalog()
  expect(fetch).toHaveBeenCalledTimes(2)
  expect(builtIn.fontStackFor('privateChat')).toMatch(/^"CwPrivateChat", "CwNunito", "PingFang SC"/)
})

test('a font is fetched once, and again only after a failure', async () => {
  const fonts = await start([font('soft'), font('broken')])
  // The two calls overlap, so the second has to share the load already under way; the count of one
  // below proves it.
  expect(await Promise.all([fonts.loadUiFont('soft'), fonts.loadUiFont('soft')])).toEqual([true, true])
  expect(requested.filter((source) => source.includes('soft'))).toHaveLength(1)
  expect(requested).toContain(`url("${location.origin}/v1/themes/ui-fonts/nunito/400")`)
  expect(fonts.isUiFontReady('soft')).toBe(true)

  expect(await fonts.loadUiFont('broken')).toBe(false)
  expect(await fonts.loadUiFont('broken')).toBe(false)
  // Two attempts and two requests: a failure isn't remembered as the final answer.
  expect(requested.filter((source) => source.includes('broken'))).toHaveLength(2)
  expect(fonts.isUiFontReady('broken')).toBe(false)
})

test('font sizes go by steps', async () => {
  const { fontSizeStepAt, fontSizeStepIndex } = await import('./font-sizes')
  // Positions between steps go to a near one, and those beyond either end stop there: -4 gives
  // 'xsmall' and 99 gives 'xxlarge'. The fallbacks differ, as 'huge' gives the first step as a
  // position but index 3 as a name.
  const at = [2.5, 3.6, -4, 'huge', 99].map(fontSizeStepAt)
  expect(at).toEqual(['standard', 'large', 'xsmall', 'xsmall', 'xxlarge'])
  expect(fontSizeStepIndex('huge')).toBe(3)
})
