import { readFileSync, readdirSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { subsetIconFont } from './icon-subset'

const fontFolder = resolve('node_modules/@phosphor-icons/web/src/bold')
const styles = readFileSync(join(fontFolder, 'style.css'), 'utf8')

test('every icon that a source file names exists', () => {
  const drawn = styles + readFileSync(resolve('src/ui/styles/icons.css'), 'utf8')
  const known = new Set([...drawn.matchAll(/\.ph-bold\.ph-([\w-]+)/g)].map(([, name]) => name))
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
  const unknown = files
    .filter((file) => /\.(vue|ts)$/.test(file))
    .flatMap((file) =>
      [...readFileSync(join('src', file), 'utf8').matchAll(/ph-(?:bold|fill|light|thin) ph-([\w-]+)/g)]
        .filter(([, name]) => !known.has(name))
        .map(([, name]) => `${file}: ${name}`),
    )
  expect(unknown).toEqual([])
})
