/*
 * Builds the stage record: the renderer, scenery, cameras and controls first, then the changeable
 * state on top of them. createStage merges the settings with the defaults, has createParts make
 * the lasting objects and createState the rest, and finally hangs the couple into the scene. The
 * order is fixed, because the pose is built with the materials that createParts prepares and the
 * night look is made from the finished parts. Only the dezaz theme gets a night, and only the film
 * theme a film pass.
 */
import { Color, Fog, PerspectiveCamera, Scene } from 'three'
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js'
import { getQuality } from '../composer/quality/quality'
import { createFigureMaterials } from '../engine/figures/figure-materials'
import { DEFAULT_POSE_SETTINGS, type PoseSettings } from '../engine/figures/proportions'
import { addDezazNightLights } from '../engine/look/lights/dezaz-lights'
import { addStageLights } from '../engine/look/lights/stage-lights'
import { createFilmPass } from '../engine/look/renderer/film-pass'
import { createStageRenderer } from '../engine/look/renderer/stage-renderer'
import { buildDezazNightBackdrop } from '../engine/look/sky/dezaz-night-sky'
import { buildStageBackdrop } from '../engine/look/sky/stage-backdrop'
import { STAGE_THEME, type StageTheme } from '../engine/look/stage-theme'
import { HeightTagSprite } from '../engine/look/tags/height-tag-sprite'
import { createPoseState } from '../engine/solve/solve-pose'
import { DEFAULT_ORBIT_FRAMING, framingDistanceScale } from './cameras/orbit-framing'
import { createStageFloor } from './floor/stage-floor'
import { createHandles } from './handles/create-handles'
import { createPhoneScreen } from './loop/phone-screen'
import { createNightLook, DAY_FOG } from './night/night-look'
import type { OrbitFraming, Stage, StageParts, StageState } from './stage'

/**
 * Heights, colours and names may be left out: the first two come from the default settings, the
 * names from createParts.
 */
export interface StageSettings extends Partial<PoseSettings> {
  readonly nameA?: string
  readonly nameB?: string
}

/**
 * Defaults are filled in by createParts. The renderer factory is also kept on the stage, next to
 * the renderer it made.
 */
export interface StageOptions {
  readonly orbitFraming?: OrbitFraming
  /** A shot shows what the screen shows; otherwise it is always the phone's picture. */
  readonly shotFromScreen?: boolean
  readonly theme?: StageTheme
  readonly createRenderer?: typeof createStageRenderer
}

const SKY: Readonly<Record<StageTheme, { background: number; fog: number }>> = {
  legacy: { background: 0xf2e8de, fog: 0xf0e7dd },
  film: { background: 0xf5f1eb, fog: 0xf2ece6 },
  dezaz: { background: 0xfffdf6, fog: 0xfffcf2 },
}

function createScenery(theme: StageTheme) {
  const scene = new Scene()
  const fog = new Fog(SKY[theme].fog, DAY_FOG.near, DAY_FOG.far)
  scene.background = new Color(SKY[theme].background)
  scene.fog = fog
  const backdrop = buildStageBackdrop(theme)
  scene.add(backdrop)
  const dayLights = addStageLights(scene, theme)
  // Null for the other themes, so whatever uses the night has to check for it.
  const night =
    theme === 'dezaz' ? { backdrop: buildDezazNightBackdrop(), lights: addDezazNightLights(scene) } : null
  if (night) {
    // The stage starts by day; the night backdrop is in the scene from the beginning but hidden.
    night.backdrop.visible = false
    scene.add(night.backdrop)
  }
  const floor = createStageFloor(theme, getQuality())
  scene.add(floor.group)
  return { scene, fog, backdrop, dayLights, night, floor }
}

function createParts(
  root: HTMLElement,
  settings: PoseSettings & StageSettings,
  options: StageOptions,
): StageParts {
  const { theme = STAGE_THEME, orbitFraming = DEFAULT_ORBIT_FRAMING, shotFromScreen = false } = options
  const { createRenderer = createStageRenderer } = options
  const renderer = createRenderer({ theme })
  root.append(renderer.domElement)
  const scenery = createScenery(theme)
  // An empty name gets the fallback as well as a missing one, since || is used here and not ??.
  const labels = {
    A: new HeightTagSprite(settings.nameA || 'Ruvi'),
    B: new HeightTagSprite(settings.nameB || 'Halden'),
  }
  const handles = createHandles()
  // Labels and handles hang on the scene itself and not on the pair, so moving or scaling the
  // couple doesn't carry them along.
  scenery.scene.add(labels.A.sprite, labels.B.sprite, ...handles.values())
  const phoneScreen = createPhoneScreen(getQuality())
  const materials = createFigureMaterials(settings, theme)
  // The phone shows the stage's own screen material. The one just made is released first, since
  // nothing would refer to it after the swap, and the swap must come before createState, which
  // builds the figures from these materials.
  materials.phoneDisplay.dispose()
  materials.phoneDisplay = phoneScreen.material
  // All three cameras start with an aspect of 1. The near plane here is 0.03, while the selfie and
  // transition cameras use 0.015, as they may come closer to a body.
  const orbitCamera = new PerspectiveCamera(orbitFraming.fov, 1, 0.03, 30)
  // The controls drive the orbit camera but are made without an element, so they hear no pointer
  // until they are connected to one.
  return {
    root,
    theme,
    orbitFraming,
    framingDistanceScale: framingDistanceScale(orbitFraming),
    shotFromScreen,
    createRenderer,
    renderer,
    filmPass: theme === 'film' ? createFilmPass(renderer) : null,
    ...scenery,
    materials,
    labels,
    handles,
    phoneScreen,
    orbitCamera,
    selfieCamera: new PerspectiveCamera(90, 1, 0.015, 30),
    transitionCamera: new PerspectiveCamera(30, 1, 0.015, 30),
    controls: new OrbitControls(orbitCamera, null),
  }
}

/**
 * Copies just the four pose settings, so the names live on in the labels only. The reference orbit
 * distance grows with the framing: a scale of 1.5 gives 5.8 * 1.5 = 8.7.
 */
function createState(parts: StageParts, { heightA, heightB, colorA, colorB }: PoseSettings): StageState {
  return {
    settings: { heightA, heightB, colorA, colorB },
    pose: createPoseState({ heightA, heightB }, parts.materials),
    environment: null,
    userEdited: false,
    view: 'orbit',
    orbitLocked: false,
    orbitDisabled: false,
    referenceOrbitDistance: 5.8 * parts.framingDistanceScale,
    selfieFrame: null,
    visualHeights: { A: heightA, B: heightB },
    heightAnimation: null,
    colorAnimation: null,
    viewTransition: null,
    gazeAnimation: null,
    liftAnimations: { A: null, B: null },
    gazeWeight: 0,
    heightLabelsVisible: true,
    nameLabelsVisible: true,
    editMode: false,
    editFilter: { persons: new Set(['A', 'B']), group: 'all' },
    dragPointer: null,
    nightLook: createNightLook(parts),
    highlights: null,
    headMasks: null,
    shadowsDirty: true,
    disposed: false,
  }
}

/** The record with everything in it; nothing runs yet. */
export function createStage(
  root: HTMLElement,
  given: StageSettings,
  options: StageOptions,
  operations: Pick<Stage, 'requestRender' | 'resize'>,
): Stage {
  // A key that is present wins over the default, even if its value is undefined, so leave out what
  // should keep its default.
  const settings = { ...DEFAULT_POSE_SETTINGS, ...given }
  const parts = createParts(root, settings, options)
  // Posing stays null here because it needs a finished stage; createPoseStage fills it in.
  const stage: Stage = { ...parts, ...createState(parts, settings), ...operations, posing: null }
  stage.scene.add(stage.pose.pair)
  return stage
}
