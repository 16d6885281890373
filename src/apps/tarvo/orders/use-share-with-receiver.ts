/*
 * Hands a gift's share line to the receiver's chat and holds the state of that handoff for the
 * page to show. The steps are run by openReceiverChat, which reports back through the callbacks
 * given here.
 */
import { shallowRef } from 'vue'
import { useTarvo } from '@/core/root/use-tarvo'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { TarvoOrder } from '../data/tarvo-records'
import { openReceiverChat, RECEIVER_CHAT_FAILED, type ShareHandoff } from '../display/receiver-chat'

/** Takes a gift into the chat with whoever gets it. */
export function useShareWithReceiver(enterChat: (conversationLocalId: string) => void) {
  const { actions } = useTarvo()
  const wechat = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  const { alert } = useDialog()
  const isTopPage = useIsTopPage()
  const handoff = shallowRef<ShareHandoff | null>(null)

  async function share({ id, receiverCharacterId, shareLine }: TarvoOrder): Promise<void> {
    try {
      await openReceiverChat({
        wechat,
        virtualAccountId: virtualAccountId.value,
        receiverCharacterId,
        shareLine,
        show: (shown) => (handoff.value = shown),
        // A shallowRef reacts only to a new object, so the flag is set on a copy. With no handoff
        // nothing happens.
        leave: () => handoff.value && (handoff.value = { ...handoff.value, leaving: true }),
        hide: () => (handoff.value = null),
        async navigate(conversationLocalId) {
          // Entering the chat waits for the mark: if marking fails, the chat is not entered.
          await actions.markOrderShared(id)
          // The user may have gone to another page during the wait.
          if (isTopPage.value) enterChat(conversationLocalId)
        },
      })
    } catch (failure) {
      // A handoff shown before the failure would otherwise stay on the page.
      handoff.value = null
      void alert((failure instanceof Error && failure.message) || RECEIVER_CHAT_FAILED)
    }
  }
  return { handoff, share }
}
