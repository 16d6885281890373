import type { Plugin } from 'vite'

const STYLESHEET = /@phosphor-icons\/web\/src\/\w+\/style\.css$/
const OTHER_FORMATS = /,\s*url\("[^"]+"\)\s*format\("(?:woff|truetype|svg)"\)/g

/** Every supported browser reads the smallest font format; the others would add four megabytes. */
export function iconFont(): Plugin {
  return {
    name: 'icon-font',
    enforce: 'pre',
    transform: {
      filter: { id: STYLESHEET },
      handler: (code) => code.replace(OTHER_FORMATS, ''),
    },
  }
}
