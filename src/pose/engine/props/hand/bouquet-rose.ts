/*
 * Forms a rose from flattened balls, with each measure a fraction of the given size, so the flower
 * scales as a whole.
 */
import { Group } from 'three'
import { addBall, propMaterial } from '../parts'

const SATIN = { metalness: 0.04 }

/** Two rings of petals around a bud. */
export function buildBouquetRose(size: number, color: string, centre = color): Group {
  const rose = new Group()
  const petals = propMaterial(color, 0.55, SATIN)
  addBall(rose, 0.48 * size, [10, 8], propMaterial(centre, 0.58, SATIN), { scale: [1, 0.7, 1] })
  const ring = (count: number, petal: number, radius: number, height: number, start: number) => {
    for (let index = 0; index < count; index++) {
      const angle = (2 * Math.PI * index) / count + start
      addBall(rose, petal * size, [8, 6], petals, {
        at: [Math.cos(angle) * radius * size, height * size, Math.sin(angle) * radius * size],
        turn: [0.45, angle, 0],
        scale: [1.2, 0.28, 0.85],
      })
    }
  }
  // The outer ring has more petals, sits lower and starts 0.2 radians further round, so its petals
  // don't line up with the inner ones.
  ring(6, 0.5, 0.36, -0.04, 0)
  ring(8, 0.46, 0.52, -0.1, 0.2)
  return rose
}
