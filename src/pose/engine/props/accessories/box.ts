/*
 * Measures the visible bodies, then builds a see-through box with drawn edges around them and a
 * thin slab as its base. Faces and edges share one shape, which is centred on its origin and so is
 * moved to the centre of the bounds.
 */
import {
  BoxGeometry,
  DoubleSide,
  EdgesGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  Vector3,
} from 'three'
import { addPart, receivesShadow } from '../parts'
import { type AccessoryContext, numberOption } from './accessory'
import { cachedStandardMaterial } from './cached-materials'
import { visibleMeshBounds } from './visible-mesh-bounds'

/** A clear box that just holds the two. */
export function buildBoxAccessory({ pose, personA, personB, options }: AccessoryContext): Group {
  // The margin is added on each side, so the box grows by twice that much in x and z.
  const bounds = visibleMeshBounds(personA, personB, pose).expandByScalar(numberOption(options.margin, 0.03))
  // Has to come before size and centre are read: it drops the margin below and brings the box down
  // to the floor even when the bodies are higher.
  bounds.min.y = 0
  const size = bounds.getSize(new Vector3())
  const center = bounds.getCenter(new Vector3())
  const box = new Group()

  const shape = new BoxGeometry(size.x, size.y, size.z)
  // Without depth writes the faces don't hide what is drawn after them, such as each other.
  const glass = cachedStandardMaterial('#9CC7EF', {
    transparent: true,
    opacity: 0.16,
    depthWrite: false,
    side: DoubleSide,
  })
  const faces = addPart(box, shape, glass)
  faces.renderOrder = 5
  const edges = new LineSegments(new EdgesGeometry(shape), new LineBasicMaterial({ color: '#3F87D6' }))
  box.add(edges)
  for (const part of [faces, edges]) part.position.copy(center)

  const slab = new BoxGeometry(size.x, 0.012, size.z)
  // Half of its 0.012 thickness, so that the underside lies at y = 0.
  receivesShadow(addPart(box, slab, cachedStandardMaterial('#C9A77C'), { at: [center.x, 0.006, center.z] }))
  return box
}
