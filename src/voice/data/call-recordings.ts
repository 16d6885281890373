import { getSessionUserId } from '@/core/session/access'
import { LocalStorageAdapter } from '@/platform/storage'

const KEPT_KEY = 'cw.voice-call-recording.kept'
const MOST_KEPT = 200

export const VOICE_CALL_PLAYBACK_SAVING_TEXT = '录音保存中，请稍后查看'
export const VOICE_CALL_PLAYBACK_MISSING_TEXT = '本地录音保存失败或者已经删除，如需回放，请联系客服协助'
export const VOICE_CALL_RECORDING_PAUSED_NOTICE = '录音已暂存，通话结束后可回看'

type SaveFailure = 'disk_full' | 'failed'

// What the phone still writes, what it wrote and what the user no longer wants, by call id.
const pending = new Set<string>()
const discarded = new Set<string>()
const saveResults = new Map<string, { ok: boolean; reason: SaveFailure | null }>()
const endedKeep = new Set<string>()

let noticeDeferred = false
let deferredNotice: { id: string; text: string } | null = null

export function markCallRecordingPending(voiceCallId: string): void {
  const id = voiceCallId.trim()
  if (id) pending.add(id)
}

export function settleCallRecording(voiceCallId: string): void {
  pending.delete(voiceCallId.trim())
}

export const isCallRecordingPending = (voiceCallId: string): boolean => pending.has(voiceCallId.trim())

/** One that is still being written is deleted once the phone reports its file. */
export function discardCallRecording(voiceCallId: string): void {
  const id = voiceCallId.trim()
  if (pending.delete(id)) discarded.add(id)
  saveResults.delete(id)
  endedKeep.delete(id)
  if (deferredNotice?.id === id) deferredNotice = null
  forgetKeptCallRecording(id)
}

export const consumeDiscardedCallRecording = (voiceCallId: string): boolean =>
  discarded.delete(voiceCallId.trim())

export function noteCallRecordingSaveResult(voiceCallId: string, ok: boolean, reason?: unknown): void {
  const id = voiceCallId.trim()
  if (id) saveResults.set(id, { ok, reason: ok ? null : reason === 'disk_full' ? 'disk_full' : 'failed' })
}

export function markCallRecordingEndedKeep(voiceCallId: string): void {
  const id = voiceCallId.trim()
  if (id) endedKeep.add(id)
}

export function callRecordingNoticeText(ok: boolean, reason: unknown): string {
  if (ok) return '录音已保存在本设备，点击消息可回看'
  return reason === 'disk_full' ? '通话录音保存失败，原因：设备容量不够' : '通话录音保存失败'
}

/** Due once the call has ended and its file is reported, whichever comes last. */
export function takeCallRecordingNotice(voiceCallId: string): string | null {
  const id = voiceCallId.trim()
  const result = saveResults.get(id)
  if (!result || !endedKeep.has(id)) return null
  saveResults.delete(id)
  endedKeep.delete(id)
  return callRecordingNoticeText(result.ok, result.reason)
}

export function claimCallRecordingNotice(voiceCallId: string): string | null {
  const text = takeCallRecordingNotice(voiceCallId)
  if (!text || !noticeDeferred) return text
  deferredNotice = { id: voiceCallId.trim(), text }
  return null
}

/** While the call page is shown a notice waits; the end of the wait hands it back. */
export function setVoiceCallRecordingNoticeDeferred(deferred: boolean): string | null {
  noticeDeferred = deferred
  if (deferred) return null
  const text = deferredNotice?.text ?? null
  deferredNotice = null
  return text
}

export function rememberKeptCallRecording(voiceCallId: string): void {
  const id = voiceCallId.trim()
  const key = keptKeyOf(getSessionUserId())
  if (id) writeKept(key, [...readKept(key).filter((each) => each !== id), id])
}

export const hasKeptCallRecording = (voiceCallId: string): boolean =>
  keptKeys().some((key) => readKept(key).includes(voiceCallId.trim()))

export const keptCallRecordingsOf = (userId: string): string[] => readKept(keptKeyOf(userId))

/** Whether a call's message leads to its recording, or at least to what became of it. */
export function canOpenVoiceCallRecording(call: {
  voiceCallId: string
  pending: boolean
  localPath: string
  remembered: boolean
}): boolean {
  if (!call.voiceCallId.trim()) return false
  return call.pending || call.localPath.trim() !== '' || call.remembered
}

/** What the page of a recording can show of it. */
export function resolveVoiceCallPlaybackView(recording: {
  localPath: string
  pending: boolean
}): 'ready' | 'saving' | 'missing' {
  if (recording.localPath.trim()) return 'ready'
  return recording.pending ? 'saving' : 'missing'
}

/** Also on phones that can't record: there the button does nothing. */
export const showVoiceCallRecordButton = (call: { phase: string; together: boolean }): boolean =>
  !call.together && call.phase !== 'ended'

/** What was recorded before anyone answered is of no use. */
export const shouldKeepStartedRecording = (call: { recording: boolean; connected: boolean }): boolean =>
  call.recording && call.connected

export function forgetKeptCallRecording(voiceCallId: string): void {
  for (const key of keptKeys()) {
    const kept = readKept(key)
    const others = kept.filter((each) => each !== voiceCallId.trim())
    if (others.length < kept.length) writeKept(key, others)
  }
}

const keptKeyOf = (userId: string): string => (userId ? `${KEPT_KEY}:${userId}` : KEPT_KEY)
/** Earlier versions had one list for all users of the phone. */
const keptKeys = (): string[] => [...new Set([KEPT_KEY, keptKeyOf(getSessionUserId())])]

function readKept(key: string): string[] {
  try {
    const stored: unknown = JSON.parse(new LocalStorageAdapter().getItem(key) ?? '[]')
    if (!Array.isArray(stored)) return []
    return stored.filter((id): id is string => typeof id === 'string' && id.trim() !== '')
  } catch {
    return []
  }
}

function writeKept(key: string, ids: string[]): void {
  try {
    new LocalStorageAdapter().setItem(key, JSON.stringify(ids.slice(-MOST_KEPT)))
  } catch {
    // The files stay; only their messages no longer lead to them.
  }
}
