/*
 * Settles the persons whom an action supports on the bed and reports what still collides.
 * `fitBedSupport` first moves each person vertically onto the mattress, then lifts or pushes them
 * together out of any collider, solving after each change so that the next measurement sees the
 * moved figures. It needs an already solved pose, since it measures the figures in world space.
 * The report carries the remaining collisions, the number of corrections and, with a mattress, the
 * gaps above it.
 */
import { Box3, Vector3 } from 'three'
import type { Figure } from '@/pose/engine/figures/figure'
import type { PersonId } from '@/pose/engine/figures/person'
import { bodyBox, collisionBox } from '@/pose/engine/layout/collision-box'
import type { PoseRig } from '@/pose/engine/layout/pose-rig'
import type { PoseState } from '@/pose/engine/layout/pose-state'
import type { SceneCollider } from '@/pose/engine/scenes/scene-environment'
import { solvePose } from '@/pose/engine/solve/solve-pose'
import { figureOf } from '../figure-of'

export interface BedCollision {
  readonly owner: PersonId
  readonly id: SceneCollider['id']
  readonly resolveAxis: SceneCollider['resolveAxis']
  readonly bounds: Box3
}

export interface SceneCollisionReport {
  readonly safe: boolean
  readonly collisions: readonly BedCollision[]
  readonly corrections: number
  /** From the mattress to the torso, in metres. */
  readonly supportGaps?: Partial<Record<PersonId, number>>
  readonly partSupportGaps?: Partial<Record<PersonId, { torso: number; head: number }>>
}

/**
 * three counts boxes that merely touch as intersecting, so a body has to stop a little before the
 * surface.
 */
const CLEARANCE = 0.01
const MAX_PASSES = 4
const SHOULDER_RADIUS = 0.0225

const clearanceOf = ({ clearance = CLEARANCE }: SceneCollider): number => clearance
const isMattress = ({ id }: SceneCollider): boolean => id === 'bed.mattress'
export const findMattress = (colliders: readonly SceneCollider[]) => colliders.find(isMattress)
/** Where a body lies on it. */
export const mattressTop = (mattress: SceneCollider): number => mattress.box.max.y + clearanceOf(mattress)

export function personsOnBed({ actionSupports }: Pick<PoseRig, 'actionSupports'>): PersonId[] {
  const persons = actionSupports.flatMap((support) =>
    support.kind === 'scene' && support.anchor === 'bed.center' ? [support.person] : [],
  )
  // Someone with several supports on the bed is listed once; otherwise they would be moved more
  // than once.
  return [...new Set(persons)]
}

/** Lays who rests on the bed down on its mattress and out of its headboard. */
export function fitBedSupport(state: PoseState, colliders: readonly SceneCollider[]): SceneCollisionReport {
  const { rig } = state
  const persons = personsOnBed(rig)
  // With nobody on the bed or nothing to hit there is nothing to do, and no gaps are reported.
  if (persons.length === 0 || colliders.length === 0) return { safe: true, collisions: [], corrections: 0 }
  const mattress = findMattress(colliders)
  let corrections = 0

  if (mattress) {
    for (const person of persons) {
      // With the mattress surface at 0.61 including its clearance and the lowest point at 0.65,
      // the gap is 0.04 and the person comes down by that much. A negative gap raises them.
      const gap = lowestPoint(figureOf(state, person)) - mattressTop(mattress)
      if (Math.abs(gap) <= 0.0001) continue
      rig.manualBody[person].liftY -= gap
      corrections++
    }
    if (corrections > 0) solvePose(state)
  }

  const findCollisions = (): BedCollision[] =>
    persons.flatMap((owner) =>
      colliders.flatMap((collider) => {
        const figure = figureOf(state, owner)
        // On the mattress just the torso counts, so limbs may sink in; other colliders are tested
        // against the body box.
        const bounds = isMattress(collider) ? collisionBox(figure, ['torso']) : bodyBox(figure)
        const { id, resolveAxis, box } = collider
        return bounds.intersectsBox(box) ? [{ owner, id, resolveAxis, bounds }] : []
      }),
    )

  // Moving out of one collider can lead into another, so this repeats, but at most four times.
  for (let pass = 0; pass < MAX_PASSES; pass++) {
    let lift = 0
    let push = 0
    for (const { owner, id } of findCollisions()) {
      const collider = colliders.find((one) => one.id === id)!
      const figure = figureOf(state, owner)
      const body = isMattress(collider) ? restingBox(figure) : collisionBox(figure)
      if (collider.resolveAxis === 'y') {
        // The largest need wins, so one move clears every collider that was hit along this axis.
        // Any axis but `y` pushes towards positive z.
        lift = Math.max(lift, collider.box.max.y + clearanceOf(collider) - body.min.y)
      } else push = Math.max(push, collider.box.max.z + clearanceOf(collider) - body.min.z)
    }
    if (lift <= 0 && push <= 0) break
    // All of them move alike, which keeps their arrangement to each other.
    for (const person of persons) {
      rig.manualBody[person].liftY += lift
      rig.offsets[person].z += push
    }
    // Counts moves and not distance: a pass that both lifts and pushes adds 2.
    corrections += Number(lift > 0) + Number(push > 0)
    solvePose(state)
  }

  // Looked up again, because the last pass has moved the figures since they were last tested.
  const collisions = findCollisions()
  const report = { safe: collisions.length === 0, collisions, corrections }
  if (!mattress) return report
  // Measured from the bare mattress without its clearance, so a torso resting at the default
  // clearance shows 0.01.
  const above = (part: 'torso' | 'head') => (person: PersonId) =>
    collisionBox(figureOf(state, person), [part]).min.y - mattress.box.max.y
  const torso = above('torso')
  const head = above('head')
  return {
    ...report,
    supportGaps: Object.fromEntries(persons.map((person) => [person, torso(person)])),
    partSupportGaps: Object.fromEntries(
      persons.map((person) => [person, { torso: torso(person), head: head(person) }]),
    ),
  }
}

const restingBox = (figure: Figure): Box3 => {
  const box = collisionBox(figure, ['torso'])
  // Just the lower edge takes the head into account; the other sides remain those of the torso.
  box.min.y = Math.min(box.min.y, headBottom(figure))
  return box
}

/**
 * Shared scratch vector: read a coordinate at once, as the next call overwrites it.
 */
const point = new Vector3()

/**
 * A height of 1.7 and a head scale of 1 put the underside 0.1564 below the anchor.
 */
const headBottom = ({ userData: { headAnchor, height, preset } }: Figure): number =>
  headAnchor.getWorldPosition(point).y - 0.092 * height * preset.headScaleY

function lowestPoint(figure: Figure): number {
  const { height, poseRig } = figure.userData
  const shoulders = Object.values(poseRig.shoulderAnchors).map(
    (anchor) => anchor.getWorldPosition(point).y - SHOULDER_RADIUS * height,
  )
  // Shoulders can reach lower than torso and head, so they count too, with a radius that grows
  // with the height.
  return Math.min(restingBox(figure).min.y, ...shoulders)
}
