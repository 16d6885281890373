/*
 * Stacks three see-through layers into one floor group: the light pool at the bottom, the shadow
 * catcher above it, and the contact patches on top. It starts with the day's look, and setNight
 * blends colours and strengths towards the night's in place, without building new materials. Foot
 * positions are handed on to the patches, so a new contact strength shows once follow runs again.
 */
import { CircleGeometry, Color, Group, MathUtils, Mesh, type ShadowMaterial, type Vector3 } from 'three'
import type { QualityProfile } from '@/pose/composer/quality/quality-profiles'
import { createBlobShadowTexture } from '../tags/blob-shadow-texture'
import { ContactPatches } from './contact-patches'
import { createLightPool } from './light-pool'
import { createSoftShadowMaterial } from './soft-shadow-material'

interface FloorLook {
  readonly pool: Color
  readonly poolStrength: number
  readonly shadow: Color
  readonly shadowOpacity: number
  readonly contact: number
}

/**
 * The two looks are the fixed ends of every blend, so their colours must not be changed.
 */
const DAY: FloorLook = {
  pool: new Color(0xffe7a9),
  poolStrength: 0.47,
  shadow: new Color(0x9a7640),
  shadowOpacity: 0.18,
  contact: 0.55,
}
const NIGHT: FloorLook = {
  pool: new Color(0x8a6a9c),
  poolStrength: 0.45,
  shadow: new Color(0x120d2c),
  shadowOpacity: 0.42,
  contact: 0.7,
}

const SHADOW_RADIUS = 3

/** The dezaz floor isn't lit: a pool of light, the couple's shadow, and the dark below their feet. */
export class DezazFloor {
  readonly group = new Group()
  private readonly pool
  private readonly catcher: Mesh<CircleGeometry, ShadowMaterial>
  /**
   * Stands before the patches because fields are initialized in order and they take this texture.
   */
  private readonly texture = createBlobShadowTexture()
  private readonly contacts = new ContactPatches(this.texture, 4, DAY.contact)

  constructor(quality: QualityProfile) {
    // The pool keeps the Color it is given and setNight writes into it. Without the clone, the
    // first blend would overwrite the day's own colour.
    this.pool = createLightPool(quality.groundSegments, DAY.pool.clone(), DAY.poolStrength)
    this.catcher = new Mesh(
      new CircleGeometry(SHADOW_RADIUS, quality.shadowCatcherSegments),
      createSoftShadowMaterial(DAY.shadow.getHex(), DAY.shadowOpacity),
    )
    this.catcher.rotation.x = -Math.PI / 2
    // The small lifts, 0.003 here and 0.004 for the patches, keep the layers from sharing a plane
    // with the pool at 0. The render orders -2, -1 and 1 draw them from bottom to top.
    this.catcher.position.y = 0.003
    this.catcher.renderOrder = -1
    this.catcher.receiveShadow = true
    this.contacts.group.position.y = 0.004
    this.group.add(this.pool, this.catcher, this.contacts.group)
    this.group.name = 'floor'
    this.fitQuality(quality)
  }

  /** Where nothing casts shadows, the catcher has nothing to show. */
  fitQuality({ shadowMap }: QualityProfile): void {
    this.catcher.visible = shadowMap
  }

  /** From 0, the day, to 1, the night. */
  setNight(amount: number): void {
    // Halfway, at 0.5, the contact strength is 0.625 and the shadow opacity 0.3. The amount isn't
    // clamped, so it has to stay within 0 and 1.
    const blend = (part: 'poolStrength' | 'shadowOpacity' | 'contact'): number =>
      MathUtils.lerp(DAY[part], NIGHT[part], amount)
    const { uniforms } = this.pool.material
    ;(uniforms.uColor.value as Color).lerpColors(DAY.pool, NIGHT.pool, amount)
    uniforms.uStrength.value = blend('poolStrength')
    this.catcher.material.color.lerpColors(DAY.shadow, NIGHT.shadow, amount)
    this.catcher.material.opacity = blend('shadowOpacity')
    this.contacts.setStrength(blend('contact'))
  }

  /** Lays the dark under soles that touch the floor. */
  follow(soles: readonly Vector3[]): void {
    this.contacts.follow(soles)
  }

  /**
   * Takes the floor out of the scene and frees what it made. The texture is freed here because the
   * patches merely borrow it.
   */
  dispose(): void {
    this.group.removeFromParent()
    for (const { geometry, material } of [this.pool, this.catcher]) {
      geometry.dispose()
      material.dispose()
    }
    this.contacts.dispose()
    this.texture.dispose()
  }
}
