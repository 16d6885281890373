/*
 * Everything starts from act, which looks at the current moment and picks one outcome: preview a
 * finished photo, go to the upload page, show a notice dialog, or request a photo. The moment, the
 * stall flags and the photo task belong to the feed, so an answer is written back through
 * feed.patch and followed up by scheduling a poll. The preview state lives here and is dropped
 * when the record changes.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { MomentPhoto } from '../data/moment-records'
import { momentErrorCode, momentPhotoNoticeDialog } from './moment-errors'
import {
  isPhotoBlockedNoReference,
  momentPhotoPreviewItems,
  momentPhotoUrl,
  photoPreviewItem,
  type MomentPhotoPreviewItem,
} from './moment-photo-state'
import { hasMomentContent, isMomentBlankIdle, isProcessingStatus } from './moment-states'
import type { MomentFeed } from './use-moment-feed'

const BLOCKING_CODES = ['no_reference', 'plan_missing', 'caption_empty']
const PREVIEWED_RECORDS = 50
export const OUTDATED_TEXT = '这一刻已经更新，请刷新后重试'

/** The photo of the moment that is shown: asked for, looked at, leafed through with the earlier ones. */
export function useMomentPhoto(feed: MomentFeed, voiceText: () => string) {
  const { api, characterId, moment, recordId, stalled } = feed
  const task = feed.tasks.photo
  const { navigate } = useShellNavigation()
  const { alert } = useDialog()

  const isProcessing = computed(() => isProcessingStatus(moment.value?.momentPhoto.status))
  // The stall flag counts just while the photo is processing, so a leftover flag means nothing
  // once the status has moved on. A stalled photo isn't busy either, which lets act request it
  // again.
  const isStalled = computed(() => stalled.photo && isProcessing.value)
  const isBusy = computed(() => task.isRunning.value || (isProcessing.value && !isStalled.value))
  const mismatch = ref('')
  const notice = computed(() => (isStalled.value ? '照片同步超时，请稍后重试' : mismatch.value))

  const previewId = ref('')
  // This has to stay shallow: a deep ref would hand out reactive proxies, and the identity check
  // in openPreview would not match the plain item again.
  const previewItems = shallowRef<MomentPhotoPreviewItem[]>([])

  // Resolves to true after a dialog was shown and closed, which act takes as a reason not to send
  // a request.
  const explain = async () => {
    const dialog = momentPhotoNoticeDialog(moment.value)
    if (dialog) await alert(dialog)
    return dialog !== null
  }

  async function act(): Promise<void> {
    const now = moment.value
    if (isMomentBlankIdle(now, voiceText())) return
    if (!now || !recordId.value) {
      if (hasMomentContent(now, voiceText())) showCwGlobalToast(OUTDATED_TEXT)
      return
    }
    if (now.momentPhoto.status === 'completed' && momentPhotoUrl(now)) return openPreview()
    if (isPhotoBlockedNoReference(now)) return openPhotoUpload()
    if (!(await explain()) && !isBusy.value) await request(recordId.value)
  }

  async function request(id: string): Promise<void> {
    feed.resetPolling()
    stalled.photo = false
    mismatch.value = ''
    await task.run(async (isCurrent) => {
      // A rejected request becomes an ordinary photo record with the same id, so failures take the
      // same patch, poll and dialog path as answers.
      const photo = await api.requestPhoto(characterId(), id).catch((error) => failedPhoto(id, error))
      if (!isCurrent()) return
      if (photo.recordId === id) feed.patch({ momentPhoto: photo })
      else mismatch.value = '照片没有对上这一刻，请重试'
      feed.schedulePoll()
      // Not awaited, so the task can finish while the dialog is still open.
      void explain()
    })
  }

  async function openPreview(): Promise<void> {
    const [id, src] = [recordId.value, momentPhotoUrl(moment.value)]
    const current = photoPreviewItem(id, src, moment.value?.currentRecordCreatedAt)
    previewId.value = id
    previewItems.value = [current]
    const records = await api.fetchRecords(characterId(), PREVIEWED_RECORDS).catch(() => null)
    // Closing and reopening the same record creates a new item, so comparing the id alone would
    // let the earlier fetch overwrite the newer preview. When the fetch fails, the single current
    // photo stays.
    const isSame = previewId.value === id && previewItems.value[0] === current
    if (records && isSame) previewItems.value = momentPhotoPreviewItems(records, current)
  }

  function closePreview(): void {
    previewId.value = ''
    previewItems.value = []
  }

  function openPhotoUpload(): void {
    const id = characterId().trim()
    const name = moment.value?.displayName?.trim()
    if (!id) return
    navigate('rerazozivuriv', 'ChatPhotoUpload', {
      characterIds: [id],
      ...(name && { characterNames: { [id]: name } }),
    })
  }

  watch(recordId, () => {
    closePreview()
    mismatch.value = ''
  })

  return { isBusy, isStalled, notice, previewId, previewItems, act, closePreview }
}

function failedPhoto(recordId: string, error: unknown): MomentPhoto {
  const errorCode = momentErrorCode(error) || 'character_moment_photo_failed'
  const status = BLOCKING_CODES.includes(errorCode) ? 'blocked' : 'failed'
  return { recordId, status, imageUrl: '', objectKey: '', errorCode }
}
