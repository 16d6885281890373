/** Vue names the place of an error in words while developing and by number in a release. */
const RENDER_FAILURES = [
  'setup function',
  'render function',
  'async component loader',
  'scheduler flush',
  'component update',
  ...[0, 1, 13, 14, 15].map((code) => `#runtime-${code}`),
]

/** Whether a captured error left the page without its contents; a button that failed leaves them whole. */
export function isRenderFailure(info: string): boolean {
  return RENDER_FAILURES.some((place) => info.endsWith(place))
}
