/** When a page that was opened is checked for visible content. */
export const PAGE_HEALTH_CHECKPOINTS_MS = [1500, 3500, 8000] as const

export const DEFAULT_CONTENT_SELECTORS =
  'button,input,textarea,select,a,img,svg,canvas,[role],[aria-label],.chat-header,.chat-block,.chat-composer-stack,.wechat-conversation-row'

const SMALLEST_VISIBLE_EDGE = 8
const FAINTEST_VISIBLE_OPACITY = 0.01

/**
 * Both edges count: 8 by 8 px passes, 200 by 7 does not. An empty opacity is read as 1, so it
 * doesn't hide the element.
 */
export function isElementVisiblyRendered(element: Element): boolean {
  const { width, height } = element.getBoundingClientRect()
  if (width < SMALLEST_VISIBLE_EDGE || height < SMALLEST_VISIBLE_EDGE) return false
  const { visibility, display, opacity } = getComputedStyle(element)
  return visibility !== 'hidden' && display !== 'none' && Number(opacity || 1) > FAINTEST_VISIBLE_OPACITY
}

/**
 * The order of the list decides, not that of the document. Leaving `selectors` out takes the
 * defaults, while an empty string leaves no candidates and gives null. The list is cut at every
 * comma, so no selector may hold one of its own.
 */
export function firstVisibleContentSelector(root: Element, selectors?: string): string | null {
  const candidates = (selectors ?? DEFAULT_CONTENT_SELECTORS)
    .split(',')
    .map((selector) => selector.trim())
    .filter(Boolean)
  return (
    candidates.find((selector) => [...root.querySelectorAll(selector)].some(isElementVisiblyRendered)) ?? null
  )
}
