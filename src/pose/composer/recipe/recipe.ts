/*
 * Copies the pose into a plain object and saves it as a JSON file. Pose data comes from the app's
 * state, the two colours from the composer's own.
 */
import type { Composer } from '../composer'
import { downloadBlob } from '../shot/share-or-download'

/**
 * Derived from the function, so a field added there changes this type as well.
 */
export type CoupleRecipe = ReturnType<typeof getRecipe>

/** The pose as it stands, so that it can be made again. */
export function getRecipe({ app, state }: Composer, now = new Date()) {
  const pose = app.getState()
  return {
    format: 'couple-pose-recipe',
    version: 2,
    savedAt: now.toISOString(),
    actionId: pose.actionId,
    posePresetId: pose.posePresetId,
    heightA: pose.heightA,
    heightB: pose.heightB,
    colorA: state.colorA,
    colorB: state.colorB,
    manualBody: pose.manualBody,
    headEdits: pose.headEdits,
    offsets: pose.offsets,
    legTargets: pose.legTargets,
    armTargets: pose.armTargets,
    armElbowTargets: pose.armElbowTargets,
    handProps: pose.handProps,
    userHandProps: pose.userHandProps,
    handContact: pose.handContact,
    manualOverlap: pose.manualOverlap,
    view: pose.view,
    freePose: app.getFreePose() ?? null,
  }
}

export function saveRecipe(composer: Composer): void {
  // One moment serves both the file name and `savedAt`, so the two agree.
  const now = new Date()
  const text = JSON.stringify(getRecipe(composer, now), null, 2)
  // Colons and dots become dashes, since some file systems refuse colons: `10:20:30.456Z` turns
  // into `10-20-30-456Z`.
  const name = `couple-recipe-${now.toISOString().replace(/[:.]/g, '-')}.json`
  downloadBlob(new Blob([text], { type: 'application/json' }), name)
  composer.showToast('配方已保存为 JSON')
}
