/*
 * Shows a short line about the character's reaction after a text message of the user's is
 * confirmed. The panel's reminder and call texts are registered beforehand and ticked off on
 * confirmation; other texts are matched against the command table. One timer and one notice are
 * shared, so a new notice replaces the last. A food order stays up longer and ends early when its
 * progress appears in the chat.
 */
import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { getSessionUserId } from '@/core/session/access'
import { nativeAppVersionMeetsMinimum } from '@/platform/native-app-info'
import {
  cachedCharacterChatSettings,
  markCharacterPrefsStale,
  patchCachedCharacterChatSettings,
} from '@/ui/chat/character-chat-settings'
import type { ChatMessage } from '../../data/rules/chat-message'
import { hasTarvoProgressAfter } from '../blocks/tarvo-progress'
import type { RoomFacts } from '../page/use-room-conversation'
import type { ConfirmedText } from '../sending/use-message-sends'
import { suppressionTermsOf } from './forbidden-topics'
import { matchSmallCommand } from './match-small-command'
import { reminderPronoun } from './reminder-wording'

const NOTICE_MS = 2600
const ORDERING_MS = 60_000

export type CommandNotices = ReturnType<typeof useCommandNotices>

/** Tells what the character makes of a small command, once it has arrived. */
export function useCommandNotices(
  room: Pick<RoomFacts, 'conversationId' | 'isDirect' | 'peerCharacterId'>,
  visibleMessages: Readonly<Ref<readonly ChatMessage[]>>,
) {
  const { fetchVoiceCallEntryPrecheck } = useWechat()
  const notice = ref('')
  /** The message that asked for food, until the order shows in the chat. */
  const orderedBy = ref('')
  // Sent from the panel, and not yet confirmed.
  const reminders: string[] = []
  const callRequests: string[] = []
  let timer: ReturnType<typeof setTimeout> | undefined

  function hide(): void {
    clearTimeout(timer)
    notice.value = ''
    orderedBy.value = ''
  }

  function show(text: string, ms = NOTICE_MS): void {
    // Clears the old timer, which would otherwise cut the new notice short, and forgets a food
    // order that the new notice replaces.
    hide()
    notice.value = text
    timer = setTimeout(hide, ms)
  }

  watch(room.conversationId, hide)
  watch([orderedBy, visibleMessages], ([messageId, messages]) => {
    if (messageId && hasTarvoProgressAfter(messages, messageId)) hide()
  })
  onScopeDispose(hide)

  async function announceCall(text: string, peer: string, who: string): Promise<void> {
    // Kept because the user may move to another conversation during the check; the notice must not
    // appear there.
    const conversation = room.conversationId.value
    const mayCall =
      take(callRequests, text) ||
      (await fetchVoiceCallEntryPrecheck(peer).then(
        ({ ok }) => ok,
        () => false,
      ))
    if (mayCall && room.conversationId.value === conversation) show(`${who}打开了语音通话`)
  }

  function onTextMessageConfirmed({ conversationLocalId, text, clientEventId }: ConfirmedText): void {
    const peer = room.peerCharacterId.value
    // Confirmations can belong to a conversation that is no longer open, and only direct chats
    // with a known character get a notice.
    if (conversationLocalId !== room.conversationId.value || !room.isDirect.value || !peer) return
    const userId = getSessionUserId() ?? ''
    const settings = cachedCharacterChatSettings(userId, peer)
    const who = reminderPronoun(settings?.gender)
    // Comes before the matching, since remind_me has no triggers and its sentence can't be
    // recognised by them.
    if (take(reminders, text)) return show(`${who}记在了日程上`)

    const command = matchSmallCommand(text)
    switch (command?.id) {
      case 'memory_suppression':
        // 不要再提这个 has the right beginning but names no topic, so nothing is announced.
        if (!suppressionTermsOf(text).length) return
        break
      case 'voice_request':
      case 'voice_only':
      case 'voice_restore':
      case 'voice_disable':
        markCharacterPrefsStale(userId, peer)
        // All voice commands except voice_disable leave voice switched on in the cached settings.
        patchCachedCharacterChatSettings(userId, peer, {
          wechatVoiceEnabled: command.id !== 'voice_disable',
        })
        break
      case 'voice_call_request':
        return void announceCall(text, peer, who)
      case 'tarvo_takeout':
        // Only a definite false stops this; a version that isn't known yet doesn't.
        if (nativeAppVersionMeetsMinimum.value === false) return
        show(`${who}打开了Tarvo`, ORDERING_MS)
        // Has to follow show, which empties orderedBy through hide.
        orderedBy.value = clientEventId
        return
    }
    // Settings that aren't cached count as a wallet that is off.
    if (command?.requiresWalletEnabled && !settings?.walletEnabled) return
    if (command?.noticeText) show(command.noticeText)
  }

  return {
    notice,
    onTextMessageConfirmed,
    // Trimmed like the confirmed text in take, or the two would not be found equal.
    expectReminder: (text: string) => void reminders.push(text.trim()),
    expectCall: (text: string) => void callRequests.push(text.trim()),
  }
}

/** Whether the text was awaited; it is no longer. */
function take(awaited: string[], text: string): boolean {
  const index = awaited.indexOf(text.trim())
  // Removes one entry only, so the same sentence sent twice is awaited twice.
  if (index >= 0) awaited.splice(index, 1)
  return index >= 0
}
