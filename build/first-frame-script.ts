import { build } from 'vite'

/** The first-frame module with all that it imports, as one plain script for the page. */
export async function buildFirstFrameScript(root: string, target: string[]): Promise<string> {
  const result = await build({
    root,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    build: {
      write: false,
      target,
      modulePreload: false,
      rolldownOptions: {
        input: `${root}/src/platform/startup/first-frame.ts`,
        output: { format: 'iife' },
      },
    },
  })
  const [output] = [result].flat()
  if (!output || !('output' in output)) throw new Error('the first-frame script was not built')
  return output.output[0].code.trim()
}
