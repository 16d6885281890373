/*
 * Runs the real solver with lists of accessories and checks the objects that end up in the pose
 * group: which types appear, what is freed, and how large and where the parts are. Most
 * expectations are numbers worked out from the two heights, 165 and 185 cm. Several tests pick
 * meshes by index, so they depend on the order in which the builders add their parts.
 */
import { Box3, type BufferGeometry, type Mesh, type Object3D, Vector3 } from 'three'
import { describe, expect, it, vi } from 'vitest'
import { createFigureMaterials } from '../figures/figure-materials'
import { DEFAULT_POSE_SETTINGS } from '../figures/proportions'
import { disposeObjectTree } from '../figures/shared-resources'
import type { ActionAccessory } from '../layout/action-records'
import type { PoseState } from '../layout/pose-state'
import { createPoseState, solvePose } from '../solve/solve-pose'
import { buildBicycles } from './bicycle/bicycles'

const materials = createFigureMaterials(DEFAULT_POSE_SETTINGS)

/**
 * Solves a pair with these accessories. The heights differ on purpose: with equal ones a shirt cut
 * for the wearer would look the same as one cut for the partner.
 */
function dress(...accessories: ActionAccessory[]): PoseState {
  const state = createPoseState({ heightA: 165, heightB: 185 }, materials)
  state.rig.actionAccessories = accessories
  solvePose(state)
  // As the builders saw it.
  state.pair.rotation.y = 0
  // The solve left matrices for the turned pair, so they have to be computed anew before world
  // points are compared.
  state.pair.updateMatrixWorld(true)
  return state
}

const accessoryOf = ({ pose }: PoseState, type: string): Object3D =>
  pose.children.find(({ userData }) => userData.accessory === type)!

/**
 * Parents come before children and siblings in the order they were added, which the lookups by
 * index rely on.
 */
function meshesOf(root: Object3D): Mesh<BufferGeometry>[] {
  const meshes: Mesh<BufferGeometry>[] = []
  root.traverse((node) => {
    if ('isMesh' in node) meshes.push(node as Mesh<BufferGeometry>)
  })
  return meshes
}

/**
 * The size of the bare geometry, without the scale of the mesh or its parents. For parts in a
 * torso frame these are fractions of the height.
 */
const sizeOf = (mesh: Mesh): number[] => {
  mesh.geometry.computeBoundingBox()
  return mesh.geometry.boundingBox!.getSize(new Vector3()).toArray()
}
/**
 * The precise mode goes through the vertices; turned boxes of turned parts would come out too
 * large for the tolerances here.
 */
const boundsOf = (node: Object3D): Box3 => new Box3().setFromObject(node, true)
const expectNumbers = (found: number[], wanted: number[]) =>
  found.forEach((value, index) => expect(value).toBeCloseTo(wanted[index], 3))

describe('accessories', () => {
  it('leave out what has no builder, and free all they made but nothing of the figures', () => {
    const all = ['scarf', 'shirt', 'box', 'voiceArrow', 'heightMarks', 'blanket', 'schoolUniforms']
    const wedding = ['weddingDress', 'weddingVeil', 'weddingJacket']
    const types = [...all, ...wedding, 'bicycles']
    // 'toString' stands for a type without a builder that a plain object would still find. The
    // bikes are there so that the bicycles have something to build.
    const state = dress(...[...types, 'toString'].map((type) => ({ type, bikes: [{}] })))
    expect(state.pose.children.flatMap(({ userData }) => userData.accessory ?? [])).toEqual(types)

    const owned = vi.fn()
    const borrowed = vi.fn()
    const figures = [...meshesOf(state.personA), ...meshesOf(state.personB)].map(({ geometry }) => geometry)
    const legs = [state.personA, state.personB].flatMap(({ userData }) => userData.poseRig.legs)
    for (const geometry of figures) geometry.addEventListener('dispose', borrowed)
    // What this solve made: neither geometry of the figures, which overlays may borrow, nor
    // geometry marked as shared. Other meshes in the pose group count as well.
    const made = meshesOf(state.pose)
      .map(({ geometry }) => geometry)
      .filter((geometry) => !figures.includes(geometry) && !geometry.userData.shared)
    for (const geometry of new Set(made)) geometry.addEventListener('dispose', () => owned(geometry))
    // A second solve with an empty list has to clear away what the first one built, while the
    // figures live on.
    state.rig.actionAccessories = []
    solvePose(state)
    expect(new Set(owned.mock.calls.flat()).size).toBe(new Set(made).size)
    expect(borrowed).not.toHaveBeenCalled()
    // Freeing the whole tree does reach the figures, which also shows that the borrowed listener
    // works and its silence above means something.
    disposeObjectTree(state.pair)
    expect(borrowed.mock.calls.length).toBeGreaterThanOrEqual(legs.length)
  })

  it("cuts the shirt for the partner's height", () => {
    const state = dress({ type: 'shirt' })
    const [body, , , opening] = meshesOf(accessoryOf(state, 'shirt'))
    // 185 / 165 = 1.121, which turns 0.215, 0.41 and 0.112 into these three numbers.
    expectNumbers(sizeOf(body), [0.241, 0.46, 0.126])
    // 0.255 * 1.85 = 0.472. The straight distance equals the sleeve's length only because the arm
    // is stretched out here.
    expect(opening.position.distanceTo(state.armStates.aLeft!.shoulder)).toBeCloseTo(0.472, 3)
  })

  it('puts a box around bodies and props that stands on the floor', () => {
    const state = dress({ type: 'scarf' }, { type: 'box', margin: 0.02 })
    const box = boundsOf(accessoryOf(state, 'box'))
    // Children without an accessory mark, so the scarf is left out just as the box leaves it out.
    const arms = state.pose.children.filter(({ userData }) => !userData.accessory)
    const bodies = [state.personA, state.personB, ...arms].reduce(
      (bounds, node) => bounds.expandByObject(node),
      new Box3(),
    )
    // The margin shows at the top and the sides, but not below, where the box ends at the floor.
    expect(box.min.y).toBeCloseTo(0, 6)
    expect(box.max.y - bodies.max.y).toBeCloseTo(0.02, 3)
    expect(box.max.x - bodies.max.x).toBeCloseTo(0.02, 3)
  })

  it('lets B speak unless A is named', () => {
    for (const [speaker, from] of [
      [undefined, 'personB'],
      ['A', 'personA'],
    ] as const) {
      const state = dress({ type: 'voiceArrow', speaker })
      const [shaft] = meshesOf(accessoryOf(state, 'voiceArrow'))
      // The rod's own axis is y, so its lower end is where the arrow starts, 0.03 from the mouth.
      const start = shaft.localToWorld(new Vector3(0, -sizeOf(shaft)[1] / 2, 0))
      const mouth = state[from].userData.head.localToWorld(new Vector3(0, 0.062, 0.1))
      expect(start.distanceTo(mouth)).toBeCloseTo(0.03, 3)
    }
  })

  it('ends the bands of the jacket where they are cut', () => {
    const uniforms = accessoryOf(dress({ type: 'schoolUniforms' }), 'schoolUniforms')
    const jackets = meshesOf(uniforms).filter(
      ({ geometry }) => geometry.hasAttribute('color') && geometry.index,
    )
    const blueHeights = jackets.slice(0, 2).map(({ geometry }) => {
      const [points, colors] = [geometry.getAttribute('position'), geometry.getAttribute('color')]
      const blue = Array.from({ length: points.count }, (_, index) => index).filter(
        (i) => colors.getX(i) < 0.05,
      )
      // Turns a height measured from the middle into a share from bottom to top: 0 becomes 0.5,
      // and 0.1098 becomes 0.8.
      return blue.map((index) => points.getY(index) / 0.366 + 0.5)
    })
    expect(blueHeights[1]).toEqual([])
    // The lowest blue point of the upper half and the highest of the lower half mark the band
    // edges. Vertices have to lie right on the cut, or the colour would blend past it.
    expect(Math.min(...blueHeights[0].filter((height) => height > 0.5))).toBeCloseTo(0.8, 2)
    expect(Math.max(...blueHeights[0].filter((height) => height < 0.5))).toBeCloseTo(0.07, 2)
  })

  it('dresses the one who is named, down to the floor, however low they lie', () => {
    const state = dress({ type: 'weddingDress', wearer: 'B' }, { type: 'weddingVeil' })
    const skirt = accessoryOf(state, 'weddingDress').children[1]
    expect(skirt.position.x).toBeCloseTo(state.personB.position.x, 1)
    state.rig.manualBody.B.rootPitch = -Math.PI / 2
    // The solve builds the accessories again, so the skirt has to be looked up anew afterwards.
    solvePose(state)
    const low = boundsOf(accessoryOf(state, 'weddingDress').children[1])
    expect(low.max.y).toBeCloseTo(0.208, 3)
    expect(low.min.y).toBeGreaterThanOrEqual(0.003)
  })
})

it('turns the kickstands of bicycles away from the middle and stands them on the floor', () => {
  // The last bike names no place and is expected at x = 0.
  const bikes = [{ x: -0.62, z: -0.64 }, { x: 0.62 }, {}]
  const [left, right, middle] = buildBicycles({ options: { type: 'bicycles', bikes } }).children.map(
    (bike) => {
      const { x } = bike.position
      const { min, max } = boundsOf(bike)
      expect(min.y).toBeCloseTo(0, 3)
      return [x, min.x, max.x]
    },
  )
  expect([left[0], right[0], middle[0]]).toEqual([-0.62, 0.62, 0])
  // Without a list of bikes the result is an empty group, not null.
  expect(buildBicycles({ options: { type: 'bicycles' } }).children).toEqual([])
})
