import { enterChatAtSavedTail } from '@/core/root/enter-chat-at-saved-tail'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { isChatLayout } from '@/shell/navigation/route-entry'
import { currentRoute } from '@/shell/navigation/route-stack'
import type { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

type Navigation = Pick<
  ReturnType<typeof useShellNavigation>,
  'replaceWechatInnerStack' | 'replaceTopWithWechatChat'
>

/** The chat takes the place of the pages that led to it. */
export async function openFriendChatAtSavedTail(
  { replaceWechatInnerStack, replaceTopWithWechatChat }: Navigation,
  conversationLocalId: string,
): Promise<void> {
  const isStillHere = rememberPlace()
  await enterChatAtSavedTail(conversationLocalId)
  if (!isStillHere()) return
  if (isChatLayout(currentRoute.value)) {
    replaceWechatInnerStack([{ pageName: 'ChatRoom', props: { conversationLocalId } }])
  } else replaceTopWithWechatChat(conversationLocalId)
}

export function returnToConversationList({
  replaceWechatInnerStack,
}: Pick<Navigation, 'replaceWechatInnerStack'>): void {
  replaceWechatInnerStack([])
}

/** For work that takes a while: what it returns tells whether the user still looks at the same page. */
export function rememberPlace(): () => boolean {
  const place = () => `${currentRoute.value.routeKey} ${chatPageStack.value.at(-1)?.innerKey}`
  const before = place()
  return () => place() === before
}
