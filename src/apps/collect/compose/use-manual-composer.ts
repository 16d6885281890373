import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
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

  const text = ref(edited?.bodyText ?? '')
  const dateKey = ref(
    edited ? collectDateKeyOfIso(edited.occurredAt) : props.initialDate || collectDateKeyOfIso(null),
  )
  const draft = usePhotoDraft()
  const recording = shallowRef<VoiceRecording | null>(null)
  const isRecording = ref(false)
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
    letGo,
    async addPhoto(): Promise<void> {
      errorText.value = ''
      try {
        await draft.add()
      } catch (error) {
        errorText.value = friendlyErrorText(error, { fallback: '选择图片失败' })
      }
    },
    chooseAudience(chosenId: string | null): void {
      audience.value = audienceOf(state.value.friendships, chosenId)
      rememberAudience(characterId.value, audience.value)
    },
    /** The saved entry's id; null when it wasn't saved. */
    async save(): Promise<string | null> {
      if (isSaving.value) return null
      isSaving.value = true
      errorText.value = ''
      try {
        if (props.mode === 'audio') recording.value = (await stopRecording()) ?? recording.value
        if (!canSubmit.value) return null
        const itemId = await submit({
          folderId: props.folderId,
          mode: props.mode,
          title: edited?.title ?? '',
          bodyText: props.mode === 'image' && !edited ? '' : text.value.trim(),
          occurredAt: occurredAtForDateKey(dateKey.value),
          editingItem: edited,
          imageFiles: draft.photos.value.map(({ file }) => file),
          audio: recording.value,
          hostItemId: props.hostItemId ?? '',
          parentCommentItemId: props.parentCommentItemId ?? '',
          audience: edited ? null : audience.value,
        })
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
