import { vi } from 'vitest'
import type { HandleKind } from '../handles/handle-table'
import type { StageSettings } from '../create-stage'
import { testStage } from '../stage-fixture'
import { createPosing } from './create-posing'

/** A couple that can be posed with a finger, without a graphics card. Use it with fake timers. */
export function testPosing(settings?: StageSettings) {
  const running = testStage(settings, { orbitFraming: { fov: 36, fitMargin: 1.4 } })
  const { stage, root } = running
  const { posing, api: posingCalls } = createPosing(stage)
  stage.posing = posing
  const api = { ...running.api, ...posingCalls }
  const canvas = stage.renderer.domElement
  canvas.getBoundingClientRect = () => new DOMRect(0, 0, 390, 844)
  canvas.setPointerCapture = () => undefined

  const told: string[] = []
  for (const name of ['arm-blocked', 'contact-blocked', 'free-blocked', 'hand-prop-tap'])
    root.addEventListener(name, () => told.push(name))

  const draw = () => {
    api.requestRender()
    vi.advanceTimersByTime(50)
  }
  const send = (type: string, clientX: number, clientY: number) =>
    canvas.dispatchEvent(
      new PointerEvent(type, { clientX, clientY, pointerId: 1, isPrimary: true, cancelable: true }),
    )
  /** Where a handle is in the newest picture. */
  const placeOf = (key: string) => {
    const point = stage.handles.get(key)!.position.clone().project(stage.orbitCamera)
    return { x: (0.5 + point.x / 2) * 390, y: (0.5 - point.y / 2) * 844 }
  }
  /** Takes a handle, brings it `x` and `y` pixels further, and lets go unless told otherwise. */
  function drag(key: string, x: number, y: number, { end = 'pointerup', ms = 600 } = {}): HandleKind | null {
    draw()
    const from = placeOf(key)
    send('pointerdown', from.x, from.y)
    const held = api.getState().activeDragType as HandleKind | null
    for (let step = 1; step <= 8; step++)
      send('pointermove', from.x + (x * step) / 8, from.y + (y * step) / 8)
    vi.advanceTimersByTime(ms)
    if (end) send(end, from.x + x, from.y + y)
    return held
  }
  return { stage, api, root, told, draw, drag }
}
