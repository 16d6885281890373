/*
 * Decides when an envelope may open and carries it through. `open` handles a tap: it asks the
 * server to break the seal, then hands over to `openDeferred`, which plays the motion or goes on
 * to a capsule's answer. `isDeferred` remembers an opening that has to wait, and watchers take it
 * up again when the letter, the page or the list changes. While an answer is being written, a poll
 * keeps reading the letter. Sent capsules skip all this and are shown as a record.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { primeSoundEffect } from '@/core/sounds/sound-effects'
import {
  isAnsweredCapsule,
  isCapsule,
  isSentCapsule,
  isSentCapsuleLocked,
  isWithoutEcho,
  showsAnswerInstead,
} from './letter-view'
import { stopLetterSounds } from '../kit/letter-sounds'
import type { Reading } from './use-reading'

const OPEN_FAILED_TEXT = '拆开失败，请重试'
/** How often an answer that is being written is asked for. */
const WRITING_POLL_MS = 8000

/** Breaking the seal, as soon as the server has agreed; for a capsule, once there is something in it. */
export function useLetterOpening(reading: Reading) {
  const {
    props,
    actions,
    letterId,
    letter,
    motion,
    errorText,
    isActive,
    isListShown,
    isLoading,
    isReadable,
  } = reading
  const { phase, isReadCover, isOpenRequested } = motion
  const tab = () => props.mailboxTab

  /** The envelope opens once its letter is here. */
  const isDeferred = ref(false)
  // Numbers the answer openings, so that of two overlapping ones only the latest may switch the
  // page.
  let answerOpening = 0
  reading.onReset(() => (isDeferred.value = false))

  // Leaving for another page gives up the waiting opening; a merely hidden window doesn't.
  watch(reading.isTopPage, (isTop) => {
    if (!isTop) isDeferred.value = false
  })

  const isLocked = computed(() => {
    const shown = letter.value
    return Boolean(shown && (shown.locked || isSentCapsuleLocked(shown, tab())))
  })
  const isClockTurning = computed(() => {
    const shown = letter.value
    if (!shown || !isCapsule(shown) || isSentCapsule(shown, tab()) || phase.value !== 'sealed') return false
    return isOpenRequested.value || shown.replyWriting === true
  })
  const hasNoEcho = computed(() => Boolean(letter.value && isWithoutEcho(letter.value, tab())))
  const canOpen = computed(
    () =>
      !isOpenRequested.value &&
      !isClockTurning.value &&
      !hasNoEcho.value &&
      !isLoading.value &&
      isReadable.value,
  )

  function play(readCover: boolean): void {
    isDeferred.value = false
    // Must be set before `start`, which reads it to choose the sound and the length of the motion.
    isReadCover.value = readCover
    primeSoundEffect('letter-extract')
    motion.start('opening')
  }

  function fail(): void {
    stopLetterSounds()
    isOpenRequested.value = false
    motion.settle('sealed')
    isDeferred.value = false
    errorText.value = OPEN_FAILED_TEXT
  }

  async function open(): Promise<void> {
    const shown = letter.value
    if (!shown) return
    if (isSentCapsule(shown, tab())) return showRecord()
    const isBusy = isClockTurning.value || isOpenRequested.value || isLoading.value
    if (isLocked.value || isBusy || !isReadable.value || phase.value !== 'sealed') return
    errorText.value = ''
    if (showsAnswerInstead(shown, tab())) {
      if (shown.replyLetterPublicId) return openAnswer(shown.replyLetterPublicId)
      // An opened capsule without an answer has nothing to show yet, so its own letter isn't
      // played in its place.
      if (!shown.sealed) return
    }
    if (!shown.sealed) {
      if (isActive.value) play(true)
      return
    }
    primeSoundEffect('letter-extract')
    isReadCover.value = false
    isOpenRequested.value = true
    const isCurrent = reading.mark()
    // Set before the wait, so that if the opening can't be played when the server agrees, for
    // example because the answer is still being written, a later change can still play it.
    isDeferred.value = true
    const isOpened = await isConfirmed(letterId.value, isCapsule(shown) ? tab() : undefined)
    // After a change of letter the reset has already cleared the flags; touching them here would
    // disturb the new one.
    if (!isCurrent()) return
    if (!isOpened) return fail()
    isOpenRequested.value = false
    openDeferred()
  }

  /** The server may have agreed although the letter couldn't be read afterwards. */
  async function isConfirmed(id: string, box?: 'received' | 'sent'): Promise<boolean> {
    try {
      await actions.open(id, box)
      // The record decides, not the call: only a letter known to be unsealed counts, and a missing
      // one is a failure.
      return reading.state.value.entities[id]?.sealed === false
    } catch {
      return false
    }
  }

  async function openAnswer(id: string): Promise<void> {
    const opening = ++answerOpening
    const isSameLetter = reading.mark()
    isOpenRequested.value = true
    errorText.value = ''
    const isOpened = await isConfirmed(id, 'received')
    if (opening !== answerOpening || !isSameLetter()) return
    // The answer's text must be there before the page leaves the capsule. An empty string is
    // accepted, as only the type is checked.
    if (!isOpened || typeof reading.state.value.entities[id]?.paperBody !== 'string') return fail()
    // The switch comes first because changing the letter resets the motion to sealed, which would
    // undo an opening already begun.
    reading.switchTo(id)
    play(false)
  }

  function openDeferred(): void {
    const shown = letter.value
    if (!isDeferred.value || !shown || isLocked.value || isListShown.value || !isActive.value) return
    if (isOpenRequested.value || isLoading.value || !isReadable.value) return
    // Returns with `isDeferred` still set, so the opening waits for the next change instead of
    // being lost.
    if (shown.sealed || shown.replyWriting) return
    if (!showsAnswerInstead(shown, tab())) return play(false)
    isDeferred.value = false
    if (shown.replyLetterPublicId) void openAnswer(shown.replyLetterPublicId)
  }

  const isAnswerWriting = computed(() => {
    const shown = letter.value
    return Boolean(shown?.replyWriting && isAnsweredCapsule(shown, tab()))
  })
  watch(
    () => [isAnswerWriting.value, isActive.value, isListShown.value],
    () => {
      // An answer being written counts as an awaited opening even without a tap, provided the
      // reader is looking at the closed cover.
      const isSeen = isActive.value && !isListShown.value && phase.value === 'sealed'
      if (isAnswerWriting.value && isSeen) isDeferred.value = true
    },
    { immediate: true },
  )
  watch(() => [letter.value?.replyWriting, isLoading.value, isActive.value, isListShown.value], openDeferred)

  let poll: ReturnType<typeof setTimeout> | undefined
  watch(
    () =>
      isAnswerWriting.value &&
      !isLoading.value &&
      reading.readingError.value === null &&
      !isListShown.value &&
      isActive.value,
    (isDue) => {
      clearTimeout(poll)
      // One timeout for each time the condition becomes true. A refresh that sets `isLoading` and
      // clears it again makes the condition fall and rise, which arms the next 8000 ms; a reading
      // error or a covered page stops the round.
      if (isDue) poll = setTimeout(() => void reading.refresh(), WRITING_POLL_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(poll))

  function showRecord(): void {
    const shown = letter.value
    const isReady = shown && !isLocked.value && isReadable.value && phase.value === 'sealed'
    if (!isReady || isListShown.value) return
    isReadCover.value = false
    // Set directly, without sound or motion, since a record of one's own has no seal to break.
    phase.value = 'opened'
  }
  watch(
    () => reading.isOwnRecord.value && isReadable.value && !isLocked.value && !isListShown.value,
    (isReady) => {
      if (isReady) showRecord()
    },
    { immediate: true },
  )

  return { isLocked, isClockTurning, hasNoEcho, canOpen, isDeferred, open, openAnswer }
}
