/*
 * Supplies the picture behind the chat, first from what is stored and then from a refresh, and
 * tells when the question is settled. A load runs at once and again when the conversation, the
 * persona or the default changes; a change of the page stack starts one only if this chat is in
 * front and its stored picture is missing or different. Loads may overlap, and a shared counter
 * lets only the newest one finish.
 */
import { ref, watch } from 'vue'
import {
  defaultChatBackgroundRevision,
  getConversationBackground,
  hasConversationBackground,
  refreshConversationBackground,
} from '@/appearance/data/conversation-background'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import type { RoomConversation } from '../contracts'

/** The picture behind the chat. Until it is known whether there is one, the page stays plain. */
export function useRoomBackground({ conversationId }: RoomConversation, isFrontChat: () => boolean) {
  const themeLibrary = useThemeLibrary()
  const wechat = useWechat()
  const mask = useEffectiveMask()
  const url = ref('')
  const isReady = ref(false)
  let latest = 0

  async function loadRoomBackground(): Promise<void> {
    // If load 2 starts while load 1 waits, `latest` is 2 and the answer to load 1 is ignored. The
    // number is raised before the early return too, so an old answer can't bring a picture back
    // there.
    const request = (latest += 1)
    const conversationLocalId = conversationId.value
    const [characterId, virtualAccountId] = [mask.characterId.value, mask.virtualAccountId.value]
    if (!conversationLocalId || !characterId || !virtualAccountId) {
      url.value = ''
      isReady.value = true
      return
    }
    url.value = getConversationBackground(characterId, conversationLocalId)
    // An empty url alone doesn't settle whether there is a picture, hence the second question.
    isReady.value = url.value !== '' || hasConversationBackground(characterId, conversationLocalId)
    const answer = await refreshConversationBackground({
      themeLibrary,
      wechat,
      characterId,
      virtualAccountId,
      conversationLocalId,
    }).catch(() => null) // what was shown last stays
    if (request !== latest) return
    // Null keeps the picture, while an empty string removes it.
    if (answer !== null) url.value = answer
    isReady.value = true
  }

  watch(
    [conversationId, mask.virtualAccountId, mask.characterId, defaultChatBackgroundRevision],
    loadRoomBackground,
    { immediate: true },
  )
  // The user may come back from choosing another one.
  watch(chatPageStack, () => {
    const characterId = mask.characterId.value
    if (!characterId || !conversationId.value || !isFrontChat()) return
    const known = getConversationBackground(characterId, conversationId.value)
    if (!known || known !== url.value) void loadRoomBackground()
  })

  return { url, isReady }
}
