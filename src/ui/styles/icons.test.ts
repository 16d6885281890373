/*
 * Gathers the icon names for which two stylesheets hold a bold rule, then scans the .vue and .ts
 * files under src for icon class pairs and expects no name outside that set.
 */
import { readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'

test('every icon that a source file names exists', () => {
  const stylesheets = ['node_modules/@phosphor-icons/web/src/bold/style.css', 'src/ui/styles/icons.css']
  const drawn = stylesheets.map((file) => readFileSync(file, 'utf8')).join('')
  // Uses in the fill, light or thin weight are checked against these bold names too.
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
