/*
 * Turns the stored look of a page into ready-made rows and colour fields. Pictures, colours and
 * hidden marks all live in one flat record of texts, and an edit builds a whole new record from
 * the current one and hands it to `useSurfaceAppearance`, which shows and saves it.
 */
import {
  isPageAppearanceHidden,
  pageAppearanceHiddenKey,
  toPageAppearanceImageValue,
} from '@/ui/chat/page-appearance'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { uploadImage } from '@/ui/media/upload-image'
import { useColorFields } from '../colors/use-color-fields'
import type { AppearanceSurface, AppearanceValues } from '../data/presentation-record'
import { useSurfaceAppearance, type SurfaceOptions } from './use-surface-appearance'

const without = (values: AppearanceValues, key: string): AppearanceValues =>
  Object.fromEntries(Object.entries(values).filter(([each]) => each !== key))

/** The icons and colours of one page, as rows and fields for the page that restyles it. */
export function usePageAppearance(surface: AppearanceSurface, options?: SurfaceOptions) {
  const { look, values, errorText, change, changeNow } = useSurfaceAppearance(surface, options)
  const set = (key: string, value: string): void => change({ ...values.value, [key]: value })
  const { fieldFor } = useColorFields((key, _end, color) => set(key, color))

  async function upload(key: string, file: File): Promise<void> {
    try {
      const { url } = await uploadImage(file, 'page-icon')
      // `set` reads the look after the upload has ended, so what was changed during it is kept.
      set(key, toPageAppearanceImageValue(url))
    } catch (error) {
      errorText.value = imagePickErrorText(error, '图片上传失败，请换一张图片')
    }
  }

  function toggleHidden(key: string): void {
    const hiddenKey = pageAppearanceHiddenKey(key)
    // Hidden is stored as 'true'; showing the icon again takes the key out instead of storing
    // 'false'.
    if (isPageAppearanceHidden(values.value, key)) change(without(values.value, hiddenKey))
    else set(hiddenKey, 'true')
  }

  /** For `v-bind` of the icon's row. */
  const iconFor = (key: string) => ({
    modelValue: values.value[key] ?? '',
    hidden: isPageAppearanceHidden(values.value, key),
    onUpload: (file: File) => upload(key, file),
    onError: (text: string) => (errorText.value = text),
    onClear: () => change(without(values.value, key)),
    onToggleHidden: () => toggleHidden(key),
  })

  // For `restore`, an empty look, sent without the delay, brings back the default.
  return { look, values, errorText, set, replace: change, fieldFor, iconFor, restore: () => changeNow({}) }
}
