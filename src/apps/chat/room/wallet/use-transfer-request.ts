/*
 * Asks for money with an ordinary chat message: a fixed sentence goes through the caller's send
 * function if nothing blocks it. The character's settings come from the cache, or from a load when
 * none are cached, and decide together with the session whether there is a block code. A code ends
 * in an alert and false.
 */
import { getSessionUserId } from '@/core/session/access'
import {
  cachedCharacterChatSettings,
  loadCharacterChatSettings,
  walletSendBlockCode,
} from '@/ui/chat/character-chat-settings'
import { useDialog } from '@/ui/dialog/use-dialog'
import { chatSendErrorText } from '@/ui/chat/chat-send-errors'
import type { RoomFacts } from '../page/use-room-conversation'

const REQUEST = '转我一点嘛。'

/** Asks the character of a direct chat for money, in the user's words. */
export function useTransferRequest({ directContext }: Pick<RoomFacts, 'directContext'>) {
  const { alert } = useDialog()

  return async function requestTransferFromCharacter(
    send: (text: string) => Promise<boolean>,
  ): Promise<boolean> {
    const userId = getSessionUserId()
    const peerCharacterId = directContext.value?.peerCharacterId
    // A failed load counts as unknown settings rather than an error, so walletSendBlockCode still
    // decides, with undefined for walletEnabled.
    const settings =
      userId && peerCharacterId
        ? (cachedCharacterChatSettings(userId, peerCharacterId) ??
          (await loadCharacterChatSettings(userId, peerCharacterId).catch(() => undefined)))
        : undefined
    const blocker = userId ? walletSendBlockCode(peerCharacterId, settings?.walletEnabled) : 'send_failed'
    if (!blocker) return send(REQUEST)
    await alert(chatSendErrorText(blocker))
    return false
  }
}
