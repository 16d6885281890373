/*
 * Holds a character's photo and avatar, as files or addresses, and looks after the object URLs
 * made for their previews. New files go through `store`, which creates an address and notes it as
 * its own; `set` then swaps the fields and revokes the address before if it was noted. After
 * `dispose` the methods that change the pictures do nothing, even for a pick that was still open.
 * `portraitPhotoSource` finally reads from the fields where the photo comes from.
 */
import { getCurrentInstance, onBeforeUnmount, reactive, type InjectionKey } from 'vue'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage, type ImagePickOptions } from '@/ui/media/pick-image'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

export type PortraitKind = 'photo' | 'avatar'

export const PORTRAIT_DRAFT: InjectionKey<PortraitDraft> = Symbol('writer-portrait-draft')

const PICKING: ImagePickOptions = { accept: 'image/*', maxEdge: 2048, targetBytes: 2 * 1024 * 1024 }
const PICTURE_FAILED = '图片处理失败，请换一张图片'

export type PortraitDraft = ReturnType<typeof createPortraitDraft>

/**
 * Serves both the start and `dispose`, so a field added here is also reset there.
 */
const emptyFields = () => ({
  photoFile: null as File | null,
  /** Of a photo that the server holds already; '' for any other. */
  photoObjectKey: '',
  photoPreviewUrl: '',
  avatarFile: null as File | null,
  avatarPreviewUrl: '',
  /** One pick at a time. */
  pickingKind: null as PortraitKind | null,
  /** A saved photo couldn't be loaded. */
  photoUnavailable: false,
})

/** A character's photo and avatar on their way, with the previews that show them. */
export function createPortraitDraft({ autoDispose = true } = {}) {
  const draft = reactive(emptyFields())
  /** Only these are revoked here; an address from outside stays its owner's. */
  const ownUrls = new Set<string>()
  let isDisposed = false

  function reportError(error: unknown, fallback = PICTURE_FAILED): void {
    showCwGlobalToast(imagePickErrorText(error, fallback))
  }

  function set(kind: PortraitKind, file: File | null, url: string): void {
    const before = kind === 'photo' ? draft.photoPreviewUrl : draft.avatarPreviewUrl
    // `delete` is true only for an address noted here, so a foreign one is left alone and an own
    // one isn't revoked twice. An unchanged address stays valid.
    if (before !== url && ownUrls.delete(before)) URL.revokeObjectURL(before)
    if (kind === 'photo') Object.assign(draft, { photoFile: file, photoPreviewUrl: url, photoObjectKey: '' })
    else Object.assign(draft, { avatarFile: file, avatarPreviewUrl: url })
  }

  function store(kind: PortraitKind, file: File, errorText: string): void {
    try {
      const url = URL.createObjectURL(file)
      ownUrls.add(url)
      set(kind, file, url)
    } catch (error) {
      reportError(error, errorText)
    }
  }

  async function pickPhotoFrom(source: ImagePickOptions['source']): Promise<void> {
    if (isDisposed || draft.pickingKind) return
    draft.pickingKind = 'photo'
    try {
      const file = await pickImage({ ...PICKING, source })
      // The draft may have been disposed of while the picker was open; an address made now would
      // never be revoked.
      if (file && !isDisposed) store('photo', file, '照片处理失败，请换一张图片')
    } catch (error) {
      if (!isDisposed) reportError(error, '照片无法读取，请换一张图片')
    } finally {
      draft.pickingKind = null
    }
  }

  function pickAvatar(file: File): void {
    // While a pick is open, an avatar handed in is ignored without a message.
    if (!isDisposed && !draft.pickingKind) store('avatar', file, '头像处理失败，请换一张图片')
  }

  /** A photo that the server has made. */
  function applyGeneratedPhoto(url: string, objectKey: string): boolean {
    const [address, key] = [url.trim(), objectKey.trim()]
    if (isDisposed || !address || !key) return false
    set('photo', null, address)
    // Has to follow `set`, which clears the key with every change of photo.
    draft.photoObjectKey = key
    draft.photoUnavailable = false
    return true
  }

  function setPreviewUrl(kind: PortraitKind, url: string, file: File | null = null): void {
    // A blank address drops the file as well. The address isn't noted as own, so it is never
    // revoked here.
    if (!isDisposed) set(kind, url.trim() ? file : null, url.trim())
  }

  // With a file, the address only serves to see whether both are still shown. If not, a fresh one
  // is made from the file, since `set` or `dispose` may have revoked the old one.
  function restorePreview(kind: PortraitKind, url: string, file: File | null = null): void {
    if (!file) return setPreviewUrl(kind, url)
    const isShown =
      kind === 'photo'
        ? draft.photoFile === file && draft.photoPreviewUrl === url
        : draft.avatarFile === file && draft.avatarPreviewUrl === url
    if (!isDisposed && !isShown) store(kind, file, PICTURE_FAILED)
  }

  function remove(kind: PortraitKind): void {
    if (!isDisposed) set(kind, null, '')
  }

  function dispose(): void {
    isDisposed = true
    for (const url of ownUrls) URL.revokeObjectURL(url)
    ownUrls.clear()
    Object.assign(draft, emptyFields())
  }
  // The hook needs a component being set up; elsewhere the caller has to call `dispose`.
  if (autoDispose && getCurrentInstance()) onBeforeUnmount(dispose)

  // The methods join the reactive object itself, so callers read live fields from it. `dispose`
  // resets only the data fields and leaves the methods in place.
  return Object.assign(draft, {
    pickPhoto: () => pickPhotoFrom('prompt'),
    pickPhotoFrom,
    pickAvatar,
    applyGeneratedPhoto,
    setPreviewUrl,
    restorePreview,
    remove,
    reportError,
    dispose,
  })
}

export interface PortraitPhotoSource {
  /** The server chooses a photo for the character. */
  catalogPhoto: boolean
  objectKey: string
}

export function portraitPhotoSource(draft: {
  photoFile?: File | null
  photoObjectKey?: string
}): PortraitPhotoSource {
  // A picked file outranks a key. File gives no catalog photo and '', key alone gives that key,
  // and neither gives the catalog photo, even if a preview address is set.
  const objectKey = draft.photoFile ? '' : (draft.photoObjectKey ?? '').trim()
  return { catalogPhoto: !draft.photoFile && !objectKey, objectKey }
}
