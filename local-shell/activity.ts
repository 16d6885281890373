import { showHomeScreen } from './home-cover'

/** Whether the app is in front: the tab is seen, and the app isn't minimised. */
export function createActivity() {
  const handlers: ((active: boolean) => void)[] = []
  let minimised = false
  let active = !document.hidden

  function update(): void {
    const next = !minimised && !document.hidden
    if (next === active) return
    active = next
    for (const handler of handlers) handler(next)
  }

  function setActive(next: boolean): void {
    minimised = !next
    showHomeScreen(minimised, () => setActive(true))
    update()
  }

  document.addEventListener('visibilitychange', update)
  return {
    isActive: () => active,
    onActiveChange: (handler: (active: boolean) => void) => void handlers.push(handler),
    setActive,
  }
}
