/*
 * Keeps one message thread: it finds the conversation, loads up to 50 messages and works the
 * user's own changes into the loaded list. The id ref ties this together, since it may come from
 * the caller, from a lookup by peer or from the first message sent, and its watcher then reports
 * it and marks the thread read. Reloads follow a recovered connection or a moved dmVersion. Sends,
 * edits and removals wait for the server before they touch the list.
 */
import { computed, ref, watch } from 'vue'
import { useConnectionRecovery } from '@/core/root/connection'
import { useVeridezi } from '@/core/root/use-veridezi'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useLoad } from '@/ui/loading/use-load'
import {
  acceptWechatInvite,
  deleteDm,
  editDm,
  fetchDmConversations,
  fetchDmMessages,
  markDmConversationRead,
  requestWechatInvite,
  sendDm,
} from '../data/x-api'
import type { XDmMessage } from '../data/x-records'

interface ThreadOptions {
  conversationId: () => string
  peerBloggerId: () => string
  /** The first message made the conversation, or it was found. */
  onResolved: (conversationId: string) => void
  /** After a change of the list; `mine` when the user made it. */
  onChanged: (mine: boolean) => void
}

/** The messages between the user's blogger and another one. */
export function useDmThread({ conversationId, peerBloggerId, onResolved, onChanged }: ThreadOptions) {
  const { dmVersion, dmLastConversationId } = useVeridezi()
  const myId = ref('')
  const isSending = ref(false)
  const isInviting = ref(false)
  const id = ref(conversationId().trim())

  const list = useLoad<XDmMessage[]>(
    async () => {
      // With only a peer given, the conversation is looked up first. Finding none leaves the id
      // empty and gives an empty list, not a failure.
      if (!id.value && peerBloggerId()) {
        const found = await fetchDmConversations({ peerBloggerId: peerBloggerId(), limit: 1 })
        myId.value = found.meBloggerId
        // A message sent during the lookup may have set the id already, and that one is kept.
        id.value ||= found.conversations[0]?.dmConversationId ?? ''
      }
      if (!id.value) return []
      const loaded = await fetchDmMessages(id.value, { limit: 50 })
      myId.value = loaded.meBloggerId
      return loaded.messages
    },
    { failedText: '私信加载失败，请重试' },
  )
  const messages = computed(() => list.data.value ?? [])
  // The first list has no predecessor and is reported as mine; later replacements pass false here.
  watch(list.data, (_now, before) => onChanged(!before))

  /** What comes while the thread is in front has been read. */
  const isTopPage = useIsTopPage()
  const markRead = () => void (id.value && isTopPage.value && markDmConversationRead(id.value))
  watch(isTopPage, markRead)
  async function refresh(): Promise<void> {
    if (await list.load()) markRead()
  }
  watch(useConnectionRecovery().revision, refresh)
  watch(dmVersion, () => {
    // A change that names no conversation might concern this one, so it reloads too.
    if (!dmLastConversationId.value || dmLastConversationId.value === id.value) void refresh()
  })
  // A blank id from the caller doesn't wipe out one that was found or made here.
  watch(conversationId, (given) => (id.value = given.trim() || id.value))
  watch(
    id,
    (known) => {
      if (!known) return
      onResolved(known)
      markRead()
    },
    { immediate: true },
  )

  function append(...added: XDmMessage[]): void {
    // A reload may have brought the same message before the answer to the request did, so known
    // ids are left out.
    const known = new Set(messages.value.map(({ dmMessageId }) => dmMessageId))
    list.data.value = [...messages.value, ...added.filter(({ dmMessageId }) => !known.has(dmMessageId))]
    onChanged(true)
    // An answer still on its way may not know them.
    if (list.isLoading.value) void list.load()
  }
  function patch(messageId: string, change: Partial<XDmMessage>): void {
    list.data.value = messages.value.map((each) =>
      each.dmMessageId === messageId ? { ...each, ...change } : each,
    )
  }

  async function send(body: string): Promise<void> {
    isSending.value = true
    try {
      const message = await sendDm({ peerBloggerId: peerBloggerId(), body })
      // The first message brings the id of its new conversation, which sets off the watcher above.
      id.value ||= message.dmConversationId.trim()
      myId.value ||= message.senderBloggerId
      append({ ...message, messageKind: 'text' })
    } finally {
      isSending.value = false
    }
  }

  async function edit(messageId: string, body: string): Promise<void> {
    await editDm(messageId, body)
    // The time of the edit comes from this device's clock until a reload replaces the row.
    patch(messageId, { body, editedAt: new Date().toISOString() })
  }

  async function remove(messageId: string): Promise<void> {
    await deleteDm(messageId)
    list.data.value = messages.value.filter(({ dmMessageId }) => dmMessageId !== messageId)
  }

  /** One invitation at a time, asked for or accepted. */
  async function invite(work: () => Promise<void>): Promise<void> {
    // Both actions share this flag, so a second call returns quietly while the first is running.
    if (isInviting.value) return
    isInviting.value = true
    try {
      await work()
    } finally {
      isInviting.value = false
    }
  }
  const requestFriend = () =>
    invite(async () => void (id.value && append(await requestWechatInvite(id.value))))
  const acceptFriend = (messageId: string) =>
    invite(async () => {
      const { message, ack } = await acceptWechatInvite(messageId)
      // The invitation's row changes in place, while the acknowledgement is appended as a row of
      // its own.
      patch(messageId, { messageKind: 'wechat_invite', payload: message.payload })
      append({ ...ack, messageKind: 'wechat_invite_ack' })
    })

  return {
    list,
    messages,
    myId,
    isSending,
    isInviting,
    isKnown: computed(() => Boolean(id.value)),
    send,
    edit,
    remove,
    requestFriend,
    acceptFriend,
  }
}
