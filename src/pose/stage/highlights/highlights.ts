/*
 * Marks a person with a floor ring and a body glow, and a hand with a small light. The setters
 * only note who is meant; placeHighlights then reads that each frame and moves, scales and shows
 * the objects. They are created on first use and only in the dezaz theme, so elsewhere
 * stage.highlights stays null and the calls do nothing.
 */
import {
  type BufferGeometry,
  CircleGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  RingGeometry,
  SphereGeometry,
  Vector3,
  DoubleSide,
} from 'three'
import { limbKey, type PersonId, type Side } from '../../engine/figures/person'
import { collisionBox } from '../../engine/layout/collision-box'
import { viewCamera } from '../cameras/active-camera'
import type { Stage } from '../stage'
import { PersonGlow } from './person-glow'

const COLOR = 0xf0d070
/**
 * Halfway between the ring's inner 0.124 and outer 0.152, so a scale worked out from it puts the
 * middle of the band at the wanted radius.
 */
const RING_RADIUS = 0.138

export interface Highlights {
  readonly ring: Group
  readonly marker: Group
  readonly glow: PersonGlow
  person: PersonId | null
  hand: { readonly owner: PersonId; readonly side: Side } | null
}

/**
 * The given look is spread last and can override the shared values. Depth isn't written, so these
 * lights don't hide what is drawn after them.
 */
function light(geometry: BufferGeometry, renderOrder: number, look: MeshBasicMaterialParameters): Mesh {
  const material = new MeshBasicMaterial({
    color: COLOR,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    ...look,
  })
  const mesh = new Mesh(geometry, material)
  mesh.renderOrder = renderOrder
  return mesh
}

function named(name: string, ...parts: Mesh[]): Group {
  const group = new Group()
  group.name = name
  group.visible = false
  group.add(...parts)
  return group
}

function createHighlights({ scene }: Stage): Highlights {
  const ring = named(
    'person-ring',
    light(new CircleGeometry(0.124, 64), 7, { opacity: 0.12, side: DoubleSide }),
    light(new RingGeometry(0.124, 0.152, 64), 8, { opacity: 0.48, side: DoubleSide }),
  )
  // The discs are turned and not the group, so the group's x and z scale stays in the plane of the
  // floor.
  for (const part of ring.children) part.rotation.x = -Math.PI / 2
  const marker = named(
    'hand-marker',
    light(new SphereGeometry(0.078, 16, 12), 19, { opacity: 0.45 }),
    light(new SphereGeometry(0.042, 16, 12), 20, { opacity: 1 }),
  )
  const glow = new PersonGlow()
  scene.add(ring, marker, glow.group)
  return { ring, marker, glow, person: null, hand: null }
}

/** Made when first used, and only where the looks have them. */
function ensureHighlights(stage: Stage): Highlights | null {
  if (stage.theme === 'dezaz') stage.highlights ??= createHighlights(stage)
  return stage.highlights
}

/** A ring on the floor and a glow along the body; null takes them away. */
export function setPersonHighlight(stage: Stage, person: PersonId | null): void {
  const highlights = ensureHighlights(stage)
  if (highlights) highlights.person = person && (person === 'B' ? 'B' : 'A')
}

/** A light at one hand; null takes it away. */
export function setHandMarker(stage: Stage, owner: PersonId | null, side?: Side | null): void {
  const highlights = ensureHighlights(stage)
  if (!highlights) return
  // An owner without a side counts as no hand and clears the marker.
  const isGiven = owner && side
  highlights.hand = isGiven
    ? { owner: owner === 'B' ? 'B' : 'A', side: side === 'right' ? 'right' : 'left' }
    : null
}

export function clearHighlights(stage: Stage): void {
  if (stage.highlights) stage.highlights.person = stage.highlights.hand = null
}

/** Each frame: they follow whoever they belong to. */
export function placeHighlights(stage: Stage): void {
  const { highlights, pose } = stage
  if (!highlights) return
  const { ring, marker, glow, person, hand } = highlights
  const figure = person && (person === 'A' ? pose.personA : pose.personB)
  ring.visible = figure !== null
  glow.follow(figure)
  if (figure) {
    const box = collisionBox(figure)
    const size = box.getSize(new Vector3())
    // The wanted radius is 0.62 of the wider floor side, which counts as at least 0.22. A box of
    // 0.5 by 0.3 gives 0.31, so the scale is 0.31 / 0.138, about 2.25.
    const scale = (Math.max(size.x, size.z, 0.22) * 0.62) / RING_RADIUS
    // getCenter writes straight into the ring's position; the height is then replaced to keep the
    // ring just above the floor.
    box.getCenter(ring.position).setY(0.014)
    ring.scale.set(scale, 1, scale)
  }
  const held = hand && pose.armStates[limbKey(hand.owner, hand.side)]?.hand
  marker.visible = Boolean(held)
  if (held) {
    held.getWorldPosition(marker.position)
    // Shifts the marker 3 centimetres from the hand towards the camera in use, so the hand covers
    // less of it.
    const towardsCamera = viewCamera(stage).position.clone().sub(marker.position).setLength(0.03)
    marker.position.add(towardsCamera)
  }
}

/** Pictures to keep are taken without them. */
export function hideHighlights({ highlights }: Stage): void {
  // Changes the visibility only; the next placeHighlights shows again whatever is still set.
  if (highlights) highlights.ring.visible = highlights.marker.visible = highlights.glow.group.visible = false
}

export function disposeHighlights({ highlights }: Stage): void {
  if (!highlights) return
  // Ring and marker own their geometries and materials. The glow is left to its own dispose,
  // because its geometries belong to the figure.
  for (const mesh of [...highlights.ring.children, ...highlights.marker.children] as Mesh[]) {
    mesh.geometry.dispose()
    ;(mesh.material as MeshBasicMaterial).dispose()
  }
  highlights.glow.dispose()
}
