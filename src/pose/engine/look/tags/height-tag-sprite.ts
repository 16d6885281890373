/*
 * Shows a name and a height on a sprite that faces the camera. The setters note a goal and a start
 * time; `update`, called for each frame, moves the roll and the fade on, places and scales the
 * sprite, and fits the canvas to its size on the screen. Its `now` must come from the same clock
 * as `performance.now()`, which the setters use. The constructor paints nothing, so the tag stays
 * blank until something draws it.
 */
import {
  type CanvasTexture,
  LinearFilter,
  MathUtils,
  type PerspectiveCamera,
  Sprite,
  SpriteMaterial,
  type Vector3,
} from 'three'
import { isDezazNight, STAGE_THEME } from '../stage-theme'
import { createDrawing, type Drawing, drawnTexture } from './drawing'
import { drawHeightTag, TAG_HEIGHT, TAG_WIDTH, tagStyle } from './height-tag-drawing'

const STEPS_PER_OCTAVE = 4
const SCREEN_SIZE = 0.8
const ROLL_MS = 280
const FADE_MS = 160

export const easeOutCubic = (t: number): number => 1 - (1 - t) ** 3

/**
 * The clamp covers a frame stamped before the start, and gives exactly 1 at the end, which `fade`
 * tests for.
 */
const passed = (now: number, start: number, duration: number): number =>
  MathUtils.clamp((now - start) / duration, 0, 1)

/** The tag over somebody's head: a name, and a height whose digits roll. It keeps its size on the screen. */
export class HeightTagSprite {
  readonly texture: CanvasTexture
  readonly material: SpriteMaterial
  readonly sprite: Sprite
  readonly aspect = TAG_WIDTH / TAG_HEIGHT
  resolution = 1
  showName = true
  showHeight = true
  /**
   * During a roll this is the number leaving and `target` the one arriving; at rest the two are
   * equal.
   */
  value: number | null = null
  target: number | null = null
  rolling = false
  visible = true
  opacity = 1
  /** A stronger outline, for a tag before an open parasol. Takes effect with the next drawing. */
  umbrellaContrast = false

  private readonly drawing: Drawing
  private rollStart = 0
  private opacityStart = 0
  private opacityFrom = 1
  private opacityTo = 1

  constructor(readonly name: string) {
    this.drawing = createDrawing(TAG_WIDTH, TAG_HEIGHT)
    this.texture = drawnTexture(this.drawing)
    this.texture.generateMipmaps = false
    this.texture.minFilter = LinearFilter
    this.material = new SpriteMaterial({
      map: this.texture,
      transparent: true,
      depthTest: false,
      depthWrite: false,
      toneMapped: false,
      fog: false,
    })
    this.sprite = new Sprite(this.material)
    this.sprite.renderOrder = 50
  }

  get canvas(): HTMLCanvasElement {
    return this.drawing.canvas
  }

  /** Paints the tag, with `progress` of the way from the old number to the new one. */
  draw(progress = 1): void {
    const style = tagStyle(STAGE_THEME, isDezazNight(), this.umbrellaContrast)
    const name = this.showName ? this.name : null
    drawHeightTag(
      this.drawing.context,
      { name, digits: this.showHeight ? this.digits(progress) : null },
      style,
    )
    this.texture.needsUpdate = true
  }

  private digits(progress: number): { text: string; offset: number }[] {
    const goal = { text: String(this.target ?? this.value ?? 0), offset: 0 }
    // The first animated number has none to replace, so it stands in its place while the roll runs
    // out.
    if (!this.rolling || progress >= 1 || this.value === null) return [goal]
    // At a progress of 0.25 the old number stands 37.5 above the middle and the new one 112.5
    // below, one tag height apart.
    const moved = TAG_HEIGHT * progress
    return [
      { text: String(this.value), offset: -moved },
      { ...goal, offset: TAG_HEIGHT - moved },
    ]
  }

  setValue(value: number, animate = true): void {
    const rounded = Math.round(value)
    if (!animate) {
      this.value = this.target = rounded
      this.rolling = false
      this.draw()
    } else if (this.rolling) {
      // The clock runs on, so the newer number takes the place of the arriving one without
      // starting the roll again.
      this.target = rounded
    } else if (rounded !== this.target) {
      // The old goal must be saved before it is overwritten, as it is the number that rolls out.
      this.value = this.target
      this.target = rounded
      this.rolling = true
      this.rollStart = performance.now()
      this.draw(0)
    }
  }

  setVisible(visible: boolean, animate = true): void {
    this.visible = visible
    this.opacityTo = visible ? 1 : 0
    if (animate) {
      // Starting from the present opacity lets a fade turn round halfway without a jump.
      this.opacityFrom = this.opacity
      this.opacityStart = performance.now()
      // A tag being hidden stays in the scene until `fade` has finished.
      this.sprite.visible = visible || this.opacity > 0
    } else {
      this.opacity = this.material.opacity = this.opacityTo
      this.sprite.visible = visible
    }
  }

  setSections(showName: boolean, showHeight: boolean): void {
    if (showName === this.showName && showHeight === this.showHeight) return
    this.showName = showName
    this.showHeight = showHeight
    this.redraw()
  }

  redraw(): void {
    // A repaint in the middle of a roll keeps its place instead of jumping to the end.
    this.draw(this.rolling ? easeOutCubic(passed(performance.now(), this.rollStart, ROLL_MS)) : 1)
  }

  /** Whether a roll or a fade still needs frames. */
  get isMoving(): boolean {
    return this.rolling || this.opacity !== this.opacityTo
  }

  /** Moves the tag on by a frame: `pixelHeight` is that of the whole view. */
  update(now: number, anchor: Vector3, camera: PerspectiveCamera, pixelHeight: number): void {
    if (this.rolling) this.roll(passed(now, this.rollStart, ROLL_MS))
    if (this.opacity !== this.opacityTo) this.fade(passed(now, this.opacityStart, FADE_MS))
    // Roll and fade come first, so they also finish for a hidden tag.
    if (!this.sprite.visible) return

    const share = (this.showName && this.showHeight ? 0.052 : 0.047) * SCREEN_SIZE
    const distance = camera.position.distanceTo(anchor)
    // The view's height at the anchor's distance, times the tag's share of it. At 5 units, a
    // 36-degree view and both sections shown, that is 3.25 * 0.0416, about 0.135.
    const height = 2 * distance * Math.tan(MathUtils.degToRad(camera.fov) / 2) * share
    this.sprite.position.copy(anchor)
    this.sprite.position.y += 0.12 * height
    this.sprite.scale.set(height * this.aspect, height, 1)
    // The sprite's scale leaves zoom out, so zooming enlarges the tag on the screen and the canvas
    // needs more pixels.
    this.fitResolution(pixelHeight * camera.zoom * share)
  }

  private roll(progress: number): void {
    this.draw(easeOutCubic(progress))
    if (progress < 1) return
    this.value = this.target
    this.rolling = false
  }

  private fade(progress: number): void {
    this.opacity =
      progress < 1 ? MathUtils.lerp(this.opacityFrom, this.opacityTo, easeOutCubic(progress)) : this.opacityTo
    this.material.opacity = this.opacity
    if (progress === 1) this.sprite.visible = this.visible
  }

  /** Keeps the canvas between one and √2 times as sharp as the screen shows it. */
  fitResolution(pixelHeight: number): void {
    const need = Math.max(1, pixelHeight) / TAG_HEIGHT
    // Counts how many quarter-octave steps the canvas is sharper than needed. At 300 pixels the
    // need is 2, so a resolution of 1 gives -4 and is raised to 2. The slack of two steps spares a
    // new texture for each small camera move.
    const spare = Math.log2(this.resolution / need) * STEPS_PER_OCTAVE
    if (spare >= 0 && spare < 2) return
    this.resolution = 2 ** (Math.ceil(Math.log2(need) * STEPS_PER_OCTAVE) / STEPS_PER_OCTAVE)
    this.canvas.width = Math.max(1, Math.round(TAG_WIDTH * this.resolution))
    this.canvas.height = Math.max(1, Math.round(TAG_HEIGHT * this.resolution))
    // The graphics card can't change the size of a texture it holds.
    this.texture.dispose()
    // Resizing wiped the canvas, and this paints it again and marks the texture for upload.
    this.redraw()
  }

  dispose(): void {
    this.texture.dispose()
    this.material.dispose()
    // A canvas of no size lets go of its pixels. The caller still has to take the sprite out of
    // the scene.
    this.canvas.width = this.canvas.height = 0
  }
}
