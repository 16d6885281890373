/*
 * Opens a page, hands a notification to the handler and sorts the result into shown, read or
 * dropped. Shown means a new toast, read means a request to the read address without a toast, and
 * dropped means neither. Navigation, session and wish notices are the real modules, while the app
 * services and fetch are replaced.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  clearWishReadyNotifications,
  setWishCreatorVisible,
  wishReadyNotices,
} from '@/creator/data/wish-notices'
import { setAuthSession } from '@/platform/auth-session'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { handleNotificationEvent, useNotificationToast } from './notifications'

// Vitest lifts this above the imports, so the handler's module gets it too. Only the meeting is in
// use, with session "s"; all others, the chat among them, count as not in use.
vi.mock('./app-services', () => ({
  serviceInUse: (name: string) =>
    name === 'meet' ? { store: { getState: () => ({ status: 'active', sessionId: 's' }) } } : undefined,
}))

const { toast } = useNotificationToast()
const { openPage, resetToHome } = useShellNavigation()
const requests: string[] = []
// Notes the path alone and answers with success. Resolving against the page's address lets
// relative addresses work as well.
vi.stubGlobal('fetch', async (address: string) => {
  requests.push(new URL(address, location.href).pathname)
  return Response.json({})
})

/** What becomes of a notification while that page is open. */
function outcomeOf(
  page: [string, string, Record<string, string>?] | null,
  target: string,
  params: object,
  more: object = {},
) {
  // Back to home first, so that the page of the case before does not decide this one.
  resetToHome()
  if (page) openPage(...page)
  const before = toast.value
  // Emptied after the page has opened, so that only requests made for the notification count.
  requests.length = 0
  const action = { type: 'corvane.navigate', target, params }
  handleNotificationEvent({ type: 'notification.new', notificationId: 7, action, ...more })
  // Each toast is a new object, so comparing identity finds even one with the same content.
  if (toast.value !== before) return 'shown'
  // Looked at without waiting, so the read request has to leave within the handler's own
  // synchronous run.
  return requests.includes('/v1/engagement/notifications/7/read') ? 'read' : 'dropped'
}

beforeEach(() => {
  // Without a token no read request would be sent, and "read" would look like "dropped". It also
  // undoes the change of user in the last test.
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  setWishCreatorVisible(false)
  clearWishReadyNotifications()
})

/**
 * The spaces show that ids are trimmed before they are compared. The role "cook" matches a page
 * without a role, because only "rider" is told apart.
 */
const thread = { orderId: ' o ', role: 'cook' }
// Each row gives the outcome, who is looking, the open page, the target and its parameters.
test.each<[string, string, [string, string, Record<string, string>?] | null, string, object]>([
  ['dropped', 'any page of the chat', ['rerazozivuriv', 'ChatRoom'], 'wechat_chat', {}],
  ['shown', 'a letter', ['corvaneletter', 'Reader'], 'wechat_chat', {}],
  ['dropped', 'a letter', ['corvaneletter', 'Reader'], 'corvaneletter_reader', {}],
  ['read', 'that meeting', ['jianmian', 'Layout'], 'jianmian_session', { sessionId: ' s ' }],
  ['shown', 'another meeting', ['jianmian', 'Layout'], 'jianmian_session', { sessionId: 't' }],
  [
    'dropped',
    'that talk',
    ['veridezi', 'DmConversation', { dmConversationId: 'd' }],
    'veridezi_dm',
    { conversationId: 'd' },
  ],
  ['shown', 'a talk without id', ['veridezi', 'DmConversation'], 'veridezi_dm', {}],
  ['read', 'that thread', ['tarvo', 'Thread', { orderId: 'o' }], 'tarvo_thread', thread],
  [
    'shown',
    "the rider's thread",
    ['tarvo', 'Thread', { orderId: 'o', role: 'rider' }],
    'tarvo_thread',
    thread,
  ],
  ['dropped', 'the feed', ['vidavodidoraredezid', 'Home'], 'friendcircle_post', {}],
  ['shown', 'home', null, 'friendcircle_post', {}],
])('it is %s for who looks at %s', (outcome, _, page, target, params) => {
  expect(outcomeOf(page, target, params)).toBe(outcome)
})

test('a finished wish waits for its draft to be opened, unless its maker is open', () => {
  const wish = { category: 'tuijian_wish_ready' }
  expect(outcomeOf(null, 'tuijian_wish_records', { draftId: 'd' }, wish)).toBe('shown')
  // The numeric id 7 is kept as text.
  expect(wishReadyNotices.value).toEqual([{ draftId: 'd', notificationId: '7' }])
  setWishCreatorVisible(true)
  expect(outcomeOf(null, 'tuijian_wish_records', { draftId: 'e' }, wish)).toBe('read')
  // Still one: with the maker open, draft "e" was marked read and not added.
  expect(wishReadyNotices.value).toHaveLength(1)
})

test('a silent one changes nothing; a blank picture counts as none; the next user sees none of it', () => {
  expect(outcomeOf(null, '', {}, { silent: true })).toBe('dropped')
  // The blank address is not null, so the icon does not take its place, and trimming then leaves
  // no picture.
  outcomeOf(null, '', {}, { imageUrl: ' ', iconUrl: 'icon.png', title: 'T' })
  expect(toast.value).toMatchObject({ notificationId: '7', title: 'T', imageUrl: null })
  setAuthSession({ accessToken: 'token', userId: 'ben' })
  expect(toast.value).toBeNull()
})
