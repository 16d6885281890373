import { mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import type { Plugin } from 'vite'
import { subsetIconFont } from './icon-subset'

const STYLESHEET = /@phosphor-icons\/web\/src\/\w+\/style\.css$/
const OTHER_FORMATS = /,\s*url\("[^"]+"\)\s*format\("(?:woff|truetype|svg)"\)/g
const FONT_FILE = /url\("\.\/([\w-]+)\.woff2"\)/
const GLYPH = /\.ph[\w-]*\.ph-([\w-]+):before\s*\{\s*content:\s*"\\([0-9a-f]+)";\s*\}\s*/g

/** Always loaded. A character means the same icon in every weight, so its stylesheet names them for all. */
const BASIC_FONT = /Phosphor-Bold/

/**
 * Every supported browser reads the smallest font format, so the others are left out. A build also
 * leaves out the five glyphs in six that no source file names.
 */
export function iconFont(): Plugin {
  let root = ''
  let isBuild = false
  let named: Set<string> | undefined
  return {
    name: 'icon-font',
    enforce: 'pre',
    configResolved: (config) => {
      root = config.root
      isBuild = config.command === 'build'
    },
    transform: {
      filter: { id: STYLESHEET },
      handler(code, id) {
        const styles = code.replace(OTHER_FORMATS, '')
        if (!isBuild) return styles
        named ??= namesIn(join(root, 'src'))
        return keepNamedGlyphs(styles, dirname(id), named, join(root, 'node_modules/.cache/icons'))
      },
    },
  }
}

/** Any word that could be a glyph's name: many are chosen from tables and carry no prefix there. */
function namesIn(folder: string): Set<string> {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  const sources = files.filter((file) => /\.(vue|ts)$/.test(file) && !file.endsWith('.test.ts'))
  return new Set(
    sources.flatMap((file) =>
      [
        ...readFileSync(resolve(folder, file), 'utf8').matchAll(
          /['"`](?:ph-)?([a-z][a-z-]*)['"`]|ph-([\w-]+)/g,
        ),
      ].map(([, word, prefixed]) => word ?? prefixed ?? ''),
    ),
  )
}

function keepNamedGlyphs(styles: string, fontFolder: string, named: Set<string>, cache: string): string {
  const characters: number[] = []
  const isBasic = BASIC_FONT.test(styles)
  const kept = styles.replace(GLYPH, (_rule, name: string, character: string) => {
    if (!named.has(name)) return ''
    characters.push(parseInt(character, 16))
    return isBasic ? `.ph-${name}:before { content: "\\${character}"; }\n` : ''
  })
  return kept.replace(FONT_FILE, (_url, font: string) => {
    const file = join(cache, `${font}.woff2`)
    mkdirSync(cache, { recursive: true })
    writeFileSync(file, subsetIconFont(readFileSync(join(fontFolder, `${font}.ttf`)), characters))
    return `url("${file}")`
  })
}
