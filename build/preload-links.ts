import type { HtmlTagDescriptor, IndexHtmlTransformContext } from 'vite'
import { FIRST_PAGE_LINK } from '../src/platform/startup/first-page-links'
import { FIRST_PAGE, PHONE } from './chunks'

type Bundle = NonNullable<IndexHtmlTransformContext['bundle']>

/**
 * The page's entry picks the start-up at run time; nearly always it is the whole phone, so that loads beside the
 * entry. So does the page that a signed-in user sees first: the script of the first frame makes its link count.
 */
export function preloadLinks(bundle: Bundle = {}): HtmlTagDescriptor[] {
  const font = Object.keys(bundle).find((file) => ICON_FONT.test(file))
  return [
    ...linksTo(PHONE, 'modulepreload', bundle),
    ...linksTo(FIRST_PAGE, FIRST_PAGE_LINK, bundle),
    ...(font ? [link(font, { rel: 'preload', as: 'font', type: 'font/woff2' })] : []),
  ]
}

/** Every page shows icons; the styles would ask for their font only once the first of them is laid out. */
const ICON_FONT = /\/Phosphor-Bold[^/]*\.woff2$/

/**
 * The script stands before the one of the first frame, which looks for it; the styles behind it, since it would wait
 * for them. They stand in the head all the same: what a page loads later comes after them there, and may differ.
 */
function linksTo(module: string, rel: string, bundle: Bundle): HtmlTagDescriptor[] {
  for (const file of Object.values(bundle)) {
    if (file.type !== 'chunk' || !file.moduleIds.some((id) => id.endsWith(module))) continue
    const styles = [...(file.viteMetadata?.importedCss ?? [])]
    return [
      link(file.fileName, { rel }, 'head-prepend'),
      ...styles.map((style) => link(style, { rel: 'stylesheet' })),
    ]
  }
  return []
}

const link = (
  file: string,
  attrs: Record<string, string>,
  injectTo: HtmlTagDescriptor['injectTo'] = 'head',
): HtmlTagDescriptor => ({
  tag: 'link',
  attrs: { ...attrs, crossorigin: true, href: `/app/${file}` },
  injectTo,
})
