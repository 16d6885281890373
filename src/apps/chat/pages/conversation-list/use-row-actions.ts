/*
 * Opens a chat on a tap and offers pinning and deleting in a menu on a long press. The long press
 * stores only the id of its row; the menu looks the row up in the current list, so its text
 * follows the pinned state, and once the row has vanished its actions do nothing. The handlers
 * from on feed both gestures, and takeClick decides whether a click still counts as a tap. Flags
 * keep opening and pinning from running twice at once.
 */
import { computed, ref, watch, type Ref } from 'vue'
import type { useWechat } from '@/core/root/use-wechat'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useLongPress } from '@/ui/components/use-long-press'
import { useDialog } from '@/ui/dialog/use-dialog'
import { rememberPlace } from '@/ui/friends/friend-navigation'
import { CHAT_APP_ID } from '../../data/chat-state'
import type { ConversationSummary } from '../../data/rules/conversation-summary'
import { wechatErrorText } from '../../data/rules/error-text'

const LONG_PRESS_MS = 560

export interface RowActionSources {
  wechat: Pick<
    ReturnType<typeof useWechat>,
    'conversations' | 'setConversationPinned' | 'softDeleteConversation'
  >
  account: Readonly<Ref<string>>
  isActive: () => boolean
  /** Makes the chat's saved messages ready. */
  enterChat: (conversationLocalId: string) => Promise<void>
  onTouch: (row: ConversationSummary) => void
}

/** What a row does when it is tapped, and the menu of a long press. */
export function useRowActions({ wechat, account, isActive, enterChat, onTouch }: RowActionSources) {
  const { navigate } = useShellNavigation()
  const { alert, confirmDanger } = useDialog()
  const isMenuOpen = ref(false)
  const selectedId = ref('')
  const selected = computed(() =>
    wechat.conversations().find((row) => row.conversationLocalId === selectedId.value),
  )
  let isOpening = false
  let isPinning = false

  const longPress = useLongPress<ConversationSummary>(
    (row) => {
      selectedId.value = row.conversationLocalId
      isMenuOpen.value = true
    },
    { delayMs: LONG_PRESS_MS },
  )

  async function open({ conversationLocalId }: ConversationSummary): Promise<void> {
    // takeClick stands first so that it is asked at every click, even one that is dropped for
    // another reason.
    if (longPress.takeClick() || isOpening || !isActive()) return
    isOpening = true
    isMenuOpen.value = false
    // Taken before the wait: if the user has gone elsewhere by the time the messages are ready,
    // the navigation is left out.
    const isStillHere = rememberPlace()
    try {
      await enterChat(conversationLocalId)
      if (isStillHere()) navigate(CHAT_APP_ID, 'ChatRoom', { conversationLocalId })
    } finally {
      isOpening = false
    }
  }

  async function togglePinned(): Promise<void> {
    const row = selected.value
    if (!row || !account.value || isPinning) return
    isPinning = true
    try {
      await wechat.setConversationPinned(account.value, row.conversationLocalId, !row.pinnedAt)
    } catch (error) {
      void alert(wechatErrorText(error, '操作失败'))
    } finally {
      isPinning = false
    }
  }

  async function remove(): Promise<void> {
    // Held from before the question, so the row that was asked about is deleted even if the
    // selection changes while the dialog is open.
    const row = selected.value
    if (!row) return
    const isSure = await confirmDanger({
      title: '删除会话',
      message: '确认删除后，当前聊天记录将被清空。',
      confirmText: '删除',
    })
    if (!isSure) return
    try {
      await wechat.softDeleteConversation(row.conversationLocalId)
    } catch (error) {
      void alert(wechatErrorText(error, '删除失败'))
    }
  }

  // The selected row belongs to the former account's list, so the menu must not stay open over the
  // new one.
  watch(account, () => (isMenuOpen.value = false))

  return {
    isMenuOpen,
    menu: computed(() => [
      { key: 'pin', text: selected.value?.pinnedAt ? '取消置顶' : '置顶聊天' },
      { key: 'delete', text: '删除会话', danger: true },
    ]),
    // Every key but 'pin' leads to deletion, so a further menu entry needs a branch of its own
    // here.
    choose: (key: string) => void (key === 'pin' ? togglePinned() : remove()),
    /** For `v-on` of a row's button. */
    on(row: ConversationSummary): Record<string, (event: never) => void> {
      // Both touch handlers are taken out to be registered under Vue's Passive suffix, so the
      // browser need not wait for them before it scrolls. In return they can't prevent the
      // scrolling.
      const { touchstart, touchmove, ...rest } = longPress.on(row)
      return {
        ...rest,
        touchstartPassive: (event: never) => {
          // Comes at the first contact, so that fetching gets a head start on the click.
          onTouch(row)
          touchstart?.(event)
        },
        touchmovePassive: (event: never) => touchmove?.(event),
        click: () => void open(row),
      }
    },
  }
}
