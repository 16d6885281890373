/*
 * Tests the assembled stage through its API: the render loop, views and cameras, night, tags,
 * gestures, shots and disposal. Time is faked, so animations advance only when a test moves the
 * clock, and pictures are counted or inspected through the mocked renderers. `renderers[0]` draws
 * the screen; the first shot adds another. Checks made before the clock moves show what a call
 * does at once, and later ones show where it ends.
 */
import { Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest'
import { getQuality, initQuality } from '../composer/quality/quality'
import { setQualityRoot } from '../composer/quality/quality-root'
import { applySelfie } from './posing/presets/apply-selfie'
import { getOfficialSelfieVariant } from '../engine/official/selfie-variants'
import { fitParasolToHeads } from '../engine/props/hand/parasol/fit-parasol-to-heads'
import { solvePose } from '../engine/solve/solve-pose'
import { canvasPixelRatio } from './loop/canvas-size'
import { nightAmount } from './night/night-look'
import { poseChanged } from './people/pose-changed'
import { useScene } from './scene/use-scene'
import type { Stage } from './stage'
import { testStage } from './stage-fixture'

// Must come before `testStage`, which moves the fake clock itself.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  // The quality root is shared by the whole module and would otherwise carry over into the next
  // test.
  setQualityRoot(null)
})

const takeSelfie = (stage: Stage) => {
  applySelfie(stage.pose, getOfficialSelfieVariant('official-selfie')!)
  // `applySelfie` is given just the pose, so the stage has to be told of the change.
  poseChanged(stage)
}

describe('the loop', () => {
  it('rests when nothing moves, and wakes for a change and its way there', () => {
    const { api, stage } = testStage()
    const drawn = () => api.getPerf().renderCount
    const before = drawn()
    vi.advanceTimersByTime(1_000)
    expect(drawn()).toBe(before)
    // Two requests before the next frame must give one picture, hence `before + 1` below.
    api.requestRender()
    api.requestRender()
    vi.advanceTimersByTime(1_000)
    expect(drawn()).toBe(before + 1)

    // 139.6 is rounded to 140 and 201 is held at 200. The settings change at once, while the
    // visible height still stands at 165.
    api.setHeights(139.6, 201)
    expect(api.getState()).toMatchObject({ heightA: 140, heightB: 200, visualHeightA: 165 })
    vi.advanceTimersByTime(1_000)
    expect(api.getState()).toMatchObject({ visualHeightA: 140, visualHeightB: 200, heightAnimating: false })
    const rested = drawn()
    // More than ten pictures show that the change was animated and not drawn in one jump.
    expect(rested).toBeGreaterThan(before + 10)
    vi.advanceTimersByTime(1_000)
    expect(drawn()).toBe(rested)

    // Rain moves without end, so one request is enough to keep the loop drawing.
    useScene(stage, 'rain')
    api.requestRender()
    vi.advanceTimersByTime(1_000)
    expect(drawn()).toBeGreaterThan(rested + 30)
  })

  it('draws fewer pixels while the camera moves', () => {
    const { api, stage } = testStage()
    const sharp = api.getPerf().canvas.width
    stage.controls.dispatchEvent({ type: 'start' })
    vi.advanceTimersByTime(50)
    expect(api.getPerf().canvas.width).toBeLessThan(sharp)
    stage.controls.dispatchEvent({ type: 'end' })
    // The lower resolution outlasts the gesture: it still holds 100 ms after the end and is gone
    // by 200 ms, so short pauses don't switch it back and forth.
    vi.advanceTimersByTime(100)
    expect(api.getPerf().interactiveRes).toBe(true)
    vi.advanceTimersByTime(100)
    expect(api.getPerf().canvas.width).toBe(sharp)
  })

  it('draws new shadows after the graphics card came back', () => {
    const { stage, renderers } = testStage()
    const [renderer] = renderers
    renderer.domElement.dispatchEvent(new Event('webglcontextlost', { cancelable: true }))
    renderer.domElement.dispatchEvent(new Event('webglcontextrestored'))
    expect(stage.shadowsDirty).toBe(true)
    vi.advanceTimersByTime(50)
    // The next picture uses up the stage's flag and passes it to the renderer. The mocked `render`
    // doesn't clear `needsUpdate`, so it can still be read here.
    expect([stage.shadowsDirty, renderer.shadowMap.needsUpdate]).toEqual([false, true])
  })

  // The device's ratio is an upper bound that large canvases don't reach. 1024 × 1366 at 1.2176
  // makes about 2.07 million pixels; 2560 × 1440 already has 3.69 million at 1, and the ratio goes
  // no lower there.
  test.each([
    ['medium', 390, 844, 3, 2],
    ['low', 390, 844, 3, 1],
    ['high', 1024, 1366, 2, 1.2176],
    ['high', 2560, 1440, 2, 1],
  ])('%s: %i × %i at %i gets a pixel ratio of %d', (tier, width, height, device, ratio) => {
    vi.spyOn(console, 'info').mockImplementation(() => undefined)
    initQuality(tier)
    expect(canvasPixelRatio(width, height, device)).toBeCloseTo(ratio, 4)
  })
})

it('hides the phone where the camera is the phone, and keeps its live picture through every solve', () => {
  const { api, stage } = testStage()
  takeSelfie(stage)
  const freed = vi.fn()
  // three.js sends `dispose` when a material is freed, so this notices a solve that throws the
  // phone's live picture away.
  stage.phoneScreen.material.addEventListener('dispose', freed)
  expect(api.getState()).toMatchObject({ phoneVisible: true, view: 'orbit' })
  api.setView('selfie')
  // The phone is hidden as soon as the view changes, while the camera is still on its way.
  expect(api.getState()).toMatchObject({ phoneVisible: false, viewTransitioning: true })
  vi.advanceTimersByTime(400)
  // A new solve must not bring the phone back into the selfie view.
  solvePose(stage.pose)
  poseChanged(stage)
  expect(api.getState()).toMatchObject({ phoneVisible: false, viewTransitioning: false })
  expect(stage.controls.enabled).toBe(false)
  // Allowing orbiting doesn't switch the controls on while the selfie view is shown.
  api.setOrbitEnabled(true)
  expect(stage.controls.enabled).toBe(false)
  // The cast lets a name through that the type forbids; the stage then takes the orbit view.
  api.setView('front' as 'orbit', { animate: false })
  expect([api.getState().view, stage.controls.enabled]).toEqual(['orbit', true])
  expect(freed).not.toHaveBeenCalled()
})

it('frames a selfie in the room above the controls', () => {
  const page = document.createElement('div')
  const controls = Object.assign(document.createElement('div'), { className: 'controls' })
  // The controls cover 200 of the 844 pixels, which leaves the 644 expected as `fullHeight`.
  Object.defineProperty(controls, 'offsetHeight', { value: 200 })
  page.append(controls)
  setQualityRoot(page)
  const { api, stage } = testStage()
  takeSelfie(stage)
  api.setView('selfie', { animate: false })
  expect(stage.selfieCamera.view).toMatchObject({ fullHeight: 644, height: 844 })
  const { margins } = api.measureOfficialSelfiePort().officialSelfieFrame!
  for (const margin of Object.values(margins)) expect(margin).toBeGreaterThan(0.07)
})

it('keeps a pinned camera until it is let go', () => {
  const { api, stage } = testStage()
  api.setOrbitCamera([1, 2, 3], [0, 1, 0], 40)
  // New heights may reframe a free camera, so they put the pin to the test.
  api.setHeights(150, 150)
  vi.advanceTimersByTime(500)
  expect(stage.orbitCamera.position).toEqual(new Vector3(1, 2, 3))
  api.resetOrbitCamera('reset')
  expect(stage.controls.enabled).toBe(true)
  expect(stage.orbitCamera.position.distanceTo(stage.controls.target)).toBeGreaterThan(2.8)
})

it('turns back from the middle of the evening without a jump', () => {
  const { api, stage } = testStage()
  expect(api.setDezazNight(true)).toBe(true)
  // After 180 ms the change is about half done, which leaves room to see a jump in either
  // direction.
  vi.advanceTimersByTime(180)
  const dusk = nightAmount(stage)
  expect(dusk).toBeCloseTo(0.5, 1)
  api.setDezazNight(false)
  // No time has passed since turning back, so the amount must still be that of dusk.
  expect(nightAmount(stage)).toBeCloseTo(dusk)
  vi.advanceTimersByTime(500)
  expect(stage.night?.lights.group.visible).toBe(false)
  expect(stage.dayLights?.key.castShadow).toBe(true)
  expect(testStage({}, { theme: 'film' }).api.setDezazNight(true)).toBe(false)
})

it('finds room for the name tags below an open parasol, and lets its cloth hide them from above', () => {
  const { api, stage } = testStage()
  const { rig } = stage.pose
  rig.handProps.A.right = 'parasol'
  // Fixed head heights of 1.65 and 1.85 make the parasol's place independent of how the heads are
  // solved.
  rig.nudgeHandProp = (prop, { handPosition }) =>
    fitParasolToHeads(prop, { handPosition, headTop: 1.65, partnerHeadTop: 1.85 })
  solvePose(stage.pose)
  api.requestRender()
  vi.advanceTimersByTime(50)
  const rim = stage.pose.propObjects.aRight!.getObjectByName('canopyGroup')!.getWorldPosition(new Vector3())
  const { A, B } = api.measureHeightTags()
  for (const tag of [A, B]) {
    expect(tag.pos[1]).toBeLessThan(rim.y)
    // The screen runs from -1 to 1 in these coordinates, so 0.95 keeps the middle of a tag just
    // inside the edge.
    expect(Math.abs(tag.ndc[0])).toBeLessThan(0.95)
    expect(tag.depthTest).toBe(false)
  }
  expect(A.pos[0]).toBeLessThan(B.pos[0])
  // From a height of 4 the camera looks down on the cloth; with the depth test on, the cloth can
  // cover the tags.
  api.setOrbitCamera([0, 4, 2], [0, 1, 0])
  vi.advanceTimersByTime(50)
  expect(api.measureHeightTags().A.depthTest).toBe(true)
})

describe('a gesture', () => {
  function setUp() {
    const { stage, renderers } = testStage()
    const canvas = renderers[0].domElement
    // Pointers made by a script aren't active ones, and a real capture would refuse their ids.
    canvas.setPointerCapture = canvas.releasePointerCapture = () => undefined
    const posing = { press: vi.fn(() => true), move: vi.fn(), release: vi.fn() }
    stage.posing = { ...posing, placeHandles: vi.fn(), reapplyAction: vi.fn(), report: vi.fn() }
    const camera = vi.fn()
    // Counts the events that the stage lets through to other listeners on the canvas. Moves aren't
    // counted.
    for (const type of ['pointerdown', 'pointerup', 'pointercancel']) canvas.addEventListener(type, camera)
    const send = (type: string, pointerId: number) =>
      canvas.dispatchEvent(
        new PointerEvent(type, {
          pointerId,
          pointerType: 'touch',
          isPrimary: pointerId === 1,
          bubbles: true,
          cancelable: true,
        }),
      )
    return { stage, posing, camera, send }
  }

  it('belongs to the finger that began it, and is no tap when the phone takes it away', () => {
    const { stage, posing, camera, send } = setUp()
    send('pointerdown', 1)
    send('pointerdown', 2)
    send('pointermove', 2)
    send('pointermove', 1)
    send('pointerup', 2)
    send('pointercancel', 1)
    // Finger 2 goes down, moves and lifts while finger 1 holds the gesture, and none of it reaches
    // posing. The cancel arrives as a release with `true`.
    expect(posing.press).toHaveBeenCalledOnce()
    expect(posing.move.mock.calls).toEqual([[expect.objectContaining({ pointerId: 1 })]])
    expect(posing.release.mock.calls).toEqual([[expect.objectContaining({ pointerId: 1 }), true]])
    expect(stage.dragPointer).toBeNull()
    expect(camera).not.toHaveBeenCalled()
  })

  it('turns the camera where posing takes nothing, and a second finger then zooms', () => {
    const { posing, camera, send } = setUp()
    posing.press.mockReturnValue(false)
    send('pointerdown', 1)
    // Posing would now accept a press, but the second finger must not be offered to it while the
    // first turns the camera. Two presses and two lifts make the four calls below.
    posing.press.mockReturnValue(true)
    send('pointerdown', 2)
    send('pointerup', 2)
    send('pointerup', 1)
    expect(camera).toHaveBeenCalledTimes(4)
    expect(posing.release).not.toHaveBeenCalled()
  })
})

describe('a shot', () => {
  const encodes = (blob: Blob | null) =>
    vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((done) => done(blob))

  it('shows the end of all that moves, and nothing to touch', async () => {
    const { api, stage, renderers } = testStage({}, { shotFromScreen: true })
    encodes(new Blob(['png']))
    const handle = stage.handles.get('aHead')!
    api.setPersonHighlight('A')
    vi.advanceTimersByTime(50)
    // Made visible by hand, so that the shot has something to hide and to show again.
    handle.visible = true
    api.setHeights(150, 190)
    api.setDezazNight(true)
    // Stops both animations on their way, so the final values seen below must come from settling.
    vi.advanceTimersByTime(50)
    const seen = vi.fn()
    // Empties the very array that the fixture fills, so index 0 is now the shot's renderer.
    renderers.length = 0
    const shot = api.exportBlob()
    // Only the second renderer draws shots; it is made by the first of them.
    expect(renderers).toHaveLength(1)
    // The first shot was already drawn when `exportBlob` returned its promise, so this watches the
    // second one.
    vi.mocked(renderers[0].render).mockImplementation(() =>
      seen(handle.visible, stage.highlights?.ring.visible, stage.visualHeights.A, nightAmount(stage)),
    )
    await shot
    await api.exportBlob()
    expect(renderers).toHaveLength(1)
    expect(seen).toHaveBeenLastCalledWith(false, false, 150, 1)
    expect(handle.visible).toBe(true)
    expect(renderers[0].domElement).toMatchObject({ width: 1080, height: 1920 })
  })

  it('is the middle of the screen', async () => {
    const { api, stage, renderers } = testStage({}, { shotFromScreen: true })
    encodes(new Blob(['png']))
    await api.exportBlob()
    const [, camera] = vi.mocked(renderers[1].render).mock.lastCall!
    // A shot is 9:16, so the full width of 390 needs a height of 390 × 1920 / 1080 = 693.33 out of
    // 844.
    expect(camera).toMatchObject({
      view: { fullWidth: 390, fullHeight: 844, offsetX: 0, width: 390, height: expect.closeTo(693.33) },
      position: stage.orbitCamera.position,
    })
  })

  it('says when there is none, leaves the stage as it was, and outlives a lost context', async () => {
    const { api, stage, renderers } = testStage()
    takeSelfie(stage)
    encodes(null)
    await expect(api.exportBlob()).rejects.toThrow('无法生成 PNG')
    // Throws in the middle of the draw, when the selfie camera has the shot's aspect and the phone
    // is hidden. Both must be back afterwards.
    vi.mocked(renderers[1].render).mockImplementation(() => {
      throw new Error('out of memory')
    })
    const aspect = stage.selfieCamera.aspect
    await expect(api.exportBlob()).rejects.toThrow('out of memory')
    expect([api.getState().phoneVisible, stage.selfieCamera.aspect]).toEqual([true, aspect])
    // The next shot finds its context lost, gives that renderer up and makes a third.
    renderers[1].getContext = () => ({ isContextLost: () => true }) as never
    encodes(new Blob(['png']))
    await api.exportBlob()
    expect(renderers).toHaveLength(3)
    expect(renderers[1].forceContextLoss).toHaveBeenCalled()
  })
})

it('gives every drawing context back and does nothing more', async () => {
  const { api, stage, renderers } = testStage()
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((done) => done(new Blob(['png'])))
  // Takes a shot first, so that there are two contexts to give back.
  await api.exportBlob()
  api.dispose()
  // A second call must change nothing: each context is given up exactly once.
  api.dispose()
  for (const renderer of renderers) expect(renderer.forceContextLoss).toHaveBeenCalledOnce()
  const drawn = vi.mocked(renderers[0].render).mock.calls.length
  // A request, a resize and three seconds of time are all things that would make a living stage
  // draw.
  api.requestRender()
  window.dispatchEvent(new Event('resize'))
  vi.advanceTimersByTime(3_000)
  expect(renderers[0].render).toHaveBeenCalledTimes(drawn)
  expect(stage.environment).toBeNull()
  expect(getQuality().tier).toBe('medium')
})
