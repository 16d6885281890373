/*
 * Gathers one flat report of the stage from its looks, rig, people, legs, arms, props and posing.
 * `takeSnapshot` spreads the partial reports into one object, so a key that occurs twice takes its
 * value from the later one. Live three.js objects are read out into numbers, strings and flags
 * here, which lets a caller compare a snapshot with a later one. `StageSnapshot` is derived from
 * the return value, so a new field here also widens that type.
 */
import type { Figure } from '../engine/figures/figure'
import type { Both } from '../engine/figures/person'
import { minimumPairDistance } from '../engine/layout/pair-distance'
import { emptyHands } from '../engine/layout/pose-rig'
import { isDezazNight } from '../engine/look/stage-theme'
import { heldPhones } from './people/held-phone'
import { reportArms } from './reports/arm-report'
import { placeOf } from './reports/arm-world'
import { reportLegs } from './reports/leg-report'
import { reportRig } from './reports/rig-report'
import type { Stage } from './stage'
import type { PosingReport } from './stage-posing'

/** How the stage stands now: copies only, never what is still in use. */
export type StageSnapshot = ReturnType<typeof takeSnapshot>

/**
 * Stands in when the stage has no posing, so the snapshot has the same keys either way. It is
 * built once and shared, and the clone in `takeSnapshot` keeps callers from changing it.
 */
const NO_POSING: PosingReport = {
  userHandProps: emptyHands(),
  occupiedHands: emptyHands(),
  blockedHandProps: emptyHands(),
  userPropClips: [],
  activeHandle: null,
  activeDragType: null,
}

function reportLooks(stage: Stage) {
  const { settings, theme, visualHeights, materials, environment, controls } = stage
  // The controls move this vector in place, so its numbers are copied out.
  const { x, y, z } = controls.target
  // The settings hold the heights asked for, while the visual heights below are those shown now.
  // During an animation the two differ.
  return {
    ...settings,
    legacyTheme: theme === 'legacy',
    filmTheme: theme === 'film',
    dezazTheme: theme === 'dezaz',
    dezazNight: isDezazNight(),
    view: stage.view,
    visualHeightA: visualHeights.A,
    visualHeightB: visualHeights.B,
    renderedColorA: `#${materials.a.color.getHexString()}`,
    renderedColorB: `#${materials.b.color.getHexString()}`,
    heightAnimating: stage.heightAnimation !== null,
    colorAnimating: stage.colorAnimation !== null,
    viewTransitioning: stage.viewTransition !== null,
    heightLabelsVisible: stage.heightLabelsVisible,
    nameLabelsVisible: stage.nameLabelsVisible,
    heightLabelsAnimating: stage.labels.A.rolling || stage.labels.B.rolling,
    editMode: stage.editMode,
    sceneId: environment?.id ?? 'studio',
    sceneAnchorNames: [...(environment?.anchors.keys() ?? [])],
    sceneAnchorPositions: Object.fromEntries(
      [...(environment?.anchors ?? [])].map(([name, anchor]) => [name, placeOf(anchor)]),
    ),
    sceneColliderNames: environment?.colliders.map(({ id }) => id) ?? [],
    cameraTarget: { x, y, z },
  }
}

function reportPeople({ pose }: Stage) {
  const { personA, personB, heightA, heightB } = pose
  const both = <Value>(read: (figure: Figure) => Value): Both<Value> => ({
    A: read(personA),
    B: read(personB),
  })
  // Height is left out, so the distance below is measured on the floor: 0.3 apart in x and 0.4 in
  // z gives 0.5, even if one person is lifted.
  const positions = both((figure) => {
    const [x, , z] = placeOf(figure)
    return { x, z }
  })
  // `matrixValid` turns false as soon as a single matrix element is NaN or infinite, which shows a
  // solve that went wrong.
  return {
    personTransforms: both(({ position, rotation, scale, matrixWorld }) => ({
      position: position.toArray(),
      rotation: [rotation.x, rotation.y, rotation.z],
      scale: scale.x,
      matrixValid: matrixWorld.elements.every(Number.isFinite),
    })),
    personPositions: positions,
    bodyShape: both(({ userData: { preset } }) => ({
      shoulder: preset.shoulderScale,
      torsoWidth: preset.torsoWidth,
      torsoDepth: preset.torsoDepth,
      hipWidth: preset.hipWidth,
      legRadius: preset.legRadius,
    })),
    pairDistance: Math.hypot(positions.A.x - positions.B.x, positions.A.z - positions.B.z),
    minimumPairDistance: minimumPairDistance(heightA, heightB),
  }
}

export function takeSnapshot(stage: Stage) {
  const { pose, posing } = stage
  // `structuredClone` cuts the posing report off from live state. It throws on functions, so a
  // report has to stay plain data.
  return {
    ...reportLooks(stage),
    ...reportRig(pose.rig),
    ...reportPeople(stage),
    ...reportLegs(pose),
    ...reportArms(pose),
    phoneVisible: heldPhones(stage).some(({ visible }) => visible),
    visiblePropKeys: Object.entries(pose.propObjects).flatMap(([key, prop]) => (prop.visible ? key : [])),
    ...structuredClone(posing?.report() ?? NO_POSING),
  }
}
