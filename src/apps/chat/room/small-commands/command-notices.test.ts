/*
 * Checks which notice a confirmed text message brings up, and when it goes away. One instance of
 * useCommandNotices serves all the tests, so the settings, the mock calls and what the hook
 * remembers carry over from one test to the next. Fake timers let the notices run out without real
 * waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { computed, effectScope, nextTick, ref, shallowRef } from 'vue'
import type { ChatMessage } from '../../data/rules/chat-message'
import { useCommandNotices } from './use-command-notices'

const precheck = vi.hoisted(() => vi.fn(async () => ({ ok: true })))
const settings = vi.hoisted(() => ({ gender: '女', walletEnabled: false }))
const patch = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => ({ fetchVoiceCallEntryPrecheck: precheck }) }))
vi.mock('@/ui/chat/character-chat-settings', () => ({
  cachedCharacterChatSettings: () => settings,
  markCharacterPrefsStale: () => undefined,
  patchCachedCharacterChatSettings: patch,
}))

const scope = effectScope()
const conversationId = ref('dm:me:ann')
/**
 * A shallow ref reacts to a new array and not to changes inside it, so the tests replace the whole
 * list.
 */
const messages = shallowRef<ChatMessage[]>([])

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const notices = scope.run(() =>
  useCommandNotices(
    {
      conversationId: computed(() => conversationId.value),
      isDirect: computed(() => true),
      peerCharacterId: computed(() => 'c-ann'),
    },
    messages,
  ),
)!
const confirm = (text: string, conversationLocalId = 'dm:me:ann') =>
  notices.onTextMessageConfirmed({ conversationLocalId, text, clientEventId: 'sent' })

/**
 * Reads the notice shortly after the confirmation and then lets a minute pass, so that it has run
 * out before the next message is tried.
 */
async function told(text: string): Promise<string> {
  confirm(text)
  await vi.advanceTimersByTimeAsync(1)
  const shown = notices.notice.value
  await vi.advanceTimersByTimeAsync(60_000)
  return shown
}

test('a command is answered by what the character makes of it', async () => {
  const sentence = '明天晚上八点提醒我喝水'
  expect(await told(sentence)).toBe('')
  notices.expectReminder(sentence)
  // One announced reminder answers one message: the same sentence gets its notice the first time
  // and nothing the second.
  expect([await told(sentence), await told(sentence)]).toEqual(['她记在了日程上', ''])
  expect([await told('不要再提前任'), await told('不要再提这个')]).toEqual(['Ta决定收起这个话题', ''])
  expect(await told('不要发语音')).toBe('Ta决定不再发语音消息了')
  expect(patch).toHaveBeenLastCalledWith('', 'c-ann', { wechatVoiceEnabled: false })
  expect(await told('转我一点')).toBe('')
  // The hook gets this same settings object from the mock, so the change counts from the next
  // message on.
  settings.walletEnabled = true
  expect(await told('转我一点')).toBe('Ta正在查自己的余额')
})

test('a call is announced when it can come', async () => {
  notices.expectCall('给我打语音')
  // An announced call needs no precheck, hence the count of 0. That count also relies on no
  // earlier test having caused one, as calls aren't cleared in between.
  expect([await told('给我打语音'), precheck.mock.calls.length]).toEqual(['她打开了语音通话', 0])
  // The announcement is used up, so this time the precheck decides, and its default answer is ok.
  expect(await told('给我打语音')).toBe('她打开了语音通话')
  // The two answers are used in order: first a refusal, then a failed request. Neither may
  // announce a call.
  precheck.mockResolvedValueOnce({ ok: false }).mockRejectedValueOnce(new Error('offline'))
  expect([await told('给我打语音'), await told('给我打语音')]).toEqual(['', ''])
})

test('ordering food takes until the order shows, and concerns one chat', async () => {
  const asked = {
    id: '1',
    side: 'user',
    messageKind: 'text',
    clientMessageId: 'sent',
    messageOrder: '1',
    createdAt: '2026-10-01T10:00:00Z',
  }
  const card = {
    id: '2',
    side: 'npc',
    messageKind: 'tarvo_progress_card',
    messageOrder: '2',
    createdAt: '2026-10-01T10:01:00Z',
  }
  // Confirmed with the id 'sent', which the user's message below carries as clientMessageId. The
  // notice has to outlast these 30 seconds and the arrival of that message.
  confirm('我饿了')
  await vi.advanceTimersByTimeAsync(30_000)
  messages.value = [asked] as ChatMessage[]
  await nextTick()
  expect(notices.notice.value).toBe('她打开了Tarvo')
  // The card comes after the request, with order 2 against 1, and its arrival ends the notice.
  messages.value = [asked, card] as ChatMessage[]
  await nextTick()
  expect(notices.notice.value).toBe('')

  // A confirmation for a chat that isn't open must not show here.
  confirm('发朋友圈', 'dm:me:ben')
  expect(notices.notice.value).toBe('')
  confirm('发朋友圈')
  // The notice belongs to the chat it arose in, so switching to another one empties it.
  conversationId.value = 'dm:me:ben'
  await nextTick()
  expect(notices.notice.value).toBe('')
})
