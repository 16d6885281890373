import { randomUUID } from 'node:crypto'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from 'vite'

/** Runs a module in this process, with all that it imports: the page's rules among them, `@/` included. */
export async function loadForNode<T>(root: string, file: string): Promise<T> {
  const result = await build({
    root,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    resolve: { alias: { '@': join(root, 'src') }, extensions: ['.ts', '.js'] },
    build: { ssr: join(root, file), write: false, target: 'node20', minify: false, sourcemap: 'inline' },
  })
  const [output] = [result].flat()
  if (!output || !('output' in output)) throw new Error(`${file} was not built`)
  // Packages are found from here, as everywhere in the house.
  const folder = join(root, 'node_modules/.cache/node')
  const script = join(folder, `${randomUUID()}.mjs`)
  mkdirSync(folder, { recursive: true })
  writeFileSync(script, output.output[0].code)
  try {
    return (await import(pathToFileURL(script).href)) as T
  } finally {
    rmSync(script)
  }
}
