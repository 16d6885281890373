/*
 * Asks the server whether a character's permission question should be shown, and holds the answer
 * until the user agrees or dismisses it. A change of conversation, context, message count or
 * read-only state restarts a short timer, and ask runs when it ends. Each question has a key, so
 * that the same one isn't asked twice in a row and a late answer to an older one is dropped.
 */
import { onScopeDispose, shallowRef, watch } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import {
  getWechatProactivePermissionPrompt,
  type ProactivePermissionPrompt,
} from '@/core/profile/proactive-permission-prompt'
import {
  dismissUserProactiveMessagePrompt,
  markUserProactiveMessagePromptShown,
  setUserProactiveMessageCharacterEnabled,
} from '@/core/profile/proactive-settings'
import { getSessionUserId } from '@/core/session/access'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { RoomConversation } from '../contracts'

/** Once the chat has come to rest. */
const ASK_AFTER_MS = 350

/** Now and then a character asks whether it may write first. */
export function useProactivePrompt(room: RoomConversation) {
  const { alert } = useDialog()
  const prompt = shallowRef<ProactivePermissionPrompt | null>(null)
  // Characters already reported as shown; later answers for the same one send no second report.
  const reported = new Set<string>()
  let askedFor = ''
  let timer: ReturnType<typeof setTimeout> | undefined

  async function ask(): Promise<void> {
    const context = room.directContext.value
    const conversationLocalId = room.conversationId.value
    const userId = getSessionUserId()
    if (room.isReadOnly.value || !conversationLocalId || !context || !userId) {
      prompt.value = null
      return
    }
    const { initiatorVirtualAccountId: forVirtualAccountId, peerCharacterId } = context
    const count = room.messages.value.length
    // With user, dm:me:ann, me, ann and 1 message the key is user:dm:me:ann:me:ann:1. The count is
    // part of it, so a new message allows a new question.
    const key = [userId, conversationLocalId, forVirtualAccountId, peerCharacterId, count].join(':')
    if (key === askedFor) return
    // Set before the request, so that it also tells whether this question is still the latest once
    // the answer comes.
    askedFor = key
    try {
      const answer = await getWechatProactivePermissionPrompt({
        userId,
        conversationLocalId,
        forVirtualAccountId,
      })
      // Another question has been asked since; its answer counts, whichever arrives first.
      if (key !== askedFor) return
      prompt.value = answer.show ? answer : null
      if (answer.show) reportShown(answer.characterId)
    } catch {
      if (key === askedFor && !prompt.value?.show) prompt.value = null
    }
  }

  function reportShown(characterId = ''): void {
    if (!characterId || reported.has(characterId)) return
    // Marked before the call and left so on failure, so a failed report isn't repeated.
    reported.add(characterId)
    markUserProactiveMessagePromptShown(characterId).catch(() => undefined)
  }

  watch(
    [room.conversationId, room.directContext, () => room.messages.value.length, room.isReadOnly],
    ([id, _context, _count, isReadOnly], [before]) => {
      // Each change starts the wait again, so a burst of messages leads to one question after the
      // last of them.
      clearTimeout(timer)
      // A new message alone leaves the prompt standing; only another conversation or a read-only
      // room removes it at once.
      if (isReadOnly || id !== before) prompt.value = null
      if (!isReadOnly) timer = setTimeout(() => void ask(), ASK_AFTER_MS)
    },
    { immediate: true },
  )
  // Without this a question could still be sent after the room has been left.
  onScopeDispose(() => clearTimeout(timer))

  // Empties the prompt before anything is awaited, so a second tap gets no id and does nothing.
  function take(): string {
    const characterId = prompt.value?.characterId ?? ''
    prompt.value = null
    return characterId
  }

  return {
    prompt,
    async agree(): Promise<void> {
      const characterId = take()
      if (!characterId) return
      try {
        await setUserProactiveMessageCharacterEnabled(characterId, true)
      } catch (error) {
        // The prompt is already gone by now, so the user learns of the failure from this alert
        // alone.
        await alert(errorSentence(error, '保存失败'))
      }
    },
    dismiss(): void {
      const characterId = take()
      // The prompt closes whether or not the server hears of it, and a failure is kept quiet.
      if (characterId) dismissUserProactiveMessagePrompt(characterId).catch(() => undefined)
    },
  }
}
