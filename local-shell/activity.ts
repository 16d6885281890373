/*
 * Joins two reasons for a hidden page, a tab out of sight and a minimised app, into
 * document.hidden. Changes of either arrive as visibilitychange, and update passes them to the
 * handlers when the combined state really differs.
 */
import { showHomeScreen } from './home-cover'

/** Whether the app is in front: the tab is seen, and the app isn't minimised. Otherwise its page is hidden. */
export function createActivity() {
  const handlers: ((active: boolean) => void)[] = []
  // Asks the prototype's getter, because the document's own hidden is replaced below and reading
  // it here would call itself without end.
  const isTabHidden = () => Reflect.get(Document.prototype, 'hidden', document) as boolean
  let minimised = false
  let active = !document.hidden
  Object.defineProperties(document, {
    hidden: { configurable: true, get: () => minimised || isTabHidden() },
    visibilityState: { configurable: true, get: () => (document.hidden ? 'hidden' : 'visible') },
  })

  function update(): void {
    const next = !document.hidden
    if (next === active) return
    active = next
    for (const handler of handlers) handler(next)
  }

  function setActive(next: boolean): void {
    minimised = !next
    showHomeScreen(minimised, () => setActive(true))
    // The browser reports just the tab's changes, so minimising has to send the event itself.
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
  }

  document.addEventListener('visibilitychange', update)
  return {
    isActive: () => active,
    onActiveChange: (handler: (active: boolean) => void) => void handlers.push(handler),
    setActive,
  }
}
