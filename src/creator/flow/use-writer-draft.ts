/*
 * Keeps the form in session storage under the signed-in user and brings it back when the page
 * opens again. Once the template and the user are there, `restore` fills the form and sets
 * `isInitialised`; from then on changes are saved after a pause, and at once when the page is
 * hidden or unmounted. `discard` sets `isLeft`, which ends ordinary saving for good. A character
 * whose personality drafts are still pending takes precedence: `save` then stores it as a handoff
 * together with the form.
 */
import { onBeforeUnmount, watch } from 'vue'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { sessionUserId } from '@/core/session/access'
import { SessionStorageAdapter } from '@/platform/storage'
import { setArchiveTouched } from '../stages/archive/archive-touched'
import type { CharacterCreateResult } from '../use-tuijian-character-submit'
import { startingRelationship, type RelationshipBond } from '../stages/relationship/relationship-bond'
import type { CreateFlowState } from './create-flow-state'
import {
  buildWriterDraftBaseline,
  clearWriterCreateDraft,
  hasWriterDraftChanges,
  readWriterCreateDraft,
  writeWriterCreateDraft,
  type PendingHandoff,
  type WriterCreateDraft,
  type WriterDraftBaseline,
} from './writer-create-draft'

/**
 * Restarted by a further change: edits at 0, 100 and 200 ms lead to one save at 500 ms.
 */
const PAUSE_MS = 300

const isPending = (result: CharacterCreateResult | null): result is PendingHandoff =>
  result?.pendingPersonalityDrafts !== undefined

interface WriterDraftParts {
  rp: CreateFlowState
  bond: RelationshipBond
  /** The character that was made already. */
  created: () => CharacterCreateResult | null
  restoreCreated: (result: PendingHandoff) => void
}

/** Keeps what is written until the character is made or given up. */
export function useWriterDraft({ rp, bond, created, restoreCreated }: WriterDraftParts) {
  const storage = new SessionStorageAdapter()
  let baseline: WriterDraftBaseline | null = null
  let isInitialised = false
  let isLeft = false
  let saving: ReturnType<typeof setTimeout> | undefined

  const current = (): WriterCreateDraft => ({
    displayName: rp.displayName,
    profile: rp.profile,
    personalityDrafts: rp.personalityDrafts,
    bondEnabled: bond.enabled,
    ttsVoiceId: rp.ttsVoiceId,
  })
  // Compares with `baseline`, which `restore` must have set, or values that the form filled in
  // itself would count as work.
  const holdsWork = (draft: WriterCreateDraft): boolean =>
    hasWriterDraftChanges({
      ...draft,
      baseline,
      defaultRelationship: startingRelationship(rp.relationshipField),
    })

  /** False when what is left to do for the new character could not be kept. */
  function saveHandoff(): boolean {
    const result = created()
    const userId = sessionUserId.value
    // The drafts belong to the account that wrote them. After a change of user they aren't stored
    // under the new one.
    if (!isPending(result) || !userId || result.pendingPersonalityDrafts.ownerUserId !== userId) return false
    // Left out because the handoff carries them already, and `restore` reads them from there
    // first.
    const { personalityDrafts: _drafts, ...draft } = current()
    try {
      writeWriterCreateDraft(storage, userId, { ...draft, pendingHandoff: result })
      return true
    } catch {
      return false
    }
  }

  function save(): void {
    clearTimeout(saving)
    // Comes before the checks below, so a pending handoff is stored even when ordinary saving
    // hasn't begun or has ended.
    if (isPending(created())) return void saveHandoff()
    if (!sessionUserId.value || isLeft || !isInitialised) return
    const draft = current()
    try {
      // A form that was emptied again removes its old draft; otherwise the deleted text would come
      // back at the next visit.
      if (holdsWork(draft)) writeWriterCreateDraft(storage, sessionUserId.value, draft)
      else clearWriterCreateDraft(storage, sessionUserId.value)
    } catch (error) {
      console.warn('[creator] the draft could not be kept', error) // the page itself still holds it
    }
  }

  function discard(): void {
    // Set before the removal and never reset, so that neither a timer nor the unmount writes the
    // draft back.
    isLeft = true
    clearTimeout(saving)
    clearWriterCreateDraft(storage, sessionUserId.value)
  }

  async function restore(): Promise<void> {
    // Taken before the draft is laid over the form, since it has to hold the form's own values and
    // not the user's.
    baseline = buildWriterDraftBaseline(rp.profile, rp.ttsVoiceId)
    const draft = readWriterCreateDraft(storage, sessionUserId.value)
    if (draft && holdsWork(draft)) {
      const { pendingHandoff: handoff } = draft
      const drafts = handoff?.pendingPersonalityDrafts.drafts ?? draft.personalityDrafts
      rp.displayName = clampDisplayName(draft.displayName)
      // Stored values win, while fields that the draft doesn't know keep what the form gave them.
      rp.profile = { ...rp.profile, ...draft.profile }
      rp.ttsVoiceId = draft.ttsVoiceId
      if (drafts) rp.personalityDrafts = drafts
      if (handoff) restoreCreated(handoff)
      bond.rememberRestoredBond(draft.bondEnabled)
      // Chance asks before it replaces what may be the user's own.
      setArchiveTouched(rp, true)
    }
    // Runs after the remembered bond was handed over. `isInitialised` follows last, so changes
    // made by restoring don't start a save.
    await bond.initialize()
    isInitialised = true
  }

  const stopWaiting = watch(
    () => rp.template !== null && !rp.loading && sessionUserId.value !== '',
    (isReady) => {
      if (!isReady) return
      // With `immediate` the callback can run before `watch` has returned, when `stopWaiting`
      // can't be read yet. The microtask waits until it is assigned.
      queueMicrotask(() => stopWaiting())
      void restore()
    },
    { immediate: true },
  )
  watch(
    () => [rp.displayName, rp.profile, rp.ttsVoiceId, bond.enabled, rp.personalityDrafts],
    () => {
      if (!isInitialised || isLeft) return
      clearTimeout(saving)
      saving = setTimeout(save, PAUSE_MS)
    },
  )
  const saveWhenHidden = () => document.visibilityState === 'hidden' && save()
  document.addEventListener('visibilitychange', saveWhenHidden)
  // The timer is dropped and its save made up for here, or the last 300 ms of typing would be
  // lost.
  onBeforeUnmount(() => {
    document.removeEventListener('visibilitychange', saveWhenHidden)
    clearTimeout(saving)
    if (isInitialised && !isLeft) save()
  })

  return {
    saveHandoff,
    discard,
    hasPendingHandoff: () => isPending(created()),
    hasWork: () => isInitialised && !isLeft && sessionUserId.value !== '' && holdsWork(current()),
    isInitialised: () => isInitialised,
  }
}
