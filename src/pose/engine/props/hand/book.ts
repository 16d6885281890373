/*
 * A closed book made of a cover block and a paler page block.
 */
import { BoxGeometry, Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { addPart, propMaterial } from '../parts'
import { roundedBox } from '../rounded-box'

export function buildBookProp(): Group {
  const book = new Group()
  castsShadow(addPart(book, roundedBox(0.035, 0.24, 0.17, 3, 0.006), propMaterial('#2F5D8C', 0.8)))
  // Thinner than the cover, but shifted to show 0.002 beyond its front edge.
  addPart(book, new BoxGeometry(0.03, 0.225, 0.15), propMaterial('#F3EDE0', 0.9), { at: [0, 0, 0.012] })
  return book
}
