import type { Fog, PerspectiveCamera, Scene, WebGLRenderer } from 'three'
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js'
import type { FigureMaterials } from '../engine/figures/figure-materials'
import type { Both } from '../engine/figures/person'
import type { PoseSettings } from '../engine/figures/proportions'
import type { PoseState } from '../engine/layout/pose-state'
import type { DezazDayLights, DezazNightLights } from '../engine/look/lights/dezaz-lights'
import type { FilmPass } from '../engine/look/renderer/film-pass'
import type { createStageRenderer } from '../engine/look/renderer/stage-renderer'
import type { SkyDome } from '../engine/look/sky/sky-dome'
import type { StageTheme } from '../engine/look/stage-theme'
import type { HeightTagSprite } from '../engine/look/tags/height-tag-sprite'
import type { SelfieFrame } from '../engine/official/frame-selfie'
import type { SceneEnvironment } from '../engine/scenes/scene-environment'
import type { ColorAnimation, HeightAnimation, Tween, ViewTransition } from './animations'
import type { StageFloor } from './floor/stage-floor'
import type { StageHandles } from './handles/create-handles'
import type { EditFilterState } from './handles/handle-table'
import type { HeadMasks } from './highlights/head-masks'
import type { Highlights } from './highlights/highlights'
import type { NightLook } from './night/night-look'
import type { PhoneScreen } from './loop/phone-screen'
import type { StageView } from './pose-stage-api'
import type { StagePosing } from './stage-posing'

/** The lens of the orbit camera, and how much air it leaves around the couple. */
export interface OrbitFraming {
  /** Degrees. */
  readonly fov: number
  readonly fitMargin: number
}

/** What is built once and stays until the stage is disposed. */
export interface StageParts {
  readonly root: HTMLElement
  readonly theme: StageTheme
  readonly orbitFraming: OrbitFraming
  /** Keeps the couple's size on the screen for any lens: a factor of every orbit distance. */
  readonly framingDistanceScale: number
  readonly shotFromScreen: boolean
  readonly createRenderer: typeof createStageRenderer
  readonly renderer: WebGLRenderer
  readonly filmPass: FilmPass | null
  readonly scene: Scene
  readonly fog: Fog
  readonly backdrop: SkyDome
  readonly dayLights: DezazDayLights | undefined
  /** Only the dezaz theme has a night. */
  readonly night: { readonly backdrop: SkyDome; readonly lights: DezazNightLights } | null
  readonly floor: StageFloor
  readonly materials: FigureMaterials
  readonly labels: Both<HeightTagSprite>
  readonly handles: StageHandles
  readonly phoneScreen: PhoneScreen
  readonly orbitCamera: PerspectiveCamera
  readonly selfieCamera: PerspectiveCamera
  readonly transitionCamera: PerspectiveCamera
  readonly controls: OrbitControls
}

/** How the stage stands. Whoever changes something that is seen calls `requestRender`. */
export interface StageState {
  /** What was asked for, in whole centimetres; `visualHeights` follow. */
  readonly settings: { -readonly [Name in keyof PoseSettings]: PoseSettings[Name] }
  pose: PoseState
  environment: SceneEnvironment | null
  /** The couple was changed by hand since the last action; heights then only rescale it. */
  userEdited: boolean
  view: StageView
  /** Pinned by `setOrbitCamera`. */
  orbitLocked: boolean
  /** Switched off by the host. */
  orbitDisabled: boolean
  /** Fog begins further away when the camera is further away than this. */
  referenceOrbitDistance: number
  selfieFrame: SelfieFrame | null

  visualHeights: Both<number>
  heightAnimation: HeightAnimation | null
  colorAnimation: ColorAnimation | null
  viewTransition: ViewTransition | null
  gazeAnimation: Tween | null
  liftAnimations: Both<Tween | null>
  /** From 0 to 1: how far the heads turn to the camera. */
  gazeWeight: number

  heightLabelsVisible: boolean
  nameLabelsVisible: boolean
  editMode: boolean
  editFilter: EditFilterState
  /** The finger that holds a handle or a head. Frames keep coming, and other fingers wait. */
  dragPointer: number | null

  nightLook: NightLook
  highlights: Highlights | null
  headMasks: HeadMasks | null

  /** Shadows are drawn anew with the next picture. */
  shadowsDirty: boolean
  disposed: boolean
}

/** Everything that the files of the stage share. Each takes it as its first argument. */
export interface Stage extends StageParts, StageState {
  /** Null for a stage without handles, free mode and hand props. */
  posing: StagePosing | null
  requestRender(): void
  /** Fits canvas and cameras to the room that the page leaves. */
  resize(): void
}
