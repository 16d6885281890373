/*
 * Tests the commit watcher on a fake route stack with one page, and the voice call tips with
 * mocked dialogs and texts. Commits pass through the real builders, reader and waiters: a test
 * puts the props on the page, the watcher applies them, and the picker's promise tells how it
 * ended. The clock is faked, so that tokens and the 45 second wait are under the tests' control.
 */
import { mount } from '@vue/test-utils'
import { nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showEntryBillingTipOnce, showTogetherTipOnce } from './voice-call-tips'
import { watchVoiceSelectionCommit, type ApplyVoiceSelection } from './voice-selection'
import {
  buildLanguageOnlyCommitProps,
  buildVoiceCommitProps,
  readVoiceSelectionCommit,
  VOICE_SELECTION_COMMIT_SKIP,
  waitForVoiceSelectionCommit,
} from './voice-selection-commits'

const routeStack = ref<{ routeKey: string; props: Record<string, unknown> }[]>([])
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => ({}) }))
vi.mock('@/shell/navigation/use-shell-navigation', () => ({
  useShellNavigation: () => ({
    routeStack,
    patchRouteProps(_key: string, patch: object) {
      // A new array with merged props lets the watcher see the change; the key is ignored, as
      // there is only one page.
      routeStack.value = [{ routeKey: 'page', props: { ...routeStack.value[0]?.props, ...patch } }]
    },
  }),
}))

beforeEach(() => {
  vi.useFakeTimers({ now: 1000 })
  routeStack.value = [{ routeKey: 'page', props: {} }]
})
afterEach(() => vi.useRealTimers())

function watchWith(apply: ApplyVoiceSelection) {
  // The watcher uses onMounted, so it has to be set up inside a component; this one renders
  // nothing.
  mount({ setup: () => (watchVoiceSelectionCommit('page', apply), () => null) })
}
async function commit(voiceId: string, ownerId?: string) {
  // Each commit needs a token of its own: from 1000 the clock gives 1001, then 1002.
  vi.advanceTimersByTime(1)
  const props = buildVoiceCommitProps(voiceId, { ownerId })
  // The waiter must exist before the watcher can answer it.
  const isSaved = waitForVoiceSelectionCommit(props.voiceSelectionCommitToken)
  routeStack.value = [{ routeKey: 'page', props }]
  await nextTick()
  // Wrapped in an object, since an async function that returned the bare promise would itself wait
  // for the save.
  return { isSaved }
}

test('choices are saved one after the other, and a newer one outlives the tidying of the older', async () => {
  const finish: (() => void)[] = []
  const applied: unknown[] = []
  watchWith((voiceId) => {
    applied.push(voiceId)
    return new Promise<void>((resolve) => finish.push(resolve))
  })
  const first = await commit('a')
  const second = await commit('b')
  // 'b' is queued until 'a' has finished.
  expect(applied).toEqual(['a'])
  finish[0]!()
  expect(await first.isSaved).toBe(true)
  // The page holds token 1002 by now, so the end of 1001 must not empty the props.
  expect(readVoiceSelectionCommit(routeStack.value[0]!.props)?.voiceId).toBe('b')
  await vi.waitFor(() => expect(applied).toEqual(['a', 'b']))
  finish[1]!()
  expect(await second.isSaved).toBe(true)
  expect(readVoiceSelectionCommit(routeStack.value[0]!.props)).toBeNull()
})

test('a failure is told to the picker; a choice for another page is left to it, until the wait ends', async () => {
  vi.spyOn(console, 'warn').mockReturnValue(undefined)
  watchWith((_voice, _language, { ownerId }) => {
    if (ownerId) return VOICE_SELECTION_COMMIT_SKIP
    throw new Error('offline')
  })
  expect(await (await commit('a')).isSaved).toBe(false)
  const { isSaved } = await commit('b', 'somebody')
  // One second before the wait ends, the skipped commit is still on the page.
  await vi.advanceTimersByTimeAsync(44_000)
  expect(readVoiceSelectionCommit(routeStack.value[0]!.props)?.ownerId).toBe('somebody')
  await vi.advanceTimersByTimeAsync(1000)
  expect(await isSaved).toBe(false)
})

test('a language alone needs one', () => {
  expect(readVoiceSelectionCommit(buildLanguageOnlyCommitProps(' '))).toBeNull()
  expect(readVoiceSelectionCommit({ voiceSelectionCommitToken: 'x' })).toBeNull()
  expect(readVoiceSelectionCommit(buildLanguageOnlyCommitProps(' 粤语 '))).toMatchObject({
    kind: 'languageOnly',
    commonLanguage: '粤语',
    voiceId: null,
  })
})

test('a tip is shown once, and not at all while the server has nothing whole to say', async () => {
  const alert = vi.fn(async () => undefined)
  const tip = (message: string) => ({ title: '', message, confirmText: '' })
  const fetchTips = vi.fn(async () => ({ entryBilling: tip('每分钟'), together: tip(' ') }))
  // The blank text for the other tip makes the whole answer unusable, so this tip isn't shown and
  // nothing is cached.
  expect(await showEntryBillingTipOnce(alert, fetchTips)).toBe(false)
  fetchTips.mockResolvedValue({ entryBilling: tip('每分钟'), together: tip('安静') })
  // Both callers get true from the one dialog they share.
  expect(
    await Promise.all([showEntryBillingTipOnce(alert, fetchTips), showEntryBillingTipOnce(alert, fetchTips)]),
  ).toEqual([true, true])
  expect(alert.mock.calls).toEqual([[{ title: '提示', message: '每分钟', confirmText: '知道了' }]])
  expect(await showEntryBillingTipOnce(alert, fetchTips)).toBe(false)

  // False from canMark leaves the tip unmarked, so the next call shows it again and marks it.
  expect(await showTogetherTipOnce(alert, fetchTips, () => false)).toBe(true)
  expect(await showTogetherTipOnce(alert, fetchTips)).toBe(true)
  expect(await showTogetherTipOnce(alert, fetchTips)).toBe(false)
  // One fetch for the incomplete answer and one for the whole; from then on the cache serves both
  // tips.
  expect(fetchTips).toHaveBeenCalledTimes(2)
})
