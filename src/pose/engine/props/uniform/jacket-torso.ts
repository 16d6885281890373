/*
 * Makes a jacket by copying the torso's shape, colouring it in bands and widening it a little.
 * `buildJacketTorso` asks `jacketGeometry` for the shape, which is cached per torso and cut, and
 * the widening is done by the mesh's scale. The shape is cut along the colour lines first, then
 * coloured and narrowed, and gets its normals last, since each step needs the one before.
 */
import {
  BufferGeometry,
  Color,
  type ColorRepresentation,
  Float32BufferAttribute,
  Mesh,
  MeshStandardMaterial,
} from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { markShared } from '../../figures/shared-resources'
import { copyWorldPlace } from '../accessories/torso-frame'
import { cutAtHeight } from './cut-at-height'

export interface JacketCut {
  readonly body: ColorRepresentation
  readonly yoke: ColorRepresentation
  readonly hem: ColorRepresentation
  /**
   * Factor on width and depth, not on height. Whatever lies on the jacket has to be given the same
   * one.
   */
  readonly radial?: number
  /** How much of the height the two bands take. */
  readonly yokeFrac?: number
  readonly hemFrac?: number
}

const HEM_TAPER = 0.045
const TAPERED = 0.16

/**
 * Vertex colours are multiplied by the material's colour, so white lets them through unchanged.
 */
export const colouredCloth = () =>
  new MeshStandardMaterial({ color: '#FFFFFF', vertexColors: true, roughness: 0.68, metalness: 0.04 })

export function buildJacketTorso(torso: Mesh, cut: JacketCut): Mesh {
  const { radial = 1.07 } = cut
  const jacket = copyWorldPlace(new Mesh(jacketGeometry(torso.geometry, cut), colouredCloth()), torso)
  jacket.scale.x *= radial
  jacket.scale.z *= radial
  return castsShadow(jacket)
}

/**
 * Weak keys let a torso that is no longer used go, together with its jackets.
 */
const jackets = new WeakMap<BufferGeometry, Map<string, BufferGeometry>>()

/** Cut once for each torso, and freed with it. */
function jacketGeometry(torso: BufferGeometry, cut: JacketCut): BufferGeometry {
  const known = jackets.get(torso) ?? new Map<string, BufferGeometry>()
  jackets.set(torso, known)
  // The key holds the whole cut, so a change in any field, even `radial`, makes a geometry of its
  // own.
  const key = JSON.stringify(cut)
  const ready = known.get(key)
  if (ready) return ready
  const geometry = markShared(new BufferGeometry())
  geometry.setAttribute('position', torso.getAttribute('position').clone())
  // The index is shared with the torso at first. That holds because `cutAtHeight` sets a new index
  // and never writes into the old one.
  geometry.setIndex(torso.getIndex())
  colorAndTaper(geometry, cut)
  torso.addEventListener('dispose', () => geometry.dispose())
  known.set(key, geometry)
  return geometry
}

function colorAndTaper(
  geometry: BufferGeometry,
  { yokeFrac = 0.3, hemFrac = 0.16, ...cut }: JacketCut,
): void {
  geometry.computeBoundingBox()
  const [low, high] = [geometry.boundingBox?.min.y ?? 0, geometry.boundingBox?.max.y ?? 0]
  // Keeps the divisions below from meeting zero when the shape is flat.
  const span = Math.max(1e-5, high - low)
  const blend = 0.06 * span
  // With a height of 1 from y 0, a yoke of 0.26 and a hem of 0.13, the lines are at 0.74, 0.13 and
  // 0.16, and the colours are fully changed at 0.80 and 0.07.
  const [yokeLine, hemLine, taperLine] = [high - span * yokeFrac, low + span * hemFrac, low + span * TAPERED]
  const [body, yoke, hem] = [cut.body, cut.yoke, cut.hem].map((color) => new Color(color))
  // The torso has no vertices between its rounded ends.
  const lines = [yokeLine, yokeLine + blend, hemLine, hemLine - blend, taperLine]
  // Colours blend evenly between vertices, so without cuts at both ends of a blend it would smear
  // over the whole side. A band of 0 puts its line on the edge, where it is skipped.
  for (const line of lines) if (line > low && line < high) cutAtHeight(geometry, line)
  const points = geometry.getAttribute('position')
  const colors: number[] = []
  for (let index = 0; index < points.count; index++) {
    const y = points.getY(index)
    const color = body.clone()
    if (y > yokeLine) color.lerp(yoke, Math.min(1, (y - yokeLine) / blend))
    if (y < hemLine) color.lerp(hem, Math.min(1, (hemLine - y) / blend))
    colors.push(...color)
    if (y >= taperLine) continue
    // Squared, so that the narrowing sets in gently: 1 at the line, about 0.989 halfway down and
    // 0.955 at the bottom.
    const narrow = 1 - HEM_TAPER * ((taperLine - y) / (span * TAPERED)) ** 2
    points.setX(index, points.getX(index) * narrow)
    points.setZ(index, points.getZ(index) * narrow)
  }
  geometry.setAttribute('color', new Float32BufferAttribute(colors, 3))
  geometry.computeVertexNormals()
}
