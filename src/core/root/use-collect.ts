import { assertTextsSavable } from '@/core/guard/save-guards'
import { guardedActions } from './guarded-actions'
import { core } from './instances'
import { mirrors } from './mirrors'

interface WrittenTexts {
  title?: string
  bodyText?: string
  name?: string
}

const checkTexts = ({ title = '', bodyText = '', name = '' }: WrittenTexts) =>
  assertTextsSavable(title, bodyText, name)

export function useCollect() {
  const { actions, api } = core().collect
  const checks = {
    updateManualItem: checkTexts,
    updateItemBody: checkTexts,
    createFolder: checkTexts,
    updateFolder: (_folderId: string, changes: WrittenTexts) => checkTexts(changes),
    ingest: checkTexts,
    createComment: checkTexts,
  }
  return { state: mirrors.collect, actions: guardedActions(actions, checks), api }
}
