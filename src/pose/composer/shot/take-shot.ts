/*
 * Takes a picture when the shutter is tapped: flash, short wait, export, then storing and
 * previewing the result. The disabled shutter keeps shots from overlapping. Disposal is checked
 * after both waits, since the page may be gone by then. The previous shot is replaced only once a
 * new one exists, so a failure leaves it in place.
 */
import type { Composer } from '../composer'
import { openSheet } from '../dock/panels'
import { showTags } from '../people/name-tags'
import { setEditMode } from '../view/edit-mode'
import { setLastShot, setShotPreview } from './last-shot'
import { readShotMeta } from './shot-meta'

const FLASH_MS = 380
/** The phone paints the flash before the stage is busy. */
const BEFORE_SHOT_MS = 80

export function playShutterFlash({ find }: Composer, { hold = false } = {}): void {
  const flash = find('#shutter-flash')
  flash?.classList.remove('play')
  flash?.classList.toggle('hold', hold)
  // With `hold` the flash stays on until a later call without it; no timer ends it.
  if (!flash || hold) return
  void flash.offsetWidth // Begins the animation anew.
  flash.classList.add('play')
  setTimeout(() => flash.classList.remove('play'), FLASH_MS)
}

async function capture(composer: Composer): Promise<void> {
  const { app, state, shotFromScreen } = composer
  if (!shotFromScreen) {
    if (state.editMode) setEditMode(composer, false)
    openSheet(composer, null)
  }
  setShotPreview(composer, false)
  await new Promise((resolve) => setTimeout(resolve, BEFORE_SHOT_MS))
  if (composer.isDisposed) return
  // The tags take their form for the picture here; `takeShot` sets them back, whether or not the
  // export worked.
  showTags(composer, { inShot: true })
  const blob = await app.exportBlob()
  if (composer.isDisposed) return
  const meta = readShotMeta(composer)
  // From the screen, edit mode ends only after picture and meta are taken, so both keep the stage
  // as the user saw it.
  if (shotFromScreen && state.editMode) setEditMode(composer, false)
  setLastShot(composer, blob, meta)
  setShotPreview(composer, true)
  if (composer.isDock) composer.photoFlow?.onShotReady()
  else composer.showToast('已拍照')
}

export async function takeShot(composer: Composer): Promise<void> {
  const shutter = composer.find<HTMLButtonElement>('#shutter-button')
  // A missing or disabled shutter ends the call before anything flashes.
  if (!shutter || shutter.disabled) return
  shutter.disabled = true
  shutter.classList.add('is-pressed')
  playShutterFlash(composer)
  try {
    await capture(composer)
  } catch (error) {
    if (composer.isDisposed) return
    console.error('[cw-pose] no shot', error)
    composer.showToast('拍照失败，请重试')
  } finally {
    if (!composer.isDisposed) showTags(composer)
    shutter.disabled = false
    shutter.classList.remove('is-pressed')
  }
}
