// Draws the icons in public/ from their one SVG. Run it after changing the drawing:
//   node build/render-icons.mjs
import { readFile } from 'node:fs/promises'
import { existsSync } from 'node:fs'
import { chromium } from '@playwright/test'

const publicFolder = new URL('../public/', import.meta.url)
const drawing = await readFile(new URL('brand-icon.svg', publicFolder), 'utf8')
const icons = [
  { name: 'brand-icon.png', size: 256, svg: drawing },
  { name: 'tab-icon.png', size: 64, svg: drawing },
  // Phones cut their own shape out of this one.
  { name: 'app-icon.png', size: 512, svg: drawing.replace('rx="120"', '') },
]

const installed = '/usr/bin/chromium'
const browser = await chromium.launch(existsSync(installed) ? { executablePath: installed } : {})
const page = await browser.newPage()
for (const { name, size, svg } of icons) {
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`<style>body { margin: 0 }</style>${svg}`)
  await page.screenshot({ path: new URL(name, publicFolder).pathname, omitBackground: true })
}
await browser.close()
