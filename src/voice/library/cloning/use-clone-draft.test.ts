/*
 * Runs the draft composable on fake timers, with real tuning and polling but mocked server calls
 * and playback. `begin` hands in the first draft, moving the clock makes the polling ask, and
 * `server.load` supplies the answers. Composables are created anew in their own scope for each
 * test, because they stop their work when that scope is disposed.
 */
import { effectScope, ref, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CloneMaterialDraft } from '../catalogue/clone-draft'
import { useCloneDraft } from './use-clone-draft'
import { usePreviewTuning } from './use-preview-tuning'

const server = vi.hoisted(() => ({ load: vi.fn(), reclone: vi.fn(), play: vi.fn() }))
vi.mock('../catalogue/clone-draft', () => ({ loadMyCloneMaterialDraft: server.load }))
vi.mock('../catalogue/use-tts-voices', () => ({
  useTtsVoices: () => ({ recloneMyCloneMaterialDraft: server.reclone }),
}))
vi.mock('../voice-preview-playback', () => ({ playVoicePreview: server.play, stopVoicePreview: vi.fn() }))

const ready: CloneMaterialDraft = {
  draftId: 'd',
  status: 'READY',
  previewAudioUrl: '/1.wav',
  previewText: '终于等到你了。',
  ttsLanguage: 'Chinese',
  previewCount: 1,
  previewLimit: 5,
  displayTitle: '我的声音',
  voiceId: 'v',
  errorMessage: '',
}
const processing: CloneMaterialDraft = { ...ready, status: 'PROCESSING', previewAudioUrl: '' }
const error = ref('')
let scope: EffectScope
let tuning: ReturnType<typeof usePreviewTuning>
let page: ReturnType<typeof useCloneDraft>

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  error.value = ''
  scope = effectScope()
  scope.run(() => {
    tuning = usePreviewTuning()
    const source = () => ({ material: null, file: null })
    page = useCloneDraft({ tuning, error, playing: ref(''), source, onSaved: vi.fn() })
  })
})
afterEach(() => {
  scope.stop()
  // Checked after the scope has stopped, so a poll or progress timer that outlives its page fails
  // the test.
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})

test('a new voice is waited for through five failures, with one question at a time', async () => {
  // Holds the resolver of the question that is still open, so the test decides when the sixth one
  // is answered.
  let answer: (draft: CloneMaterialDraft) => void = () => {}
  for (let failure = 0; failure < 5; failure++) server.load.mockRejectedValueOnce(new Error('offline'))
  server.load.mockImplementation(() => new Promise((resolve) => (answer = resolve)))
  page.begin(processing)
  await vi.advanceTimersByTimeAsync(15_000)
  // Six calls even after 15 seconds: the open sixth question keeps a seventh from being asked.
  expect([page.draft.value?.status, error.value, server.load.mock.calls.length]).toEqual([
    'PROCESSING',
    '',
    6,
  ])
  answer(ready)
  await vi.advanceTimersByTimeAsync(3000)
  expect([page.draft.value?.status, page.progress.value, page.canSave.value]).toEqual(['READY', 100, true])
  // A first preview waits to be played by the user; only a changed one starts by itself.
  expect(server.play).not.toHaveBeenCalled()
})

test('the sixth failure ends the waiting', async () => {
  server.load.mockRejectedValue(new Error('clone_material_object_missing'))
  page.begin(processing)
  await vi.advanceTimersByTimeAsync(9000)
  expect([server.load.mock.calls.length, error.value]).toEqual([6, '素材已失效'])
})

test('after the sixth failure the earlier preview can be kept, or the new one asked for again', async () => {
  page.begin(ready)
  tuning.accent.value = 'English'
  server.reclone.mockResolvedValue(processing)
  server.load.mockRejectedValue(new Error('offline'))
  await page.reclone()
  await vi.advanceTimersByTimeAsync(9000)
  // Giving up puts the accent back to that of the kept draft. Nothing then differs from what can
  // be heard, so saving is allowed.
  expect([page.hasStalled.value, page.canSave.value, tuning.accent.value]).toEqual([true, true, 'Chinese'])

  server.load.mockResolvedValue({ ...ready, ttsLanguage: 'English', previewAudioUrl: '/2.wav' })
  page.askAgain()
  // No time needs to pass, because asking again sends the first question at once. The wish for
  // English is restored with it.
  await vi.advanceTimersByTimeAsync(0)
  expect([page.hasStalled.value, page.canSave.value, tuning.accent.value]).toEqual([false, true, 'English'])
})

test('a changed preview plays by itself; one that fails leaves the earlier one', async () => {
  page.begin(ready)
  tuning.accent.value = 'English'
  // The chosen accent is no longer the one in the preview, so saving is blocked until it is made
  // again.
  expect([page.needsAdjustment.value, page.canSave.value]).toEqual([true, false])
  server.reclone.mockResolvedValue(processing)
  server.load.mockResolvedValueOnce({ ...processing, status: 'FAILED', errorMessage: '2037' })
  await page.reclone()
  await vi.advanceTimersByTimeAsync(0)
  // The draft is still the earlier one, not the failed answer, whose message only reaches the
  // error line.
  expect([page.draft.value, page.isRecloning.value, error.value]).toEqual([ready, false, '素材太短'])

  // Five of five previews are used. That rules out another attempt but not saving.
  const changed = { ...ready, ttsLanguage: 'English', previewAudioUrl: '/2.wav', previewCount: 5 }
  server.load.mockResolvedValue(changed)
  // The failure left the accent on English, so this asks for the same change again.
  await page.reclone()
  await vi.advanceTimersByTimeAsync(0)
  expect(server.play.mock.lastCall?.[0]).toBe('/2.wav')
  expect([page.needsAdjustment.value, page.canSave.value, page.isUsedUp.value]).toEqual([false, true, true])
})
