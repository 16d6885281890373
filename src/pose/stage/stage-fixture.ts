/*
 * Runs a real stage in tests with a fake renderer, a canvas context that draws nothing and an
 * element of fixed size. `testStage` puts these in place before `runStage`, then lets three
 * seconds of fake time pass so that tests begin after the start-up. Each renderer the stage asks
 * for is kept in `renderers`, in order of creation.
 */
import type { Vector2, WebGLRenderer } from 'three'
import { vi } from 'vitest'
import { initQuality } from '../composer/quality/quality'
import type { StageOptions, StageSettings } from './create-stage'
import { runStage } from './run-stage'

/** Takes pictures as the graphics card would, and only counts them. */
export function fakeRenderer(): WebGLRenderer {
  const domElement = document.createElement('canvas')
  let pixelRatio = 1
  return {
    domElement,
    shadowMap: { enabled: true, needsUpdate: true, type: 1 },
    info: { render: {}, memory: {} },
    getDrawingBufferSize: (size: Vector2) => size.set(domElement.width, domElement.height),
    getRenderTarget: () => null,
    getPixelRatio: () => pixelRatio,
    // Rounds down as three.js does: 390 × 844 at 1.5 becomes 585 × 1266.
    setDrawingBufferSize(width: number, height: number, ratio: number) {
      pixelRatio = ratio
      domElement.width = Math.floor(width * ratio)
      domElement.height = Math.floor(height * ratio)
    },
    getContext: () => ({ isContextLost: () => false }),
    render: vi.fn(),
    compile: vi.fn(),
    setRenderTarget: vi.fn(),
    dispose: vi.fn(),
    forceContextLoss: vi.fn(),
  } as unknown as WebGLRenderer
}

/** The pictures on tags and handles draw nothing. */
function withoutDrawing(): void {
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(
    () =>
      new Proxy({} as Record<string, unknown>, {
        // Values that were set read back; any other name gives a function. Its result serves both
        // as a text measure of width 10 and as a gradient.
        get: (known, name: string) => known[name] ?? (() => ({ width: 10, addColorStop: () => undefined })),
      }) as never,
  )
}

/** A stage of 390 × 844 without a graphics card, its first seconds over. Use it with fake timers. */
export function testStage(settings: StageSettings = {}, options: StageOptions = {}) {
  withoutDrawing()
  vi.spyOn(console, 'info').mockImplementation(() => undefined)
  initQuality('medium')
  const root = document.createElement('div')
  // A test DOM without layout reports 0 for these, so own properties hide the inherited ones.
  Object.defineProperties(root, { clientWidth: { value: 390 }, clientHeight: { value: 844 } })
  document.body.replaceChildren(root)
  const renderers: WebGLRenderer[] = []
  const createRenderer = () => {
    renderers.push(fakeRenderer())
    return renderers.at(-1)!
  }
  // `options` comes last, so a test can bring its own `createRenderer`.
  const running = runStage(root, settings, { createRenderer, ...options })
  vi.advanceTimersByTime(3_000)
  return { ...running, root, renderers }
}
