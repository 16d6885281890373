/*
 * Defines the collect service with a mirrored state, and gives screens that state, the api and the
 * actions. Actions that save written texts are paired by name with a check.
 */
import { createCollectApp } from '@/apps/collect/data/collect-app'
import { assertTextsSavable } from '@/core/guard/save-guards'
import { defineService } from './app-services'
import { guardedActions } from './guarded-actions'
import { mirrored, mirrors } from './mirrors'

export const collectService = defineService('collect', mirrored(mirrors.collect, createCollectApp))

interface WrittenTexts {
  title?: string
  bodyText?: string
  name?: string
}

/**
 * A missing text counts as empty, so a change of { title: 'a' } is checked as 'a', '', ''.
 */
const checkTexts = ({ title = '', bodyText = '', name = '' }: WrittenTexts) =>
  assertTextsSavable(title, bodyText, name)

export function useCollect() {
  const { actions, api } = collectService()
  const checks = {
    updateManualItem: checkTexts,
    updateItemBody: checkTexts,
    createFolder: checkTexts,
    // The folder's id comes first here, so the texts are in the second argument.
    updateFolder: (_folderId: string, changes: WrittenTexts) => checkTexts(changes),
    ingest: checkTexts,
    createComment: checkTexts,
  }
  return { state: mirrors.collect, actions: guardedActions(actions, checks), api }
}
