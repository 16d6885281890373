/*
 * Fills the pose library and fetches its pictures afterwards. buildPoseLibrary works with whatever
 * has been loaded so far, and loadPoseThumbs builds the library again once the picture module is
 * there. Module and pending load are shared by all composers, while cards and buttons are made for
 * each one. A build ends by syncing the status, because fresh buttons don't show the current pose
 * yet.
 */
import { chipOfAction } from '@/pose/engine/actions/pose-chips'
import type { Composer } from '../composer'
import { createButton, createPart } from '../elements'
import { withNames } from '../read-mount-options'
import { syncActionStatus } from './action-status'
import { createPoseCard, type Thumbs } from './pose-card'
import { fillPoseGrid } from './pose-chips'
import { listPoseGroups } from './pose-groups'

/**
 * Null until the first successful load, and kept from then on.
 */
let thumbs: Thumbs = null
let loading: Promise<void> | null = null

function buildCards(composer: Composer): HTMLElement[] {
  return listPoseGroups().flatMap(({ actions }) =>
    actions.flatMap((action) => {
      const chip = chipOfAction(action.id)
      const label = withNames(action.label, composer.names)
      // An action without a chip gets no card, as flatMap drops the empty list.
      return chip ? createPoseCard(action, { label, chip, thumbs }, () => composer.pickAction(action.id)) : []
    }),
  )
}

function buildSections({ names, pickAction }: Composer): HTMLElement[] {
  return listPoseGroups().map(({ label, actions }) => {
    const section = createPart('action-library-section', '', 'div')
    const options = createPart('action-options', '', 'div')
    options.append(
      ...actions.map((action) =>
        createButton(
          {
            className: 'action-option',
            text: withNames(action.label, names),
            data: { interactionId: action.id },
          },
          () => pickAction(action.id),
        ),
      ),
    )
    section.append(createPart('action-section-label', label, 'div'), options)
    return section
  })
}

/** All that the two can do: cards by chip over the dock, else buttons by number. */
export function buildPoseLibrary(composer: Composer): void {
  const library = composer.find('#action-interaction-options')
  if (composer.isDock) {
    // The grid has to be in the page first, because fillPoseGrid looks it up there.
    library?.replaceChildren(createPart('action-options pose-grid', '', 'div'))
    fillPoseGrid(composer, buildCards(composer))
  } else library?.replaceChildren(...buildSections(composer))
  syncActionStatus(composer)
}

/** One load for everybody. After a failed one the next opening tries again. */
export async function loadPoseThumbs(composer: Composer): Promise<void> {
  // Nothing to redraw here: a library built after the load already got its pictures from
  // buildCards.
  if (thumbs) return
  // Calls that come while the import is running wait for the same promise; each then rebuilds its
  // own composer's library.
  loading ??= import('./pose-thumbs').then((module) => {
    thumbs = module
    console.info('[quality] pose thumbnails decoded')
  })
  try {
    await loading
    // The composer may have been disposed of during the wait, and its page must then be left
    // alone.
    if (!composer.isDisposed) buildPoseLibrary(composer)
  } catch (error) {
    // A rejected promise left here would make every later call fail without a new import.
    loading = null
    console.warn('[cw-pose] pose pictures not loaded', error)
  }
}
