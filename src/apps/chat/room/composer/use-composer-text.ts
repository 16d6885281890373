/*
 * Holds the text being written and the mentions in it, with a draft of the text and kept mentions
 * for each account and conversation. Every change of the text relocates the mention spans at once.
 * Inserting or deleting a mention goes through `apply`, which sets text, spans and caret in that
 * order. A reset likewise restores the text before the spans, because spans are located within the
 * text.
 */
import { nextTick, ref, shallowRef, watch, type Ref } from 'vue'
import { useDraft } from '@/core/drafts'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { shouldAdoptDomInputValue } from '@/shell/navigation/editable-targets'
import { blurActiveEditable } from '@/ui/input/use-keyboard-dismiss-on-tap'
import { chatDraftPlace } from '../../data/rules/chat-draft-place'
import type { RoomConversation } from '../contracts'
import { keepMentions, keptMentions } from '../kept-mentions'
import {
  deleteMentionAtCaret,
  insertMention,
  relocateMentions,
  type MentionEdit,
  type MentionSpan,
  type MentionTarget,
} from '../mentions'
import type { ChatInputMode } from './use-composer-panels'

/** What the user writes, and the people of a group whom it addresses. */
export function useComposerText(
  room: RoomConversation,
  fieldRef: Readonly<Ref<HTMLTextAreaElement | null>>,
  chatInputMode: Readonly<Ref<ChatInputMode>>,
) {
  const inputText = ref('')
  const { virtualAccountId } = useEffectiveMask()
  const draftPlace = () => chatDraftPlace(virtualAccountId.value, room.conversationId.value)
  const restoreDraft = useDraft(inputText, draftPlace)
  const mentions = shallowRef<readonly MentionSpan[]>([])
  const mentionPickerOpen = ref(false)

  // The sync flush makes this run within the assignment to `inputText`, so spans that `apply` sets
  // right afterwards stand.
  watch(
    inputText,
    (text) => {
      mentions.value = relocateMentions(text, mentions.value)
      // An emptied text also empties the kept mentions, so a later restore finds none for this
      // chat.
      if (!text) keepMentions(draftPlace(), [])
    },
    { flush: 'sync' },
  )
  const restoreMentions = () =>
    void (mentions.value = relocateMentions(inputText.value, keptMentions(draftPlace())))
  // Runs at setup and again whenever the account or conversation changes the place.
  watch(draftPlace, restoreMentions, { immediate: true })

  watch(mentionPickerOpen, async (isOpen) => {
    // Closing the picker gives the focus back in text mode only.
    if (isOpen || chatInputMode.value !== 'text') return
    await nextTick()
    fieldRef.value?.focus()
  })

  /** Input methods may show a text that they haven't handed over yet. */
  function adoptFieldValue(): void {
    const field = fieldRef.value
    if (!field) return
    const isFocused = document.activeElement === field
    if (shouldAdoptDomInputValue(field.value, inputText.value, isFocused)) inputText.value = field.value
  }

  // The caret comes last: the field gets its new value at the next render, and a position set
  // before that would refer to the old text.
  async function apply(edit: MentionEdit): Promise<void> {
    inputText.value = edit.text
    mentions.value = edit.mentions
    keepMentions(draftPlace(), edit.mentions)
    await nextTick()
    fieldRef.value?.focus()
    fieldRef.value?.setSelectionRange(edit.caret, edit.caret)
  }

  function openGroupMentionPicker(): void {
    if (!room.isGroup.value) return
    mentionPickerOpen.value = true
    blurActiveEditable()
    if (!detectPlatformRuntime().nativeShell) return
    // The picker is already open by now, so a failing call is only logged.
    getPlugin<{ hide(): Promise<void> }>('Keyboard')
      .hide()
      .catch((error: unknown) => console.debug('[cw-wechat] the keyboard stays', error))
  }

  function insertGroupMention(target: MentionTarget): void {
    if (!room.isGroup.value) return
    // Without a field the mention goes to the end of the text.
    const caret = fieldRef.value?.selectionStart ?? inputText.value.length
    void apply(insertMention(inputText.value, caret, mentions.value, target))
    mentionPickerOpen.value = false
  }

  /** True when the key has taken a whole mention away. */
  function tryDeleteMentionWithBackspace(event: KeyboardEvent): boolean {
    const field = fieldRef.value
    // While an input method composes, Backspace belongs to it.
    if (!room.isGroup.value || event.key !== 'Backspace' || event.isComposing || !field) return false
    // With a range selected, the key is left to the browser, which deletes the selection.
    if (field.selectionStart !== field.selectionEnd) return false
    const edit = deleteMentionAtCaret(inputText.value, field.selectionStart, mentions.value)
    if (!edit) return false
    // Otherwise the browser would delete one more character on top of the mention.
    event.preventDefault()
    void apply(edit)
    return true
  }

  return {
    inputText,
    mentions,
    mentionPickerOpen,
    adoptFieldValue,
    openGroupMentionPicker,
    insertGroupMention,
    tryDeleteMentionWithBackspace,
    /** Back to what was left half-written in this chat. */
    resetText(): void {
      restoreDraft()
      restoreMentions()
      mentionPickerOpen.value = false
    },
  }
}
