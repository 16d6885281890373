import { computed, ref } from 'vue'
import { deleteUploadedMedia, type UploadedMedia } from './upload-media'
import { uploadImage } from './upload-image'

/** A picture that the user has put into something not yet sent. */
export interface TrayImage {
  id: string
  /** Of the file, shown at once. */
  objectUrl: string
  processing: boolean
  error: boolean
  uploaded: (UploadedMedia & { mime?: string }) | null
}

let lastId = 0

/** Nobody will ever show it. Should that fail, it does no harm where it lies. */
function dropUpload(uploaded: UploadedMedia | null): void {
  if (uploaded) deleteUploadedMedia(uploaded.objectKey).catch(() => undefined)
}

/** Pictures that upload while the user writes. A failed one stays until it is taken out. */
export function createImageTray({ most, fallbackName = 'image' }: { most: number; fallbackName?: string }) {
  const images = ref<TrayImage[]>([])
  /** Whoever sets a draft aside takes its pictures along, and they go on uploading. */
  const droppedIds = new Set<string>()
  const ready = computed(() => images.value.flatMap(({ uploaded }) => uploaded ?? []))

  /** False when the upload failed. */
  async function upload(file: File): Promise<boolean> {
    const id = String(++lastId)
    const objectUrl = URL.createObjectURL(file)
    images.value.push({ id, objectUrl, processing: true, error: false, uploaded: null })
    const image = images.value[images.value.length - 1]!
    const name = (file.name || fallbackName).replace(/[^\w.-]/g, '_')
    const uploaded = await uploadImage(new File([file], name, { type: file.type })).catch(() => null)
    image.processing = false
    image.error = !uploaded
    image.uploaded = uploaded && { ...uploaded, ...(file.type && { mime: file.type }) }
    const isDropped = droppedIds.has(id)
    if (isDropped) dropUpload(uploaded)
    return Boolean(uploaded || isDropped)
  }

  /** After it was sent: what was uploaded is in use. */
  function clear(): void {
    for (const { id, objectUrl } of images.value) {
      droppedIds.add(id)
      URL.revokeObjectURL(objectUrl)
    }
    images.value = []
  }

  return {
    images,
    ready,
    isReady: computed(() => ready.value.length === images.value.length),
    free: () => most - images.value.length,
    /** True when all of them arrived. */
    async add(files: readonly File[]): Promise<boolean> {
      const results = await Promise.all(files.slice(0, most - images.value.length).map(upload))
      return results.every(Boolean)
    },
    remove(id: string): void {
      const image = images.value.find((each) => each.id === id)
      if (!image) return
      droppedIds.add(id)
      URL.revokeObjectURL(image.objectUrl)
      images.value = images.value.filter((each) => each !== image)
      dropUpload(image.uploaded)
    },
    clear,
    /** When what they were for is given up. */
    discard(): void {
      for (const { uploaded } of images.value) dropUpload(uploaded)
      clear()
    },
  }
}
