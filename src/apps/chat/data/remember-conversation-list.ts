import type { ChatStore } from './chat-state'
import { writeConversationListCache } from './conversation-list-cache'

const QUIET_MS = 500

/** The next start shows the list as it was last seen: its rows change all the time, also while only a chat is open. */
export function rememberConversationList(
  store: Pick<ChatStore, 'getState' | 'subscribe'>,
  userIdOf: () => string,
): void {
  let last = store.getState()
  let timer: ReturnType<typeof setTimeout> | undefined
  store.subscribe((state) => {
    const before = last
    last = state
    const { conversations, conversationsVirtualAccountId: owner } = state
    // Another persona's list is empty only until it has been loaded.
    if (conversations === before.conversations || owner !== before.conversationsVirtualAccountId) return
    const userId = userIdOf()
    clearTimeout(timer)
    timer = setTimeout(() => writeConversationListCache(userId, owner ?? '', conversations), QUIET_MS)
  })
}
