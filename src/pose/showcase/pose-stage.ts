/*
 * Poses the couple, frames the camera and hands back a still picture, over and over with one
 * renderer, one camera and one pair of figures. A caller picks a pose with `show` or `showRest`,
 * then calls `draw`. Since the state is shared, each pose first replaces or resets what the
 * preceding one left. Within a pose the order counts: figures, then camera, then heads, because
 * the gaze may fall back to the camera's position. After `dispose` the stage can't be used again.
 */
import { Box3, Color, MathUtils, PerspectiveCamera, Scene, Vector3 } from 'three'
import type { ActionDefinition } from '@/pose/engine/actions/action-types'
import { aimHeads } from '@/pose/stage/cameras/aim-heads'
import { applyAction, resetPoseRig } from '@/pose/stage/posing/presets/apply-action'
import { applySelfie } from '@/pose/stage/posing/presets/apply-selfie'
import { getQuality } from '@/pose/composer/quality/quality'
import { createFigureMaterials } from '@/pose/engine/figures/figure-materials'
import { disposeObjectTree } from '@/pose/engine/figures/shared-resources'
import type { PersonId } from '@/pose/engine/figures/person'
import { bodyBox } from '@/pose/engine/layout/collision-box'
import { emptyHands } from '@/pose/engine/layout/pose-rig'
import type { PoseState } from '@/pose/engine/layout/pose-state'
import { DEZAZ_DAY_PALETTE, DEZAZ_NIGHT_PALETTE } from '@/pose/engine/look/dezaz-palettes'
import { DezazFloor } from '@/pose/engine/look/floor/dezaz-floor'
import { addDezazDayLights, addDezazNightLights } from '@/pose/engine/look/lights/dezaz-lights'
import { createStageRenderer } from '@/pose/engine/look/renderer/stage-renderer'
import { buildDezazDayBackdrop } from '@/pose/engine/look/sky/dezaz-day-sky'
import { buildDezazNightBackdrop } from '@/pose/engine/look/sky/dezaz-night-sky'
import { frameOfficialSelfie } from '@/pose/engine/official/frame-selfie'
import { getOfficialKissVariant } from '@/pose/engine/official/kiss-variants'
import { getOfficialSelfieVariant } from '@/pose/engine/official/selfie-variants'
import { buildSceneEnvironment, disposeSceneEnvironment } from '@/pose/engine/scenes/build-scene'
import type { SceneEnvironment } from '@/pose/engine/scenes/scene-environment'
import { applyOfficialKissPose } from '@/pose/engine/solve/solve-kiss'
import { createPoseState, solvePose } from '@/pose/engine/solve/solve-pose'
import type { SheetOptions } from './sheet-options'

const FOV = 36
const FRONT = new Vector3(0.11, 0.17, 0.98)

/** One stage that poses the couple for each picture of the sheet. */
export class PoseStage {
  /**
   * `draw` reads the canvas after rendering, so the drawing buffer has to be kept.
   */
  private readonly renderer = createStageRenderer({ preserveDrawingBuffer: true })
  private readonly scene = new Scene()
  private readonly camera: PerspectiveCamera
  private readonly floor = new DezazFloor(getQuality())
  private readonly state: PoseState
  private environment: SceneEnvironment | null = null

  constructor(private readonly options: SheetOptions) {
    const { width, height, night } = options
    // Two canvas pixels for each CSS pixel: a sheet width of 300 renders 600 pixels, which `draw`
    // shows at 300 again.
    this.renderer.setPixelRatio(2)
    this.renderer.setSize(width, height)
    this.camera = new PerspectiveCamera(FOV, width / height, 0.05, 60)
    this.scene.background = new Color((night ? DEZAZ_NIGHT_PALETTE : DEZAZ_DAY_PALETTE).background)
    this.scene.add(night ? buildDezazNightBackdrop() : buildDezazDayBackdrop(), this.floor.group)
    if (night) {
      const lights = addDezazNightLights(this.scene)
      lights.group.visible = lights.key.castShadow = true
      this.floor.setNight(1)
    } else addDezazDayLights(this.scene)
    this.state = createPoseState(options, createFigureMaterials(options))
    this.scene.add(this.state.pair)
  }

  /** False when the couple can't do it at these heights. */
  show(action: ActionDefinition): boolean {
    const variant = getOfficialSelfieVariant(action.id)
    const kiss = getOfficialKissVariant(action.id)
    disposeSceneEnvironment(this.environment)
    this.environment = buildSceneEnvironment(action.scene)
    this.scene.add(this.environment.group)
    // Nothing has rendered the new set yet, so its world matrices are worked out here, before the
    // posing that receives it.
    this.environment.group.updateMatrixWorld(true)
    this.environment.update?.(0)
    // Keeps the props of the preceding action out of this one.
    this.state.rig.handProps = emptyHands()
    let done = true
    // A selfie variant wins over a kiss variant, and both win over the general path. Only
    // `applyAction` can report a refusal; the other two count as done.
    if (variant) applySelfie(this.state, variant)
    else if (kiss) applyOfficialKissPose(this.state, kiss)
    else done = applyAction(this.state, action, this.environment)
    this.frame(action, kiss !== null)
    if (this.options.card && action.eyeView) this.frameEyes(action.eyeView)
    // Needs the camera framed already, since without a phone the heads are aimed at the camera.
    const gaze = this.state.phone?.getWorldPosition(new Vector3()) ?? this.camera.position
    aimHeads(this.state, gaze, variant || action.lookAtPhone || action.eyeView ? 1 : 0)
    // Comes after `aimHeads`, so the selfie is framed with the heads already turned.
    if (variant && (this.options.selfie || this.options.card)) this.frameSelfie()
    this.floor.follow(this.soles())
    return done
  }

  /** The couple before anything was chosen. */
  showRest(): void {
    resetPoseRig(this.state.rig)
    solvePose(this.state)
    this.frame({ camera: null })
    // With weight 0 the camera's position has no pull on the heads.
    aimHeads(this.state, this.camera.position, 0)
    this.floor.follow(this.soles())
  }

  draw(): HTMLCanvasElement {
    // Asks for shadows of the present pose, which a renderer without automatic shadow updates
    // would otherwise not redraw.
    this.renderer.shadowMap.needsUpdate = true
    this.renderer.render(this.scene, this.camera)
    const { width, height } = this.renderer.domElement
    // A copy on its own canvas, because the next render overwrites the renderer's.
    const picture = Object.assign(document.createElement('canvas'), { width, height })
    picture.style.width = `${width / 2}px`
    picture.getContext('2d')?.drawImage(this.renderer.domElement, 0, 0)
    return picture
  }

  dispose(): void {
    disposeSceneEnvironment(this.environment)
    disposeObjectTree(this.state.pair)
    this.renderer.dispose()
  }

  /**
   * One point for each leg: the middle of the foot's box, at the height of its lowest point but
   * not below the floor. A lowest point of 0.15 stays 0.15, and one of -0.02 becomes 0.
   */
  private soles(): Vector3[] {
    return [this.state.personA, this.state.personB].flatMap(({ userData }) =>
      userData.poseRig.legs.map((leg) => {
        // A leg has two feet, and the one that belongs to the visible form of the leg counts.
        const foot = leg.articulated.visible ? leg.foot : leg.standingFoot
        const sole = new Box3().setFromObject(foot)
        return sole.getCenter(new Vector3()).setY(Math.max(0, sole.min.y))
      }),
    )
  }

  /**
   * Fits the box into the lens with 22% to spare. A box 1.8 high, 0.9 wide and 0.5 deep at aspect
   * 0.8 compares 1.8 with 0.9 / 0.8 = 1.125. The height wins: 0.9 / tan 18° is 2.77, times 1.22 is
   * 3.38. Half the depth makes it 3.63, and a zoom of 2 halves that to 1.81.
   */
  private frame({ camera }: Pick<ActionDefinition, 'camera'>, isKiss = false): void {
    const { direction, zoom, aim } = this.options
    const box = this.options.card ? this.cardBox(isKiss) : new Box3().setFromObject(this.state.pair)
    const size = box.getSize(new Vector3())
    const target = box.getCenter(new Vector3())
    target.y = MathUtils.lerp(box.min.y, box.max.y, aim)
    const width = Math.max(size.x, size.z) / this.camera.aspect
    const distance = (Math.max(size.y, width) / 2 / Math.tan(MathUtils.degToRad(FOV / 2))) * 1.22
    // The direction from the sheet's options beats the action's own camera, and `FRONT` is the
    // last resort. Its length doesn't matter, as `setLength` replaces it.
    const towards = direction ?? (camera ? new Vector3(...camera.direction) : FRONT)
    // The camera is shared by all pictures, so lens and up axis are set anew each time.
    this.camera.fov = FOV
    this.camera.up.set(0, 1, 0)
    this.camera.position
      .copy(towards)
      .setLength((distance + size.z / 2) / zoom)
      .add(target)
    // Keeps a low direction from taking the camera under the floor; it has to happen before
    // `lookAt`, which turns the camera from its final place.
    this.camera.position.y = Math.max(0.05, this.camera.position.y)
    this.camera.lookAt(target)
    this.camera.updateProjectionMatrix()
  }

  /** People who only stand are told by their upper half, and a kiss on tiptoe as well. */
  private cardBox(isKiss: boolean): Box3 {
    const { pair, pose, personA, personB } = this.state
    const figures = [personA, personB]
    const isStanding = figures.every(({ userData }) =>
      userData.poseRig.legs.every(({ standing }) => standing.visible),
    )
    // One hidden standing leg is enough to show the whole couple, unless they kiss.
    if (!isStanding && !isKiss) return new Box3().setFromObject(pair)
    return figures.reduce((box, figure) => box.union(bodyBox(figure)), new Box3().setFromObject(pose))
  }

  /** What one of them sees: the other's face. */
  private frameEyes(viewer: PersonId): void {
    const [own, other] =
      viewer === 'A' ? [this.state.personA, this.state.personB] : [this.state.personB, this.state.personA]
    const face = other.userData.headAnchor.getWorldPosition(new Vector3())
    const eyes = own.userData.headAnchor.getWorldPosition(new Vector3())
    // Puts the camera 0.9 from the face on the line to the viewer's head, however far apart the
    // two are. This overwrites `eyes`, and the next line lowers `face`, so their order matters.
    this.camera.position.copy(eyes.sub(face).setLength(0.9).add(face))
    this.camera.lookAt(face.setY(face.y - 0.05))
  }

  private frameSelfie(): void {
    const { phone, personA, personB } = this.state
    if (!phone) return
    phone.visible = false
    // Hiding the phone affects only drawing; its world position can still be read.
    const position = phone.getWorldPosition(new Vector3())
    frameOfficialSelfie(this.camera, position, personA.userData.head, personB.userData.head)
  }
}
