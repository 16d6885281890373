/*
 * Builds the one mutable record that the rest of the composer's functions take as their argument
 * and change in place. Mount options and settings are combined with the starting values here, and
 * the caller gets the same object that the pickAction closure holds.
 */
import type { PoseSettings } from '../engine/figures/proportions'
import { STAGE_THEME } from '../engine/look/stage-theme'
import type { PoseStageApi } from '../stage/pose-stage-api'
import type { Composer } from './composer'
import type { CoupleSelfieMountOptions } from './mount-types'
import { pickAction } from './poses/pick-action'
import { readGender, readNames } from './read-mount-options'

/** The record as it is before anybody has touched anything. */
export function createComposer(
  root: HTMLElement,
  app: PoseStageApi,
  options: CoupleSelfieMountOptions,
  settings: PoseSettings,
  showToast: (text: string) => void,
): Composer {
  // In state the settings are spread first, so the keys written after them win over settings of
  // the same name.
  const composer: Composer = {
    root,
    app,
    isDock: STAGE_THEME === 'dezaz',
    shotFromScreen: options.shotFromScreen ?? false,
    names: readNames(options),
    state: {
      ...settings,
      genderA: readGender(options.maskGender),
      genderB: readGender(options.peerGender),
      view: 'orbit',
      editMode: false,
      heightLabelsVisible: true,
      nameLabelsVisible: true,
    },
    photoFlow: null,
    selectedHand: { owner: 'B', side: 'left' },
    sheet: null,
    isSwitchingSheet: false,
    isCollapsed: false,
    peoplePerson: 'A',
    freePerson: 'A',
    poseMode: 'preset',
    poseChip: '自拍',
    autoSelfie: false,
    lastShot: null,
    isDisposed: false,
    cleanUps: [],
    // Looks up afresh on each call, so an element that was moved or replaced inside root is still
    // found, and one that isn't there gives null.
    find: (selector) => root.querySelector(selector),
    findAll: <T extends HTMLElement>(selector: string) => [...root.querySelectorAll<T>(selector)],
    showToast,
    // The closure names composer while it is still being built; that works because it reads the
    // variable when called, not here.
    pickAction: (id) => pickAction(composer, id),
  }
  return composer
}
