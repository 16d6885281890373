/*
 * Turns the action of a tapped notification into a move to a page. applyNotificationAction checks
 * the type, finds the opener for the target and hands it the raw parameters. These come from
 * outside and have no reliable types, so each opener cleans what it uses before it navigates, and
 * falls back to a broader page of the same app when a needed id is missing. Where the right page
 * may be open already, the opener updates it instead of stacking a second one.
 */
import { openBatteryStoreWithCompliance } from '@/core/compliance/battery-store-access'
import { openMeetSessionFromNotification } from '@/core/engagement/meet-session-opener'
import type { NotificationAction } from '@/core/engagement/notification-action'
import { openWriterPortraitRecords } from '@/creator/data/writer-portrait-records'
import { trimmedText } from '@/platform/read-values'
import { CHAT_APP_ID } from '@/shell/navigation/route-entry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { openIncomingVoiceCall } from '@/voice/data/incoming-ring'
import { enterChatAtSavedTail } from './enter-chat-at-saved-tail'

type Params = Record<string, unknown>

const FRIEND_CIRCLE = 'vidavodidoraredezid'

const { navigate, goHome, currentRoute, patchRouteProps } = useShellNavigation()

/** What the server sends as an id may be a number. */
const idOf = (value: unknown): string => String(value ?? '').trim()

const isOnTop = (appId: string, pageName: string): boolean =>
  currentRoute.value.appId === appId && currentRoute.value.pageName === pageName

async function openChat(conversationId: unknown): Promise<void> {
  const conversationLocalId = idOf(conversationId)
  // Without an id the list of chats is the best that can be shown.
  if (!conversationLocalId) return navigate(CHAT_APP_ID, 'Layout')
  try {
    // Must finish before the move, so that the room is opened only for a chat that could be made
    // ready.
    await enterChatAtSavedTail(conversationLocalId)
  } catch {
    return // the chat can't be shown; the user stays where they are
  }
  navigate(CHAT_APP_ID, 'ChatRoom', { conversationLocalId })
}

function openVoiceCall(params: Params): Promise<void> | void {
  // Either name may carry the chat. idOf gives an empty string for null, undefined and blanks, so
  // the second is tried in those cases too.
  const conversationLocalId = idOf(params.conversationId) || idOf(params.conversationLocalId)
  const voiceCallId = idOf(params.voiceCallId)
  const peerCharacterId = idOf(params.peerCharacterId)
  // Ringing needs all three ids. With any of them missing the chat is opened instead, or the list
  // of chats if that id is missing as well.
  if (!conversationLocalId || !voiceCallId || !peerCharacterId) return openChat(conversationLocalId)
  openIncomingVoiceCall({ conversationLocalId, voiceCallId, peerCharacterId })
}

function openFriendCircle(params: Params, alsoPost: boolean): void {
  const characterId = idOf(params.characterId)
  // Empty ids become undefined, so the page can tell "no post" from a post.
  const post = { postId: idOf(params.postId) || undefined, commentId: idOf(params.commentId) || undefined }
  // With a character, the post goes along whatever alsoPost says. Without one, { postId: 'p' }
  // reaches the page only for friendcircle_post; friendcircle_character opens the plain home page.
  if (characterId) {
    const characterName = trimmedText(params.characterName)
    navigate(FRIEND_CIRCLE, 'Home', { characterId, characterName, ...post })
  } else {
    navigate(FRIEND_CIRCLE, 'Home', alsoPost && post.postId ? post : undefined)
  }
}

function openMeetSession(sessionId: string): void {
  if (!sessionId) return navigate('jianmian', 'Layout')
  // An open page may take the session over through its registered opener. If none does, the call
  // is falsy and the page is opened in the usual way.
  if (isOnTop('jianmian', 'Layout') && openMeetSessionFromNotification(sessionId)) return
  navigate('jianmian', 'Layout', { sessionId })
}

function openWishRecords(): void {
  // A fresh timestamp changes the page's props even when the records are asked for again, where a
  // constant flag would look the same as before.
  const openRecordsToken = Date.now()
  if (!isOnTop('tuijian', 'CreateWish')) return navigate('tuijian', 'CreateWish', { openRecordsToken })
  patchRouteProps(currentRoute.value.routeKey, { openRecordsToken })
}

/**
 * The keys are the target names that the server sends; renaming one makes its notifications lead
 * home. Openers may return a promise, which applyNotificationAction awaits.
 */
const targets: Record<string, (params: Params) => unknown> = {
  corvaneletter_reader({ letterPublicId }) {
    const id = idOf(letterPublicId)
    if (id) navigate('corvaneletter', 'Reader', { letterPublicId: id, mailboxTab: 'received' })
    else navigate('corvaneletter', 'Layout')
  },
  wechat_chat: ({ conversationId }) => openChat(conversationId),
  wechat_friend_requests: () => navigate(CHAT_APP_ID, 'FriendRequests'),
  wechat_voice_call: openVoiceCall,
  veridezi_dm({ conversationId, peerBloggerId, peerDisplayName }) {
    const dmConversationId = idOf(conversationId)
    if (!dmConversationId) return navigate('veridezi', 'Shell', { initialTab: 'dm' })
    navigate('veridezi', 'DmConversation', {
      dmConversationId,
      peerBloggerId: idOf(peerBloggerId),
      peerDisplayName: trimmedText(peerDisplayName) || undefined,
    })
  },
  character_moment({ characterId }) {
    const id = idOf(characterId)
    navigate('character_moment', 'Layout', id ? { characterId: id } : {})
  },
  friendcircle_character: (params) => openFriendCircle(params, false),
  friendcircle_post: (params) => openFriendCircle(params, true),
  jianmian_session: ({ sessionId }) => openMeetSession(idOf(sessionId)),
  tarvo_thread({ orderId, role, shopName }) {
    // Unlike idOf, this doesn't turn numbers into text: an orderId of 5 counts as missing and
    // leads to the Shell.
    const id = trimmedText(orderId)
    if (!id) return navigate('tarvo', 'Shell')
    navigate('tarvo', 'Thread', {
      orderId: id,
      role: role === 'rider' ? 'rider' : 'merchant',
      shopName: trimmedText(shopName),
    })
  },
  tarvo_shop({ shopId, initialTab }) {
    const id = trimmedText(shopId)
    if (!id) return navigate('tarvo', 'Shell')
    // Spreading false adds nothing, so initialTab is passed on only when it is "reviews".
    navigate('tarvo', 'Shop', { shopId: id, ...(initialTab === 'reviews' && { initialTab }) })
  },
  tuijian_wish_records: openWishRecords,
  notification_center: () => navigate('notification_center', 'InboxList'),
  battery_store: openBatteryStoreWithCompliance,
  settings_feedback: ({ initialTab, feedbackId }) =>
    navigate('settings', 'Feedback', {
      initialTab: initialTab === 'submit' ? 'submit' : 'list',
      feedbackId: idOf(feedbackId) || undefined,
    }),
  settings_post_reward_records: () => navigate('settings', 'PostRewardSubmissionRecords'),
  settings_update_notes: ({ noteId }) =>
    navigate('settings', 'UpdateNotes', { noteId: idOf(noteId) || undefined }),
  writer_portrait_records: openWriterPortraitRecords,
}
/**
 * A map finds only the names listed above, whereas indexing the object with "constructor" would
 * find an inherited function.
 */
const openers = new Map(Object.entries(targets))

/** Opens the page that a notification is about; home when it names none that this version knows. */
export async function applyNotificationAction(action: NotificationAction | null | undefined): Promise<void> {
  if (typeof action !== 'object' || action === null) return
  const { type, target, params } = action
  const open = type === 'corvane.navigate' ? openers.get(String(target)) : undefined
  // Object() turns null or undefined into an empty object, which the openers can destructure.
  if (open) await open(Object(params) as Params)
  else goHome()
}
