/*
 * Draws a scale to 2 m with a tick every 10 cm, and one horizontal bar per figure that spans the
 * pair. Heights are metres above y = 0, so a bar shows the figure's stored height even when the
 * figure bends.
 */
import { BoxGeometry, Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { addPart } from '../parts'
import type { AccessoryContext } from './accessory'
import { cachedStandardMaterial } from './cached-materials'

const BESIDE = 0.42
const BEHIND = 0.2
const TALLEST_TICK_CM = 200

/** A ruler behind the two, and a bar at each one's height. */
export function buildHeightMarks({ personA, personB }: AccessoryContext): Group {
  const marks = new Group()
  const [a, b] = [personA.position, personB.position]
  const left = Math.min(a.x, b.x) - BESIDE
  const right = Math.max(a.x, b.x) + BESIDE
  const z = Math.min(a.z, b.z) - BEHIND
  for (const [figure, color] of [
    [personA, '#7F97B0'],
    [personB, '#C08F9B'],
  ] as const) {
    const material = cachedStandardMaterial(color, { emissive: color, emissiveIntensity: 0.25 })
    // The bar is centred between left and right, which lie 0.42 beyond the outer figures.
    addPart(marks, new BoxGeometry(right - left, 0.006, 0.006), material, {
      at: [(left + right) / 2, figure.userData.height, z],
    })
  }
  castsShadow(
    addPart(marks, new BoxGeometry(0.05, 2.1, 0.02), cachedStandardMaterial('#F7F1E8'), {
      at: [left - 0.06, 1.05, z],
    }),
  )
  const ink = cachedStandardMaterial('#6B5D52')
  for (let cm = 10; cm <= TALLEST_TICK_CM; cm += 10) {
    // Long ticks at 50, 100, 150 and 200 cm cover the ruler's width. Short ones are shifted so
    // that both kinds end at the same right edge: left - 0.048 + 0.013 = left - 0.035. Their depth
    // of 0.024 lets them stand out from the ruler, which is 0.02 deep.
    const [width, x] = cm % 50 === 0 ? [0.05, left - 0.06] : [0.026, left - 0.048]
    addPart(marks, new BoxGeometry(width, 0.004, 0.024), ink, { at: [x, cm / 100, z] })
  }
  return marks
}
