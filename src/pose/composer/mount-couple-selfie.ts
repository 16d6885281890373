/*
 * Mounts the composer on a filled page: it sets the quality, creates the 3D stage and builds one
 * `composer` object that the helpers share and extend. Controls are bound before the first state
 * is shown, and the host's heights and reference photos are applied after that. The caller gets
 * back only `back` and `dispose`. The quality root is shared by all mounts, so a mount gives it up
 * only while it is still its own.
 */
import { createPhotoFlow } from '../photos/flow/create-photo-flow'
import { createPoseStage } from '../stage/create-pose-stage'
import { DEFAULT_ORBIT_FRAMING } from '../stage/cameras/orbit-framing'
import type { Composer } from './composer'
import { createComposer } from './create-composer'
import { installDeveloperHook } from './developer-hook'
import { bindPanelButtons, closePanels, openSheet } from './dock/panels'
import { setUpDock } from './dock/set-up-dock'
import { onTap } from './elements'
import { bindPopover } from './hands/hand-popover'
import { buildPropPanel } from './hands/prop-panel'
import type { CoupleSelfieMountOptions, MountCoupleSelfie } from './mount-types'
import { applyHostSwatches, bindPersonCards, setComposerHeights } from './people/person-cards'
import { showNames } from './people/people-sheet'
import { bindTagSwitches, setHeightLabelsVisible, setNameLabelsVisible } from './people/name-tags'
import { buildPoseLibrary } from './poses/pose-library'
import { hasWebGL2 } from './quality/gpu-probe'
import { initQuality } from './quality/quality'
import { getQualityRoot, setQualityRoot } from './quality/quality-root'
import { showWebGLMessage } from './quality/web-gl-message'
import { hasBothHeights, readNames, readSettings, readSwatches } from './read-mount-options'
import { saveRecipe } from './recipe/recipe'
import { exportShot } from './shot/export-shot'
import { clearLastShot, setShotPreview } from './shot/last-shot'
import { shareOrDownload } from './shot/share-or-download'
import { createToast } from './toast'
import { bindViewAndEditButtons, setEditMode } from './view/edit-mode'
import { bindFreeTray } from './view/free-tray'
import { setUpLeaveQuestion } from './view/leave-question'
import { measurePage } from './view/measure-page'
import { bindResetButtons } from './view/resets'
import { nameStage, setUpSky } from './view/sky'
import { setComposerView } from './view/switch-view'

/**
 * Connects the photo flow to the composer through callbacks, so that it can open sheets, switch
 * edit mode and show the preview without holding the composer itself.
 */
function startPhotoFlow(composer: Composer, options: CoupleSelfieMountOptions): void {
  const { app, isDock, state, names, showToast } = composer
  const { generate, historySource, onPickRef, lockRefs = false } = options
  composer.photoFlow = createPhotoFlow({
    DEZAZ_THEME: isDock,
    app,
    showToast,
    // The toast goes in between here, because the flow passes only the blob and the file name.
    shareOrDownload: (blob, fileName) => shareOrDownload(blob, showToast, fileName),
    applyDezazSheet: (sheet) => openSheet(composer, sheet),
    setEditMode: (isOn) => setEditMode(composer, isOn),
    setShotPreview: (isShown) => setShotPreview(composer, isShown),
    // Read at each call, so the flow gets the latest shot and not the one known at mount time;
    // null while there is none.
    getLastShot: () => composer.lastShot?.blob ?? null,
    getLastShotMeta: () => composer.lastShot?.meta ?? null,
    state,
    names,
    generate,
    historySource,
    onPickRef,
    lockRefs,
  })
}

function bindControls(composer: Composer): void {
  bindPersonCards(composer)
  bindTagSwitches(composer)
  bindViewAndEditButtons(composer)
  bindResetButtons(composer)
  bindPanelButtons(composer)
  bindPopover(composer, () => closePanels(composer))
  bindFreeTray(composer)
  onTap(composer.find('#export-button'), () => exportShot(composer))
  onTap(composer.find('#recipe-save-button'), () => saveRecipe(composer))
}

/**
 * Brings stage and page to the same starting point. The label switches are marked as on in the
 * markup and the orbit button as pressed, so the calls here have to agree with them.
 */
function showFirstState(composer: Composer, hasHostColors: boolean): void {
  setHeightLabelsVisible(composer, true)
  setNameLabelsVisible(composer, true)
  if (!composer.isDock) buildPoseLibrary(composer)
  buildPropPanel(composer)
  setEditMode(composer, false)
  setComposerView(composer, 'orbit', { animate: false })
  if (composer.isDock) {
    nameStage(composer)
    setUpDock(composer, hasHostColors)
    setUpSky(composer)
  }
  showNames(composer)
}

/**
 * For each person a blob wins over an address: with both `refA` and `refAUrl` given, only the blob
 * is used. A person with neither is left untouched.
 */
function showReferences({ photoFlow }: Composer, options: CoupleSelfieMountOptions): void {
  for (const who of ['A', 'B'] as const) {
    const blob = options[`ref${who}`] ?? null
    const displayUrl = options[`ref${who}Url`]
    if (blob) photoFlow?.setRef(who, blob, { persist: false })
    else if (displayUrl) photoFlow?.setRef(who, null, { persist: false, displayUrl })
  }
}

const forgetRoot = (root: HTMLElement): void => {
  // A newer composer may have taken its place.
  if (getQualityRoot() === root) setQualityRoot(null)
}

/** Brings the composer's page in `root` to life. */
export const mountCoupleSelfie: MountCoupleSelfie = (root, options = {}) => {
  setQualityRoot(root)
  try {
    initQuality(options.qualityTier)
  } catch (error) {
    // A failed mount returns no `dispose`, so the root has to be given up here before the error
    // goes on to the caller.
    forgetRoot(root)
    throw error
  }
  const stageRoot = root.querySelector<HTMLElement>('#stage-root')
  const canDraw = hasWebGL2()
  if (!canDraw) showWebGLMessage()
  // Without WebGL 2 or a stage element the host still gets a working handle: `back` goes straight
  // to `onBack` with no question, and `dispose` has only the root to give up.
  if (!canDraw || !stageRoot) {
    return { back: () => options.onBack?.(), dispose: () => forgetRoot(root) }
  }

  // `hasHostColors` is split off because it concerns only the dock; the remaining settings go to
  // both the stage and the composer.
  const { hasHostColors, ...settings } = readSettings(options)
  const names = readNames(options)
  const app = createPoseStage(
    stageRoot,
    { ...settings, nameA: names.A, nameB: names.B },
    {
      orbitFraming: { ...DEFAULT_ORBIT_FRAMING, ...options.framing },
      shotFromScreen: options.shotFromScreen,
    },
  )
  const toast = createToast(root.querySelector('#toast'))
  const composer = createComposer(root, app, options, settings, toast.show)
  measurePage(composer)
  // Sets `composer.photoFlow`, which `showReferences` reads further down; in the other order the
  // references would be dropped silently by its `?.`.
  startPhotoFlow(composer, options)
  applyHostSwatches(composer, readSwatches(options.colorSwatches))
  bindControls(composer)
  showFirstState(composer, hasHostColors)
  installDeveloperHook(composer)
  // Skipped unless the host gave both heights.
  if (hasBothHeights(options)) setComposerHeights(composer, settings.heightA, settings.heightB)
  showReferences(composer, options)
  const question = setUpLeaveQuestion(composer, options.onBack)

  return {
    back: question.back,
    dispose() {
      // Makes a second call do nothing, so no clean-up runs twice.
      if (composer.isDisposed) return
      // Raised before the teardown, so whatever runs during the steps below already finds the
      // composer disposed.
      composer.isDisposed = true
      question.close()
      toast.clear()
      composer.cleanUps.forEach((cleanUp) => cleanUp())
      clearLastShot(composer)
      composer.photoFlow?.release()
      // The photo flow was handed `app`, so the stage goes only after the flow is released and the
      // clean-ups have run.
      app.dispose()
      forgetRoot(root)
    },
  }
}
