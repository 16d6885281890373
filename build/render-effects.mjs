// Turns the drawings of chat effects that are shipped as pictures into them. Run it after changing one:
//   node build/render-effects.mjs
import { existsSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { chromium } from '@playwright/test'

const folder = new URL('../src/core/fx/', import.meta.url)
const drawing = await readFile(new URL('velmora-phone-avatar.svg', folder), 'utf8')
/**
 * Size of the picture in pixels; the drawing is stretched to it if its proportions differ.
 */
const size = { width: 360, height: 560 }

const installed = '/usr/bin/chromium'
const browser = await chromium.launch(existsSync(installed) ? { executablePath: installed } : {})
const page = await browser.newPage()
/**
 * The function runs in the page and sees only what is handed over as its argument, hence drawing
 * and size in one object.
 */
const picture = await page.evaluate(
  async ({ drawing, width, height }) => {
    const image = new Image(width, height)
    // Unescaped, a # in the drawing, as in a colour, would end the data URL there.
    image.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`
    // Drawn before it is decoded, the image would leave the canvas empty.
    await image.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    canvas.getContext('2d').drawImage(image, 0, 0, width, height)
    return canvas.toDataURL('image/webp', 0.9)
  },
  { drawing, ...size },
)
await writeFile(new URL('velmora-phone-avatar.webp', folder), Buffer.from(picture.split(',')[1], 'base64'))
await browser.close()
