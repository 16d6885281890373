/*
 * Puts chat pages on screen in place of what is open, falling back on `navigate` where nothing can
 * be replaced. The functions set `chatPageStack` first and only then build the chat's route entry,
 * because the entry takes a snapshot of that stack. The browser history is brought into line last.
 */
import { releaseBackInFlight } from './back-in-flight'
import { jumpBackToChatList } from './chat-history-repair'
import { chatPageStack, createChatInnerEntry } from './chat-page-stack'
import { ensureWechatLayoutHistory } from './history-entries'
import { createPageEntry, leftChat, navigate, replaceTop, withInnerStack } from './page-operations'
import type { TransitionOption } from './page-operations'
import { CHAT_APP_ID, CHAT_LAYOUT_PAGE, isChatLayout } from './route-entry'
import type { RouteProps } from './route-entry'
import { currentRoute, routeStack, transitionDirection } from './route-stack'

const chatRoom = (conversationLocalId: string) => createChatInnerEntry('ChatRoom', { conversationLocalId })

/** Turns the top page into a chat; one step back leads to the page below it. */
export function replaceTopWithWechatChat(
  conversationLocalId: string,
  { transition }: TransitionOption = {},
): void {
  // The home screen must stay at the bottom, and an open chat only gains an inner page, so both
  // cases push instead of replacing.
  if (routeStack.value.length === 1 || isChatLayout(currentRoute.value)) {
    navigate(CHAT_APP_ID, 'ChatRoom', { conversationLocalId })
    return
  }
  chatPageStack.value = [chatRoom(conversationLocalId)]
  replaceTop(createPageEntry(CHAT_APP_ID, CHAT_LAYOUT_PAGE), transition ?? 'slide-forward')
}

/** Returns to the chat app below, or puts it in place of the top page; one step back leads to its conversation list. */
export function openWechatChatAboveList(conversationLocalId: string): void {
  const stack = routeStack.value
  const topIndex = stack.length - 1
  // The top page is left out of the search, so a chat on top is replaced rather than returned to.
  const chatIndex = stack.slice(0, -1).findLastIndex(isChatLayout)
  // Counts the history entries down to the conversation list. With home, chat and one page above
  // it, and two inner pages saved, that is 2 + 2 - 1 = 3 steps.
  const jump = chatIndex < 0 ? 0 : leftChat.savedWechatInnerDepth + topIndex - chatIndex
  leftChat.savedWechatInnerDepth = 0

  transitionDirection.value = 'none'
  chatPageStack.value = [chatRoom(conversationLocalId)]
  const chat =
    chatIndex < 0 ? createPageEntry(CHAT_APP_ID, CHAT_LAYOUT_PAGE) : withInnerStack(stack[chatIndex]!)
  routeStack.value = [...stack.slice(0, chatIndex < 0 ? -1 : chatIndex), chat]

  // The browser ignores a jump past its oldest entry, hence the cap.
  if (jump > 0 && history.length > 1) jumpBackToChatList(chat.routeKey, Math.min(jump, history.length - 1))
  else ensureWechatLayoutHistory(chat.routeKey)
}

export function replaceTopWechatInnerPage(pageName: string, props?: RouteProps): boolean {
  // The bare conversation list has no inner page to replace, so the caller gets false and nothing
  // changes.
  if (!isChatLayout(currentRoute.value) || chatPageStack.value.length === 0) return false
  releaseBackInFlight()
  chatPageStack.value = [...chatPageStack.value.slice(0, -1), createChatInnerEntry(pageName, props)]
  replaceTop(withInnerStack(currentRoute.value), 'none')
  return true
}

/** Shows these pages above the conversation list, or the list itself when there are none. */
export function replaceWechatInnerStack(entries: readonly { pageName: string; props?: RouteProps }[]): void {
  if (!isChatLayout(currentRoute.value)) return
  releaseBackInFlight()
  chatPageStack.value = entries.map(({ pageName, props }) => createChatInnerEntry(pageName, props))
  replaceTop(withInnerStack(currentRoute.value), entries.length === 0 ? 'slide-backward' : 'slide-forward')
}
