/*
 * Loads the open conversation's messages and turns failures and lasting emptiness into an error
 * code for the page. A watcher on conversation and account starts the load; a thrown error is
 * retried or goes to `failLoading`. Another watcher arms a timer for the blank state found by
 * `blankState`, and `giveUpOn` shows that state if it still holds when the time is up. The first
 * blocks to appear clear the error. These paths share `chatErrorCode` and two timers, which are
 * cleared with the scope.
 */
import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { errorMessageText } from '../../data/rules/error-text'
import type { ChatBubbleBlock } from '../../data/rules/bubble-blocks'
import type { ChatMessage } from '../../data/rules/chat-message'
import { shouldLoadInitialMessages } from '../../data/rules/initial-messages'
import {
  CHAT_ERROR_TIMEOUTS,
  resolveChatErrorCode,
  WECHAT_ERROR_CODES,
} from '../../diagnostics/chat-entry-state'
import { buildWechatChatDiagnostic, reportWechatLoadFailed } from '../../diagnostics/wechat-diagnostics'
import type { RoomConversation } from '../contracts'

const NOT_FOUND = 'wechat_conversation_not_found'
/** A chat that was only just begun may not be everywhere yet. */
const NOT_FOUND_RETRIES = 2
/**
 * Two retries make three requests at most, at about 0, 250 and 500 ms when each one fails at once.
 */
const NOT_FOUND_RETRY_MS = 250

const { CHAT_CONVERSATION_MISSING, CHAT_MESSAGES_LOAD_FAILED, CHAT_LOADING_STUCK } = WECHAT_ERROR_CODES

const TIMEOUT_REASONS: Readonly<Record<number, string>> = {
  [WECHAT_ERROR_CODES.CHAT_MASK_MISSING]: 'chat_mask_timeout',
  [WECHAT_ERROR_CODES.CHAT_BLOCK_RENDER_FAILED]: 'chat_blocks_empty_timeout',
}

export interface RoomLoadingOptions {
  /** Without those that still wait for their turn: a chat may hold nothing else, and isn't broken. */
  visibleMessages: Readonly<Ref<readonly ChatMessage[]>>
  blocks: Readonly<Ref<readonly ChatBubbleBlock[]>>
  /** The first load of this conversation is still under way. */
  isEntering: Readonly<Ref<boolean>>
}

/** Loads the conversation's messages, and says so when there is nothing to show. */
export function useRoomLoading(
  room: RoomConversation,
  { visibleMessages, blocks, isEntering }: RoomLoadingOptions,
) {
  const wechat = useWechat()
  const mask = useEffectiveMask()
  const { conversationId, messages, isAtOldMessage, oldPlaceId, messagePage: pageState } = room
  const chatErrorCode = ref<number | null>(null)
  // Conversation and account of the last initial load, as `id:account`.
  let startedFor = ''
  let retries = 0
  let retryTimer: ReturnType<typeof setTimeout> | undefined
  let errorTimer: ReturnType<typeof setTimeout> | undefined

  const account = () => mask.virtualAccountId.value?.trim() ?? ''
  // Messages that are already held can be shown without an account, so they end the wait.
  const isWaitingForMask = computed(() => conversationId.value !== '' && !account() && !messages.value.length)
  // Apart from the wait for an account, a missing conversation, an error or a load of older
  // messages turns this off. Otherwise it is on during the first load, and while there are neither
  // blocks nor a finished load.
  const loadingVisible = computed(() => {
    if (isWaitingForMask.value) return true
    const { loadingOlder, initialLoaded } = pageState.value ?? {}
    if (!conversationId.value || chatErrorCode.value !== null || loadingOlder) return false
    return isEntering.value || (!blocks.value.length && !initialLoaded)
  })

  // Reads the state at the moment of the call, so callers set `chatErrorCode` first to have it in
  // the report. `fields` is spread last and wins over the values built here.
  function report(reason: string, fields: Record<string, unknown>): void {
    const base = {
      activeMaskCharacterId: mask.characterId.value,
      virtualAccountId: mask.virtualAccountId.value,
      conversationId: conversationId.value || null,
    }
    const { initialLoaded = false, loadingOlder = false } = pageState.value ?? {}
    reportWechatLoadFailed({
      ...base,
      messageCount: messages.value.length,
      reason,
      ...buildWechatChatDiagnostic({
        ...base,
        rawMessages: messages.value,
        messageBlockCount: blocks.value.length,
        chatErrorCode: chatErrorCode.value,
        loadingVisible: loadingVisible.value,
        initialLoaded,
        loadingOlder,
      }),
      ...fields,
    })
  }

  function resetRetries(): void {
    clearTimeout(retryTimer)
    retries = 0
  }

  function clearError(): void {
    clearTimeout(errorTimer)
    chatErrorCode.value = null
  }

  // Messages on the screen keep a failure out of sight: it is reported as suppressed and sets no
  // code. `isForced` shows it all the same.
  function failLoading(error: unknown, reason: string, isForced = false): void {
    const isBlocking = isForced || !messages.value.length
    if (isBlocking) chatErrorCode.value = CHAT_MESSAGES_LOAD_FAILED
    const presentation = isBlocking ? 'blocking_shown' : 'suppressed_transient'
    report(reason, { presentation, errorCode: CHAT_MESSAGES_LOAD_FAILED, error })
  }

  /** An old place is fetched only when the app no longer holds it. */
  async function fetchMessages(id: string): Promise<void> {
    if (!isAtOldMessage.value) {
      await wechat.loadMessages(id)
      return
    }
    // The conversation is entered even when the place is held and nothing is fetched.
    wechat.enterConversation(id)
    if (!messages.value.length) await wechat.loadMessagesAround(id, oldPlaceId.value)
  }

  async function load(id: string, reason: string): Promise<void> {
    try {
      await fetchMessages(id)
    } catch (error) {
      // The user may have opened another conversation during the wait; a late failure must not
      // mark that one.
      if (conversationId.value !== id) return
      const isNotFound = errorMessageText(error) === NOT_FOUND
      // Retrying in silence is only for a chat that wasn't found, with nothing on the screen and
      // no error showing. On the third failure `retries` is 2, and the error is shown.
      if (
        !isNotFound ||
        messages.value.length ||
        chatErrorCode.value !== null ||
        retries >= NOT_FOUND_RETRIES
      ) {
        failLoading(error, reason)
        return
      }
      retries += 1
      report(`${reason}:not_found_retry`, {
        presentation: 'suppressed_transient',
        retryCount: retries,
        errorCode: CHAT_MESSAGES_LOAD_FAILED,
        error,
      })
      // The timer doesn't check the conversation itself; it relies on `resetRetries` clearing it
      // when the conversation or account changes.
      retryTimer = setTimeout(() => void load(id, reason), NOT_FOUND_RETRY_MS)
    }
  }

  watch(
    [conversationId, account],
    ([id, virtualAccountId]) => {
      // Retries and errors of the previous conversation or account go first, before anything is
      // set for the new one.
      resetRetries()
      clearError()
      if (!id) {
        chatErrorCode.value = CHAT_CONVERSATION_MISSING
        report('missing_conversation', { errorCode: CHAT_CONVERSATION_MISSING })
        return
      }
      if (!shouldLoadInitialMessages(id, virtualAccountId, startedFor)) return
      startedFor = `${id}:${virtualAccountId}`
      void load(id, 'initial_messages')
    },
    { immediate: true },
  )

  // Runs whichever way the old place was left, whether the id was emptied by hand or because the
  // message was found among the newest.
  watch(isAtOldMessage, (isOld) => {
    if (!isOld && conversationId.value) void load(conversationId.value, 'return_to_newest')
  })

  // Counts the visible messages, not all of them; a chat whose messages still wait for their turn
  // would otherwise look like one whose blocks are missing.
  const blankState = () =>
    resolveChatErrorCode({
      hasConversation: conversationId.value !== '',
      hasMask: account() !== '',
      rawMessageCount: visibleMessages.value.length,
      messageBlockCount: blocks.value.length,
      loadingVisible: loadingVisible.value,
      hasChatError: chatErrorCode.value !== null,
      initialLoaded: pageState.value?.initialLoaded,
    })

  // Looks again when the time is up: an error shown meanwhile stays, and a state that has changed
  // is no longer complained of.
  function giveUpOn(code: number): void {
    if (chatErrorCode.value !== null || blankState() !== code) return
    // The same code gets two reasons: with 0 messages it is reported as 'chat_messages_timeout',
    // with 5 as 'chat_loading_stuck'.
    const stuck = messages.value.length ? 'chat_loading_stuck' : 'chat_messages_timeout'
    const reason = TIMEOUT_REASONS[code] ?? (code === CHAT_LOADING_STUCK ? stuck : 'chat_recovery_timeout')
    chatErrorCode.value = code
    report(reason, { presentation: 'blocking_shown', errorCode: code })
  }

  watch(
    () => [
      conversationId.value,
      account(),
      visibleMessages.value.length,
      blocks.value.length,
      chatErrorCode.value,
      loadingVisible.value,
    ],
    () => {
      // A change in the values above starts the wait from zero, so the limit counts from the last
      // change and not from the opening of the chat.
      clearTimeout(errorTimer)
      const code = blankState()
      if (code !== null) errorTimer = setTimeout(() => giveUpOn(code), CHAT_ERROR_TIMEOUTS[code])
    },
    { immediate: true, flush: 'post' },
  )

  // Fires on the change from none to some, not with each further block. The error of a failed
  // retry therefore stays while earlier blocks are on the screen.
  watch(
    () => blocks.value.length > 0,
    (hasBlocks) => {
      if (!hasBlocks) return
      resetRetries()
      clearError()
    },
  )

  // Calls `fetchMessages` and not `load`, so a chat that isn't found isn't asked for again by
  // itself, and a failure is shown even over messages.
  async function retry(): Promise<void> {
    resetRetries()
    clearError()
    const id = conversationId.value
    if (!id) {
      chatErrorCode.value = CHAT_CONVERSATION_MISSING
      return
    }
    startedFor = ''
    try {
      await fetchMessages(id)
    } catch (error) {
      if (conversationId.value === id) failLoading(error, 'retry_messages', true)
    }
  }

  onScopeDispose(() => {
    clearTimeout(retryTimer)
    clearTimeout(errorTimer)
  })

  return {
    chatErrorCode,
    loadingVisible,
    isLoadingOlder: computed(() => !!pageState.value?.loadingOlder),
    retry,
  }
}

export type RoomLoading = ReturnType<typeof useRoomLoading>
