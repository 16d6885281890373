import { computed, ref, shallowRef, watch } from 'vue'
import { useConnectionRecovery } from '@/core/root/connection'
import { useVeridezi } from '@/core/root/use-veridezi'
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
  const messages = shallowRef<XDmMessage[]>([])
  const myId = ref('')
  const isLoading = ref(true)
  const isSending = ref(false)
  const isInviting = ref(false)
  const id = ref(conversationId().trim())
  let latest = 0

  async function read(): Promise<void> {
    if (!id.value) return
    const request = ++latest
    const loaded = await fetchDmMessages(id.value, { limit: 50 })
    if (request !== latest) return
    myId.value = loaded.meBloggerId
    messages.value = loaded.messages
    onChanged(false)
  }

  async function open(): Promise<void> {
    try {
      if (!id.value && peerBloggerId()) {
        const found = await fetchDmConversations({ peerBloggerId: peerBloggerId(), limit: 1 })
        myId.value = found.meBloggerId
        id.value = found.conversations[0]?.dmConversationId ?? ''
      }
      await read()
    } catch {
      // The next news reads it again.
    } finally {
      isLoading.value = false
      onChanged(true)
    }
  }
  void open()

  /** What comes while the thread is open has been read. */
  const refresh = () =>
    read()
      .then(() => id.value && markDmConversationRead(id.value))
      .catch(() => undefined)
  watch(useConnectionRecovery().revision, refresh)
  watch(dmVersion, () => {
    if (!dmLastConversationId.value || dmLastConversationId.value === id.value) void refresh()
  })
  watch(conversationId, (given) => (id.value = given.trim() || id.value))
  watch(
    id,
    (known) => {
      if (!known) return
      onResolved(known)
      markDmConversationRead(known)
    },
    { immediate: true },
  )

  function append(...added: XDmMessage[]): void {
    const known = new Set(messages.value.map(({ dmMessageId }) => dmMessageId))
    messages.value = [...messages.value, ...added.filter(({ dmMessageId }) => !known.has(dmMessageId))]
    onChanged(true)
  }
  function patch(messageId: string, change: Partial<XDmMessage>): void {
    messages.value = messages.value.map((each) =>
      each.dmMessageId === messageId ? { ...each, ...change } : each,
    )
  }

  async function send(body: string): Promise<void> {
    isSending.value = true
    try {
      const message = await sendDm({ peerBloggerId: peerBloggerId(), body })
      id.value ||= message.dmConversationId.trim()
      myId.value ||= message.senderBloggerId
      append({ ...message, messageKind: 'text' })
    } finally {
      isSending.value = false
    }
  }

  async function edit(messageId: string, body: string): Promise<void> {
    await editDm(messageId, body)
    patch(messageId, { body, editedAt: new Date().toISOString() })
  }

  async function remove(messageId: string): Promise<void> {
    await deleteDm(messageId)
    messages.value = messages.value.filter(({ dmMessageId }) => dmMessageId !== messageId)
  }

  /** One invitation at a time, asked for or accepted. */
  async function invite(work: () => Promise<void>): Promise<void> {
    if (isInviting.value) return
    isInviting.value = true
    await work().catch(() => undefined)
    isInviting.value = false
  }
  const requestFriend = () =>
    invite(async () => void (id.value && append(await requestWechatInvite(id.value))))
  const acceptFriend = (messageId: string) =>
    invite(async () => {
      const { message, ack } = await acceptWechatInvite(messageId)
      patch(messageId, { messageKind: 'wechat_invite', payload: message.payload })
      append({ ...ack, messageKind: 'wechat_invite_ack' })
    })

  return {
    messages,
    myId,
    isLoading,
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
