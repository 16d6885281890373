/*
 * Builds a sleeve around a posed arm as a tube along a smooth curve, with a ball at the shoulder,
 * a band at the wrist and, if asked for, stripes. `sleeveCurve` turns the joints into the curve,
 * which the tube, band and stripes then all sample, so they bend together. Colours are written per
 * vertex along the tube, while the ball and band have plain materials that match its two ends.
 */
import {
  type BufferGeometry,
  CatmullRomCurve3,
  Color,
  type ColorRepresentation,
  type Curve,
  CylinderGeometry,
  Float32BufferAttribute,
  Group,
  type Material,
  Mesh,
  TubeGeometry,
  Vector3,
} from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { ArmState } from '../../layout/arm-state'
import { cachedStandardMaterial } from '../accessories/cached-materials'
import { addBall, addPart, thinTube } from '../parts'
import { colouredCloth } from './jacket-torso'

export interface SleeveCut {
  readonly cloth: ColorRepresentation
  readonly cuff?: ColorRepresentation
  readonly upper?: ColorRepresentation
  /** Fractions of the length where the upper colour ends and the cuff begins. */
  readonly upperUntil?: number
  readonly cuffFrom?: number
  /**
   * Factor on the arm's upper radius. The tube keeps that width down to the wrist.
   */
  readonly radiusScale?: number
  readonly stripes?: { readonly material: Material; readonly towards: Vector3 }
}

const UP = new Vector3(0, 1, 0)
const SIDES = 12
/** An arm's tube is this much thinner than the ball of its shoulder. */
const UPPER_ARM = 0.92

/** From inside the shoulder over the elbow to the wrist. */
export function sleeveCurve({ shoulder, elbow, wrist, upperRadius }: ArmState): CatmullRomCurve3 {
  // The shoulder ball's radius, worked back from the arm's tube: 0.046 / 0.92 = 0.05.
  const radius = upperRadius / UPPER_ARM
  const start = shoulder.clone()
  // Moves the start towards x 0, whichever side the shoulder is on, by 0.0225 for a radius of
  // 0.05. It works on a clone, so the arm's own shoulder stays put.
  start.x -= Math.sign(shoulder.x) * 0.45 * radius
  start.y += 0.15 * radius
  // The centripetal form doesn't loop or overshoot when the elbow is sharply bent or the two
  // halves differ in length.
  return new CatmullRomCurve3([start, elbow.clone(), wrist.clone()], false, 'centripetal')
}

export function buildSleeve(arm: ArmState, cut: SleeveCut): Group {
  const sleeve = new Group()
  // With elbow and shoulder less than 0.0001 apart the arm has no usable direction, so the caller
  // gets an empty group.
  if (arm.elbow.distanceToSquared(arm.shoulder) < 1e-8) return sleeve
  const { cloth, cuff = cloth, upper = cloth, upperUntil = 0.3, cuffFrom = 0.88, radiusScale = 1.18 } = cut
  const curve = sleeveCurve(arm)
  const radius = arm.upperRadius * radiusScale
  const [clothColor, upperColor, cuffColor] = [cloth, upper, cuff].map((color) => new Color(color))
  // `along` is a fraction of the tube, which itself ends at 0.94 of the curve. Blending starts
  // from a clone, because `lerp` would otherwise change the cloth colour for later rings.
  const colorAt = (along: number): Color => {
    if (along < upperUntil) return clothColor.clone().lerp(upperColor, blend(upperUntil - along))
    if (along > cuffFrom) return clothColor.clone().lerp(cuffColor, blend(along - cuffFrom))
    return clothColor
  }
  sleeve.add(tubeWithColourRamp(curve, 0, 0.94, radius, colorAt, 20))
  const shoulderCloth = cachedStandardMaterial(String(upper), { roughness: 0.68, metalness: 0.04 })
  // Takes the upper colour even when `upperUntil` is 0.
  const shoulder = castsShadow(addBall(sleeve, 1.04 * radius, [14, SIDES], shoulderCloth))
  shoulder.position.copy(arm.shoulder)
  const cuffCloth = cachedStandardMaterial(String(cuff), { roughness: 0.66, metalness: 0.04 })
  const band = addPart(sleeve, new CylinderGeometry(1.05 * radius, 1.02 * radius, 0.022, 14), cuffCloth)
  // At 0.93 the band sits over the open end of the tube, and the turn below lines up its axis with
  // the arm there.
  castsShadow(band).position.copy(curve.getPoint(0.93))
  band.quaternion.setFromUnitVectors(UP, curve.getTangent(0.93))
  if (cut.stripes) sleeve.add(...buildStripes(curve, radius, cut.stripes))
  return sleeve
}

/**
 * Starts at 0.35 on the line and is full 0.0325 beyond it. With 20 sections and a cuff from 0.88,
 * the ring at 0.90 gets 0.75 and the one at 0.95 gets 1.
 */
const blend = (beyond: number): number => Math.min(1, beyond / 0.05 + 0.35)

/** A tube along part of a curve whose colour changes on the way. */
export function tubeWithColourRamp(
  curve: Curve<Vector3>,
  from: number,
  to: number,
  radius: number,
  colorAt: (along: number) => Color,
  sections = 18,
): Mesh {
  const points = Array.from({ length: sections + 1 }, (_, index) =>
    curve.getPoint(from + ((to - from) * index) / sections),
  )
  // A new curve through the sampled points, because `TubeGeometry` runs along a whole curve and
  // can't take a part of one.
  const path = new CatmullRomCurve3(points, false, 'centripetal')
  const geometry: BufferGeometry = new TubeGeometry(path, sections, radius, SIDES)
  const rings = Array.from({ length: sections + 1 }, (_, ring) => [...colorAt(ring / sections)])
  // `TubeGeometry` repeats the first vertex of a ring to close it, so a ring has 13 vertices for
  // 12 sides. The colours must follow in the same order and number: 20 sections need 21 * 13 =
  // 273.
  const colors = rings.flatMap((color) => Array.from({ length: SIDES + 1 }, () => color).flat())
  geometry.setAttribute('color', new Float32BufferAttribute(colors, 3))
  return castsShadow(new Mesh(geometry, colouredCloth()))
}

/** Three along the arm, on the side that `towards` points to. */
function buildStripes(
  curve: Curve<Vector3>,
  radius: number,
  { material, towards }: NonNullable<SleeveCut['stripes']>,
): Mesh[] {
  const lines: Vector3[][] = [[], [], []]
  for (let step = 0; step <= 16; step++) {
    // Runs from 0.06 to 0.92, so the stripes stop just short of the middle of the band.
    const at = 0.06 + (step / 16) * 0.86
    const along = curve.getTangent(at)
    // Leaves the part of `towards` that is square to the arm. Where the arm points straight along
    // it nothing is left, and that step is skipped. The clone protects the caller's vector.
    const out = towards.clone().projectOnPlane(along)
    if (out.lengthSq() < 1e-8) continue
    out.normalize()
    const aside = along.clone().cross(out).normalize()
    // The middle stripe's centre is 0.0025 outside the sleeve and its radius is 0.003, so it dips
    // in by 0.0005 and shows no gap.
    const middle = curve.getPoint(at).addScaledVector(out, radius + 0.0025)
    lines.forEach((line, index) => line.push(middle.clone().addScaledVector(aside, 0.01 * (index - 1))))
  }
  // Skipped steps shorten the three lines alike. Below four points they are dropped, not drawn as
  // a stub.
  return lines.filter((line) => line.length >= 4).map((line) => thinTube(line, 0.003, material))
}
