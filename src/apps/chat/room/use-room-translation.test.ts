/*
 * Runs useRoomTranslation against a small made-up room and checks which messages show their
 * translation. openRoom builds the room from two refs, become replaces the list as new data would,
 * and pass moves the fake clock for the queue's pauses. The user ref and both mocks are shared by
 * the tests, so the hooks reset the user and the toast before each one and stop the room's scope
 * after it.
 */
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { normalizeChatMessage, type ChatMessage } from '../data/rules/chat-message'
import type { ChineseCompanionResult } from '../data/rules/chinese-companion'
import type { RoomConversation } from './contracts'
import { useRoomTranslation } from './use-room-translation'

const store = vi.hoisted(() => ({ requestChineseCompanion: vi.fn() }))
/**
 * The mock factory reads this while the imports load, so it must exist by then. `user` is read
 * only when useMe is called and can be an ordinary constant.
 */
const toast = vi.hoisted(() => vi.fn())
const user = ref({ autoTranslate: true })
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => store }))
vi.mock('@/core/root/session-lifecycle', () => ({ useMe: () => ({ user }) }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))

let scope = effectScope()
beforeEach(() => {
  vi.useFakeTimers()
  toast.mockClear()
  user.value = { autoTranslate: true }
})
afterEach(() => {
  // Without this, a room's watchers would go on reacting to the shared `user` in the next test.
  scope.stop()
  vi.useRealTimers()
})

/**
 * An explicit null means not translated; only a left-out argument takes the default text. Fields
 * in `more` win over the others.
 */
const message = (id: string, zhTranslation: string | null = `${id} 译`, more: object = {}): ChatMessage =>
  normalizeChatMessage({ id, body: id, zhTranslation, displayTextStatus: 'succeeded', ...more })

function openRoom(...stored: ChatMessage[]) {
  const messages = shallowRef<readonly ChatMessage[]>(stored)
  const conversationId = ref('a')
  scope = effectScope()
  const room = { conversationId, messages } as unknown as RoomConversation
  const translation = scope.run(() => useRoomTranslation(room))!
  return {
    ...translation,
    conversationId,
    async become(...now: ChatMessage[]) {
      messages.value = now
      // The watcher of the list runs after the flush, so its effects can be seen only after this
      // wait.
      await nextTick()
    },
    // A message that is still loading counts as open too, since translationUnder gives an object
    // for it.
    open: () => messages.value.filter((each) => translation.translationUnder(each)).map(({ id }) => id),
  }
}
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

test('shows what is translated already, except money, letters and calls, and keeps folded what the user folds', async () => {
  const money = message('money', '钱', { messageKind: 'transfer' })
  const letter = message('letter', '信', { messageKind: 'handwritten_letter' })
  const { open, become, hideMessageTranslation } = openRoom(message('a'), message('b'), money, letter)
  expect(open()).toEqual(['a', 'b'])
  hideMessageTranslation('a')
  // The folded a was offered before and stays closed; c is new and unfolds.
  await become(message('a'), message('b'), message('c'))
  expect(open()).toEqual(['b', 'c'])
  user.value = { autoTranslate: false }
  await nextTick()
  await become(message('a'), message('b'), message('d'))
  expect(open()).toEqual(['b'])
  user.value = { autoTranslate: true }
  await nextTick()
  // Turning the setting on forgets what was offered, so even a, folded by hand, opens again along
  // with d, which came while it was off.
  expect(open()).toEqual(['a', 'b', 'd'])
})

test('an answer unfolds line by line after it was shown, each line in its turn', async () => {
  const { open, become, holdTranslations, enqueueAutoTranslation } = openRoom()
  // Held before they arrive; otherwise a and c would unfold as soon as the list changes.
  holdTranslations(['a', 'b', 'c'])
  await become(message('a'), message('b', null), message('c'))
  expect(open()).toEqual([])
  enqueueAutoTranslation(['a', 'b', 'c'])
  await pass(0)
  expect(open()).toEqual(['a'])
  // However long it takes, c waits behind the untranslated b from the same call.
  await pass(5000)
  expect(open()).toEqual(['a'])
  await become(message('a'), message('b'), message('c'))
  await pass(0)
  expect(open()).toEqual(['a', 'b'])
  // After b opens, c needs 380 ms: still closed at 379, open one later.
  await pass(379)
  expect(open()).toEqual(['a', 'b'])
  await pass(1)
  expect(open()).toEqual(['a', 'b', 'c'])
})

test('a line that is never translated does not hold up the next answer', async () => {
  const { open, become, enqueueAutoTranslation, holdTranslations } = openRoom()
  holdTranslations(['ha', 'b'])
  await become(message('ha', null))
  // Here the two ids are queued by separate calls, unlike the single call above.
  enqueueAutoTranslation(['ha'])
  await become(message('ha', null), message('b'))
  enqueueAutoTranslation(['b'])
  await pass(0)
  expect(open()).toEqual(['b'])
})

test('translates on demand, and says once when that fails', async () => {
  user.value = { autoTranslate: false }
  const room = openRoom(message('a', null), message('b'))
  // Each request puts its own resolve here, so the test decides when the server answers.
  let answer = (_result: Partial<ChineseCompanionResult>): void => undefined
  store.requestChineseCompanion.mockImplementation(() => new Promise((resolve) => (answer = resolve)))

  await room.translateMessage('b')
  expect(store.requestChineseCompanion).not.toHaveBeenCalled()
  expect(room.open()).toEqual(['b'])

  const failing = room.translateMessage('a')
  expect(room.translationUnder(message('a', null))).toEqual({ text: '', loading: true })
  await room.become(message('a', null, { zhTranslationStatus: 'pending' }))
  expect(room.open()).toEqual(['a'])
  // No longer pending and without text, the message itself ends the request and shows the toast;
  // the failed answer that follows finds nothing left to settle.
  await room.become(message('a', null))
  answer({ status: 'failed' })
  await failing
  expect(room.open()).toEqual([])
  expect(toast.mock.calls).toEqual([['翻译失败，请重试']])

  const late = room.translateMessage('a')
  // Hiding withdraws the request, so its late failure adds no second toast.
  room.hideMessageTranslation('a')
  answer({ status: 'failed' })
  await late
  expect(toast).toHaveBeenCalledOnce()
})
