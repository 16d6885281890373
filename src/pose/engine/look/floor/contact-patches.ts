/*
 * Keeps one flat, textured patch for each foot and fades it by the foot's height. The constructor
 * makes a fixed number of patches, and follow then moves, shows or hides them by index, so the
 * feet must come in the same order each time. The strength is stored and takes effect at the next
 * follow.
 */
import {
  type CanvasTexture,
  Group,
  MathUtils,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Vector3,
} from 'three'

const SIZE = 0.46
/** Higher than this a foot darkens nothing. */
const REACH = 0.22

/** The dark under a foot that stands: without it people float. */
export class ContactPatches {
  readonly group = new Group()
  private readonly patches: Mesh<PlaneGeometry, MeshBasicMaterial>[]

  constructor(
    texture: CanvasTexture,
    feet: number,
    private strength: number,
  ) {
    // All patches share this plane, but each needs a material of its own, since its opacity
    // depends on its foot.
    const geometry = new PlaneGeometry(SIZE, SIZE * 0.8)
    this.patches = Array.from({ length: feet }, () => {
      const material = new MeshBasicMaterial({
        map: texture,
        transparent: true,
        depthWrite: false,
        toneMapped: false,
        fog: false,
      })
      const patch = new Mesh(geometry, material)
      patch.rotation.x = -Math.PI / 2
      patch.renderOrder = 1
      patch.visible = false
      return patch
    })
    this.group.add(...this.patches)
  }

  setStrength(strength: number): void {
    this.strength = strength
  }

  /** Takes the soles' places in the stage's space. */
  follow(feet: readonly Vector3[]): void {
    this.patches.forEach((patch, index) => {
      const foot = feet[index]
      // Full at the floor or below it, gone from 0.22 up. A foot at 0.055 gives 0.75, which at
      // strength 0.55 makes an opacity of about 0.41. A patch without a foot gets 0 and is hidden.
      const nearness = foot ? MathUtils.clamp(1 - foot.y / REACH, 0, 1) : 0
      patch.visible = nearness > 0
      if (!foot) return
      patch.position.set(foot.x, 0, foot.z)
      patch.material.opacity = this.strength * nearness
    })
  }

  /**
   * Disposing the shared plane repeatedly does no harm. The texture is left to whoever passed it
   * in.
   */
  dispose(): void {
    for (const { geometry, material } of this.patches) {
      geometry.dispose()
      material.dispose()
    }
  }
}
