/*
 * Holds the state of one open composer: words, day, photos, recording and reader. Words go into
 * the draft store as they change; save ends a running recording, checks that there is enough,
 * hands everything to submit and, once that succeeds, clears the draft and releases the media.
 * After a failure everything stays in place with errorText set, so save can be called again. The
 * edited entry and the draft's place are read once at setup, so another entry needs a new
 * composer.
 */
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { draftOf, saveDraft } from '@/core/drafts'
import { friendlyErrorText } from '@/core/error-texts'
import { isSensitiveSaveError, SAVE_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { CollectItem } from '../data/collect-records'
import type { VoiceRecording } from '../voice-entry/voice-recording'
import { collectDateKeyOfIso, occurredAtForDateKey } from './entry-dates'
import { audienceOf, lastAudience, rememberAudience } from './last-audience'
import { canSubmitManualEntry, type ManualEntryMode } from './manual-entry'
import { useCollectManualSubmit } from './use-collect-manual-submit'
import { usePhotoDraft } from './use-photo-draft'

export interface ManualComposerProps {
  folderId: string
  mode: ManualEntryMode
  /** A day as YYYY-MM-DD. */
  initialDate?: string
  editingItem?: CollectItem | null
  hostItemId?: string
  parentCommentItemId?: string
}

/** What is written, until it is saved or given up. */
export function useManualComposer(
  props: ManualComposerProps,
  /** Ends a recording that still runs. */
  stopRecording: () => Promise<VoiceRecording | null> | undefined,
) {
  const { state } = useWechat()
  const { characterId } = useEffectiveMask()
  const { submit } = useCollectManualSubmit()
  const edited = props.editingItem ?? null

  const stored = edited?.bodyText ?? ''
  // An edited entry has its draft under its own id, a new one under its mode, host and parent, so
  // a reply begun under one comment doesn't turn up under another.
  const place = `collect:${props.folderId}:${edited?.id ?? `${props.mode}:${props.hostItemId}:${props.parentCommentItemId}`}`
  const text = ref(draftOf(place) || stored)
  // Words equal to the stored ones leave an empty draft. The sync flush writes at once; a delayed
  // write could land after save or giveUp has cleared the draft and bring it back.
  watch(text, (now) => saveDraft(place, now === stored ? '' : now), { flush: 'sync' })
  // Kept to tell whether the day was changed. An entry from 08:15 keeps that time while its day
  // stays the same; moved to an earlier day, it gets that day's end.
  const firstDateKey = edited
    ? collectDateKeyOfIso(edited.occurredAt)
    : props.initialDate || collectDateKeyOfIso(null)
  const dateKey = ref(firstDateKey)
  /** Mended words don't move an entry behind the others of its day. */
  const occurredAt = () =>
    (dateKey.value === firstDateKey && edited?.occurredAt) || occurredAtForDateKey(dateKey.value)
  const draft = usePhotoDraft()
  const recording = shallowRef<VoiceRecording | null>(null)
  const isRecording = ref(false)
  // Readers are chosen for new entries only; an edited one starts with none and is sent with none.
  const audience = shallowRef(edited ? null : lastAudience(characterId.value, state.value.friendships))
  const isSaving = ref(false)
  const errorText = ref('')

  const canSubmit = computed(() =>
    canSubmitManualEntry({
      mode: props.mode,
      text: text.value,
      photoCount: draft.photos.value.length,
      hasRecording: recording.value !== null || isRecording.value,
      editingItem: edited,
    }),
  )

  // Runs after a save or giveUp and once more on unmount. The recording is null by then, so its
  // cleanup isn't called twice.
  function letGo(): void {
    draft.clear()
    recording.value?.cleanup()
    recording.value = null
  }
  onBeforeUnmount(letGo)

  return {
    text,
    dateKey,
    photos: draft.photos,
    removePhoto: draft.remove,
    recording,
    isRecording,
    audience,
    isSaving,
    errorText,
    canSubmit,
    /** What was changed in an entry is given up; words of a new one wait for the next time. */
    giveUp(): void {
      // Done only for edits, so reopening the entry shows its stored text again.
      if (edited) saveDraft(place, '')
      letGo()
    },
    async addPhoto(): Promise<void> {
      errorText.value = ''
      try {
        await draft.add()
      } catch (error) {
        errorText.value = friendlyErrorText(error, { fallback: '选择图片失败' })
      }
    },
    chooseAudience(chosenId: string | null): void {
      // An id that isn't among the npc friends gives null, which is then remembered as a choice of
      // nobody.
      audience.value = audienceOf(state.value.friendships, chosenId)
      rememberAudience(characterId.value, audience.value)
    },
    /** The saved entry's id; null when it wasn't saved. */
    async save(): Promise<string | null> {
      // A second call while the first is under way must not send the entry twice.
      if (isSaving.value) return null
      isSaving.value = true
      errorText.value = ''
      try {
        // Has to come before the check: a running recording already counts as content, but submit
        // needs the finished one. If stopping yields nothing, an earlier recording is kept.
        if (props.mode === 'audio') recording.value = (await stopRecording()) ?? recording.value
        if (!canSubmit.value) return null
        // A new photo entry is sent without words, even if text holds some; an edited one keeps
        // its own.
        const itemId = await submit({
          folderId: props.folderId,
          mode: props.mode,
          title: edited?.title ?? '',
          bodyText: props.mode === 'image' && !edited ? '' : text.value.trim(),
          occurredAt: occurredAt(),
          editingItem: edited,
          imageFiles: draft.photos.value.map(({ file }) => file),
          audio: recording.value,
          hostItemId: props.hostItemId ?? '',
          parentCommentItemId: props.parentCommentItemId ?? '',
          audience: edited ? null : audience.value,
        })
        // Reached only when submit has answered with an id, so a failed save loses neither words
        // nor media.
        saveDraft(place, '')
        letGo()
        return itemId
      } catch (error) {
        errorText.value = isSensitiveSaveError(error)
          ? SAVE_BLOCKED_MESSAGE
          : friendlyErrorText(error, { fallback: '保存失败' })
        return null
      } finally {
        isSaving.value = false
      }
    },
  }
}
