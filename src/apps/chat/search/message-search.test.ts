/*
 * Tests the message search as typed by a reader, the marking and naming of hits, and the opening
 * of a found message. Each test gets a fresh useMessageSearch in its own scope, with
 * searchMessages mocked and fake timers in charge of the typing pause. The helpers type and found
 * drive the query and read the ids of the results.
 */
import { effectScope, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ChatMessage } from '../data/rules/chat-message'
import { openMessageAtAnchor } from './open-message-at-anchor'
import { hitParts, hitSender } from './search-hit'
import { useMessageSearch } from './use-message-search'

/**
 * Hoisted because the vi.mock factory below runs before the ordinary constants of this module
 * exist.
 */
const searchMessages = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => ({ searchMessages }) }))

const hits = (...ids: string[]) => ids.map((id) => ({ id }) as ChatMessage)
let scope: EffectScope
let search: ReturnType<typeof useMessageSearch>

beforeEach(() => {
  vi.useFakeTimers()
  // The reset also drops one-time answers an earlier test left unused; after it, a search finds
  // 'a' with no further page unless a test says otherwise.
  searchMessages.mockReset().mockResolvedValue({ items: hits('a'), nextOffset: null })
  scope = effectScope()
  search = scope.run(() => useMessageSearch(() => 'dm'))!
})
afterEach(() => {
  // Stopping the scope ends the watchers of this search before the next test builds its own.
  scope.stop()
  vi.useRealTimers()
})

/**
 * 260 ms are enough for the search to go out, 200 ms are not. The async form of advancing also
 * lets the mocked answers settle.
 */
async function type(text: string, pause = 260): Promise<void> {
  search.query.value = text
  await vi.advanceTimersByTimeAsync(pause)
}

const found = () => search.results.value.map(({ id }) => id)

test('the search waits for a pause in typing, and spaces alone ask for nothing', async () => {
  await type('  ')
  await type('诗', 200)
  // The search counts as running during the pause already, before any request is made.
  expect([searchMessages.mock.calls.length, search.isSearching.value]).toEqual([0, true])
  await type(' 诗集 ')
  // The one call carries the trimmed text; neither the spaces nor the interrupted '诗' asked for
  // anything.
  expect(searchMessages.mock.calls).toEqual([['dm', '诗集', { limit: 30, offset: 0 }]])
  expect([found(), search.isSearching.value]).toEqual([['a'], false])
})

test('an answer that a later search has overtaken changes nothing', async () => {
  let answerFirst = (_page: unknown) => {}
  // The first answer is held back until the second search has finished, so it arrives late.
  searchMessages.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)))
  await type('旧')
  await type('新')
  answerFirst({ items: hits('old'), nextOffset: 30 })
  // Advancing by 0 ms moves no clock but lets the handlers of the late answer run.
  await vi.advanceTimersByTimeAsync(0)
  // Had the late page been taken, this would read 'old' and 30.
  expect([found(), search.nextOffset.value]).toEqual([['a'], null])
})

test('further pages are added, and a failure shows until the next search', async () => {
  searchMessages.mockResolvedValueOnce({ items: hits('a'), nextOffset: 30 })
  await type('诗')
  searchMessages.mockResolvedValueOnce({ items: hits('b'), nextOffset: 60 })
  await search.loadMore()
  expect([found(), search.nextOffset.value]).toEqual([['a', 'b'], 60])
  searchMessages.mockRejectedValueOnce(new Error('offline'))
  await search.loadMore()
  expect([search.errorText.value, search.isLoadingMore.value]).toEqual(['搜索失败，请稍后重试', false])
  await type('诗集')
  // The new search replaces both pages instead of adding to them, and clears the error.
  expect([search.errorText.value, found()]).toEqual(['', ['a']])
})

// Queries are matched literally, so 'a.b' doesn't mark 'AXB'; case is ignored but the text keeps
// its own, and a blank query marks nothing.
test.each([
  ['a<b>c', '<b', 'a[<b]>c'],
  ['1.5 (a.b) AXB', 'a.b', '1.5 ([a.b]) AXB'],
  ['Tea & tea', 'TEA', '[Tea] & [tea]'],
  ['AT&T', 'a', '[A]T&T'],
  ['(', '(', '[(]'],
  ['诗集', ' ', '诗集'],
])('in "%s" the query "%s" marks %s', (text, query, marked) => {
  // Joining the parts again also proves that no character is lost between hits.
  const parts = hitParts(text, query).map((part) => (part.isHit ? `[${part.text}]` : part.text))
  expect(parts.join('')).toBe(marked)
})

test('a hit names who said it', () => {
  const said = (given: Partial<ChatMessage>) => hitSender(given as ChatMessage, 'me')
  // A system message ignores its sender's name, and a given name is trimmed. Without a name, the
  // sender id is compared with 'me'.
  expect([
    said({ side: 'system', senderDisplayName: '林夏' }),
    said({ side: 'npc', senderDisplayName: ' 林夏 ' }),
    said({ side: 'user', senderDisplayName: '', senderCharacterId: 'me' }),
    said({ side: 'user', senderDisplayName: null, senderCharacterId: null }),
  ]).toEqual(['系统消息', '林夏', '我', '对方'])
})

test('a message opens once it is there, unless the reader has gone elsewhere', async () => {
  const navigateWechatInnerPage = vi.fn()
  const open = (given = {}) =>
    openMessageAtAnchor({
      conversationLocalId: ' dm ',
      messageId: 'm',
      loadMessagesAround: async () => undefined,
      navigateWechatInnerPage,
      ...given,
    })
  // A refused commit ends quietly without navigation, whereas a blank message id rejects.
  await open({ shouldCommit: () => false })
  await expect(open({ messageId: ' ' })).rejects.toThrow('invalid_wechat_message_target')
  expect(navigateWechatInnerPage).not.toHaveBeenCalled()
  await open()
  // The conversation id was given as ' dm ' and must arrive trimmed.
  const props = { conversationLocalId: 'dm', anchorMessageId: 'm' }
  expect(navigateWechatInnerPage).toHaveBeenCalledWith('ChatRoom', props)
})
