// Makes pictures of the people who are there from the start, as photos of real ones would be. Run it after changing
// how somebody looks:
//   node build/render-portraits.mjs
import { mkdir, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { createServer } from 'vite'
import { findChromium } from './find-chromium.mjs'

const SIZE = 640
/**
 * Ends with a slash, which the alias below relies on when it appends src.
 */
const root = fileURLToPath(new URL('..', import.meta.url))
const folder = new URL('../local-backend/people/portraits/', import.meta.url)

/**
 * Serves no page: it only lets Node load the app's TypeScript modules, their @/ imports included.
 * In middleware mode it opens no port of its own.
 */
const server = await createServer({
  root,
  configFile: false,
  logLevel: 'error',
  cacheDir: 'node_modules/.vite-portraits',
  resolve: { alias: { '@': `${root}src` } },
  server: { middlewareMode: true, hmr: false, watch: null },
})
const load = (file) => server.ssrLoadModule(`/local-backend/${file}.ts`)
/**
 * Taken apart by position, so these names must keep the order of the paths in the list below.
 */
const [{ FIRST_FRIENDS }, { MARKETPLACE }, { BLOGGERS }, { drawPortrait }, { portraitOf }] =
  await Promise.all(
    ['people/first-friends', 'people/marketplace', 'people/bloggers', 'art/portraits', 'art/lenses'].map(
      load,
    ),
  )
/**
 * Bloggers get their portrait worked out from their name; the others are used as their modules
 * list them. A key that occurs twice would leave only the later picture.
 */
const people = [
  ...BLOGGERS.map((each) => ({ ...each, portrait: portraitOf(each.name) })),
  ...FIRST_FRIENDS,
  ...MARKETPLACE,
]

const browser = await chromium.launch({ executablePath: findChromium() || undefined })
const page = await browser.newPage()
await mkdir(folder, { recursive: true })
for (const { key, portrait } of people) {
  // evaluate passes a single argument, so drawing and size travel as a pair. The drawing is made
  // here in Node; the page only turns it into pixels.
  const picture = await page.evaluate(paint, [drawPortrait(portrait), SIZE])
  await writeFile(new URL(`${key}.webp`, folder), Buffer.from(picture, 'base64'))
}
await browser.close()
await server.close()

/** Runs in the page. */
async function paint([svg, size]) {
  const image = new Image(size, size)
  image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
  await image.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size })
  canvas.getContext('2d').drawImage(image, 0, 0, size, size)
  return canvas.toDataURL('image/webp', 0.9).split(',')[1]
}
