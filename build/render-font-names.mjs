// Writes each display font's name in that font, so that a font is seen before it is fetched.
//   node build/render-font-names.mjs
import { readFile, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { findChromium } from './find-chromium.mjs'

const NAMES = {
  privateChat: ['私聊', 'zcool-xiaowei'],
  velmoraCore: ['入V', 'zcool-kuaile'],
  waFu: ['小剧场', 'zcool-qingke-huangyou'],
}

const browser = await chromium.launch({ executablePath: findChromium() || undefined })
try {
  // Three device pixels for each CSS pixel: the 24px line becomes a picture 72 pixels high.
  const page = await browser.newPage({ deviceScaleFactor: 3 })
  for (const [id, [name, font]] of Object.entries(NAMES)) {
    const file = `../node_modules/@fontsource/${font}/files/${font}-chinese-simplified-400-normal.woff2`
    // The font goes into the page as base64, so the page has no file to fetch.
    const data = await readFile(fileURLToPath(new URL(file, import.meta.url)), 'base64')
    await page.setContent(`
      <style>
        @font-face { font-family: name; src: url(data:font/woff2;base64,${data}) }
        span { display: inline-block; height: 24px; font: 19px/24px name; white-space: nowrap }
      </style>
      <span>${name}</span>`)
    // Without this wait the picture could show the name in a fallback font.
    await page.evaluate(() => document.fonts.ready)
    const picture = await page.locator('span').screenshot({ omitBackground: true })
    await writeFile(new URL(`../src/appearance/fonts/names/${id}.png`, import.meta.url), picture)
  }
} finally {
  await browser.close()
}
