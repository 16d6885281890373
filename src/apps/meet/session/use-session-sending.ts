import { computed, nextTick, ref } from 'vue'
import { gateOutgoingText } from '@/account/data/crisis-gate'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { noteAgeDisclosureInText } from '@/account/data/youth-disclosure-rules'
import { useDraft } from '@/core/drafts'
import { friendlyErrorText } from '@/core/error-texts'
import { useJianmian } from '@/core/root/use-jianmian'
import { getSessionUserId } from '@/core/session/access'
import { newClientId } from '@/platform/client-ids'
import { logComposerEvent } from '../data/meet-log'
import type { FollowTailOptions } from '../stage/use-stage-scroll'

export interface SessionSendingOptions {
  /** The characters answer, or their lines are still being shown. */
  isWaiting: () => boolean
  isEnded: () => boolean
  activateFollow(): void
  followTail(options: FollowTailOptions): void
}

/** The user's words on their way into the meeting. */
export function useSessionSending({ isWaiting, isEnded, activateFollow, followTail }: SessionSendingOptions) {
  const { actions, state } = useJianmian()
  const { noticeText, checkOrNotice, clearNotice } = useSensitiveInputNotice()
  const text = ref('')
  useDraft(text, () => (state.value.sessionId ? `meet:${state.value.sessionId}` : ''))
  const sendError = ref('')
  /** The same words sent again are the same event, so that the server can tell. */
  let pending: { clientEventId: string; text: string } | null = null

  async function submit(words: string, isTyped: boolean): Promise<void> {
    if (pending?.text !== words) pending = { clientEventId: newClientId(), text: words }
    const { clientEventId } = pending
    if (isTyped) {
      text.value = ''
      logComposerEvent('input:cleared')
    }
    activateFollow()
    logComposerEvent('send:submit', { len: words.length })
    const sending = actions.sendMessage(words, clientEventId)
    void nextTick(() => followTail({ force: true, behavior: 'smooth', activateFollow: true }))
    try {
      await sending
      pending = null
      noteAgeDisclosureInText(getSessionUserId(), words)
      followTail({ force: true, activateFollow: true })
      logComposerEvent('send:ok')
    } catch (error) {
      if (isTyped && !text.value) text.value = words
      sendError.value = friendlyErrorText(error, { fallback: '发送失败，请重试' })
      logComposerEvent('send:fail')
    }
  }

  function send(given: string, isTyped: boolean): void {
    const words = given.trim()
    if (!words || isWaiting() || isEnded()) return
    sendError.value = ''
    const answer = gateOutgoingText(
      words,
      () => submit(words, isTyped),
      () => checkOrNotice(words),
    )
    if (answer === 'proceed') void submit(words, isTyped)
  }

  return {
    text,
    notice: computed(() => sendError.value || noticeText.value),
    checkOrNotice,
    clearNotice,
    sendTyped: () => send(text.value, true),
    sendSpoken: (transcript: string) => send(transcript, false),
  }
}
