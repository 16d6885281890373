/*
 * Checks the built scene sets from outside: their anchors and colliders, what is merged or frozen,
 * how materials are shared, how rain moves and what disposal frees. Most tests go through
 * `buildSceneEnvironment` and so see the finished set. Where single pieces must be counted, the
 * builder is run directly, because merging would have joined them.
 */
import { Group, Mesh, MeshStandardMaterial, Object3D, Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import { buildSceneEnvironment, disposeSceneEnvironment } from './build-scene'
import { mergeStaticMeshes } from './merge-static-meshes'
import { SCENE_BUILDERS } from './scene-builders'
import { SCENE_IDS, type SceneId } from './scene-ids'
import { sceneMaterial, withMaterialPool } from './scene-materials'
import { addBox } from './scene-mesh'

const isMesh = (node: Object3D): node is Mesh => node instanceof Mesh

function meshesOf(root: Object3D): Mesh[] {
  const meshes: Mesh[] = []
  root.traverse((node) => {
    if (isMesh(node)) meshes.push(node)
  })
  return meshes
}

/** The set as its builder made it, before anything was merged. */
function piecesOf(id: SceneId, name: string): Mesh[] {
  const root = new Group()
  // The pool is needed here as well, so that equal materials are one object, as in a real build.
  withMaterialPool(() => SCENE_BUILDERS[id]?.(root, new Map(), []))
  return meshesOf(root).filter((mesh) => mesh.name === name)
}

const allPoints = (id: SceneId): number[] =>
  meshesOf(buildSceneEnvironment(id).group).flatMap((mesh) => [
    ...mesh.geometry.getAttribute('position').array,
  ])

test.each(SCENE_IDS)('%s gives its anchors and holds still', (id) => {
  const { group, anchors, colliders, update } = buildSceneEnvironment(id)
  const bed = anchors.get('bed.center')
  // A set with a bed is held to `bed.center`; one without must have `center` at height 1, and
  // fails if that is missing.
  expect(bed ? bed.position.toArray() : anchors.get('center')?.position.toArray()).toEqual(
    bed ? [0, 0.46, 0] : [0, 1, 0],
  )
  expect(colliders.map((collider) => [collider.id, collider.box.max.y])).toEqual(
    bed
      ? [
          ['bed.mattress', 0.45],
          ['bed.headboard', 0.99],
        ]
      : [],
  )
  expect([...anchors.values()].every((anchor) => anchor.parent === group)).toBe(true)
  // Rain is the one set that moves by itself.
  expect(update !== null).toBe(id === 'rain')
  // Meshes must have their matrices frozen, except those marked as lamps, which keep updating.
  for (const mesh of meshesOf(group)) expect(mesh.matrixAutoUpdate).toBe(Boolean(mesh.userData.dezazLamp))
})

test('an unknown set is empty', () => {
  const { id, group, anchors } = buildSceneEnvironment('moon')
  expect([id, group.children, anchors.size]).toEqual(['moon', [], 0])
})

test('meshes of one colour become one, in place; a single one stays itself', () => {
  const root = new Group()
  const shifted = new Group()
  // Puts the second brick at x 2 through its parent, so merging has to count in the whole chain of
  // transforms.
  shifted.position.x = 2
  const [red, blue] = [new MeshStandardMaterial(), new MeshStandardMaterial()]
  addBox(root, [1, 1, 1], red, [0, 0, 0]).name = 'brick'
  root.add(shifted)
  const freed = vi.fn<() => void>()
  addBox(shifted, [1, 1, 1], red, [0, 5, 0]).geometry.addEventListener('dispose', freed)
  addBox(root, [1, 1, 1], blue, [0, 0, 0]).name = 'alone'
  // Shares the red material, yet the mark must keep it out of the merge.
  const lamp = addBox(root, [1, 1, 1], red, [0, 0, 0])
  lamp.userData.dezazLamp = 'glow'
  mergeStaticMeshes(root)
  // What is left alone keeps its order; the merged mesh comes last and is named after its first
  // piece.
  expect(meshesOf(root).map((mesh) => mesh.name)).toEqual(['alone', '', 'brick-merged'])
  const merged = meshesOf(root)[2].geometry
  merged.computeBoundingBox()
  // The second brick is centred at (2, 5, 0) and half a unit reaches beyond it: 2.5, 5.5, 0.5.
  expect(merged.boundingBox?.max).toEqual(new Vector3(2.5, 5.5, 0.5))
  expect(freed).toHaveBeenCalledOnce()
})

test('the plain bed stays in its three pieces; with a chair it is merged', () => {
  // 'bedroom' is frozen instead of merged, so its pieces can still be counted.
  expect(meshesOf(buildSceneEnvironment('bedroom').group)).toHaveLength(3)
  expect(meshesOf(buildSceneEnvironment('bedside').group).some((mesh) => mesh.name === 'merged-merged')).toBe(
    true,
  )
})

test('materials are shared only within one build', () => {
  const make = () => [
    sceneMaterial(0xffffff, 0.5, { metalness: 1 }),
    sceneMaterial(0xffffff, 0.5, { metalness: 1 }),
  ]
  const [first, second] = withMaterialPool(make)
  expect(first).toBe(second)
  // Outside a pool each call makes a new material, so these two differ from each other and from
  // the first.
  const [third, fourth] = make()
  expect(new Set([first, third, fourth]).size).toBe(3)
})

test('the sets look the same each time, and have all their pieces', () => {
  // Two separate builds must match point for point, which a layout with unseeded chance would
  // fail.
  for (const id of ['counter', 'bookshelf'] as const) expect(allPoints(id)).toEqual(allPoints(id))
  expect(piecesOf('booth', 'bulb')).toHaveLength(32)
  const hearts = piecesOf('booth', 'heart')
  // Compares by identity: every third heart, from the first on, has the very same material.
  const dark = hearts.flatMap((heart, index) => (heart.material === hearts[0].material ? [index] : []))
  expect([hearts.length, dark]).toEqual([16, [0, 3, 6, 9, 12, 15]])
  // Four octaves, with 7 white and 5 black keys in each.
  expect([piecesOf('piano', 'white-key').length, piecesOf('piano', 'black-key').length]).toEqual([28, 20])
})

test('rain falls by time, starts again above, and forgives a late frame', () => {
  const { group, update } = buildSceneEnvironment('rain')
  // Copied out, because the update may write into the same array and a kept reference would then
  // equal itself.
  const streaks = () => [...(group.getObjectByName('rain') as Mesh).geometry.getAttribute('position').array]
  const start = streaks()
  expect(group.getObjectByName('rain')?.matrixAutoUpdate).toBe(true)
  // The first call merely sets the clock; the same time again or an earlier one moves nothing.
  for (const time of [5_000, 5_000, 4_000]) update?.(time)
  expect(streaks()).toEqual(start)
  // The clock last stood at 4000, so 1000 have passed, yet the bounds below allow a fall of just
  // 0.05 times the speed.
  update?.(5_000)
  const later = streaks()
  let restarted = 0
  // Six numbers make a streak, two points of x, y and z; `at + 4` is the height of the lower one.
  for (let at = 0; at < start.length; at += 6) {
    const fallen = start[at + 4] - later[at + 4]
    if (fallen < 0) restarted++
    // A streak that fell 0.2 and was lifted by 2.6 shows -2.4; adding 2.6 gives the 0.2 back.
    const distance = fallen < 0 ? fallen + 2.6 : fallen
    expect(distance).toBeGreaterThan(3.19 * 0.05)
    expect(distance).toBeLessThan(4.81 * 0.05)
    expect(later[at + 1] - later[at + 4]).toBeCloseTo(0.13)
  }
  expect(restarted).toBeGreaterThan(0)
})

test('a set that goes frees all it holds, and may go twice', () => {
  const environment = buildSceneEnvironment('bedroomFine')
  const stage = new Group().add(environment.group)
  const freed = vi.fn<() => void>()
  const meshes = meshesOf(environment.group)
  for (const { geometry } of meshes) geometry.addEventListener('dispose', freed)
  disposeSceneEnvironment(environment)
  // A listener is registered once per geometry, so the counts match only if no two meshes share
  // one.
  expect([stage.children, freed.mock.calls.length]).toEqual([[], meshes.length])
  // Passes by not throwing, as does the call with null.
  disposeSceneEnvironment(environment)
  disposeSceneEnvironment(null)
})
