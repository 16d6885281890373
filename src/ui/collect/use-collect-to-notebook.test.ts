/*
 * Drives useCollectToNotebook through its returned functions, with the collect store mocked and
 * the clock faked. The session and the toast are the real modules, so persona switches and
 * messages are checked as the user would meet them. Each test starts from two notebooks, one of
 * them the default, and an ingest that succeeds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowRef, type EffectScope } from 'vue'
import { clearChagangActingTarget, setChagangActingTarget } from '@/core/session/acting-identity'
import { globalToast, showCwGlobalToast } from '@/ui/toast/global-toast'
import { useCollectToNotebook, type CollectToNotebook } from './use-collect-to-notebook'

const home = { id: 'home', name: ' 日常 ', isDefault: true }
const other = { id: 'other', name: '旅行', isDefault: false }
/**
 * vi.mock is lifted above the imports, so the object its factory returns must be hoisted too.
 * shallowRef isn't imported yet at that point, hence the plain state here, which beforeEach
 * replaces.
 */
const collect = vi.hoisted(() => ({
  state: { value: { folders: [] as object[] } },
  actions: { loadFolders: vi.fn(), ingest: vi.fn(), moveItem: vi.fn() },
}))
vi.mock('@/core/root/use-collect', () => ({ useCollect: () => collect }))
const { actions } = collect

let scope: EffectScope
let notebook: CollectToNotebook
const onCollectFailed = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  // The mocked useCollect hands out this same object, so the state must be in place before the
  // composable runs below.
  collect.state = shallowRef({ folders: [home, other] })
  actions.ingest.mockResolvedValue({ ok: true, collectionItemId: 'e', collectionFolderId: 'home' })
  // The scope lets the watchers and the dispose hook work without a component.
  scope = effectScope()
  notebook = scope.run(() =>
    useCollectToNotebook({
      resolveInput: (sourceRef) => ({ ok: true, input: { sourceKind: 'message', sourceRef } }),
      onCollectFailed,
    }),
  )!
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => {
    scope.stop()
    clearChagangActingTarget()
  }
})
afterEach(() => {
  showCwGlobalToast(' ')
  vi.useRealTimers()
})

test('what is collected goes into the default notebook, and may move to another', async () => {
  // The first call marks itself busy before its first await, so the second returns at once and
  // only one ingest follows.
  await Promise.all([notebook.collect('m'), notebook.collect('m')])
  expect(actions.ingest.mock.calls).toEqual([[{ sourceKind: 'message', sourceRef: 'm', folderId: 'home' }]])
  expect(notebook.collectBarVisible.value).toBe(true)
  expect(notebook.collectBarFolderName.value).toBe('日常')

  notebook.openCollectFolderPicker()
  expect(notebook.collectBarVisible.value).toBe(false)
  // Only the first move fails: the sheet stays open with the error, and the same choice then
  // succeeds.
  actions.moveItem.mockRejectedValueOnce(new Error('ws_not_connected'))
  await notebook.onCollectFolderSelect('other')
  expect(notebook.collectFolderSheetOpen.value).toBe(true)
  expect(notebook.collectFolderSheetError.value).toBe('网络错误，请重试')
  await notebook.onCollectFolderSelect('other')
  // The last argument is the notebook the entry leaves.
  expect(actions.moveItem).toHaveBeenLastCalledWith('e', 'other', 'home')
  expect(notebook.collectFolderSheetOpen.value).toBe(false)
  expect(globalToast.message).toBe('已加入手帐')

  notebook.openCollectFolderPicker()
  await notebook.onCollectFolderSelect('other')
  // The entry is already in 'other', so choosing it again sends nothing and the count stays at the
  // two earlier moves.
  expect(actions.moveItem).toHaveBeenCalledTimes(2)
})

test('the bar goes by itself', async () => {
  await notebook.collect('m')
  vi.advanceTimersByTime(3000)
  expect(notebook.collectBarVisible.value).toBe(false)
})

test('without a default notebook the user chooses one first', async () => {
  // A shallowRef notices only a new value, not a change inside the old one.
  collect.state.value = { folders: [other] }
  await notebook.collect('m')
  expect(actions.ingest).not.toHaveBeenCalled()
  expect(notebook.collectFolderSheetOpen.value).toBe(true)
  await notebook.onCollectFolderSelect('other')
  expect(actions.ingest).toHaveBeenCalledWith(expect.objectContaining({ folderId: 'other' }))

  await notebook.collect('m')
  // Closing the sheet drops the message that was waiting, so the later choice ingests nothing and
  // the count stays 1.
  notebook.collectFolderSheetOpen.value = false
  await notebook.onCollectFolderSelect('other')
  expect(actions.ingest).toHaveBeenCalledTimes(1)
})

test('what was collected before names its notebook', async () => {
  // The answer names 'other' although 'home' was asked for, and the text must follow the answer.
  actions.ingest.mockResolvedValue({
    collectionItemId: 'e',
    collectionFolderId: 'other',
    alreadyCollected: true,
  })
  await notebook.collect('m')
  expect(notebook.collectBarVisible.value).toBe(false)
  expect(globalToast.message).toBe('已经收藏，请在旅行中查看')
})

test.each([
  ['an answer without an entry', () => actions.ingest.mockResolvedValue({ ok: true }), '没能收藏'],
  ['a refusal', () => actions.ingest.mockRejectedValue(new Error('内容包含敏感词')), '内容包含敏感词'],
  [
    'a lost connection',
    () => actions.loadFolders.mockRejectedValue(new Error('network')),
    '网络错误，请重试',
  ],
])('%s is told, and the next try is free', async (_what, arrange, text) => {
  arrange()
  await notebook.collect('m')
  expect(onCollectFailed).toHaveBeenCalledWith(text)
  actions.loadFolders.mockResolvedValue(undefined)
  // This answer names no notebook, so the one that was asked for counts. The bar can appear only
  // if the failed try has let go of the busy flag.
  actions.ingest.mockResolvedValue({ collectionItemId: 'e' })
  await notebook.collect('m')
  expect(notebook.collectBarVisible.value).toBe(true)
})

test('another persona finds nothing of it', async () => {
  await notebook.collect('m')
  setChagangActingTarget({ characterId: 'other', virtualAccountId: 'v' })
  // The watcher on the persona runs only after a tick.
  await nextTick()
  expect(notebook.collectBarVisible.value).toBe(false)
  notebook.openCollectFolderPicker()
  expect(notebook.collectFolderSheetOpen.value).toBe(false)

  let answer = () => undefined as void
  // Holds the second collect at loading the notebooks, so that the persona can change in the
  // middle of it.
  actions.loadFolders.mockReturnValueOnce(new Promise<void>((resolve) => (answer = resolve)))
  const collecting = notebook.collect('m')
  clearChagangActingTarget()
  await nextTick()
  answer()
  await collecting
  // The one call is from the first collect; the second stops once it sees that the persona has
  // changed.
  expect(actions.ingest).toHaveBeenCalledTimes(1)
})
