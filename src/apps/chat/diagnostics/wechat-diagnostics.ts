/*
 * Builds diagnostic records for the conversation list and for one chat, and sends journey events
 * on how loading went. The builders only shape data and send nothing; the reporters take whatever
 * payload they are given. Environment fields are spread first, so a payload field of the same name
 * replaces them.
 */
import { frameDrawn } from '@/platform/frame-drawn'
import { clientEnvironmentSnapshot, trackJourneyEvent } from '@/platform/journey-events'
import { errorMessageText } from '../data/rules/error-text'
import type { ChatMessage } from '../data/rules/chat-message'
import { WECHAT_ERROR_CODES } from './chat-entry-state'
import { summarizeRawMessages } from './raw-message-summary'

type Fields = Record<string, unknown>

const ERROR_TEXT_LIMIT = 500

interface ListDiagnosticInput {
  activeMaskCharacterId: string | null
  virtualAccountId: string | null
  /** Whose conversations the list holds. */
  conversationsVirtualAccountId: string | null
  conversationCount: number
  wechatLoading: boolean
  initialListLoaded: boolean
  listErrorCode: number | null
}

interface ChatDiagnosticInput {
  activeMaskCharacterId: string | null
  virtualAccountId: string | null
  conversationId: string | null
  rawMessages: readonly Partial<ChatMessage>[]
  messageBlockCount: number
  chatErrorCode: number | null
  loadingVisible: boolean
  initialLoaded: boolean
  loadingOlder: boolean
}

export function buildWechatListDiagnostic(input: ListDiagnosticInput) {
  const { virtualAccountId, conversationsVirtualAccountId } = input
  // The accounts match only when there is an active one: null on both sides gives false, although
  // the two are equal.
  return {
    diagnosticVersion: 1,
    diagnosticKind: 'wechat_list',
    ...input,
    hasVirtualAccountId: Boolean(virtualAccountId),
    listVaMatchesActiveVa: Boolean(virtualAccountId) && virtualAccountId === conversationsVirtualAccountId,
  }
}

/**
 * The messages are taken out of the input before it is spread, so that the record holds their
 * counts and sample instead of the messages themselves.
 */
export function buildWechatChatDiagnostic({ rawMessages, ...input }: ChatDiagnosticInput) {
  return {
    diagnosticVersion: 1,
    diagnosticKind: 'wechat_chat',
    ...input,
    rawMessageCount: rawMessages.length,
    hasConversationId: Boolean(input.conversationId),
    hasVirtualAccountId: Boolean(input.virtualAccountId),
    ...summarizeRawMessages(rawMessages),
  }
}

/** The part of the client's environment that a failing chat depends on. */
function clientDiagnosticSnapshot(): Fields {
  const { surface, buildId, apiEnv, apiBase, userAgent } = clientEnvironmentSnapshot()
  return { surface, buildId, apiEnv, apiBase, userAgent }
}

export async function reportWechatListLoaded(payload: Fields): Promise<void> {
  // The environment is read after this wait, and if the wait fails no event is sent.
  await frameDrawn()
  trackJourneyEvent('wechat.list_loaded', { ...clientDiagnosticSnapshot(), ...payload })
}

export function reportWechatListEmpty(payload: Fields): void {
  const errorCode = WECHAT_ERROR_CODES.LIST_EMPTY
  // The payload comes last, so an errorCode of its own would replace 2004.
  trackJourneyEvent('wechat.list_empty', { ...clientDiagnosticSnapshot(), errorCode, ...payload })
}

export function reportWechatLoadFailed({ error, ...payload }: Fields): void {
  // The raw error is kept out of the payload and only its text, cut to 500 characters, is sent.
  // Undefined adds no error field, while null still counts as an error.
  const reason = error === undefined ? {} : { error: errorMessageText(error).slice(0, ERROR_TEXT_LIMIT) }
  trackJourneyEvent('wechat.load_failed', { ...clientDiagnosticSnapshot(), ...payload, ...reason })
}
