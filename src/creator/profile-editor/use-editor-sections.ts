/*
 * Tracks which section is open and what the editor held when it opened. open() takes a snapshot,
 * exit() writes it back, and close() drops it and leaves the edits alone; a finished save
 * therefore ends with close() and a cancelled one with exit(). keep() brings the snapshot up to
 * date when something is stored while the section stays open.
 */
import { computed, shallowRef } from 'vue'
import type { ProfileReadoutSection } from '@/characters/data/profile-readout'
import {
  WRITER_BOND_STAGE,
  WRITER_DETAIL_STAGE,
  WRITER_PROFILE_STAGE,
  WRITER_VOICE_STAGE,
} from '../flow/create-stages'
import type { EditedCharacter } from './use-edited-character'

export type EditorSection = ProfileReadoutSection['key']

const STAGES: Record<EditorSection, number> = {
  profile: WRITER_PROFILE_STAGE,
  detail: WRITER_DETAIL_STAGE,
  voice: WRITER_VOICE_STAGE,
  relationship: WRITER_BOND_STAGE,
}

/**
 * Null or a stage without a section leads to the profile.
 */
const sectionOfStage = (stage: number | null): EditorSection =>
  (Object.keys(STAGES) as EditorSection[]).find((section) => STAGES[section] === stage) ?? 'profile'

/** One section at a time is open, and leaving it without saving takes back what was written there. */
export function useEditorSections({ rp, bond, submission }: EditedCharacter) {
  const section = shallowRef<EditorSection | null>(null)
  let before: ReturnType<typeof takeSnapshot> | null = null
  let openedAs = ''

  function takeSnapshot() {
    // Holds references, so fields have to be replaced and not changed in place for exit() to bring
    // the old values back.
    const { displayName, profile, personalityDrafts, ttsVoiceId } = rp
    return { flow: { displayName, profile, personalityDrafts, ttsVoiceId }, isBondOn: bond.enabled }
  }
  // Leaves out the personality drafts, which lets isOnlyDraftsChanged tell them from all other
  // edits.
  const textNow = () => JSON.stringify([rp.displayName.trim(), submission(), rp.ttsVoiceId, bond.enabled])

  function open(wanted: EditorSection): void {
    before = takeSnapshot()
    openedAs = textNow()
    section.value = wanted
  }

  function close(): void {
    before = null
    section.value = null
  }

  return {
    section,
    stage: computed(() => STAGES[section.value ?? 'profile']),
    open,
    openStage: (stage: number | null): void => open(sectionOfStage(stage)),
    close,
    exit(): void {
      if (before) {
        Object.assign(rp, before.flow)
        bond.restoreEditable(before.isBondOn)
      }
      close()
    },
    /** Nothing but the personalities that the user keeps for choosing. */
    isOnlyDraftsChanged: (): boolean =>
      section.value === 'profile' &&
      JSON.stringify(before?.flow.personalityDrafts) !== JSON.stringify(rp.personalityDrafts) &&
      textNow() === openedAs,
    /** From here on leaving takes back no more than what comes after. */
    keep(saved: Partial<typeof rp>): void {
      // After keep() with the name 林秋, exit() goes back to 林秋 and not to the name from when the
      // section opened.
      if (before) Object.assign(before.flow, saved)
    },
  }
}
