/** Whether the reader asked the system for less motion. */
export function prefersReducedMotion(): boolean {
  return typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches
}

/** How a list or a page is brought to another place. */
export const glide = (): ScrollBehavior => (prefersReducedMotion() ? 'instant' : 'smooth')
