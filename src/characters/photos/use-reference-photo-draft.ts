/*
 * Keeps an editable list of photos and uploads new files into it one after another. Picked files
 * go to addFiles or replaceFile, which both run inside upload, where one batch at a time is let
 * through and a failure is remembered. The generation is noted before a wait and compared after
 * it, so results that belong to an earlier list are dropped. A screen that saves waits with
 * whenIdle for the running batch.
 */
import { ref, type Ref } from 'vue'
import type { UploadedMedia } from '@/characters/data/characters-api'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { usePhotoPicker } from './use-photo-picker'

export interface ReferencePhotoDraftOptions {
  /** The list in display order; every change replaces it as a whole. */
  items: Ref<UploadedMedia[]>
  /** Changes whenever the screen loads the stored list anew: uploads begun before are dropped. */
  generation: () => unknown
  /** The screen saves: the user changes nothing meanwhile. */
  locked?: () => boolean
}

/** What an upload ends with: the text for the user, empty when all went well. */
type Problem = string
const NOT_AN_IMAGE: Problem = '请选择图片'
const UPLOAD_FAILED: Problem = '照片上传失败'

export type ReferencePhotoDraft = ReturnType<typeof useReferencePhotoDraft>

/** Reference photos as the user arranges them; nothing is stored before the screen saves. */
export function useReferencePhotoDraft({
  items,
  generation,
  locked = () => false,
}: ReferencePhotoDraftOptions) {
  const rest = useCharactersRest()
  const photoMax = ref(0)
  const ready = ref(false)
  const uploading = ref(false)
  const error = ref('')
  let running = Promise.resolve()
  // Kept apart from the error text so that whenIdle can report a failure once; a new batch clears
  // it too.
  let hasFailed = false

  const { isPicking, pick, whenPicked } = usePhotoPicker((text) => {
    if (!locked()) error.value = text
  })
  // Asks for no more than still fit: with a limit of 6 and 4 photos the picker gets 2.
  const pickMore = () => pick(photoMax.value - items.value.length, addFiles)
  const pickInstead = (objectKey: string) => pick(1, ([file]) => file && replaceFile(objectKey, file))

  const hasKey = (objectKey: string) => items.value.some((each) => each.objectKey === objectKey)

  /** The limit alone: a character that is still to be made has no list. */
  async function load(): Promise<void> {
    const startedIn = generation()
    // A failed request becomes null and leaves the draft not ready, whereas a limit of 0 is a
    // valid answer.
    const limit = await rest.getReferencePhotoLimit().catch(() => null)
    if (generation() !== startedIn) return
    photoMax.value = limit ?? 0
    ready.value = limit !== null
    error.value = limit === null ? '照片上限没有加载' : ''
  }

  // A refused call resolves at once without an error text, and its files are not queued. The work
  // has to resolve with its problem and not reject, because uploading is reset only in the then
  // step.
  function upload(work: (isCurrent: () => boolean) => Promise<Problem>): Promise<void> {
    if (locked() || !ready.value || uploading.value) return Promise.resolve()
    const startedIn = generation()
    const isCurrent = () => generation() === startedIn
    uploading.value = true
    error.value = ''
    hasFailed = false
    running = work(isCurrent).then((problem) => {
      uploading.value = false
      // An outdated batch still frees uploading above, but its problem must not appear beside the
      // newer list.
      if (!problem || !isCurrent()) return
      hasFailed = true
      error.value = problem
    })
    return running
  }

  const send = (file: File) => rest.uploadMediaWithPublicUrl(file).catch(() => null)

  async function addFiles(files: readonly File[]): Promise<void> {
    if (!files.length) return
    await upload(async (isCurrent) => {
      // Collected first and put into the list in one step. If the second of three files fails, the
      // first is still added, the third is not sent and the problem is shown.
      const added: UploadedMedia[] = []
      let problem: Problem = ''
      for (const file of files) {
        if (!isImage(file)) problem = NOT_AN_IMAGE
        if (problem || items.value.length + added.length >= photoMax.value) break
        const photo = await send(file)
        if (!isCurrent()) return ''
        if (!photo) problem = UPLOAD_FAILED
        else if (!added.some(({ objectKey }) => objectKey === photo.objectKey) && !hasKey(photo.objectKey))
          added.push(photo)
      }
      // The limit can change during an upload without a new generation, so the room is counted
      // again. With 5 photos and a limit of 3 it is 0; a negative number would make slice count
      // from the end.
      const room = Math.max(0, photoMax.value - items.value.length)
      if (added.length) items.value = [...items.value, ...added.slice(0, room)]
      return problem
    })
  }

  async function replaceFile(objectKey: string, file: File): Promise<void> {
    await upload(async (isCurrent) => {
      if (!isImage(file)) return NOT_AN_IMAGE
      // The photo may have been removed while the picker was open; then nothing is sent.
      if (!hasKey(objectKey)) return ''
      const photo = await send(file)
      if (!isCurrent()) return ''
      if (!photo) return UPLOAD_FAILED
      // The same key as the replaced photo is fine, but a key held by another entry would stand in
      // the list twice.
      if (photo.objectKey !== objectKey && hasKey(photo.objectKey)) return '这张照片已经在里面'
      items.value = items.value.map((each) => (each.objectKey === objectKey ? photo : each))
      return ''
    })
  }

  function remove(objectKey: string): void {
    if (!locked()) items.value = items.value.filter((each) => each.objectKey !== objectKey)
  }

  function reorder(fromIndex: number, toIndex: number): void {
    const next = [...items.value]
    const [moved] = next.splice(fromIndex, 1)
    if (locked() || !moved || fromIndex === toIndex || !items.value[toIndex]) return
    // The index counts in the list without the moved photo: moving a from 0 to 2 in a, b, c, d
    // gives b, c, a, d.
    next.splice(toIndex, 0, moved)
    items.value = next
  }

  /** False when an upload that was waited for has failed. */
  async function whenIdle(): Promise<boolean> {
    if (!uploading.value) return true
    // Loops because another batch may have started by the time this one's wait is over.
    while (uploading.value) await running
    const isFine = !hasFailed
    hasFailed = false
    return isFine
  }

  return {
    items,
    photoMax,
    ready,
    uploading,
    error,
    load,
    isPicking,
    pickMore,
    pickInstead,
    whenPicked,
    addFiles,
    replaceFile,
    remove,
    reorder,
    whenIdle,
  }
}

const isImage = ({ type }: File) => type.startsWith('image/')
