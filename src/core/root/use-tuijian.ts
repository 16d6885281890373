import { assertRecordSavable } from '@/core/guard/save-guards'
import { guardedActions } from './guarded-actions'
import { core } from './instances'

export function useTuijian() {
  const checks = {
    createAiCharacterDraft: assertRecordSavable,
    createWishCharacterDraft: assertRecordSavable,
    createWriterDetailCompletion: assertRecordSavable,
  }
  return { actions: guardedActions(core().tuijian.actions, checks) }
}
