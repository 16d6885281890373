/*
 * Puts an object on window.__coupleApp through which a console or a test can drive the newest
 * composer. The stage calls in STAGE_CALLS are copied onto it as they are, while methods such as
 * setPosePreset and setHandProp call the stage and then bring the panels up to date. The
 * composer's clean-ups take the object away again.
 */
import type { PersonId, Side } from '../engine/figures/person'
import type { PhotoFlow } from '../photos/flow/photo-flow-types'
import type { PoseStageApi, PropChoice } from '../stage/pose-stage-api'
import type { Composer, SheetName } from './composer'
import { openSheet, setPanel, toggleSheet } from './dock/panels'
import { refreshPropPanel } from './hands/prop-panel'
import { setComposerHeights } from './people/person-cards'
import { setHeightLabelsVisible, setNameLabelsVisible } from './people/name-tags'
import { syncActionStatus } from './poses/action-status'
import { getRecipe } from './recipe/recipe'
import { playShutterFlash, takeShot } from './shot/take-shot'
import { setEditMode } from './view/edit-mode'
import { refreshTrays } from './view/free-tray'
import { resetEditor } from './view/resets'
import { setNight } from './view/sky'
import { setComposerView } from './view/switch-view'

/**
 * The satisfies clause makes the compiler check each name against PoseStageApi, and as const keeps
 * the names literal so that StageCalls can be derived from them.
 */
const STAGE_CALLS = [
  'getState',
  'setFreeStance',
  'nudgeFreeLift',
  'resetFreeMode',
  'getFreePose',
  'measureFreeContact',
  'setOrbitCamera',
  'captureExactOrbit',
  'measureOfficialSelfiePort',
  'measureOfficialKiss',
  'measureBikeKissContact',
  'measureHeightTags',
  'paintHeadMasks',
  'measureHandPropContact',
  'measureUmbrellaClearance',
  'getEditorAnchors',
  'exportBlob',
  'getQuality',
  'setQualityTier',
  'getPerf',
  'requestRender',
  'setEditFilter',
  'getArmWorld',
] as const satisfies readonly (keyof PoseStageApi)[]

type StageCalls = Pick<PoseStageApi, (typeof STAGE_CALLS)[number]>

declare global {
  interface Window {
    /** For a developer's console and for tests: the newest composer. */
    __coupleApp?: { readonly photoFlow: PhotoFlow | null }
  }
}

export function installDeveloperHook(composer: Composer): void {
  const { app } = composer
  // Object.fromEntries forgets which key has which type, hence the cast. The functions are taken
  // off app as plain values and are later called on the hook, so inside them `this` isn't app.
  const stageCalls = Object.fromEntries(STAGE_CALLS.map((name) => [name, app[name]])) as unknown as StageCalls
  // photoFlow is read once, while this object is made; the hook keeps that value even if the
  // composer's field is set later.
  const hook = {
    ...stageCalls,
    getRecipe: () => getRecipe(composer),
    setHeights: (heightA: number, heightB: number) => setComposerHeights(composer, heightA, heightB),
    setView: (view: 'orbit' | 'selfie', options?: { animate?: boolean }) =>
      setComposerView(composer, view, options),
    setHeightLabelsVisible: (isOn: boolean) => setHeightLabelsVisible(composer, isOn),
    setNameLabelsVisible: (isOn: boolean) => setNameLabelsVisible(composer, isOn),
    setEditMode: (isOn: boolean) => setEditMode(composer, isOn),
    resetEditor: () => resetEditor(composer),
    // The stage changes first because the three refreshes read its new state. They run whatever
    // the stage answers, and the answer is passed on.
    setPosePreset(id: string) {
      const isApplied = app.setPosePreset(id)
      syncActionStatus(composer)
      refreshPropPanel(composer)
      refreshTrays(composer)
      return isApplied
    },
    resetOrbitCamera: (mode: 'fit' | 'reset' | 'action' = 'fit') => app.resetOrbitCamera(mode),
    setCameraPanel: (isOpen: boolean) => setPanel(composer, 'camera', isOpen),
    setActionPanel: (isOpen: boolean) => setPanel(composer, 'action', isOpen),
    setHandProp(owner: PersonId, side: Side, prop: PropChoice) {
      const result = app.setHandProp(owner, side, prop)
      refreshPropPanel(composer)
      syncActionStatus(composer)
      return result
    },
    setDezazNight: (isOn: boolean, options?: { persist?: boolean; animate?: boolean }) =>
      setNight(composer, isOn, options),
    // With toggle, naming the sheet that is already open closes it; without it, the same call
    // leaves the sheet open. Null closes in both cases.
    setDezazSheet: (sheet: SheetName | null, { toggle = false } = {}) =>
      toggle ? toggleSheet(composer, sheet) : openSheet(composer, sheet),
    playShutterFlash: (options?: { hold?: boolean }) => playShutterFlash(composer, options),
    handleShutter: () => takeShot(composer),
    photoFlow: composer.photoFlow,
  }
  window.__coupleApp = hook
  // A newer composer may have put its own hook here, so an older one removes the entry only if it
  // is still its own.
  composer.cleanUps.push(() => {
    if (window.__coupleApp === hook) delete window.__coupleApp
  })
}
