// Makes pictures of the couple's poses from the pose sheet.
//   node build/render-poses.mjs                     the small pictures of the pose cards
//   node build/render-poses.mjs sheet.png 'from=back&ids=scene-stroll'   the sheet itself, to look at
import { mkdir, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { createServer } from 'vite'
import { findChromium } from './find-chromium.mjs'

/**
 * With a path as first argument the sheet is photographed into it, the second choosing what it
 * shows; without one the small pictures are written.
 */
const [sheet, query = ''] = process.argv.slice(2)
const root = fileURLToPath(new URL('..', import.meta.url))
const thumbs = new URL('../src/pose/composer/assets/pose-thumbs/', import.meta.url)

/**
 * Port 0 lets the system pick a free one, so the address is known only after listen() and is read
 * from resolvedUrls.
 */
const server = await createServer({
  root,
  configFile: false,
  logLevel: 'error',
  cacheDir: 'node_modules/.vite-poses',
  resolve: { alias: { '@': `${root}src` } },
  optimizeDeps: { include: ['three'] },
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
})
await server.listen()
const browser = await chromium.launch({ executablePath: findChromium() || undefined })
try {
  const page = await browser.newPage({ viewport: { width: 1600, height: 900 } })
  // Never resolves, only rejects at the first uncaught error in the page, so the race in open()
  // ends at once instead of waiting out the five minutes.
  const failure = new Promise((_, reject) => page.on('pageerror', reject))
  page.on('console', (message) => message.type() === 'error' && console.error(message.text()))
  const open = async (search) => {
    await page.goto(`${server.resolvedUrls.local[0]}src/pose/showcase/index.html?${search}`)
    // The page reports that it has drawn by setting data-done on its root element. The value must
    // not be empty, since an empty string counts as not done.
    const done = page.waitForFunction(() => document.documentElement.dataset.done, null, { timeout: 300_000 })
    await Promise.race([done, failure])
  }
  if (sheet) {
    await open(query)
    await page.screenshot({ path: sheet, fullPage: true })
  } else {
    await open('w=160&h=160&card')
    // Copies the canvas in each element with data-action to one of 160 by 160, whatever its own
    // resolution, and returns the name with both encodings as text.
    const pictures = await page.evaluate(() =>
      [...document.querySelectorAll('[data-action]')].map((entry) => {
        const small = Object.assign(document.createElement('canvas'), { width: 160, height: 160 })
        const context = small.getContext('2d')
        context.imageSmoothingQuality = 'high'
        context.drawImage(entry.querySelector('canvas'), 0, 0, 160, 160)
        return [
          entry.dataset.action,
          small.toDataURL('image/webp', 0.86),
          small.toDataURL('image/jpeg', 0.82),
        ]
      }),
    )
    await mkdir(thumbs, { recursive: true })
    for (const [id, webp, jpeg] of pictures) {
      // Both files carry the name from data-action, and only the part behind the comma is picture
      // data.
      await writeFile(new URL(`${id}.webp`, thumbs), Buffer.from(webp.split(',')[1], 'base64'))
      await writeFile(new URL(`${id}.jpg`, thumbs), Buffer.from(jpeg.split(',')[1], 'base64'))
    }
    console.log(`${pictures.length} poses`)
  }
} finally {
  // Reached after a failure too; a server left listening would keep the process alive.
  await browser.close()
  await server.close()
}
