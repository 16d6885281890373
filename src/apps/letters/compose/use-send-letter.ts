/*
 * Turns the composed letter into a request and sorts the answer into sent, refused or unknown.
 * sendLetter stores the id and the input in letter.pending before it calls the server. A refusal
 * clears them, as does success on a page that hasn't switched, while an unknown outcome leaves
 * them for the next press, which repeats the same request. The checks in inputToSend therefore run
 * just for a letter that isn't pending.
 */
import { ref } from 'vue'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { primeSoundEffect } from '@/core/sounds/sound-effects'
import { callOutcome } from '@/platform/call-outcome'
import { newClientId } from '@/platform/client-ids'
import type { LetterSendInput } from '../data/letter-records'
import { isTargetAgeInRange, openingTimeProblem } from './capsule/capsule-rules'
import { isRefusal, sendErrorText } from './send-errors'
import type { LetterCompose } from './use-letter-compose'

const UNCERTAIN = '寄出状态待确认，请重试'

interface Surroundings {
  isAddingPhoto: () => boolean
  isNoticeOpen: () => boolean
  dismissKeyboard: () => void
  showLengthNotice: () => void
  /** The letter is on its way. */
  onSent: () => void
}

/** Sends the letter, and keeps asking with the same id while nobody knows whether it went out. */
export function useSendLetter(compose: LetterCompose, page: Surroundings) {
  const { actions, letter, toast, inlineError, isSwitched } = compose
  const isSending = ref(false)
  /** The character hasn't made sense of the photo yet. */
  const isPhotoPending = ref(false)

  /** What keeps the letter from going out, shown where it can be mended; null when it may go. */
  function inputToSend(): LetterSendInput | null {
    const { isReady, tier, isCapsule, ageRange, peer, ageSide } = compose
    // These cases end without a message. The text is trimmed for this test alone; it goes out as
    // it was written.
    if (!isReady.value || !letter.body.trim() || !tier.value) return null
    if (letter.body.length > tier.value.maxChars) {
      page.showLengthNotice()
      return null
    }
    const backToCapsule = (message: string): null => {
      compose.goToStep('capsule')
      toast.showToast(message)
      return null
    }
    if (isCapsule) {
      const problem = openingTimeProblem(letter.openingTime)
      if (problem) return backToCapsule(problem)
      // The age matters just for a capsule with an age side. A peer with a known current age leads
      // to a new choice, one without it to the character's profile.
      if (ageSide.value && !isTargetAgeInRange(letter.targetAge, ageRange.value)) {
        return backToCapsule(peer.value?.currentAge ? '请重新选择收信年龄' : '请先到角色资料填写当前年龄')
      }
    }
    const { photo } = letter
    // Fields spread in under a condition are absent when unset, so a letter without ink carries no
    // textColor at all. The photo goes without its url, and the opening time is turned into UTC.
    return {
      peerCharacterId: letter.peerId,
      typeKey: compose.typeKey,
      tierKey: letter.tierKey,
      ...(ageSide.value && { ageSide: ageSide.value, targetAge: letter.targetAge ?? undefined }),
      envelopeKey: letter.envelopeKey,
      paperKey: letter.paperKey,
      paperBody: letter.body,
      ...(letter.ink && { textColor: letter.ink }),
      ...(photo && { photo: { objectKey: photo.objectKey, width: photo.width, height: photo.height } }),
      signature: compose.signature.value,
      appearanceRevisions: {
        paper: compose.paper.value?.revision,
        envelope: compose.envelope.value?.revision,
      },
      ...(letter.fontKey && { fontKey: letter.fontKey }),
      ...(isCapsule && { deliverAt: new Date(letter.openingTime).toISOString() }),
      ...(compose.replyTo && { inReplyToLetterPublicId: compose.replyTo }),
    }
  }

  async function sendLetter(): Promise<void> {
    if (isSending.value || page.isAddingPhoto() || page.isNoticeOpen() || isSwitched.value) return
    primeSoundEffect('letter-send')
    primeSoundEffect('letter-extract')
    // A pending letter skips the checks and goes out with its stored input, so later edits aren't
    // part of the retry. A fresh id here would make the retry look like a second letter.
    if (!letter.pending) {
      const input = inputToSend()
      if (!input) return
      letter.pending = { id: newClientId(), input }
    }
    const { id, input } = letter.pending
    page.dismissKeyboard()
    compose.isTierMenuOpen.value = false
    inlineError.value = ''
    isSending.value = true
    compose.saveDraft()
    try {
      const ack = await actions.send(input, id)
      // An answer that isn't ok counts as a refusal without a code. One that is ok but names no
      // letter counts as unknown and keeps pending.
      if (!ack.ok) applySendError('')
      else if (!ack.letterPublicId) inlineError.value = UNCERTAIN
      else finish(ack.replyPending === true)
    } catch (error) {
      const code = String((error as { code?: unknown } | null)?.code ?? '')
      // Any other error may have come after the server took the letter, so pending must survive
      // it.
      if (isRefusal(code) || callOutcome(error) === 'refused') applySendError(code)
      else inlineError.value = UNCERTAIN
    } finally {
      isSending.value = false
    }
  }

  function finish(replyPending: boolean): void {
    compose.removeDraft()
    // The letter is out and its draft gone, but a switched page keeps its state untouched.
    if (isSwitched.value) return
    void actions.ensureMailbox()
    isPhotoPending.value = replyPending
    compose.step.value = 'sent'
    letter.pending = null
    page.onSent()
  }

  /** Refused for certain: the letter can be changed, and goes out anew. */
  function applySendError(code: string): void {
    // Cleared before anything else, so that the draft saved below is no longer pending and the
    // next press builds a new id and input.
    letter.pending = null
    if (code === 'letter_deliver_at_invalid' && compose.isCapsule) {
      compose.goToStep('capsule')
      compose.saveDraft(true)
      return toast.showToast(openingTimeProblem(letter.openingTime) || sendErrorText(code))
    }
    if (code === 'battery_insufficient') return showBatteryInsufficientBanner()
    // The ages come with the catalogue, so it is loaded again. Nothing waits for it; the message
    // shows at once.
    if (code.startsWith('letter_age_') || code === 'letter_target_age_invalid') void actions.loadCatalog()
    if (code === 'letter_age_missing') return toast.showToast(sendErrorText(code))
    inlineError.value = sendErrorText(code)
    const isAboutStyle =
      code.startsWith('letter_appearance_') ||
      code === 'letter_paper_style_invalid' ||
      code === 'letter_envelope_invalid'
    if (isAboutStyle) void actions.loadCatalog()
  }

  return { isSending, isPhotoPending, sendLetter }
}
