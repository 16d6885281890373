/*
 * Defines the story service with a mirrored state and gives it to screens, with a check on the
 * text sent along with a chosen option.
 */
import { createStoryApp } from '@/apps/story/data/story-app'
import { assertTextsSendable } from '@/core/guard/save-guards'
import { defineService } from './app-services'
import { guardedActions } from './guarded-actions'
import { mirrored, mirrors } from './mirrors'

export const storyService = defineService('story', mirrored(mirrors.story, createStoryApp))

export function useStory() {
  const { actions, api } = storyService()
  const selectStoryOption = (
    _session: string,
    _round: string,
    _key: string,
    extra?: { optionText?: string },
  ) => {
    // The text is optional: with none, or with blanks only, there is nothing to check.
    if (extra?.optionText?.trim()) assertTextsSendable(extra.optionText)
  }
  return { state: mirrors.story, actions: guardedActions(actions, { selectStoryOption }), api }
}
