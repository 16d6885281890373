import type { Plugin } from 'vite'

/** Browsers read scripts of plain characters faster, so the few Chinese words among the code are escaped. */
export function asciiScripts(): Plugin {
  return {
    name: 'ascii-scripts',
    apply: 'build',
    generateBundle: {
      order: 'post',
      handler(_options, bundle) {
        for (const file of Object.values(bundle))
          if (file.type === 'chunk') file.code = escapeWords(file.code)
      },
    },
  }
}

/** Long texts, such as the dictionary, would only grow. */
function escapeWords(code: string): string {
  const escaped = code.replace(
    /[\u0080-\uffff]/g,
    (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
  return escaped.length < code.length * 1.2 ? escaped : code
}
