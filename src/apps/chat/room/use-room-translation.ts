/*
 * Keeps the set of message ids whose Chinese text is unfolded in the current conversation. Ids get
 * into it by three ways: expandNew takes translations found in the list, the queue takes answers
 * that were held until shown, and translateMessage takes what the user asks for. Each change of
 * the list runs settleRequests, expandNew and queue.pump in that order, and translationUnder turns
 * the result into what is drawn. The sets are replaced rather than changed in place, since shallow
 * refs notice only that.
 */
import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { useMe } from '@/core/root/session-lifecycle'
import { useWechat } from '@/core/root/use-wechat'
import { trimmedText } from '@/platform/read-values'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { isWalletMessageKind, type ChatMessage } from '../data/rules/chat-message'
import { isHandwrittenLetter } from '../data/rules/handwritten-letter'
import { isVoiceCallTipMessage } from '../data/rules/voice-call-tips'
import { isVoiceMemoMessage } from '../data/rules/voice-memo'
import type { RoomConversation } from './contracts'
import { addId, removeId, type IdSet } from './message-menu/id-set'
import { useTranslationQueue } from './reveal/use-translation-queue'

const FAILED = '翻译失败，请重试'

type Translatable = Pick<ChatMessage, 'messageKind' | 'metadata' | 'zhTranslation'>

export type RoomTranslation = ReturnType<typeof useRoomTranslation>

/** What is never translated: it opens elsewhere, or has its own translation. */
export function isTranslationExcluded(message: Pick<ChatMessage, 'messageKind' | 'metadata'>): boolean {
  const { messageKind: kind } = message
  return (
    isVoiceMemoMessage(message) ||
    isVoiceCallTipMessage(message) ||
    isHandwrittenLetter(kind) ||
    isWalletMessageKind(kind)
  )
}

/**
 * An empty string means no translation, whether the message is missing, excluded or has no text;
 * the callers test for just that.
 */
const textOf = (message: Translatable | undefined): string =>
  message && !isTranslationExcluded(message) ? trimmedText(message.zhTranslation) : ''

/** The Chinese text under foreign messages: unfolded by itself where the user wants that, else on demand. */
export function useRoomTranslation(room: RoomConversation) {
  const wechat = useWechat()
  const { user } = useMe()
  const isAutomatic = computed(() => user.value?.autoTranslate === true)
  const expandedIds: IdSet = shallowRef(new Set())
  const requestingIds: IdSet = shallowRef(new Set())
  /** Translations that have had their chance to unfold: one that the user folds stays so. */
  let offeredIds: ReadonlySet<string> = new Set()
  /** By message, the latest request or refusal: only its answer counts. */
  const latest = new Map<string, symbol>()

  const find = (id: string) => room.messages.value.find((message) => message.id === id)
  // The queue asks by id and gets its answers from the list as it is then. A message that is gone
  // is neither wanted nor translated.
  const queue = useTranslationQueue({
    isWanted: (id) =>
      isAutomatic.value && find(id)?.requiresLanguageGate === true && !expandedIds.value.has(id),
    isTranslated: (id) => textOf(find(id)) !== '',
    expand: (id) => addId(expandedIds, id),
  })

  function settleRequests(messages: readonly ChatMessage[]): void {
    let hasFailed = false
    for (const message of messages) {
      const { id, zhTranslationStatus } = message
      const isRequested = requestingIds.value.has(id)
      const isTranslated = textOf(message) !== ''
      const isComing = !isTranslated && zhTranslationStatus === 'pending'
      // Passes over what is still coming and what nobody waits for. What remains was requested, or
      // is open without text.
      if (isComing || !(isRequested || (expandedIds.value.has(id) && !isTranslated))) continue
      if (isRequested) removeId(requestingIds, id)
      // A translated message only loses its loading state and stays open.
      if (isTranslated) continue
      removeId(expandedIds, id)
      // An open message whose text is gone folds silently; only a request counts as a failure, and
      // several in one list make one toast.
      hasFailed ||= isRequested
    }
    if (hasFailed) showCwGlobalToast(FAILED)
  }

  function expandNew(messages: readonly ChatMessage[]): void {
    // Queued ids are neither unfolded nor marked as offered here, so the queue alone decides about
    // them.
    const translated = messages.filter((message) => textOf(message) !== '' && !queue.has(message.id))
    if (isAutomatic.value) {
      const fresh = translated.filter(({ id }) => !offeredIds.has(id))
      if (fresh.length) expandedIds.value = new Set([...expandedIds.value, ...fresh.map(({ id }) => id)])
    }
    // Rebuilt from the present list even when the setting is off. An id whose translation
    // disappears is forgotten and may unfold by itself when it returns.
    offeredIds = new Set(translated.map(({ id }) => id))
  }

  function clear(): void {
    queue.clear()
    latest.clear()
    expandedIds.value = new Set()
    requestingIds.value = new Set()
    offeredIds = new Set()
  }
  // Runs at once, before the watchers that take in the new list; a later clear could wipe out ids
  // already held for the new conversation.
  watch(room.conversationId, clear, { flush: 'sync' })

  // After the reveal has put aside what isn't shown yet.
  watch(
    room.messages,
    (messages) => {
      settleRequests(messages)
      expandNew(messages)
      queue.pump()
    },
    { immediate: true, flush: 'post' },
  )
  watch(isAutomatic, (isOn) => {
    if (!isOn) return queue.clear()
    // With no offers remembered, everything translated in the list unfolds again, including what
    // the user had folded. Turning the setting off closes nothing.
    offeredIds = new Set()
    expandNew(room.messages.value)
  })
  onScopeDispose(queue.clear)

  async function translateMessage(id: string): Promise<void> {
    if (requestingIds.value.has(id)) return
    const request = Symbol(id)
    latest.set(id, request)
    // Opened before the text exists, so that translationUnder can show it as loading.
    addId(expandedIds, id)
    if (textOf(find(id))) return
    addId(requestingIds, id)
    // A rejected call becomes null and is treated as a failure. An answer of 'pending' leaves the
    // request open, to be ended by settleRequests when the message changes.
    const answer = await wechat.requestChineseCompanion(id).catch(() => null)
    // The message itself may have told already how it went.
    if (latest.get(id) !== request || !requestingIds.value.has(id) || answer?.status === 'pending') return
    removeId(requestingIds, id)
    if (answer?.status === 'ready' && answer.zhTranslation) return
    removeId(expandedIds, id)
    showCwGlobalToast(FAILED)
  }

  function hideMessageTranslation(id: string): void {
    // Without its symbol in `latest`, an answer still under way is ignored when it comes.
    latest.delete(id)
    removeId(requestingIds, id)
    removeId(expandedIds, id)
    queue.drop(id)
    // Marked as offered, or the next change of the list would unfold it again. One without text is
    // not marked and can still open once it is translated.
    if (textOf(find(id))) offeredIds = new Set([...offeredIds, id])
  }

  return {
    /** Messages that show their translation; for the message menu. */
    translatedIds: expandedIds,
    translateMessage,
    hideMessageTranslation,
    /** These unfold after they have been shown. */
    holdTranslations: queue.hold,
    /** Now they have been. */
    enqueueAutoTranslation: queue.enqueue,
    /** What stands under a message's bubble; null for nothing. */
    translationUnder(message: Translatable & { id: string }): { text: string; loading: boolean } | null {
      // Exclusion is tested here as well, because translateMessage opens an id without looking at
      // its kind.
      if (!expandedIds.value.has(message.id) || isTranslationExcluded(message)) return null
      const text = textOf(message)
      return { text, loading: !text && requestingIds.value.has(message.id) }
    },
  }
}
