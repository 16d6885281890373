/*
 * Defines the tuijian service and gives screens its actions alone, without state or api. The three
 * that take a person's draft have their whole record checked.
 */
import { assertRecordSavable } from '@/core/guard/save-guards'
import { createTuijianApp } from '@/creator/data/tuijian-app'
import { defineService } from './app-services'
import { guardedActions } from './guarded-actions'

const tuijianService = defineService('tuijian', createTuijianApp)

export function useTuijian() {
  const checks = {
    createAiCharacterDraft: assertRecordSavable,
    createWishCharacterDraft: assertRecordSavable,
    createWriterDetailCompletion: assertRecordSavable,
  }
  return { actions: guardedActions(tuijianService().actions, checks) }
}
