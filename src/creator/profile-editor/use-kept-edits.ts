/*
 * Copies unsaved edits to session storage and puts them back when the page is built again. Once
 * begin() has run, changes are written after a short pause, when the document is hidden and on
 * unmount. An edit's entry is removed when no section is open, while a clone keeps its entry
 * between sections, because closing one there stores nothing.
 */
import { onBeforeUnmount, watch } from 'vue'
import { isBondModeEnabled } from '@/characters/life/data/bond-mode'
import { sessionUserId } from '@/core/session/access'
import { isDictionary, oneOf, textOf } from '@/platform/read-values'
import { SessionStorageAdapter } from '@/platform/storage'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { routeStack } from '@/shell/navigation/route-stack'
import { normalizePersonalityDrafts } from '../data/personality-drafts'
import type { EditedCharacter } from './use-edited-character'
import type { useEditorSections } from './use-editor-sections'

const PAUSE_MS = 300
const SECTIONS = ['profile', 'detail', 'voice', 'relationship'] as const

/**
 * What is written and not saved yet outlives a reload, and the page itself while others lie above it. It goes when the
 * user leaves the section, or the page.
 */
export function useKeptEdits(
  { rp, bond, character, savedProfile, isClone }: EditedCharacter,
  { section, open }: ReturnType<typeof useEditorSections>,
  characterId: () => string,
) {
  const storage = new SessionStorageAdapter()
  const routeKey = useRouteFrameKey()
  // User, mode and character are part of the key, so editing a character and cloning it do not
  // overwrite each other's entries.
  const key = ['writer_profile_edit_v1', sessionUserId.value, isClone ? 'clone' : 'edit', characterId()].join(
    ':',
  )
  // False until restore() is done; otherwise the changes made by loading could replace or remove
  // the kept entry before it is read.
  let isWatched = false
  let saving: ReturnType<typeof setTimeout> | undefined

  /** The rest may be another by the time that they are put back. */
  const changedFields = () =>
    Object.fromEntries(
      Object.entries(rp.profile).filter(
        ([field, value]) => JSON.stringify(value) !== JSON.stringify(savedProfile.value[field]),
      ),
    )

  function save(): void {
    clearTimeout(saving)
    if (!isWatched) return
    if (!section.value && !isClone) return storage.removeItem(key)
    const { displayName, personalityDrafts, ttsVoiceId } = rp
    // Kept only when it differs from the stored bond mode, so that otherwise the server's state
    // stands after a restore.
    const isBondChanged = bond.enabled !== isBondModeEnabled(character.value?.cultivationType)
    const edits = {
      section: section.value,
      displayName,
      profile: changedFields(),
      personalityDrafts,
      ttsVoiceId,
      ...(isBondChanged && { isBondOn: bond.enabled }),
    }
    try {
      storage.setItem(key, JSON.stringify(edits))
    } catch (error) {
      console.warn('[creator] the edits could not be kept', error) // the page itself still holds them
    }
  }

  function restore(): void {
    let kept: unknown
    try {
      kept = JSON.parse(storage.getItem(key) ?? 'null')
    } catch {
      return // not from here
    }
    if (!isDictionary(kept) || !isDictionary(kept.profile)) return
    const opened = oneOf(SECTIONS, kept.section)
    // Opened before the edits are put in, so that the snapshot holds the stored values and exit()
    // can still take the edits back.
    if (opened) open(opened)
    rp.displayName = textOf(kept.displayName)
    // Only changed fields were kept, and the others stay as the server has just delivered them.
    rp.patchProfile(kept.profile)
    rp.personalityDrafts = normalizePersonalityDrafts(kept.personalityDrafts)
    rp.ttsVoiceId = textOf(kept.ttsVoiceId) || null
    if (typeof kept.isBondOn === 'boolean') bond.restoreEditable(kept.isBondOn)
  }

  watch(
    () => [rp.displayName, rp.profile, rp.personalityDrafts, rp.ttsVoiceId, bond.enabled, section.value],
    () => {
      clearTimeout(saving)
      // Each change starts the wait again: changes at 0 and 200 ms lead to one write at 500 ms.
      if (isWatched) saving = setTimeout(save, PAUSE_MS)
    },
  )
  const saveWhenHidden = () => document.visibilityState === 'hidden' && save()
  document.addEventListener('visibilitychange', saveWhenHidden)
  onBeforeUnmount(() => {
    document.removeEventListener('visibilitychange', saveWhenHidden)
    // save() has to run before the removal below; in the other order it would write the entry of a
    // closed page again.
    save()
    if (!routeStack.value.some((route) => route.routeKey === routeKey)) storage.removeItem(key)
  })

  return {
    /** Once the character is there. */
    begin(): void {
      restore()
      isWatched = true
    },
  }
}
