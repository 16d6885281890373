/*
 * Keeps a character's personality as one text that comes either from up to two presets or from one
 * entry of the user's own. `picks` and the selected id exclude each other: choosing on one side
 * clears the other. `load` derives both from the profile's text whenever the sheet opens or the
 * field or library changes; user actions go the other way, through `store` for the entries and
 * writeText for the profile.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import {
  isPresetPersonalityText,
  picksFromPersonalityText,
  togglePersonalityPick,
} from '@/characters/data/personality-presets'
import { newClientId } from '@/platform/client-ids'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { unifiedFieldDefinition } from '../../../data/archive-fields'
import { addWriterCustom, deleteWriterCustom, updateWriterCustom } from '../../../data/customs/writer-customs'
import {
  EMPTY_PERSONALITY_DRAFTS,
  mergePersonalityDraftEntries,
  selectPersonalityDraftText,
  type PersonalityDrafts,
} from '../../../data/personality-drafts'
import { joinUniqueLines } from '../../../data/profile-text'
import type { CreateFlowState } from '../../../flow/create-flow-state'
import { useAccountCustoms } from './use-account-customs'

const MAX_PICKS = 2
export const OWN_PERSONALITY_MAX_LENGTH = 300

/** One personality: one or two ready ones, or one text of the user's own. */
export function usePersonalityChoice(rp: CreateFlowState, isOpen: () => boolean) {
  const field = computed(() => rp.personalityField ?? unifiedFieldDefinition([], 'personality'))
  const picks = ref<string[]>([])
  const drafts = shallowRef<PersonalityDrafts>(EMPTY_PERSONALITY_DRAFTS)
  const { library, change } = useAccountCustoms(isOpen)

  // The profile may hold the personality in two fields, which are read as one text here. writeText
  // puts the whole into the first and empties the second.
  const currentText = () => joinUniqueLines(rp.profile.personality, rp.profile.personality_note)
  const isInLibrary = (id: string) => library.value.personality.some((entry) => entry.id === id)

  /** The account keeps its entries itself; the others stay with this character. */
  function store(next: PersonalityDrafts): void {
    drafts.value = next
    const entries = next.entries.filter(({ id }) => !isInLibrary(id))
    // A selected entry that the account keeps isn't in the filtered list, so its id isn't stored
    // with the character; `drafts` still has it.
    const selectedId = entries.some(({ id }) => id === next.selectedId) ? next.selectedId : null
    rp.personalityDrafts = { entries, selectedId }
  }

  function load(): void {
    const text = currentText()
    const entries = mergePersonalityDraftEntries(library.value.personality, rp.personalityDrafts.entries)
    const { selectedId: known } = rp.personalityDrafts
    // The stored id may belong to an entry that is no longer there.
    const selectedId = entries.some(({ id }) => id === known) ? known : null
    const isPreset = isPresetPersonalityText(field.value, text)
    const next = selectPersonalityDraftText({ entries, selectedId }, text, isPreset, newClientId)
    store(next)
    picks.value = isPreset && next.selectedId === null ? picksFromPersonalityText(field.value, text) : []
  }

  // With the sync flush a new library is merged before the code that set it goes on, so the
  // sheet's entries and the library don't drift apart.
  watch([isOpen, field, library], () => isOpen() && load(), { immediate: true, flush: 'sync' })

  function writeText(text: string): void {
    // An equal text is left alone, so merely opening the sheet or choosing the same entry again
    // doesn't rearrange the two profile fields.
    if (text !== currentText()) rp.patchProfile({ personality: text, personality_note: '' })
  }

  function select(id: string | null, entries = drafts.value.entries): void {
    picks.value = []
    store({ entries, selectedId: id })
    // A null id matches no entry, so deselecting writes an empty text.
    writeText(entries.find((entry) => entry.id === id)?.text ?? '')
  }

  function togglePreset(value: string): void {
    const options = { maxSelections: MAX_PICKS, fallbackToLabels: true }
    const { picks: next, text } = togglePersonalityPick(field.value, picks.value, value, options)
    // A null text means the pick was refused, here a third one; picks, entries and profile stay as
    // they were.
    if (text === null) {
      showCwGlobalToast('仅支持同时选择两种性格')
      return
    }
    picks.value = next
    store({ ...drafts.value, selectedId: null })
    writeText(text)
  }

  const toggleEntry = (id: string): void => select(drafts.value.selectedId === id ? null : id)

  function removeEntry(id: string): void {
    const entries = drafts.value.entries.filter((entry) => entry.id !== id)
    const wasInLibrary = isInLibrary(id)
    // The profile's text is cleared before the library changes, because that change runs `load` at
    // once, and `load` reads the text again.
    if (drafts.value.selectedId === id) select(null, entries)
    else store({ ...drafts.value, entries })
    if (wasInLibrary) void change((userId) => deleteWriterCustom(userId, id))
  }

  function keepInAccount(id: string, text: string): void {
    const isKnown = isInLibrary(id)
    void change((userId) =>
      isKnown ? updateWriterCustom(userId, id, text) : addWriterCustom(userId, 'personality', id, text),
    )
  }

  /** False when the text is too long. Without an id it becomes a new entry, and the chosen one. */
  function saveEntry(id: string | null, text: string): boolean {
    const { entries, selectedId } = drafts.value
    const before = entries.find((entry) => entry.id === id)
    // An empty or unchanged text counts as done, with nothing stored and nothing sent.
    if (!text || before?.text === text) return true
    if (text.length > OWN_PERSONALITY_MAX_LENGTH) {
      showCwGlobalToast(`性格特点请控制在 ${OWN_PERSONALITY_MAX_LENGTH} 字以内`)
      return false
    }
    const same = entries.find((entry) => entry.text === text)
    // A new text that equals an existing entry selects that one instead of making a double.
    if (!before && same) {
      select(same.id)
      return true
    }
    const entry = { id: before?.id ?? newClientId(), text }
    if (before) {
      // An edited entry keeps its id and its place. The profile follows only if this entry is the
      // selected one.
      store({ entries: entries.map((each) => (each === before ? entry : each)), selectedId })
      if (selectedId === entry.id) writeText(text)
    } else select(entry.id, [...entries, entry])
    // The entry is stored with the character first; once the library has it, `load` runs again and
    // `store` filters it out of the character's own drafts.
    keepInAccount(entry.id, text)
    return true
  }

  return { field, picks, drafts, togglePreset, toggleEntry, removeEntry, saveEntry }
}
