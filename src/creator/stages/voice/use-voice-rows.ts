/*
 * Plays voice previews one at a time and marks the row that the user wants to hear. A tap during a
 * start isn't carried out at once: it replaces the queued voice or cancels, and start acts on it
 * when the playback call has settled.
 */
import { onBeforeUnmount, ref, watch } from 'vue'
import {
  isVoicePreviewPlaying,
  stopVoicePreview,
  toggleVoicePreview,
} from '@/voice/library/voice-preview-playback'
import type { WriterVoiceCandidate } from './recommend-writer-voices'

const CONTEXT = 'tuijian_writer_voice_preview'

/** Hearing the voices of a list: one plays, and at most one waits until a start has ended. */
export function useVoiceRows() {
  const playingUrl = ref('')
  const startingId = ref('')
  const playingId = ref('')
  let count = 0
  let isCancelled = false
  let queued: WriterVoiceCandidate | null = null

  function silence(): void {
    stopVoicePreview()
    playingUrl.value = ''
  }

  function stopAll(): void {
    // Makes a start under way outdated, so that its end doesn't silence what others play by then.
    count += 1
    queued = null
    playingId.value = ''
    silence()
  }

  async function start(candidate: WriterVoiceCandidate): Promise<void> {
    const { voiceId, previewAudioUrl } = candidate
    if (playingUrl.value) silence()
    const mine = (count += 1)
    isCancelled = false
    playingId.value = startingId.value = voiceId
    await toggleVoicePreview(previewAudioUrl, playingUrl, CONTEXT).catch(() => undefined)
    const next = queued
    queued = null
    // If A is starting and B is tapped, A is silenced here and B begins. A second tap on B empties
    // the queue and sets the cancel flag, so A is silenced and nothing follows.
    startingId.value = ''
    // A start that was stopped meanwhile has given up by itself; what plays now may be another page's.
    if (next || (isCancelled && mine === count)) silence()
    if (next) await start(next)
    else if (!isVoicePreviewPlaying(previewAudioUrl, playingUrl)) playingId.value = ''
  }

  function toggle(candidate: WriterVoiceCandidate): void {
    const { voiceId, previewAudioUrl } = candidate
    if (!previewAudioUrl) stopAll()
    else if (!startingId.value) {
      if (playingId.value !== voiceId) return void start(candidate)
      silence()
      playingId.value = ''
    } else if (voiceId === startingId.value || voiceId === queued?.voiceId) {
      queued = null
      isCancelled = true
      playingId.value = ''
    } else {
      queued = candidate
      isCancelled = false
      playingId.value = voiceId
    }
  }

  watch(playingUrl, (url) => {
    // Changing voices empties the URL as well; the check on startingId keeps the mark of the voice
    // that is just starting.
    if (!url && !startingId.value) playingId.value = ''
  })
  onBeforeUnmount(stopAll)

  return { startingId, playingId, toggle, stopAll }
}
