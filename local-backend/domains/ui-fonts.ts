import fs from 'node:fs'
import { createRequire } from 'node:module'
import path from 'node:path'
import type { CreateDomain } from '../context'
import { ApiFailure } from '../http'

const FONTS = '/v1/themes/ui-fonts'
const LATIN = 'latin'
const CHINESE = 'chinese-simplified'

/** By the key under which the phone asks for it: the package that brings the font, and its weights. */
const FONT_FILES: Record<string, { name: string; script: string; weights: string[] }> = {
  nunito: { name: 'nunito', script: LATIN, weights: ['400', '700'] },
  'private-chat': { name: 'zcool-xiaowei', script: CHINESE, weights: ['400'] },
  'velmora-core': { name: 'zcool-kuaile', script: CHINESE, weights: ['400'] },
  'wa-fu-v2': { name: 'zcool-qingke-huangyou', script: CHINESE, weights: ['400'] },
}

/**
 * The fourth column is a key of `FONT_FILES` and ends up in the file's URL; the last one names the
 * font's origin for the attribution.
 */
const CATALOG = [
  ['privateChat', '私聊', 'CwPrivateChat', 'private-chat', '站酷小薇体'],
  ['velmoraCore', '入V', 'CwVelmoraCore', 'velmora-core', '站酷快乐体'],
  ['waFu', '小剧场', 'CwWaFu', 'wa-fu-v2', '站酷庆科黄油体'],
] as const

/**
 * The places are 10, 20 and 30. In `stack` the browser goes from left to right for each letter, so
 * the display font wins wherever it has the glyph.
 */
const items = CATALOG.map(([id, displayName, cssFamily, fontKey, origin], index) => ({
  id,
  displayName,
  enabled: true,
  sortOrder: (index + 1) * 10,
  cssFamily,
  stack: `"${cssFamily}", "CwNunito", "PingFang SC", "Hiragino Sans GB", "Noto Sans SC", sans-serif`,
  attribution: `${origin}（OFL）；英文点缀 Nunito（OFL）`,
  files: [{ url: `/corvane/system-fonts/v1/${fontKey}/400.woff2`, weight: '400' }],
}))

/**
 * Packages are looked up from the working directory, so the server has to be started where they
 * can be resolved.
 */
const fromHere = createRequire(path.resolve('package.json'))

function fileOf({ name, script }: { name: string; script: string }, weight: string): string {
  try {
    return fromHere.resolve(`@fontsource/${name}/files/${name}-${script}-${weight}-normal.woff2`)
  } catch {
    throw new ApiFailure(404, 'font_not_installed', `@fontsource/${name} is not installed`)
  }
}

/** The display fonts that a developer's machine has. Browsers fetch them without a token. */
export const uiFonts: CreateDomain = () => ({
  open: [
    '/v1/themes/ui-font-catalog',
    ...Object.entries(FONT_FILES).flatMap(([key, { weights }]) =>
      weights.map((weight) => `${FONTS}/${key}/${weight}`),
    ),
  ],
  routes(app) {
    app.get('/v1/themes/ui-font-catalog', (context) => context.json({ items }))
    app.get(`${FONTS}/:key/:weight`, (context) => {
      const { key, weight } = context.req.param()
      // `Object.hasOwn` keeps a key such as `constructor` from finding something inherited from
      // the object prototype.
      const font = Object.hasOwn(FONT_FILES, key) ? FONT_FILES[key] : undefined
      if (!font?.weights.includes(weight)) throw new ApiFailure(404, 'font_not_found')
      // Browsers may keep the file for 31,536,000 seconds, which is 365 days, without asking
      // again.
      return new Response(fs.readFileSync(fileOf(font, weight)), {
        headers: { 'content-type': 'font/woff2', 'cache-control': 'public, max-age=31536000, immutable' },
      })
    })
  },
})
