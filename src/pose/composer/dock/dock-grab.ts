import type { Composer } from '../composer'
import { setDockCollapsed } from './panels'

const DRAG = 24

/** Down puts the dock away, up brings it back, a tap does the other. */
export function bindDockGrab(composer: Composer): void {
  const grab = composer.find('#dock-grab')
  let press: { readonly id: number; readonly y: number } | null = null
  grab?.addEventListener('pointerdown', (event) => {
    press = { id: event.pointerId, y: event.clientY }
    grab.setPointerCapture(event.pointerId)
  })
  grab?.addEventListener('pointerup', (event) => {
    if (event.pointerId !== press?.id) return
    const travel = event.clientY - press.y
    press = null
    setDockCollapsed(composer, Math.abs(travel) > DRAG ? travel > 0 : !composer.isCollapsed)
  })
  grab?.addEventListener('pointercancel', () => (press = null))
  // A press of a key clicks without a pointer.
  grab?.addEventListener('click', ({ detail }) => {
    if (detail === 0) setDockCollapsed(composer, !composer.isCollapsed)
  })
}
