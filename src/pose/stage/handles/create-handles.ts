/*
 * Makes one hidden sprite for each row of the handle table and files it under the row's key; the
 * row itself becomes the sprite's userData, so a sprite that was hit tells what it moves.
 */
import { Sprite, SpriteMaterial } from 'three'
import { createHandleTexture } from '../../engine/look/tags/handle-texture'
import { type HandleDescriptor, HANDLES } from './handle-table'

export type HandleSprite = Sprite & { userData: HandleDescriptor }
export type StageHandles = ReadonlyMap<string, HandleSprite>

/** The handles by key, hidden. */
export function createHandles(): StageHandles {
  // Three textures shared by all sprites, while each sprite has a material of its own.
  const pictures = {
    limb: createHandleTexture('limb'),
    turn: createHandleTexture('turn'),
    move: createHandleTexture('move'),
  }
  return new Map(
    HANDLES.map((descriptor) => {
      const { kind, key } = descriptor
      const material = new SpriteMaterial({
        map: pictures[kind === 'turn' || kind === 'move' ? kind : 'limb'],
        transparent: true,
        depthTest: false,
        depthWrite: false,
        toneMapped: false,
        fog: false,
      })
      const handle = Object.assign(new Sprite(material), { userData: descriptor })
      // Drawn late and without a depth test, so bodies don't cover the handles.
      handle.renderOrder = 40
      handle.visible = false
      return [key, handle]
    }),
  )
}
