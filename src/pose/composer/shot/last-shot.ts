/*
 * Keeps at most one shot on the composer, along with the object URL that the preview image shows.
 */
import type { Composer } from '../composer'
import type { ShotMeta } from '../mount-types'

export function clearLastShot(composer: Composer): void {
  // The image lets go of the URL before it is revoked.
  composer.find('#shot-preview-img')?.removeAttribute('src')
  if (composer.lastShot) URL.revokeObjectURL(composer.lastShot.url)
  composer.lastShot = null
}

export function setLastShot(composer: Composer, blob: Blob, meta: ShotMeta): void {
  clearLastShot(composer)
  const url = URL.createObjectURL(blob)
  composer.lastShot = { blob, meta, url }
  composer.find('#shot-preview-img')?.setAttribute('src', url)
}

export function setShotPreview({ find, lastShot }: Composer, isShown: boolean): void {
  const preview = find('#shot-preview')
  // Hiding works at any time; showing needs a shot.
  if (preview && (!isShown || lastShot)) preview.hidden = !isShown
}
