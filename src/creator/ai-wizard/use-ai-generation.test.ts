/*
 * Runs the generation against a mocked server and fake timers, together with the real draft
 * session. Opening a page here means stopping the previous effect scope and building a reactive
 * draft from what the session holds, as a return to the page would. The cases follow when a
 * request id is reused, what a refusal leaves alone, and what becomes of an answer that arrives
 * after the page has gone.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive, ref, type EffectScope } from 'vue'
import { aiCreateSession, emptyAiCreateDraft, readAiCreateDraft } from './ai-create-draft'
import { useAiGeneration } from './use-ai-generation'

/**
 * Vitest lifts `vi.mock` above the imports, so the functions its factories use have to be made in
 * `vi.hoisted`.
 */
const server = vi.hoisted(() => ({ createAiCharacterDraft: vi.fn(), fetchAiCharacterDraft: vi.fn() }))
vi.mock('@/core/root/use-tuijian', () => ({ useTuijian: () => ({ actions: server }) }))
vi.mock('./ai-wizard-api', () => ({ fetchAiCharacterDraft: server.fetchAiCharacterDraft }))

const found = (status: string, structuredProfile = {}) => ({
  id: 'd',
  status,
  displayName: '陆遥',
  structuredProfile,
})
/**
 * The second argument of the call is the id by which a repeated request can be recognised.
 */
const ids = () => server.createAiCharacterDraft.mock.calls.map(([, id]) => id as string)
/**
 * The async form also lets promises settle between timers, which the chain of asking and waiting
 * needs.
 */
const later = (ms: number) => vi.advanceTimersByTimeAsync(ms)

let scope: EffectScope
/**
 * Stopping the old scope makes its run outdated, so two pages never write at once.
 */
function open() {
  scope?.stop()
  scope = effectScope()
  const draft = reactive(aiCreateSession.open().draft ?? emptyAiCreateDraft())
  const message = ref('')
  const generation = scope.run(() => useAiGeneration(draft, message, () => undefined))!
  return { draft, message, ...generation }
}

// The reset wipes the mocks' behaviour, so the default answers have to be set after it. The
// function returned is run by Vitest after the test.
beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  aiCreateSession.clear()
  server.createAiCharacterDraft.mockResolvedValue({ draftId: 'd' })
  server.fetchAiCharacterDraft.mockResolvedValue(found('processing'))
  return () => {
    scope.stop()
    vi.useRealTimers()
  }
})

test('the same answers ask for the same somebody until it is known what became of them', async () => {
  const page = open()
  page.draft.answers = { gender: '女', __bond_mode: '' }
  page.draft.cultivationType = 'cultivate'
  // An error without an outcome leaves it open whether the server got the request, so the id has
  // to be kept for the next try.
  server.createAiCharacterDraft.mockRejectedValueOnce(new Error('ack_timeout'))
  await page.generate()
  expect([page.draft.mode, page.message.value, page.isGenerating.value]).toEqual([
    'wizard',
    expect.any(String),
    false,
  ])

  // Not awaited, because it can't finish until the clock is moved further down.
  void page.generate()
  await later(1300)
  // The bond mode answer is stripped before sending; it reaches the result through
  // `cultivationType` instead.
  expect(server.createAiCharacterDraft.mock.calls[1]?.[0]).toEqual({ gender: '女' })
  // One question that gets lost doesn't end it.
  server.fetchAiCharacterDraft.mockRejectedValueOnce(new Error('offline'))
  // Polls fall 1200 ms apart: still processing at 0 and 1200, lost at 2400, generated at 3600, and
  // shown after another 700 ms at 4300, well within the time passed below.
  server.fetchAiCharacterDraft.mockResolvedValue(found('generated', { relationship: '师父' }))
  await later(5000)
  expect(page.draft).toMatchObject({ mode: 'preview', draftDisplayName: '陆遥' })
  // The server wrote 师父, but the relationship is set to fit the 'cultivate' mode.
  expect(page.draft.draftStructuredProfile.relationship).toBe('好友')

  server.fetchAiCharacterDraft.mockResolvedValue(found('failed'))
  // Can be awaited without moving the clock, since 'failed' settles at the first question.
  await page.generate(true)
  expect(page.draft).toMatchObject({ mode: 'failed', draftDisplayName: '' })
  await page.generate()
  const [first, again, another, afterFailure] = ids()
  expect(again).toBe(first)
  // The first id was given up for a fresh request, and the failure then settled that one, so the
  // last call needs a third.
  expect(new Set([first, another, afterFailure]).size).toBe(3)
})

test('refused, whoever was there before still is', async () => {
  const page = open()
  Object.assign(page.draft, { mode: 'preview', draftDisplayName: '旧人' })
  server.createAiCharacterDraft.mockRejectedValue(
    Object.assign(new Error('电量不足'), { outcome: 'refused' }),
  )
  // A fresh request from the preview is refused before anything in the draft is touched, so mode
  // and name stay.
  await page.generate(true)
  expect(page.draft).toMatchObject({ mode: 'preview', draftDisplayName: '旧人' })
  expect(page.message.value).toBe('电量不足')
})

test('a draft asked for by a page that has gone is there when it comes back', async () => {
  let answer = (_ack: object) => {}
  server.createAiCharacterDraft.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  void open().generate()
  // Stops the scope while the request is still open. The answer then goes into the session but not
  // into the old page's draft.
  scope.stop()
  answer({ draftId: 'late' })
  await later(0)
  const page = open()
  expect(page.draft).toMatchObject({ mode: 'wizard', draftId: 'late' })
  expect(server.fetchAiCharacterDraft).not.toHaveBeenCalled()
  server.fetchAiCharacterDraft.mockResolvedValue(found('generated'))
  // No clock is needed here either: `resume` settles a finished draft at once, without the pause
  // that `generate` makes.
  await page.resume('late')
  expect(page.draft.mode).toBe('preview')
})

test('a stored draft is read for what it is, and given up it stays gone', () => {
  expect(readAiCreateDraft('x')).toBeNull()
  // Each bad value falls back by itself: the unknown mode to 'wizard', -1 to 0, the blank id to
  // null, and the number among the answers is left out.
  expect(readAiCreateDraft({ mode: 'x', stepIndex: -1, answers: { a: 'b', c: 1 }, draftId: ' ' })).toEqual({
    ...emptyAiCreateDraft(),
    answers: { a: 'b' },
  })
  aiCreateSession.open()
  aiCreateSession.save({ stepIndex: 3 })
  expect(aiCreateSession.open()).toMatchObject({ draft: { stepIndex: 3 }, isLegacy: false })
  aiCreateSession.clear()
  // A save after `clear` is ignored until the session is opened again, so a late answer can't
  // bring back what was given up.
  aiCreateSession.save({ draftId: 'late' })
  expect(aiCreateSession.open().draft).toBeNull()
})
