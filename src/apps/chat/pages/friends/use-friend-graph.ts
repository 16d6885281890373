import { computed, ref, watch } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'

/** Reads the friends of the persona the user acts as when a page opens, and again for another persona. */
export function useFriendGraph() {
  const { state, loadFriendGraph } = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  const account = computed(() => virtualAccountId.value?.trim() ?? '')
  const settledAccount = ref('')
  const hasFailed = ref(false)

  async function load(): Promise<void> {
    const wanted = account.value
    hasFailed.value = false
    settledAccount.value = ''
    const isRead = await loadFriendGraph(wanted).then(
      () => true,
      () => false,
    )
    if (wanted !== account.value) return
    hasFailed.value = !isRead
    settledAccount.value = wanted
  }

  // A page that is there at the start waits until the chat app has taken up the persona.
  watch(
    () => (account.value === state.value.conversationsVirtualAccountId ? account.value : ''),
    (owner) => owner && void load(),
    { immediate: true },
  )

  return {
    load,
    isLoading: computed(() => account.value !== settledAccount.value),
    /** Nothing is known of the friends, which isn't the same as having none. */
    isUnreadable: computed(() => {
      const { friendRequests, friendships, deletedFriendships, wechatBlocks } = state.value
      const isKnown = [friendRequests, friendships, deletedFriendships, wechatBlocks].some(
        (list) => list.length,
      )
      return hasFailed.value && !isKnown
    }),
  }
}
