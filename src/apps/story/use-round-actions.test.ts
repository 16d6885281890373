/*
 * Checks that a line the user typed survives a failed send. The story state is a plain shallow ref
 * behind a mocked useStory, so each step can play the store's part: loading starts, then ends with
 * an error, then the next round arrives. The composable runs in an effect scope because its
 * watchers need no component here.
 */
import { effectScope, nextTick, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { STORY_INITIAL_STATE, type StoryState } from './data/story-state'
import { useRoundActions } from './use-round-actions'

const state = shallowRef<StoryState>({ ...STORY_INITIAL_STATE, storySessionId: 's', currentRoundId: 'r' })
const selectStoryOption = vi.fn()
vi.mock('@/core/root/use-story', () => ({ useStory: () => ({ state, actions: { selectStoryOption } }) }))

/**
 * Waiting a tick lets the composable's watchers see each state singly; two changes within one tick
 * would reach them as one.
 */
async function change(changes: Partial<StoryState>): Promise<void> {
  state.value = { ...state.value, ...changes }
  await nextTick()
}

test('a line of the user’s own stays until it has reached the story', async () => {
  const { ownLine, chosenKey, sendOwnLine } = effectScope().run(useRoundActions)!
  ownLine.value = '我们都不留下'
  selectStoryOption.mockRejectedValueOnce(new Error('ws_not_connected'))
  const sending = sendOwnLine()
  await change({ loading: true, lastError: null })
  await change({ loading: false, lastError: 'ws_not_connected' })
  await sending
  expect([ownLine.value, chosenKey.value]).toEqual(['我们都不留下', null])
  // The server had it all the same.
  await change({ currentRoundId: 'next' })
  expect(ownLine.value).toBe('')
})
