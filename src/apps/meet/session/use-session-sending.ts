/*
 * Takes typed or spoken words through the checks, sends them, and puts them back if that fails.
 * send trims the words and turns them away while the meeting is waiting or ended. On 'proceed' it
 * submits at once; otherwise submitting is left to the callback handed to the gate. submit moves
 * the view to the tail twice, once after the next tick and once when the server has answered.
 */
import { computed, nextTick, onBeforeUnmount, ref } from 'vue'
import { gateOutgoingText } from '@/account/data/crisis-gate'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { noteAgeDisclosureInText } from '@/account/data/youth-disclosure-rules'
import { draftOf, saveDraft, useDraft } from '@/core/drafts'
import { useJianmian } from '@/core/root/use-jianmian'
import { getSessionUserId } from '@/core/session/access'
import { newClientId } from '@/platform/client-ids'
import { glide } from '@/platform/display/reduced-motion'
import { meetErrorText } from '../data/meet-context'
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
  const placeOf = (): string => (state.value.sessionId ? `meet:${state.value.sessionId}` : '')
  useDraft(text, placeOf)
  let isGone = false
  onBeforeUnmount(() => (isGone = true))
  // Stands before the sensitive input notice, and is emptied by the next send that passes the
  // first checks.
  const sendError = ref('')
  /** The same words sent again are the same event, so that the server can tell. */
  let pending: { clientEventId: string; text: string } | null = null

  async function submit(words: string, isTyped: boolean): Promise<void> {
    // A retry of the same words keeps its id. Success sets pending to null, so saying "hi" twice
    // on purpose makes two events.
    if (pending?.text !== words) pending = { clientEventId: newClientId(), text: words }
    const { clientEventId } = pending
    // Taken before the wait, because the session may have changed by the time a failure comes
    // back.
    const place = placeOf()
    if (isTyped) {
      // Only typed words empty the field; a spoken line leaves the draft in it alone.
      text.value = ''
      logComposerEvent('input:cleared')
    }
    activateFollow()
    logComposerEvent('send:submit', { len: words.length })
    const sending = actions.sendMessage(words, clientEventId)
    void nextTick(() => followTail({ force: true, behavior: glide(), activateFollow: true }))
    try {
      await sending
      pending = null
      noteAgeDisclosureInText(getSessionUserId(), words)
      followTail({ force: true, activateFollow: true })
      logComposerEvent('send:ok')
    } catch (error) {
      putBack(words, place)
      sendError.value = meetErrorText(error, '发送失败，请重试')
      logComposerEvent('send:fail')
    }
  }

  /** Before what was typed since; for a page that is gone, into its draft. */
  function putBack(words: string, place: string): void {
    const isHere = !isGone && place === placeOf()
    // If "hi" fails after "there" was typed, the field holds "hi", a line break and "there". Blank
    // parts are dropped, so no empty line is added.
    const kept = [words, isHere ? text.value : draftOf(place)].filter((part) => part.trim()).join('\n')
    if (isHere) text.value = kept
    else saveDraft(place, kept)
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
    /** For words that can't go out yet. */
    keep: (words: string) => putBack(words, placeOf()),
  }
}
