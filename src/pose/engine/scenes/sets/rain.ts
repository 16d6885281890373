import {
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  Float32BufferAttribute,
  type Group,
  LineBasicMaterial,
  LineSegments,
  MathUtils,
  RingGeometry,
  Sphere,
  Vector3,
} from 'three'
import { seededRandom } from '../pieces/seeded-random'
import type { SceneBuilder, SceneUpdate } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addSceneMesh, castNoShadow } from '../scene-mesh'

export const RAIN_DROP_COUNT = 900
const STREAK_HEIGHT = 0.13
const SKY_HEIGHT = 2.6
/** A frame that came late doesn't make the rain jump. */
const LONGEST_STEP_S = 0.05
/** Two points of three numbers; the upper end comes first. */
const FLOATS_A_STREAK = 6
const UPPER_Y = 1
const LOWER_Y = 4

/** Rain all around the couple, which stays dry. */
export const buildRain: SceneBuilder = (root) => {
  const random = seededRandom(11)
  const ends = new Float32Array(RAIN_DROP_COUNT * FLOATS_A_STREAK)
  const speeds = new Float32Array(RAIN_DROP_COUNT)
  for (let drop = 0; drop < RAIN_DROP_COUNT; drop++) {
    const angle = 2 * Math.PI * random()
    const away = 0.62 + 1.5 * random()
    const y = SKY_HEIGHT * random()
    speeds[drop] = 3.2 + 1.6 * random()
    const x = away * Math.cos(angle)
    const z = away * Math.sin(angle)
    ends.set([x, y + STREAK_HEIGHT, z, x - 0.025, y, z], drop * FLOATS_A_STREAK)
  }

  const points = new BufferAttribute(ends, 3).setUsage(DynamicDrawUsage)
  const geometry = new BufferGeometry().setAttribute('position', points)
  geometry.boundingSphere = new Sphere(new Vector3(0, 1.3, 0), 3)
  // Dark enough to be seen before the bright sky of the day, bright enough for the night.
  const water = new LineBasicMaterial({
    color: 0x9fb6cd,
    transparent: true,
    opacity: 0.6,
    depthWrite: false,
    toneMapped: false,
  })
  const rain = new LineSegments(geometry, water)
  rain.name = 'rain'
  rain.frustumCulled = false
  rain.renderOrder = 6
  root.add(rain)

  addWetGround(root)
  return fall(points, ends, speeds)
}

/** Wettest in the middle; towards its rim the dry floor shows through. */
function addWetGround(root: Group): void {
  const radius = 1.5
  const ground = new RingGeometry(0, radius, 48, 8)
  const places = ground.getAttribute('position')
  const colors = Array.from({ length: places.count }, (_, index) => {
    const away = Math.hypot(places.getX(index), places.getY(index)) / radius
    return [1, 1, 1, 0.42 * (1 - MathUtils.smoothstep(away, 0.45, 1))]
  })
  ground.setAttribute('color', new Float32BufferAttribute(colors.flat(), 4))
  const wet = sceneMaterial(0xcfd6dc, 0.35, { vertexColors: true, transparent: true, depthWrite: false })
  const mesh = castNoShadow(addSceneMesh(root, ground, wet, [0, 0.002, 0], [-Math.PI / 2, 0, 0]))
  // Over the light on the floor, under the couple's shadow.
  mesh.renderOrder = -1.5
}

function fall(points: BufferAttribute, ends: Float32Array, speeds: Float32Array): SceneUpdate {
  let last: number | null = null
  return (now) => {
    const seconds = MathUtils.clamp((now - (last ?? now)) / 1_000, 0, LONGEST_STEP_S)
    last = now
    if (seconds === 0) return
    speeds.forEach((speed, drop) => {
      const start = drop * FLOATS_A_STREAK
      let y = ends[start + LOWER_Y] - speed * seconds
      if (y < 0) y += SKY_HEIGHT
      ends[start + LOWER_Y] = y
      ends[start + UPPER_Y] = y + STREAK_HEIGHT
    })
    points.needsUpdate = true
  }
}
