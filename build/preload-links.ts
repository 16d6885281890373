import type { HtmlTagDescriptor, IndexHtmlTransformContext } from 'vite'

type Bundle = NonNullable<IndexHtmlTransformContext['bundle']>

/** The page's entry picks the start-up at run time; nearly always it is this one, so it loads beside the entry. */
export function preloadLinks(bundle: Bundle | undefined, module: string): HtmlTagDescriptor[] {
  const files = new Set<string>()
  const add = (file: string): void => {
    const chunk = bundle?.[file]
    if (chunk?.type !== 'chunk' || files.has(file)) return
    files.add(file)
    chunk.imports.forEach(add)
  }
  for (const [file, chunk] of Object.entries(bundle ?? {})) {
    if (chunk.type === 'chunk' && chunk.facadeModuleId?.endsWith(module)) add(file)
  }
  return [...files].map((file) => ({
    tag: 'link',
    attrs: { rel: 'modulepreload', crossorigin: true, href: `/app/${file}` },
    injectTo: 'head',
  }))
}
