import { readonly, ref } from 'vue'
import { claimCallRecordingNotice, setVoiceCallRecordingNoticeDeferred } from './call-recordings'

const SHOWN_MS = 5000

const text = ref<string | null>(null)
let timer: ReturnType<typeof setTimeout> | undefined

/** What the strip at the top of the phone says about a call's recording. */
export const currentCallRecordingNotice = readonly(text)

export function showCallRecordingNotice(notice: string): void {
  clearTimeout(timer)
  text.value = notice
  timer = setTimeout(tapCallRecordingNotice, SHOWN_MS)
}

export function tapCallRecordingNotice(): void {
  clearTimeout(timer)
  text.value = null
}

/** Tells how the recording was saved, once both the call and its file have ended. */
export function announceCallRecordingNotice(voiceCallId: string): void {
  const notice = claimCallRecordingNotice(voiceCallId)
  if (notice) showCallRecordingNotice(notice)
}

export function deferCallRecordingNotices(deferred: boolean): void {
  const notice = setVoiceCallRecordingNoticeDeferred(deferred)
  if (notice) showCallRecordingNotice(notice)
}
