/*
 * Fetches what a voice call needs around its start: the texts of the tip dialogs, whether a call
 * to a character may begin, and whether an incoming call still rings. Ids are trimmed and checked
 * before any request. Incomplete dialogs and unknown block reasons throw, whereas an unclear
 * ringing state simply counts as not ringing.
 */
import { isDictionary, oneOf, trimmedText } from '@/platform/read-values'
import { CHAT_PATH, ChatApiError, callChat, type ChatHttp } from './chat-http'

export interface VoiceCallTipDialog {
  title: string
  message: string
  confirmText: string
}

export interface VoiceCallClientTips {
  entryBilling: VoiceCallTipDialog
  together: VoiceCallTipDialog
}

/**
 * fetchVoiceCallEntryPrecheck keeps the two fields in step: `blockReason` is null exactly when
 * `ok` is true.
 */
export interface VoiceCallEntryPrecheck {
  ok: boolean
  blockReason: null | 'voice_missing' | 'official_accent_mismatch'
}

export async function fetchVoiceCallClientTips(http: ChatHttp): Promise<VoiceCallClientTips> {
  const body = await callChat(http, { path: `${CHAT_PATH}/voice-call/client-tips` }, ['error', 'message'])
  return { entryBilling: dialogFrom(body.entryBilling), together: dialogFrom(body.together) }
}

function dialogFrom(raw: unknown): VoiceCallTipDialog {
  const given = isDictionary(raw) ? raw : {}
  const dialog = {
    title: trimmedText(given.title),
    message: trimmedText(given.message),
    confirmText: trimmedText(given.confirmText),
  }
  // Text made only of spaces has been trimmed to nothing and fails as well. One incomplete dialog
  // fails the whole fetch, so callers never get just one of the two.
  if (!dialog.title || !dialog.message || !dialog.confirmText) {
    throw new ChatApiError('voice_call_client_tips_invalid')
  }
  return dialog
}

export async function fetchVoiceCallEntryPrecheck(
  http: ChatHttp,
  characterId: string,
): Promise<VoiceCallEntryPrecheck> {
  const peerCharacterId = characterId.trim()
  if (!peerCharacterId) throw new ChatApiError('peerCharacterId required')
  const request = { path: `${CHAT_PATH}/voice-call/entry-precheck`, query: { peerCharacterId } }
  const body = await callChat(http, request, ['message', 'error'])
  // With `ok: true`, any reason in the answer is ignored.
  if (body.ok === true) return { ok: true, blockReason: null }
  const blockReason = oneOf(['voice_missing', 'official_accent_mismatch'], body.blockReason)
  // A refusal whose reason isn't one of the two known ones throws, since the result type couldn't
  // express it.
  if (!blockReason) throw new ChatApiError('voice_call_entry_precheck_invalid')
  return { ok: false, blockReason }
}

export async function fetchVoiceCallIncomingStatus(
  http: ChatHttp,
  callId: string,
): Promise<{ ringing: boolean }> {
  const voiceCallId = callId.trim()
  if (!voiceCallId) throw new ChatApiError('voiceCallId required')
  const request = { path: `${CHAT_PATH}/voice-call/incoming-status`, query: { voiceCallId } }
  const { ringing } = await callChat(http, request, ['message', 'error'])
  return { ringing: ringing === true }
}
