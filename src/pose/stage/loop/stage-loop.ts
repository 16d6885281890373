import { canOrbit } from '../cameras/orbit-framing'
import { getQualityRoot } from '../../composer/quality/quality-root'
import type { Stage } from '../stage'
import { CanvasSize } from './canvas-size'
import { drawFrame } from './draw-frame'
import { stepAnimations } from './step-animations'

/** Long enough for the frame rate to be measured. */
const WARM_UP_MS = 2_600
/** The full sharpness comes back this long after the camera stopped. */
const REST_MS = 150

/** Draws only while something moves or somebody asked for a picture. */
export class StageLoop {
  readonly size: CanvasSize
  renderCount = 0
  isWarmingUp = true
  isOrbiting = false
  /** The canvas has fewer pixels while the camera moves. */
  isReduced = false
  private needsRender = true
  private needsFit = false
  private isInFrame = false
  private booked: number | null = null
  private sharpAt: number | null = null
  private frameTimes: number[] = []
  private readonly warmUp: ReturnType<typeof setTimeout>

  constructor(private readonly stage: Stage) {
    this.size = new CanvasSize(stage)
    this.warmUp = setTimeout(() => {
      this.isWarmingUp = false
      console.info('[quality] warmup complete, on-demand render is active')
      this.requestRender()
    }, WARM_UP_MS)
  }

  get isBooked(): boolean {
    return this.booked !== null
  }

  readonly recentFrames = (): readonly number[] => [...this.frameTimes]

  requestRender(): void {
    this.needsRender = true
    if (!this.isInFrame) this.book()
  }

  /** The canvas changes with the next picture, since it is empty in between. */
  resize(): void {
    this.needsFit = true
    this.requestRender()
  }

  /** Whatever was booked is forgotten, as when the graphics card was taken away. */
  pause(): void {
    if (this.booked !== null) cancelAnimationFrame(this.booked)
    this.booked = null
  }

  stop(): void {
    clearTimeout(this.warmUp)
    this.pause()
    this.frameTimes = []
  }

  private book(): void {
    if (this.booked !== null || this.stage.disposed) return
    this.booked = requestAnimationFrame(() => {
      this.booked = null
      this.isInFrame = true
      try {
        if (this.frame(performance.now())) this.book()
      } finally {
        this.isInFrame = false
      }
    })
  }

  /** True when another frame must follow. */
  private frame(now: number): boolean {
    const { stage } = this
    const isMoving = stepAnimations(stage, now)
    const isTurning = canOrbit(stage) && !stage.viewTransition && stage.controls.update()
    const isInteracting = this.isOrbiting || isTurning
    this.chooseSharpness(isInteracting, now)
    if (this.needsFit) this.size.fit(this.isReduced)
    this.needsFit = false

    const goesOn = isMoving || isInteracting || this.isWarmingUp || this.isReduced
    const isOnlyWaiting = this.isReduced && !isMoving && !isInteracting && !this.isWarmingUp
    if (this.needsRender || (goesOn && !isOnlyWaiting)) this.draw(now)
    return goesOn || this.needsRender
  }

  private chooseSharpness(isInteracting: boolean, now: number): void {
    if (isInteracting) {
      this.sharpAt = null
      if (!this.isReduced) this.needsFit = this.isReduced = true
    } else if (this.isReduced) {
      this.sharpAt ??= now + REST_MS
      if (now < this.sharpAt) return
      this.restoreSharpness()
    }
  }

  /** Ends the wait for the full sharpness. */
  restoreSharpness(): void {
    if (!this.isReduced) return
    this.isReduced = false
    this.sharpAt = null
    this.needsFit = this.needsRender = true
  }

  private draw(now: number): void {
    this.needsRender = false
    this.renderCount++
    this.frameTimes = [...this.frameTimes.slice(-89), now]
    drawFrame(this.stage, now, { pixelHeight: this.size.pixelHeight, isReduced: this.isReduced })
    if (this.renderCount === 1) getQualityRoot().dataset.sceneReady = 'true'
  }
}
