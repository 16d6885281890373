/*
 * Drives the mounted composer through its real page by tapping its buttons, while the 3D stage is
 * replaced by a double that keeps state and draws nothing. `mount` makes a new stage double and a
 * new root each time and leaves both in module variables, so the helpers below look at the latest
 * mount only. The clock is faked, so delayed work such as taking a shot runs when a test advances
 * it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { emptyHands } from '../engine/layout/pose-rig'
import type { PoseStageApi } from '../stage/pose-stage-api'
import type { CoupleSelfieMount, CoupleSelfieMountOptions } from './mount-types'
import { mountCoupleSelfie } from './mount-couple-selfie'
import pageText from './page/coupleselfie'
import { fillCoupleSelfieRoot } from './page/fill-couple-selfie-root'

/**
 * `vi.mock` factories are lifted above the imports, so what they refer to has to be hoisted as
 * well. `create` is looked up at call time, which lets each `mount` put in its own stage.
 */
const double = vi.hoisted(() => ({ create: (): unknown => null }))
vi.mock('../stage/create-pose-stage', () => ({ createPoseStage: () => double.create() }))
vi.mock('./quality/gpu-probe', () => ({ hasWebGL2: () => true }))

/** A stage that remembers what it was told and draws nothing. */
function createStageDouble() {
  const state = {
    posePresetId: null as string | null,
    actionId: null,
    eyeView: null,
    heightA: 165,
    heightB: 185,
    occupiedHands: emptyHands(),
    blockedHandProps: emptyHands(),
    userHandProps: emptyHands(),
  }
  // An id in this set makes `setPosePreset` return false and leaves the current pose as it was.
  const refused = new Set<string>()
  const calls = {
    getState: () => state,
    getOccupiedHands: () => state.occupiedHands,
    isFreeMode: () => false,
    probeHandPropAvailability: () => ({}),
    setDezazNight: (isOn: boolean) => isOn,
    exportBlob: vi.fn(async () => new Blob(['png'])),
    setView: vi.fn(),
    setPosePreset(id: string) {
      if (refused.has(id)) return false
      state.posePresetId = id
      return true
    },
    setHandProp(owner: 'A' | 'B', side: 'left' | 'right', prop: string) {
      state.userHandProps[owner][side] = prop === 'none' ? null : (prop as never)
      return true
    },
  }
  // A stage method that is not listed above becomes a function returning undefined, so the
  // composer can call the rest of the API without the double spelling it out.
  const api = new Proxy(calls as unknown as PoseStageApi, {
    get: (known, name) => known[name as keyof PoseStageApi] ?? (() => undefined),
  })
  return { api, calls, state, refused }
}

let stage: ReturnType<typeof createStageDouble>
let root: HTMLElement
const mounts: CoupleSelfieMount[] = []

function mount(options?: CoupleSelfieMountOptions): CoupleSelfieMount {
  stage = createStageDouble()
  double.create = () => stage.api
  root = document.createElement('div')
  document.body.append(root)
  fillCoupleSelfieRoot(root, pageText)
  const mounted = mountCoupleSelfie(root, { qualityTier: 'medium', lockRefs: true, ...options })
  mounts.push(mounted)
  return mounted
}

const find = (selector: string) => root.querySelector<HTMLElement>(selector)!
const tap = (selector: string) => find(selector).click()
const isShown = (selector: string) => !find(selector).hidden
const toast = () => find('#toast').textContent

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // `splice(0)` empties the list as it hands the mounts over, so none is carried into the next
  // test. Disposal comes first, while the page and the fake clock are still there.
  mounts.splice(0).forEach(({ dispose }) => dispose())
  document.body.replaceChildren()
  vi.useRealTimers()
})

it('opens a sheet with its panel, and closes both', () => {
  mount()
  tap('.camera-tab[data-sheet=props]')
  expect([isShown('#sheet-props'), isShown('#prop-panel')]).toEqual([true, true])
  tap('.camera-tab[data-sheet=poses]')
  expect([isShown('#sheet-props'), isShown('#prop-panel'), isShown('#sheet-poses')]).toEqual([
    false,
    false,
    true,
  ])
  // A second tap on the tab of the open sheet closes it.
  tap('.camera-tab[data-sheet=poses]')
  expect([isShown('#sheet-poses'), isShown('#action-panel')]).toEqual([false, false])
  expect(find('.controls').dataset.sheet).toBeUndefined()
})

it('sees with the eyes of an action, and goes back when it did so by itself', () => {
  mount({ maskName: '小满', peerName: '周屿' })
  // Needs the sheet to be shut, since a tap on the tab of an open one would close it.
  const pick = (id: string) => {
    tap('.camera-tab[data-sheet=poses]')
    tap(`[data-interaction-id=${id}]`)
  }
  pick('scene-eye-level-b')
  expect(find('#stage').dataset.view).toBe('selfie')
  expect(find('#stage-hint').textContent).toBe('第一人称 · 周屿的视角')
  expect(isShown('#sheet-poses')).toBe(false)
  pick('scene-hug-front')
  expect(find('#stage').dataset.view).toBe('orbit')
  // From here the selfie view is the user's own choice, so the next action must not switch back to
  // orbit as the one before did.
  tap('.view-switch [data-view=selfie]')
  pick('scene-kabedon')
  expect(find('#stage').dataset.view).toBe('selfie')

  // A refused pose keeps the sheet open, unlike an accepted one, so another can be picked at once.
  stage.refused.add('scene-koala')
  pick('scene-koala')
  expect(toast()).toBe('这个姿势现在放不下')
  expect(isShown('#sheet-poses')).toBe(true)
})

it('gives things to a free hand and takes them back', () => {
  mount()
  // The pose holds B's left hand, so the panel is expected to begin with the right one.
  stage.state.occupiedHands.B.left = 'phone'
  tap('.camera-tab[data-sheet=props]')
  expect(find('[data-prop-side=right]').getAttribute('aria-pressed')).toBe('true')
  tap('#prop-options [data-prop-id=bouquet]')
  expect(stage.state.userHandProps.B.right).toBe('bouquet')
  // The same prop tapped again empties the hand.
  tap('#prop-options [data-prop-id=bouquet]')
  expect(stage.state.userHandProps.B.right).toBeNull()
  tap('[data-prop-side=left]')
  expect(find('#prop-occupied-note').textContent).toBe('这只手拿着手机（姿势自带）')
  tap('#prop-options [data-prop-id=book]')
  expect(stage.state.userHandProps.B.left).toBeNull()
})

it('takes one shot at a time, and none once it is gone', async () => {
  const mounted = mount()
  tap('#shutter-button')
  tap('#shutter-button')
  await vi.advanceTimersByTimeAsync(100)
  expect(stage.calls.exportBlob).toHaveBeenCalledTimes(1)
  expect(isShown('#shot-preview')).toBe(true)

  stage.calls.exportBlob.mockRejectedValueOnce(new Error('lost'))
  vi.spyOn(console, 'error').mockImplementationOnce(() => undefined)
  tap('#shutter-button')
  await vi.advanceTimersByTimeAsync(100)
  expect(toast()).toBe('拍照失败，请重试')

  // The export does not start within the tap itself, so disposing at once still prevents it. The
  // count stays at 2: one for the double tap, one for the failed shot, none for this.
  tap('#shutter-button')
  mounted.dispose()
  await vi.advanceTimersByTimeAsync(100)
  expect(stage.calls.exportBlob).toHaveBeenCalledTimes(2)
})

it('goes back layer by layer, then asks', () => {
  const onBack = vi.fn()
  const { back } = mount({ onBack })
  tap('.camera-tab[data-sheet=people]')
  back()
  expect([isShown('#sheet-people'), isShown('#leave-confirm')]).toEqual([false, false])
  back()
  expect(isShown('#leave-confirm')).toBe(true)
  // With the question open, back only takes the question away; it does not count as a yes.
  back()
  expect(isShown('#leave-confirm')).toBe(false)
  back()
  tap('#leave-confirm-ok')
  expect(onBack).toHaveBeenCalledTimes(1)
})

it('leaves the newer composer its place', () => {
  const first = mount()
  mount()
  const hook = window.__coupleApp
  // `afterEach` disposes this mount a second time, which has to be harmless.
  first.dispose()
  expect(window.__coupleApp).toBe(hook)
  expect(() => mountCoupleSelfie(root, { qualityTier: 'best' })).toThrow('best')
})
