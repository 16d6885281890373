import { findAction } from '@/pose/engine/actions/pose-actions'
import type { Composer } from '../composer'
import { setActive, setText } from '../elements'

/** Names the pose, and marks it among those to pick from. */
export function syncActionStatus({ app, find, findAll }: Composer): void {
  const { posePresetId } = app.getState()
  setText(find('#action-status'), (posePresetId && findAction(posePresetId)?.label) || '自由编辑')
  for (const choice of findAll('#action-interaction-options [data-interaction-id]')) {
    setActive(choice, choice.dataset.interactionId === posePresetId)
  }
}
