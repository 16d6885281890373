import { detectPlatformRuntime } from '@/platform/bridge'

/** Tells the stylesheets where the page runs, and what its web view can't do. */
export function markDocumentRuntime(runtime = detectPlatformRuntime()): void {
  const { dataset } = document.documentElement
  if (runtime.nativeShell) dataset.cwNativeShell = 'true'
  dataset.cwPlatform = runtime.platform
  if (!CSS.supports('color', 'color-mix(in srgb, red, blue)')) dataset.cwNoColorMix = 'true'
  if (!CSS.supports('height', '1dvh')) dataset.cwNoDvh = 'true'
  if (!CSS.supports('aspect-ratio', '1')) dataset.cwNoRatio = 'true'
  if (!CSS.supports('translate', '0')) dataset.cwNoTranslate = 'true'
  // It came before ratios did, and measuring costs every start a layout.
  if (dataset.cwNoRatio && !hasFlexGap()) dataset.cwNoFlexGap = 'true'
}

/** Old web views know the property from grids, so only a laid-out box tells. */
function hasFlexGap(): boolean {
  const box = document.createElement('div')
  box.style.cssText = 'position:absolute;visibility:hidden;display:flex;flex-direction:column;row-gap:1px'
  box.append(document.createElement('i'), document.createElement('i'))
  document.body.append(box)
  const measured = box.getBoundingClientRect().height
  box.remove()
  return measured > 0
}
