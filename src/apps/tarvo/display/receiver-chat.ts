/*
 * Leads from a gift order to the direct chat with its receiver. openReceiverChat drives the page
 * through callbacks: it shows the card, lets openChat find the friend and open the conversation,
 * then leaves, navigates and hides. Without a share line the card steps are skipped.
 */
import type { useWechat } from '@/core/root/use-wechat'
import { enterChatAtSavedTail } from '@/core/root/enter-chat-at-saved-tail'

export const RECEIVER_CHAT_FAILED = '打不开和对方的聊天'

const LEAST_SHOWN_MS = 800
const LEAVING_MS = 280

export interface ShareHandoff {
  text: string
  leaving: boolean
}

export interface ReceiverChatContext {
  wechat: Pick<ReturnType<typeof useWechat>, 'state' | 'loadFriendGraph' | 'openDirectChatWithFriend'>
  virtualAccountId: string | null | undefined
  receiverCharacterId: string | null | undefined
  shareLine: string | null | undefined
  show(handoff: ShareHandoff): void
  leave(): void
  hide(): void
  navigate(conversationLocalId: string): void | Promise<void>
}

/**
 * Shared by the whole module, so a second call during a run returns at once without an error.
 */
let isRunning = false

export const wait = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

/** Leads from a gift to the chat with whoever gets it, while a card shows what was sent. */
export async function openReceiverChat(context: ReceiverChatContext): Promise<void> {
  if (isRunning) return
  isRunning = true
  const start = Date.now()
  const text = context.shareLine?.trim() ?? ''
  try {
    if (text) context.show({ text, leaving: false })
    const conversationLocalId = await openChat(context)
    if (text) {
      // Waits for what is left of the shortest showing: 300 ms of opening leaves 500 ms, and 1000
      // ms leaves none.
      await wait(Math.max(0, LEAST_SHOWN_MS - (Date.now() - start)))
      context.leave()
    }
    await context.navigate(conversationLocalId)
    if (text) {
      // The card stays over the new page until its leaving has had time to run.
      await wait(LEAVING_MS)
      context.hide()
    }
  } catch (error) {
    // Also reached when no card was shown, so hide has to bear that.
    context.hide()
    throw error
  } finally {
    isRunning = false
  }
}

async function openChat({
  wechat,
  virtualAccountId,
  receiverCharacterId,
}: ReceiverChatContext): Promise<string> {
  const account = virtualAccountId?.trim()
  const receiver = receiverCharacterId?.trim()
  if (!account || !receiver) throw new Error(RECEIVER_CHAT_FAILED)
  // Must come before the search, which reads the friendships from the state.
  await wechat.loadFriendGraph(account)
  const friendship = wechat.state.value.friendships.find(
    ({ peerCharacterId }) => peerCharacterId === receiver,
  )
  const peer = friendship?.peerVirtualAccountId.trim()
  if (!peer) throw new Error(RECEIVER_CHAT_FAILED)
  const conversationLocalId = await wechat.openDirectChatWithFriend(account, peer)
  await enterChatAtSavedTail(conversationLocalId)
  return conversationLocalId
}
