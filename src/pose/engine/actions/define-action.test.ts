/*
 * Checks how an action is filled in, validated, frozen and composed. One table drives the
 * refusals: a row lays a faulty piece over the sound `BASE` and gives the exact message expected.
 * The helpers build otherwise sound targets, so that a row fails for the field it changes. The
 * later tests cover the order of the checks, duplicate ids, the defaults and the merging of what
 * `compose` returns.
 */
import { expect, it } from 'vitest'
import type { ActionFields } from './action-types'
import { composeAction } from './compose-action'
import { defineAction, defineActionList } from './define-action'
import { validateActionDefinition } from './validate-action'

/**
 * The four fields without a default; alone they make a sound action, as `define({})` shows.
 */
const BASE: ActionFields = { id: 'wave', label: '挥手', category: 'free', solver: 'scenario' }
const define = (fields: object) => defineAction({ ...BASE, ...fields })
/**
 * A sound torso target for A's left arm, on which `fields` is laid last: `arm({ owner: 'C' })`
 * spoils the owner and nothing else.
 */
const arm = (fields: object) => ({
  armTargets: [{ owner: 'A', side: 'left', kind: 'torso', person: 'B', point: [0, 0, 0], ...fields }],
})
const elbow = (fields: object) => ({
  armElbowTargets: [{ owner: 'A', side: 'left', point: [0, 0, 0], ...fields }],
})
/**
 * Has the fields of an arm target and of an elbow target, so one value serves both duplicate rows:
 * twice in one list, the second is refused as `bLeft`.
 */
const bLeft = { owner: 'B', side: 'left', kind: 'pair', point: [0, 1, 0] }
/**
 * Sound, so that the camera rows get past the direction check to the field they are about.
 */
const direction = [0, 0, 1]
/**
 * Required in `safety`, so the rows on its other fields have to bring it.
 */
const requireClear = false

// In the order in which they are checked.
it.each<[object, string]>([
  [{ version: '2' }, 'unsupported schema version'],
  [{ id: '' }, 'id is required'],
  [{ label: 3 }, 'wave label is required'],
  [{ solver: 'hand' }, 'wave has unknown solver'],
  [{ scene: 'moon' }, 'wave has unknown scene'],
  [{ armTargets: {} }, 'wave armTargets must be an array'],
  [{ placement: [] }, 'wave placement must be an object'],
  [{ placement: { C: {} } }, 'wave placement owner'],
  [{ placement: { A: 1 } }, 'wave placement A must be an object'],
  [{ placement: { B: { pitch: NaN } } }, 'wave placement B.pitch'],
  [{ supports: {} }, 'wave supports must be an array'],
  [{ supports: [{ person: 'C', kind: 'floor' }] }, 'wave support 0 person'],
  [{ supports: [{ person: 'A', kind: 'sky' }] }, 'wave support 0 kind'],
  [{ supports: [{ person: 'A', kind: 'scene', anchor: 'bed.head' }] }, 'wave support 0 scene anchor'],
  [{ legTargets: [] }, 'wave legTargets must be an object'],
  [{ legTargets: { C: {} } }, 'wave legTargets owner'],
  [{ legTargets: { A: null } }, 'wave legTargets A must be an object'],
  [{ legTargets: { A: { middle: null } } }, 'wave legTargets A side'],
  [{ legTargets: { A: { left: [0, 1] } } }, 'wave legTargets A.left is invalid'],
  [
    { legTargets: { A: { left: { point: [0, -0.4, 0.1], bend: 1 } } } },
    'wave legTargets A.left is invalid bend',
  ],
  [
    { legTargets: { A: { left: { point: [0, -0.4, 0.1], bend: [0, 0, 0] } } } },
    'wave legTargets A.left is invalid bend must not be zero',
  ],
  [{ handProps: 'phone' }, 'wave handProps must be an object'],
  [{ handProps: { C: {} } }, 'wave handProps owner'],
  [{ handProps: { A: 'phone' } }, 'wave handProps A must be an object'],
  [{ handProps: { A: { foot: null } } }, 'wave handProps A side'],
  [{ camera: [] }, 'wave camera must be an object'],
  [{ camera: {} }, 'wave camera.direction must have three numbers'],
  [{ camera: { direction, distanceScale: 0 } }, 'wave camera.distanceScale'],
  [{ camera: { direction, targetLift: '1' } }, 'wave camera.targetLift'],
  [{ camera: { direction, targetOffset: [1] } }, 'wave camera.targetOffset must have three numbers'],
  [{ collision: null }, 'wave collision must be an object'],
  [{ collision: { body: 'check', clearance: 0 } }, 'wave collision body mode'],
  [{ collision: { body: 'measure', clearance: -1 } }, 'wave collision clearance'],
  [{ manualOverlap: 1 }, 'wave manualOverlap must be a boolean'],
  [{ lookAtPhone: null }, 'wave lookAtPhone must be a boolean'],
  [{ armReachScale: 1 }, 'wave armReachScale must be an object'],
  [{ armReachScale: { C: 1 } }, 'wave armReachScale owner'],
  [{ armReachScale: { A: 1.6 } }, 'wave armReachScale A must be between 0.8 and 1.5'],
  [{ safety: true }, 'wave safety must be an object'],
  [{ safety: {} }, 'wave safety.requireClear'],
  [{ safety: { requireClear, tryHandAlternatives: 1 } }, 'wave safety.tryHandAlternatives'],
  [{ safety: { requireClear, yawOffsets: [] } }, 'wave safety.yawOffsets'],
  [{ safety: { requireClear, contactDepthOffsets: [NaN] } }, 'wave safety.contactDepthOffsets'],
  [{ handContact: {} }, 'wave handContact is no longer supported'],
  [{ accessories: [{}] }, 'wave accessories'],
  [{ compose: {} }, 'wave compose must be a function'],
  [{ eyeView: 'C' }, 'wave eyeView'],
  [arm({ owner: 'C' }), 'wave arm 0 owner'],
  [arm({ side: 'middle' }), 'wave arm 0 side'],
  [arm({ kind: 'foot' }), 'wave arm 0 target kind'],
  [{ armTargets: [bLeft, bLeft] }, 'wave duplicates arm bLeft'],
  [arm({ kind: 'scene', anchor: 'bed.center' }), 'wave arm 0 scene anchor'],
  [arm({ kind: 'scene', anchor: 'center', offset: [0] }), 'wave arm 0 offset must have three numbers'],
  [arm({ person: undefined }), 'wave arm 0 person'],
  [arm({ point: [0, 0] }), 'wave arm 0 point must have three numbers'],
  [elbow({ owner: 'C' }), 'wave elbow 0 owner'],
  [elbow({ side: 'middle' }), 'wave elbow 0 side'],
  [{ armElbowTargets: [bLeft, bLeft] }, 'wave duplicates elbow bLeft'],
  [elbow({ point: null }), 'wave elbow 0 point must have three numbers'],
])('refuses %j', (fields, detail) => {
  // An Error object makes `toThrow` compare the whole message, where a string would be content
  // with a part of it.
  expect(() => define(fields)).toThrow(new Error(`Invalid action definition: ${detail}`))
})

it('names the first fault only, in a list too', () => {
  // Both fields are wrong; the scene is checked before the eye view, so its fault is the one
  // thrown.
  expect(() => define({ scene: 'moon', eyeView: 'C' })).toThrow('has unknown scene')
  // Null has no version, so the first check already refuses it.
  expect(() => validateActionDefinition(null)).toThrow('unsupported schema version')
  const wave = define({})
  // Either entry passes alone; the second `wave` meets its own id in the set.
  expect(() => defineActionList([wave, wave])).toThrow('duplicate action id wave')
})

it('freezes the action, not what was given', () => {
  const point: [number, number, number] = [0, 1, 0]
  // The scene matters here: `bed.head` is refused under the default 'studio', as a row of the
  // table shows.
  const action = define({
    scene: 'bedroom',
    supports: [{ person: 'A', kind: 'scene', anchor: 'bed.head' }],
    armTargets: [{ ...bLeft, point }],
    armElbowTargets: [{ owner: 'B', side: 'left', point }],
  })
  expect(action).toMatchObject({ version: 2, camera: null, collision: { body: 'resolve', clearance: 0.01 } })
  // Looks one level down, since freezing the action alone would leave its targets open to change.
  expect(Object.isFrozen(action.armTargets[0])).toBe(true)
})

it('lays what the heights decide over the rest', () => {
  const action = define({
    placement: { A: { x: 1, z: 2 } },
    body: { B: { torsoPitch: 0.5, torsoRoll: 0.1 } },
    handProps: { A: { left: 'book' } },
    armTargets: [bLeft],
    compose: ({ hA }: { hA: number }) => ({
      body: { B: { torsoPitch: hA } },
      handProps: { A: { right: 'phone' } },
      armTargets: [],
    }),
  })
  // B's pitch 0.5 gives way to 1.65 while the roll 0.1 stays, and A holds the phone beside the
  // book, because people are merged field by field. The empty `armTargets` replaces the list with
  // `bLeft`: `??` falls back on null and undefined, not on an empty list.
  expect(composeAction(action, 1.65, 1.85)).toMatchObject({
    placement: { A: { x: 1, z: 2 } },
    body: { B: { torsoPitch: 1.65, torsoRoll: 0.1 } },
    handProps: { A: { left: 'book', right: 'phone' } },
    armTargets: [],
    lookAt: null,
  })
  const plain = define({})
  // Without `compose` the very same object comes back, not a copy, which `toBe` tells apart.
  expect(composeAction(plain, 1.65, 1.85)).toBe(plain)
})
