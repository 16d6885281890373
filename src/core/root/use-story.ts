import { assertTextsSendable } from '@/core/guard/save-guards'
import { guardedActions } from './guarded-actions'
import { core } from './instances'
import { mirrors } from './mirrors'

export function useStory() {
  const { actions, api } = core().story
  const selectStoryOption = (
    _session: string,
    _round: string,
    _key: string,
    extra?: { optionText?: string },
  ) => {
    if (extra?.optionText?.trim()) assertTextsSendable(extra.optionText)
  }
  return { state: mirrors.story, actions: guardedActions(actions, { selectStoryOption }), api }
}
