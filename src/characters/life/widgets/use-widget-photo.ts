/*
 * Carries a new background from the picker to the server. `changePhoto` picks a file, shows it
 * through an object URL, measures which text tone suits it and opens the placing sheet;
 * `confirmPlace` then saves it with that tone and the chosen position. The picked file, its URL
 * and the tone are shared between these steps, and `dropPhoto` releases the first two on each way
 * out.
 */
import { computed, onScopeDispose, ref, shallowRef, type Ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage } from '@/ui/media/pick-image'
import { useLazySheet } from './use-lazy-sheet'
import { measureBackgroundTextTone, type ToneWindow } from '../data/background-tone'
import type { BackgroundFocusPoint, WidgetTextTone } from '../data/widget-background'

const PICKED = { source: 'prompt', accept: 'image/*', targetBytes: 2 * 1024 * 1024, maxEdge: 2048 } as const

export const UNREADABLE_IMAGE = '图片无法读取，请换一张图片'
export const UPLOAD_FAILED = '图片上传失败，请换一张图片'

/**
 * The part of what `useWidgetSettings` returns that is needed here, so the settings of either
 * widget fit.
 */
export interface WidgetPhotoSettings {
  saving: Readonly<Ref<boolean>>
  backgroundImageUrl: Readonly<Ref<string | null>>
  backgroundPosition: Readonly<Ref<BackgroundFocusPoint>>
  uploadBackground: (file: File, tone: WidgetTextTone, position: BackgroundFocusPoint) => Promise<void>
  setBackgroundPosition: (position: BackgroundFocusPoint) => Promise<void>
}

interface WidgetPhotoOptions {
  settings: WidgetPhotoSettings
  toneWindow: ToneWindow
  /** Said when the picked file can't be prepared. */
  prepareFailed: string
  /** Said when it can't be saved; without it the error speaks for itself. */
  confirmFailed?: string
  /** Called right before the picker opens. */
  beforePick?: () => void
}

/** A widget's new picture on its way: picked, placed by hand, then saved. */
export function useWidgetPhoto(options: WidgetPhotoOptions) {
  const { saving, backgroundImageUrl, uploadBackground, setBackgroundPosition } = options.settings
  // Shallow, because a File must stay the plain browser object and not become a reactive proxy.
  const picked = shallowRef<File | null>(null)
  const previewUrl = ref('')
  const placing = useLazySheet()
  // Set by `changePhoto` and read by `confirmPlace`; nothing renders it, so it needn't be a ref.
  let tone: WidgetTextTone = 'dark'

  function dropPhoto(): void {
    // An object URL keeps its file in memory until it is revoked, so this comes before the URL is
    // forgotten.
    if (previewUrl.value) URL.revokeObjectURL(previewUrl.value)
    picked.value = null
    previewUrl.value = ''
  }

  async function changePhoto(): Promise<void> {
    if (saving.value) return
    options.beforePick?.()
    const file = await pickImage(PICKED).catch((error: unknown) => {
      showCwGlobalToast(imagePickErrorText(error, UNREADABLE_IMAGE))
      return null
    })
    // Nothing picked and a failed pick both end here, with the earlier photo untouched.
    if (!file) return
    dropPhoto()
    try {
      picked.value = file
      previewUrl.value = URL.createObjectURL(file)
      tone = await measureBackgroundTextTone(file, options.toneWindow)
      // Measuring takes time; if the photo was dropped or exchanged meanwhile, the sheet must not
      // open for it.
      if (picked.value === file) placing.open()
    } catch (error) {
      dropPhoto()
      showCwGlobalToast(imagePickErrorText(error, options.prepareFailed))
    }
  }

  function closePlacing(): void {
    placing.close()
    dropPhoto()
  }

  async function confirmPlace(position: BackgroundFocusPoint): Promise<void> {
    try {
      // Without a picked file the sheet was placing the stored picture, so its position alone is
      // saved.
      if (picked.value) await uploadBackground(picked.value, tone, position)
      else await setBackgroundPosition(position)
      // Reached after a successful save; a failure leaves the sheet and the photo in place for
      // another try.
      closePlacing()
    } catch (error) {
      const { confirmFailed } = options
      showCwGlobalToast(confirmFailed ? imagePickErrorText(error, confirmFailed) : errorSentence(error))
    }
  }

  onScopeDispose(dropPhoto)
  return {
    saving,
    placing,
    placedUrl: computed(() => previewUrl.value || backgroundImageUrl.value || ''),
    position: options.settings.backgroundPosition,
    changePhoto,
    closePlacing,
    confirmPlace,
  }
}
