/*
 * Takes the last shot through checks, generation and display, and brings the shot preview back
 * when that fails. With a host, the host keeps the photo and opens it; without one, the photo is
 * stored on this device and opened from the shelf. `handleCouplePhoto` holds the busy flag around
 * `make`, which passes its errors to `fail`. Every longer wait may outlast the flow, so
 * `isReleased` is checked before the page is touched again.
 */
import type { CompletedPhoto } from '@/pose/composer/mount-types'
import { addPhoto } from '@/pose/engine/history/history-photos'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { UnansweredError } from '@/platform/call-outcome'
import { isNewCompletedPhoto } from '../jobs/completed-photo'
import { hasLeft } from '../jobs/left-page'
import { peopleInShot } from '../shot-kind'
import { generateCouplePhoto } from './generate-couple-photo'
import type { PhotoFlowOptions } from './photo-flow-types'
import type { PhotoProgress } from './photo-progress'
import type { PhotoShelf } from './photo-shelf'
import type { ReferenceTiles } from './reference-tiles'

interface PhotoMakerParts {
  options: PhotoFlowOptions
  tiles: ReferenceTiles
  progress: PhotoProgress
  shelf: PhotoShelf
  hideToast(): void
  /** Whether a photo is being made has changed. */
  onBusy(): void
}

const isBatteryShortage = (error: unknown): boolean =>
  error instanceof Error && error.message === 'battery_insufficient'

/** Turns the last shot into a couple photo and shows it. */
export function createPhotoMaker({ options, tiles, progress, shelf, hideToast, onBusy }: PhotoMakerParts) {
  const { historySource: source, showToast, setShotPreview } = options
  const generate = options.generate ?? window.__photoGenOverride ?? generateCouplePhoto
  let isBusy = false
  let isReleased = false

  function setLoading(isOn: boolean): void {
    if (!isOn) return progress.hide()
    hideToast()
    progress.show()
  }

  /** False when the host has no photo to show. */
  async function showCompleted(): Promise<boolean> {
    if (!source) return false
    await progress.finish()
    // True although nothing was opened: false would make `make` throw for a flow that is already
    // gone.
    if (isReleased) return true
    setLoading(false)
    return source.openCompleted()
  }

  async function keepAndShow(blob: Blob): Promise<void> {
    // Storing and filling the progress bar run side by side; the loading cover stays until both
    // are done.
    const [photo] = await Promise.all([addPhoto({ blob }), progress.finish()])
    if (isReleased) return
    setLoading(false)
    await shelf.open(photo.id)
  }

  async function fail(error: unknown, before: CompletedPhoto | null): Promise<void> {
    // After a release or a departure from the page there is nobody to tell.
    if (isReleased || hasLeft(error)) return
    // The photo may be there although something on the way to it broke.
    const isThere = isNewCompletedPhoto(before, source?.completedPhoto() ?? null)
    // If opening fails as well, the user gets the message for the original error.
    if (isThere && (await showCompleted().catch(() => false))) return
    if (isReleased) return
    console.error('[cw-pose] couple photo failed', error)
    setLoading(false)
    if (isBatteryShortage(error)) showBatteryInsufficientBanner()
    else showToast(error instanceof UnansweredError ? error.message : '合照失败，请重试')
    setShotPreview(true)
  }

  async function make(sceneImage: Blob): Promise<void> {
    // Noted before generation, so that `fail` can tell a photo finished during this attempt from
    // an earlier one.
    const before = source?.completedPhoto() ?? null
    try {
      const { A: refA, B: refB } = tiles.blobs()
      const photo = await generate({ sceneImage, refA, refB, shotMeta: options.getLastShotMeta() })
      if (isReleased) return
      // With a host, the returned blob doesn't count: null is fine as long as the host opens its
      // photo. Without one, the blob is all there is, so null is a failure.
      if (source ? !(await showCompleted()) : !photo) throw new Error('generateCouplePhoto returned empty')
      if (!source && photo) await keepAndShow(photo)
    } catch (error) {
      await fail(error, before)
    }
  }

  return {
    isBusy: () => isBusy,
    setLoading,
    async handleCouplePhoto(): Promise<void> {
      // Waits for uploads too, or the photo would be made with a reference that is about to
      // change.
      if (isBusy || tiles.isUploading()) return
      const shot = options.getLastShot()
      if (!shot) return showToast('请先拍照')
      const needed = peopleInShot(options.getLastShotMeta())
      if (!needed.every(tiles.has)) return showToast(needed.length > 1 ? '请上传双方照片' : '请上传照片')
      // Set before the first wait, so a second tap in the meantime returns at the check above.
      isBusy = true
      onBusy()
      setShotPreview(false)
      options.applyDezazSheet(null)
      if (options.state.editMode) options.setEditMode(false)
      setLoading(true)
      try {
        await make(shot)
      } finally {
        // Runs after success and failure alike, so the button can't stay locked.
        isBusy = false
        onBusy()
      }
    },
    release(): void {
      isReleased = true
    },
  }
}
