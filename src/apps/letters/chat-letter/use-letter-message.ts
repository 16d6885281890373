import { computed, onBeforeUnmount, onMounted, ref, shallowRef, watch } from 'vue'
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { pickLetterReplyWithChoice } from '@/apps/chat/data/rules/handwritten-letter'
import { useWechat } from '@/core/root/use-wechat'

/** The letter's message: the chat's own copy, or one that is fetched when the chat has none. */
export function useLetterMessage(props: { conversationLocalId: string; messageId: string }) {
  const wechat = useWechat()
  const owner = computed(() => wechat.state.value.conversationsVirtualAccountId)
  const stored = computed(
    () => wechat.messagesFor(props.conversationLocalId).find(({ id }) => id === props.messageId) ?? null,
  )
  const peeked = shallowRef<ChatMessage | null>(null)
  const message = computed(() => pickLetterReplyWithChoice(stored.value, peeked.value))
  const isLoading = ref(true)
  /** Not reached, which isn't the same as gone. */
  const hasFailed = ref(false)
  let lookups = 0

  async function lookUp(): Promise<void> {
    const mine = ++lookups
    if (stored.value) {
      peeked.value = null
      isLoading.value = false
      return
    }
    isLoading.value = true
    hasFailed.value = false
    if (!owner.value) return
    const { conversationLocalId, messageId } = props
    let found: ChatMessage | null = null
    try {
      found = await wechat.peekConversationMessage(conversationLocalId, messageId, owner.value)
    } catch (error) {
      // The account went while the message was asked for; it is looked up again with the next one.
      if (error instanceof Error && error.message === 'wechat_owner_virtual_account_required') return
      if (mine === lookups) hasFailed.value = true
    }
    if (mine !== lookups) return
    peeked.value = found?.id === messageId ? found : null
    isLoading.value = !message.value && !owner.value
  }

  onMounted(lookUp)
  watch(owner, (account) => {
    if (account && !message.value) void lookUp()
  })
  onBeforeUnmount(() => {
    lookups += 1
  })

  return {
    message,
    isLoading: computed(() => !message.value && (isLoading.value || !owner.value)),
    hasFailed,
    lookUp,
  }
}
