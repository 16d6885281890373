/*
 * Checks where a notification action leads by applying it to the real navigation stacks and
 * reading the page on top afterwards. Only the preparation of a chat and the ringing of a call are
 * mocked, so those tests look at calls, or at the absence of a page. The stacks are module state
 * shared by all tests, which is why each test starts from a reset to home.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { registerMeetSessionOpener } from '@/core/engagement/meet-session-opener'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { currentRoute, routeStack } from '@/shell/navigation/route-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { openIncomingVoiceCall } from '@/voice/data/incoming-ring'
import { applyNotificationAction } from './apply-notification-action'
import { enterChatAtSavedTail } from './enter-chat-at-saved-tail'

vi.mock('./enter-chat-at-saved-tail', () => ({ enterChatAtSavedTail: vi.fn(async () => undefined) }))
vi.mock('@/voice/data/incoming-ring', () => ({ openIncomingVoiceCall: vi.fn() }))

const open = (target: string, params?: object, type = 'corvane.navigate') =>
  applyNotificationAction({ type, target, params })

/**
 * Chat pages have a stack of their own; when it holds one, that page is what the user sees, not
 * the route below it. Missing props count as empty.
 */
function shown() {
  const { appId, pageName, props } = currentRoute.value
  const chatPage = chatPageStack.value.at(-1)
  return chatPage ? [appId, chatPage.pageName, chatPage.props] : [appId, pageName, props ?? {}]
}

beforeEach(() => useShellNavigation().resetToHome())

// Besides the plain routes, the rows pin how odd parameters are read: " dm " is trimmed, the
// number 5 is a valid feedback id but not an order id, the role "cook" becomes "merchant", and a
// call without a peer falls back to its chat. "constructor" must lead home although every plain
// object inherits a property of that name.
test.each([
  [
    'corvaneletter_reader',
    { letterPublicId: 'l' },
    ['corvaneletter', 'Reader', { letterPublicId: 'l', mailboxTab: 'received' }],
  ],
  ['wechat_chat', { conversationId: ' dm ' }, ['rerazozivuriv', 'ChatRoom', { conversationLocalId: 'dm' }]],
  [
    'wechat_voice_call',
    { conversationLocalId: 'dm', voiceCallId: 7 },
    ['rerazozivuriv', 'ChatRoom', { conversationLocalId: 'dm' }],
  ],
  ['veridezi_dm', {}, ['veridezi', 'Shell', { initialTab: 'dm' }]],
  ['friendcircle_post', { postId: 'p' }, ['vidavodidoraredezid', 'Home', { postId: 'p' }]],
  ['friendcircle_character', { postId: 'p' }, ['vidavodidoraredezid', 'Home', {}]],
  ['jianmian_session', { sessionId: 's' }, ['jianmian', 'Layout', { sessionId: 's' }]],
  [
    'tarvo_thread',
    { orderId: 'o', role: 'cook' },
    ['tarvo', 'Thread', { orderId: 'o', role: 'merchant', shopName: '' }],
  ],
  ['tarvo_thread', { orderId: 5 }, ['tarvo', 'Shell', {}]],
  ['settings_feedback', { feedbackId: 5 }, ['settings', 'Feedback', { initialTab: 'list', feedbackId: '5' }]],
  ['constructor', {}, [null, 'HomeScreen', {}]],
])('%s with %j leads to its page', async (target, params, page) => {
  await open(target, params)
  expect(shown()).toEqual(page)
})

test('a call rings only when all of it is known; a chat that can’t be made ready isn’t opened', async () => {
  const call = { conversationId: 'dm', voiceCallId: 7, peerCharacterId: 'linxia' }
  await open('wechat_voice_call', call)
  expect(openIncomingVoiceCall).toHaveBeenCalledWith({
    conversationLocalId: 'dm',
    voiceCallId: '7',
    peerCharacterId: 'linxia',
  })
  // The rejection must neither escape from applyNotificationAction nor lead to the chat room; the
  // user was at home and stays there.
  vi.mocked(enterChatAtSavedTail).mockRejectedValueOnce(new Error('wechat_conversation_not_found'))
  await open('wechat_chat', { conversationId: 'dm' })
  expect(shown()).toEqual([null, 'HomeScreen', {}])
})

test('a page that is open already takes the news over', async () => {
  await open('jianmian_session', {})
  const opened = vi.fn()
  const stop = registerMeetSessionOpener(opened)
  await open('jianmian_session', { sessionId: 's' })
  stop()
  // Two entries are home and the one Layout page: the second action went to the registered opener
  // and pushed nothing.
  expect([opened.mock.calls, routeStack.value.length]).toEqual([[['s']], 2])

  // Two different times make the tokens 1 and 2, so the test can tell that the open page got the
  // second one.
  vi.spyOn(Date, 'now').mockReturnValueOnce(1).mockReturnValueOnce(2)
  await open('tuijian_wish_records')
  await open('tuijian_wish_records')
  expect(shown()).toEqual(['tuijian', 'CreateWish', { openRecordsToken: 2 }])
  // Home, the meet page and a single CreateWish page, whose props were patched.
  expect(routeStack.value).toHaveLength(3)
})

test('an action of another kind leads home, none at all nowhere', async () => {
  await open('notification_center')
  await applyNotificationAction(null)
  expect(shown()).toEqual(['notification_center', 'InboxList', {}])
  // The target is a known one, but the type isn't the navigating kind, so it isn't looked up.
  await open('notification_center', {}, 'corvane.open_url')
  expect(shown()[1]).toBe('HomeScreen')
})
