/** Everything is drawn in a square of 48 around its middle. */
const MIDDLE = 24

type Point = readonly [x: number, y: number]

/**
 * Sets one corner per radius at equal angles, clockwise from the top. Of ten radii each stands 36°
 * after the one before; a first radius of 22 lands at 24, 2.
 */
function rim(radii: readonly number[]): Point[] {
  return radii.map((radius, index) => {
    const angle = (2 * Math.PI * index) / radii.length
    return [MIDDLE + radius * Math.sin(angle), MIDDLE - radius * Math.cos(angle)]
  })
}

const at = ([x, y]: Point) => `${x.toFixed(1)} ${y.toFixed(1)}`
const between = (a: Point, b: Point): Point => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2]
/**
 * `repeated(12, 22, 19.5)` gives 24 radii, high and low by turns, so 15° apart on the rim.
 */
const repeated = (times: number, ...radii: number[]) => Array.from({ length: times }, () => radii).flat()

/** Corners left as they are. */
const jagged = (...radii: number[]) => `M${rim(radii).map(at).join('L')}z`

/** Flows past its corners. */
function smooth(...radii: number[]): string {
  const points = rim(radii)
  const next = (index: number) => points[(index + 1) % points.length]!
  // The path begins halfway between the last corner and the first. Each corner only pulls a
  // quadratic curve that ends halfway to the next one, where both curves run along the same edge
  // and meet without a kink. `next` wraps round, so the last curve ends at the start. At least one
  // radius is needed.
  const start = between(points.at(-1)!, points[0]!)
  return `M${at(start)}${points.map((point, index) => `Q${at(point)} ${at(between(point, next(index)))}`).join('')}z`
}

const BLOB = smooth(22, 20.5, 23, 21, 22.5, 20, 22.5, 21.5, 23, 20.5)
const SHARP_RIM = jagged(...repeated(12, 22, 19.5))
/**
 * The largest radius, 23, keeps the corners between 1 and 47 in the square.
 */
const WAVY_DISC = smooth(...repeated(12, 23, 19.5))

export const PLAIN_OUTLINE = BLOB

/** The shape of the wax, by the letter's skin. */
export const SEAL_OUTLINES: Readonly<Record<string, string>> = {
  normal_blue: 'M24 4.5c12 0 21 8.5 21 19.5S36 43.5 24 43.5 3 35 3 24 12 4.5 24 4.5z',
  normal_kraft: SHARP_RIM,
  romantic_blush: WAVY_DISC,
  romantic_wisteria: smooth(...repeated(8, 22, 21)),
  romantic_apricot: WAVY_DISC,
  romantic_noir_ribbon: WAVY_DISC,
  rival_steel: smooth(22, 21, 22.5, 20.5, 21.5, 22.5, 21),
  hostile_ember: SHARP_RIM,
  festival_midautumn: 'M24 3a21 21 0 1 1 0 42 21 21 0 1 1 0-42z',
}

/**
 * The circle is two half arcs, since an arc that ends where it starts draws nothing. The second
 * curve is the first turned by 180° about the middle.
 */
export const PLAIN_EMBLEM = 'M24 20a4 4 0 1 1 0 8 4 4 0 1 1 0-8M15 27q1-9 9-11M33 21q-1 9-9 11'
export const CRACKS = 'M16 15l6 7-3 5 7 8M22 22l9-7M26 28l7 1M19 27l-5 4'

/** What is pressed into the wax. */
export const SEAL_EMBLEMS: Readonly<Record<string, string>> = {
  normal_blue: 'M14 21q5-4 10 0t10 0M14 27q5-4 10 0t10 0M24 14v20',
  normal_kraft: 'M24 25q2-2 3 0t-3 4-6-3 4-9 9 4-2 11M27 24l8-11M32 13l3 0 0 3',
  normal_deep_pine: 'M15 28q9-20 18 0zM16 31.5h16M19 34.5h10',
  romantic_blush: 'M24 33C12 25 15 15 20.5 16q2.5.5 3.5 3.5 1-3 3.5-3.5C33 15 36 25 24 33z',
  romantic_wisteria:
    'M24 14q-3 8 1 20M20 18a2.2 2.2 0 1 0 .1 0M28 22a2.2 2.2 0 1 0 .1 0M21 26a2.2 2.2 0 1 0 .1 0',
  romantic_apricot: 'M24 21q-4-6 0-8 4 2 0 8 5-4 8 0-1 4-8 3 6 3 3 7-4 0-5-7 0 7-4 7-3-4 3-7-7 1-8-3 3-4 8 0',
  romantic_noir_ribbon: 'M24 22l-9-5v10zM24 22l9-5v10zM24 22l-4 12M24 23q8 3 5 10-5-2-5-10',
  rival_steel: 'M24 14l9 3v7q0 7-9 11-9-4-9-11v-7zM19 19l10 10M29 19L19 29',
  festival_midautumn: 'M28 14a10.5 10.5 0 1 0 5 16 9 9 0 0 1-5-16z',
}

/** Skins without an emblem of their own. */
export const PLAIN_SKINS: readonly string[] = [
  'normal_cotton',
  'relationship_cream_glass',
  'relationship_dezaz_pop',
  'relationship_aurora_foil',
]
