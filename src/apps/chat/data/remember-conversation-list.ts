import type { ChatStore } from './chat-state'
import { writeConversationListCache } from './conversation-list-cache'

const QUIET_MS = 500

/** The next start shows the list as it was last seen: its rows change all the time, also while only a chat is open. */
export function rememberConversationList(
  store: Pick<ChatStore, 'getState' | 'subscribe'>,
  userIdOf: () => string,
): void {
  let last = store.getState()
  let write: (() => void) | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function finish(): void {
    clearTimeout(timer)
    write?.()
    write = null
  }

  store.subscribe((state) => {
    const before = last
    last = state
    const { conversations, conversationsVirtualAccountId: owner } = state
    // Another persona's list is empty only until it has been loaded.
    const isOnItsWay = owner !== before.conversationsVirtualAccountId && !conversations.length
    if (conversations === before.conversations || isOnItsWay) return
    const userId = userIdOf()
    write = () => writeConversationListCache(userId, owner ?? '', conversations)
    clearTimeout(timer)
    timer = setTimeout(finish, QUIET_MS)
  })
  // Whoever reloads or closes the page right after a message finds it there again.
  window.addEventListener('pagehide', finish)
}
