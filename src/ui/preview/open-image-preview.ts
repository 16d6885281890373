import type { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

export interface ImagePreviewOptions {
  /** Shown when `images` gives none. */
  src?: string
  alt?: string
  images?: readonly string[]
  initialIndex?: number
  /** Says that a photo is loading or failed. */
  showLoading?: boolean
}

export function openImagePreview(
  { navigate }: Pick<ReturnType<typeof useShellNavigation>, 'navigate'>,
  { src, alt, images, initialIndex, showLoading }: ImagePreviewOptions,
): void {
  navigate('common', 'ImagePreview', { src, alt, images, initialIndex, showLoading })
}
