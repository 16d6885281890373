/*
 * Draws the studio ground and one of two shadows on it: a real one on a catcher disc, or a blurred
 * patch that follows the feet. The constructor stacks the three layers in one group and lets
 * fitQuality choose between the shadows; it can be called again when the quality changes. follow
 * moves the patch alone, as the catcher stays at the origin.
 */
import {
  CircleGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  ShadowMaterial,
  Vector3,
} from 'three'
import type { QualityProfile } from '../../composer/quality/quality-profiles'
import { createBlobShadowTexture } from '../../engine/look/tags/blob-shadow-texture'

const COLORS = {
  legacy: { ground: 0xe9ded3, shadow: 0x57473d, opacity: 0.12 },
  film: { ground: 0xf0eae3, shadow: 0x4a423c, opacity: 0.085 },
}

/** A lit disc with the couple's shadow on it, or a soft patch below them where nothing casts shadows. */
export class StudioFloor {
  readonly group = new Group()
  private readonly ground: Mesh<CircleGeometry, MeshStandardMaterial>
  private readonly catcher: Mesh<CircleGeometry, ShadowMaterial>
  private readonly texture = createBlobShadowTexture()
  private readonly blob: Mesh<PlaneGeometry, MeshBasicMaterial>

  constructor(theme: 'legacy' | 'film', quality: QualityProfile) {
    const { ground, shadow, opacity } = COLORS[theme]
    this.ground = new Mesh(
      new CircleGeometry(12, quality.groundSegments),
      new MeshStandardMaterial({ color: ground, roughness: 0.96, metalness: 0 }),
    )
    this.catcher = new Mesh(
      new CircleGeometry(1.35, quality.shadowCatcherSegments),
      new ShadowMaterial({ color: shadow, opacity }),
    )
    // The layers lie 3 and 4 millimetres above the ground, since surfaces at the same height would
    // flicker through each other.
    this.catcher.position.y = 0.003
    this.ground.receiveShadow = this.catcher.receiveShadow = true
    this.blob = new Mesh(
      new PlaneGeometry(1.55, 0.95),
      new MeshBasicMaterial({
        map: this.texture,
        transparent: true,
        opacity: 0.95,
        depthWrite: false,
        toneMapped: false,
      }),
    )
    this.blob.position.y = 0.004
    this.blob.renderOrder = 1
    // Circle and plane geometries stand upright facing +z; a quarter turn lays them down facing
    // up.
    for (const layer of [this.ground, this.catcher, this.blob]) layer.rotation.x = -Math.PI / 2
    this.group.add(this.ground, this.catcher, this.blob)
    this.group.name = 'floor'
    this.fitQuality(quality)
  }

  /**
   * Exactly one of the two is visible, so the shadow is never drawn twice.
   */
  fitQuality({ blobShadow }: QualityProfile): void {
    this.blob.visible = blobShadow
    this.catcher.visible = !blobShadow
  }

  /** A studio has no night. */
  setNight(): void {}

  follow(soles: readonly Vector3[]): void {
    const middle = new Vector3()
    // The mean of the soles: x at 0.2 and 0.4 gives 0.3. With no soles the loop doesn't run and
    // the patch goes to the origin.
    for (const sole of soles) middle.addScaledVector(sole, 1 / soles.length)
    this.blob.position.x = middle.x
    this.blob.position.z = middle.z
  }

  dispose(): void {
    this.group.removeFromParent()
    for (const { geometry, material } of [this.ground, this.catcher, this.blob]) {
      geometry.dispose()
      material.dispose()
    }
    this.texture.dispose()
  }
}
