import type { HtmlTagDescriptor, IndexHtmlTransformContext } from 'vite'
import { FIRST_PAGE_LINK } from '../src/platform/startup/first-page-links'

type Bundle = NonNullable<IndexHtmlTransformContext['bundle']>

const START_UP = '/src/shell/startup/full-startup.ts'
const FIRST_PAGE = '/src/apps/chat/pages/WeChatLayout.vue'

/**
 * The page's entry picks the start-up at run time; nearly always it is this one, so it loads beside the entry.
 * So does the page that a signed-in user sees first: the script of the first frame makes those links count.
 */
export function preloadLinks(bundle: Bundle = {}): HtmlTagDescriptor[] {
  const startUp = filesOf(bundle, START_UP)
  const firstPage = filesOf(bundle, FIRST_PAGE).filter((file) => !startUp.includes(file))
  return [
    ...startUp.map((file) => link(file, 'modulepreload')),
    ...firstPage.map((file) => link(file)),
    ...Object.keys(bundle).filter(isIconFont).map(fontLink),
  ]
}

/** Every page shows icons; the styles would ask for their font only once the first of them is laid out. */
const isIconFont = (file: string): boolean => /\/Phosphor-Bold[^/]*\.woff2$/.test(file)

function fontLink(file: string): HtmlTagDescriptor {
  const attrs = { rel: 'preload', as: 'font', type: 'font/woff2', crossorigin: true, href: `/app/${file}` }
  return { tag: 'link', attrs, injectTo: 'head' }
}

/** The built file that holds a module, and all that it imports. */
function filesOf(bundle: Bundle, module: string): string[] {
  const files = new Set<string>()
  const add = (file: string): void => {
    const chunk = bundle[file]
    if (chunk?.type !== 'chunk' || files.has(file)) return
    files.add(file)
    chunk.viteMetadata?.importedCss.forEach((style) => files.add(style))
    chunk.imports.forEach(add)
  }
  for (const [file, chunk] of Object.entries(bundle)) {
    if (chunk.type === 'chunk' && chunk.moduleIds.some((id) => id.endsWith(module))) add(file)
  }
  return [...files]
}

/**
 * Scripts stand before the one of the first frame, which looks for them; styles behind it, since it would wait for
 * them. They stand in the head all the same: what a page loads later comes after them there, and may differ.
 */
function link(file: string, rel = FIRST_PAGE_LINK): HtmlTagDescriptor {
  const attrs = { crossorigin: true, href: `/app/${file}` }
  return file.endsWith('.css')
    ? { tag: 'link', attrs: { rel: 'stylesheet', ...attrs }, injectTo: 'head' }
    : { tag: 'link', attrs: { rel, ...attrs }, injectTo: 'head-prepend' }
}
