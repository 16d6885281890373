/*
 * Applies a user's action to a message that is already there. The signal handler finds the
 * message, looks the action up in ACTIONS and lets it change the message, then pushes the result
 * and raises the letter events. An action refuses by throwing, which skips the push and the
 * events. Other code listens through the exported functions onLetterOpened and onLetterAnswered.
 */
import { createBackendEvent } from '../backend-event'
import type { Backend, SignalHandler } from '../context'
import { ApiFailure, isRecord, text } from '../http'
import { pushUpdate } from './delivery'
import type { Conversation, StoredMessage } from './records'
import { findMessage, openSending } from './sending'

const letterAnswered =
  createBackendEvent<[letter: StoredMessage, conversation: Conversation, answer: string]>()
/** The user has chosen one of the answers that a letter offers. */
export const onLetterAnswered = letterAnswered.on

const letterOpened = createBackendEvent<[letter: StoredMessage]>()
export const onLetterOpened = letterOpened.on

type Change = (message: StoredMessage, payload: Record<string, unknown>) => void

/**
 * Each change makes its checks before its first write, so a refused action leaves the message as
 * it was.
 */
const ACTIONS: Record<string, Change> = {
  edit(message, payload) {
    // The trim serves only the test for blank text; the body is stored with its outer spaces.
    const body = String(payload.text ?? '')
    if (!body.trim()) throw new ApiFailure(400, 'text_required')
    if (message.isRevoked || !['text', 'quote'].includes(message.messageKind)) {
      throw new ApiFailure(400, 'wechat_edit_kind_not_allowed')
    }
    message.body = body
    // What was made from the old words is replaced too: a copy without these fields would keep them.
    if (message.displayText) message.displayText = body
    if (message.zhTranslation) Object.assign(message, { zhTranslation: null, zhTranslationStatus: null })
  },
  open_letter: (message) => open(message, 'handwritten_letter'),
  open_voice_memo: (message) => open(message, 'voice_memo'),
  choose_letter_fork(message, payload) {
    const reply = message.metadata?.letterReply
    const chosen = text(payload.optionKey)
    if (!isRecord(reply) || !Array.isArray(reply.options)) throw new ApiFailure(400, 'letter_reply_missing')
    if (!reply.options.some((option) => isRecord(option) && option.key === chosen)) {
      throw new ApiFailure(400, 'letter_option_unknown')
    }
    // Choosing the same option again passes and keeps the first chosenAt; a different one gives a
    // 409.
    if (reply.chosenOptionKey && reply.chosenOptionKey !== chosen) {
      throw new ApiFailure(409, 'letter_reply_already_chosen')
    }
    const chosenAt = reply.chosenAt ?? new Date().toISOString()
    // Both levels are copied, so the offered options and the rest of the metadata survive the
    // choice.
    message.metadata = { ...message.metadata, letterReply: { ...reply, chosenOptionKey: chosen, chosenAt } }
  },
}

/** `rerazozivuriv.message_action`: changes to a message that is there already. */
export function messageActionSignal(backend: Backend): SignalHandler {
  return (input) => {
    const { conversation } = openSending(backend, input)
    const message = findMessage(backend, conversation, input.payload.messageId)
    const action = text(input.payload.action)
    // Looks at own keys only, so a name that objects inherit, such as 'toString', ends as an
    // unknown action.
    const change = Object.hasOwn(ACTIONS, action) ? ACTIONS[action] : undefined
    if (!change) throw new ApiFailure(400, 'unknown_message_action')
    // Read before the change so that it can be compared afterwards. The answer event goes out only
    // when the answer turns from empty to chosen: a repeated 'yes' is found by both reads and
    // raises nothing.
    const answered = chosenAnswer(message)
    change(message, input.payload)
    pushUpdate(backend, conversation, message)
    // Raised for each accepted open_letter, even if openedAt was set before, so a listener can
    // hear of the same letter twice.
    if (action === 'open_letter') letterOpened.emit(backend, message)
    const answer = chosenAnswer(message)
    if (answer && !answered) letterAnswered.emit(backend, message, conversation, answer)
    return { messageId: message.id }
  }
}

export function chosenAnswer({ metadata }: StoredMessage): string {
  return isRecord(metadata?.letterReply) ? text(metadata.letterReply.chosenOptionKey) : ''
}

/** The first opening counts. */
export function open(message: StoredMessage, kind: string): void {
  if (message.messageKind !== kind) throw new ApiFailure(400, `${kind}_required`)
  const openedAt = message.metadata?.openedAt ?? new Date().toISOString()
  message.metadata = { ...message.metadata, openedAt }
}
