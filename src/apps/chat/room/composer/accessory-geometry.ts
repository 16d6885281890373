/** The animated slot lies at the end of the composer: a clip whose height moves, and the panel in it. */
const SLOT = '.chat-composer-accessory-slot'
const CLIP = `${SLOT}__clip`
const BODY = `${SLOT}__body`
const OPEN = 'chat-composer-accessory-slot--open'
/** Less is a rounding error. */
const NOTHING_PX = 2

export type AccessoryPhase = 'idle' | 'opening' | 'open' | 'closing'

export function accessoryClip(stack: Element | null | undefined): HTMLElement | null {
  return stack?.querySelector<HTMLElement>(CLIP) ?? null
}

function heightOf(element: Element | null | undefined): number {
  return element ? Math.max(0, Math.ceil(element.getBoundingClientRect().height)) : 0
}

export function accessoryClipHeight(stack: Element | null | undefined): number {
  return heightOf(accessoryClip(stack))
}

export function accessoryBodyHeight(stack: Element | null | undefined): number {
  return stack?.querySelector<HTMLElement>(BODY)?.offsetHeight ?? 0
}

/** The height of everything above the panels. */
export function composerBaseAboveAccessory(stack: Element): number {
  const slot = stack.querySelector(SLOT)
  const { top, height } = stack.getBoundingClientRect()
  return slot ? Math.max(0, Math.ceil(slot.getBoundingClientRect().top - top)) : Math.ceil(height)
}

function isCollapsed(clip: Element): boolean {
  return ['0px', '0'].includes(getComputedStyle(clip).maxHeight)
}

/** Whether the panel has come up all the way. */
export function isComposerAccessorySlotOpen(stack: Element): boolean {
  const clip = accessoryClip(stack)
  if (!clip) return true
  const clipHeight = heightOf(clip)
  if (clipHeight <= NOTHING_PX || !stack.querySelector(SLOT)?.classList.contains(OPEN)) return false
  const bodyHeight = heightOf(stack.querySelector(BODY))
  if (bodyHeight > 0 && clipHeight >= bodyHeight - NOTHING_PX) return true
  return !isCollapsed(clip)
}

export function isAccessorySettled(stack: Element | null, phase: AccessoryPhase): boolean {
  if (stack && phase === 'closing') return accessoryClipHeight(stack) <= NOTHING_PX
  return stack && phase === 'opening' ? isComposerAccessorySlotOpen(stack) : true
}

export function isClipGone(clip: Element | null): boolean {
  return !clip || isCollapsed(clip)
}
