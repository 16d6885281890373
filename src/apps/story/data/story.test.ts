/*
 * Runs the actions and the command handler against one real store, with the signal submitter and
 * the API mocked, and checks `storyProgress` by itself from a table. The longer tests play the
 * server by hand: the mock answers the signal, and `command` delivers what would be pushed
 * afterwards. The order of these calls is what they check.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createAppStore } from '@/core/app-store'
import { StoryActions } from './story-actions'
import type { StoryApi } from './story-api'
import { handleStoryCommand } from './story-commands'
import { storyProgress } from './story-progress'
import { NO_GENERATION, type StoryRound, type StorySessionDetail } from './story-records'
import { STORY_INITIAL_STATE } from './story-state'

const submit = vi.fn()
/**
 * Has just the two reads that `fetchProgress` uses; an action that needs another one would fail
 * with a TypeError.
 */
const api = { fetchSessionDetail: vi.fn(), fetchSceneCandidates: vi.fn() }
const store = createAppStore('dovuvarozire', STORY_INITIAL_STATE)
const actions = new StoryActions({ submit, userId: 'u' }, store, api as unknown as StoryApi)
const command = (type: string, payload: Record<string, unknown>) =>
  handleStoryCommand(store, { commandType: `dovuvarozire.${type}`, payload } as never)

const round: StoryRound = {
  roundIndex: 1,
  roundId: 'r',
  assistantBody: '雪',
  options: [{ optionKey: 'a', optionText: '走', sortOrder: 0 }],
  selectedOptionKey: null,
  isEnding: false,
}
const detail: StorySessionDetail = {
  session: { status: 'active' },
  participants: [],
  scene: { short_title: '末班电车' },
  rounds: [round],
  scrollBody: '雪',
  currentGeneration: NO_GENERATION,
}
const failed = { status: 'failed' as const, retryable: true }

beforeEach(() => {
  // The reset also removes the hand-held promise that one test sets as the return value. Store and
  // actions are shared by the tests, so the state has to be put back as well.
  submit.mockReset().mockResolvedValue({ ok: true, storySessionId: 's' })
  store.update(STORY_INITIAL_STATE)
})

// Each case changes one basic session, open at its first round, and names only the fields that
// matter, since `toMatchObject` ignores the others.
test.each([
  [{}, { status: 'narrating', loading: false, currentOptions: round.options }],
  [{ rounds: [] }, { status: 'narrating', loading: true }],
  [{ rounds: [{ ...round, selectedOptionKey: 'a' }] }, { loading: true, currentOptions: [] }],
  [{ rounds: [{ ...round, selectedOptionKey: 'a' }], currentGeneration: failed }, { loading: false }],
  [{ rounds: [{ ...round, assistantBody: ' ', options: [] }] }, { currentRoundCleared: true }],
  [
    { currentGeneration: { status: 'running' as const, retryable: false } },
    { loading: true, currentOptions: [] },
  ],
  [{ scene: null, rounds: [] }, { status: 'waiting_scene' }],
  [{ session: { status: 'ended' } }, { status: 'ended', currentOptions: [] }],
])('%j stands at %j', (change, progress) =>
  expect(storyProgress({ ...detail, ...change }, [])).toMatchObject(progress),
)

test('a choice is written into the story, and what comes next replaces it', async () => {
  await actions.startStory(['c'])
  // An empty list must not end the waiting; the next command, with one candidate, does.
  command('show_scene_candidates', { storySessionId: 's', candidates: [] })
  expect(store.getState().status).toBe('waiting_scene')
  command('show_scene_candidates', { storySessionId: 's', candidates: [{ candidateId: 'x' }] })
  expect(store.getState().status).toBe('scene_selecting')
  await actions.commitStoryScene('s', 'x', '', '')
  // Given out of order and with one lacking a key: sorting by 2 and 1 leaves `b` before `a`, and
  // the third is dropped although its 0 would put it first.
  const options = [
    { optionKey: 'a', optionText: '走', sortOrder: 2 },
    { optionKey: 'b', optionText: '停', sortOrder: 1 },
    { optionKey: '', optionText: '?', sortOrder: 0 },
  ]
  command('show_narrative_round', { roundIndex: 1, roundId: 'r', assistantBody: '雪', options })
  expect(store.getState().currentOptions.map(({ optionKey }) => optionKey)).toEqual(['b', 'a'])
  // The round had set `loading` to false; the choice sets it to true again, and it stays so after
  // the answer because the next round is awaited.
  await actions.selectStoryOption('s', 1, 'a', { optionText: '走' })
  expect(store.getState()).toMatchObject({
    currentAssistantBody: '雪\n\n[user-choice]走[/user-choice]',
    currentOptions: [],
    loading: true,
  })
})

test('what arrives for a story that was left changes nothing', async () => {
  let answer = (_ack: object): void => undefined
  // The promise runs its function at once, so `answer` is the real `resolve` before the story
  // starts, and the test decides when the server replies.
  submit.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const starting = actions.startStory(['c'])
  // Has to come before the answer: leaving raises `visit`, so the id in the late reply is not
  // stored.
  actions.startHistory()
  answer({ ok: true, storySessionId: 's' })
  await starting
  // Dropped for another reason than the answer: `loading_history` is not a step in which a round
  // is awaited.
  command('show_narrative_round', { roundIndex: 1, roundId: 'r', assistantBody: '雪' })
  expect(store.getState()).toMatchObject({ status: 'loading_history', storySessionId: null, loading: false })
})

test('rounds that are not there can be neither deleted nor tried again', async () => {
  await expect(actions.deleteCurrentRound()).rejects.toThrow('story_round_not_found')
  // Gets the retry past its check for a session, so that it fails on the generation, which never
  // ran. Both checks come before anything is sent.
  store.update({ storySessionId: 's' })
  await expect(actions.retryGeneration()).rejects.toThrow('generation_not_failed')
  expect(submit).not.toHaveBeenCalled()
})
