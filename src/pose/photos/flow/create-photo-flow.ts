/*
 * Wires the photo part of the composer together: reference tiles, the maker, the progress display,
 * a shelf of finished photos and the sheet that lists them. A shot goes from the maker to the
 * shelf or the host, and the sheet reads the same shelf. Tiles and maker both report changes to
 * `updateMakeButton`, which keeps the button off while either is at work. The finished flow is
 * also put on `window`, and `release` has to be called to end it.
 */
import { onTap, setText } from '@/pose/composer/elements'
import type { GeneratePhoto } from '@/pose/composer/mount-types'
import { queryInQualityRoot } from '@/pose/composer/quality/quality-root'
import { deleteHistoryDatabase } from '@/pose/engine/history/history-database'
import { loadRefPhotos } from '@/pose/engine/history/ref-photos'
import { createHistorySheet } from './history-sheet'
import { createLocalShelf } from './local-shelf'
import { createPhotoMaker } from './make-photo'
import { createPhotoProgress } from './photo-progress'
import { createHostShelf } from './photo-shelf'
import type { PhotoFlow, PhotoFlowOptions } from './photo-flow-types'
import { createReferenceTiles } from './reference-tiles'

declare global {
  interface Window {
    /** For a developer's console. */
    __photoFlow?: PhotoFlow
    /** Makes the photos of a composer without a host. */
    __photoGenOverride?: GeneratePhoto
  }
}

/** What happens to a shot: whom it shows, the photo made of it, and all photos so far. */
export function createPhotoFlow(options: PhotoFlowOptions): PhotoFlow {
  const { historySource, showToast, shareOrDownload } = options
  // Runs before the look is checked, so a host's composer clears the local record even when it
  // gets the idle flow.
  if (historySource) void deleteHistoryDatabase()
  // The idle flow has the same shape, so callers need no check of their own.
  if (!options.DEZAZ_THEME) return createIdleFlow()

  const toast = queryInQualityRoot('#toast')
  const hideToast = () => toast?.classList.remove('visible')
  const recordButton = queryInQualityRoot('#photo-record-button')
  const makeButton = queryInQualityRoot<HTMLButtonElement>('#shot-preview-save')
  const downloadButton = queryInQualityRoot<HTMLButtonElement>('#view-download-button')

  const progress = createPhotoProgress()
  // The one choice between host and device; the sheet and the maker work with either shelf.
  const shelf = historySource
    ? createHostShelf(historySource)
    : createLocalShelf({ shareOrDownload, hideToast })
  const history = createHistorySheet(shelf)
  const tiles = createReferenceTiles({
    names: { A: 'Ruvi', B: 'Halden', ...options.names },
    lockRefs: options.lockRefs,
    onPickRef: options.onPickRef,
    showToast,
    hideToast,
    onUploads: updateMakeButton,
  })
  const maker = createPhotoMaker({ options, tiles, progress, shelf, hideToast, onBusy: updateMakeButton })

  // Hoisted, so the tiles can take it before `maker` exists. It reads `maker` when called, so it
  // must not run until the maker has been created.
  function updateMakeButton(): void {
    if (makeButton) makeButton.disabled = maker.isBusy() || tiles.isUploading()
  }

  async function openPhotoHistory(): Promise<void> {
    options.applyDezazSheet(null)
    options.setShotPreview(false)
    hideToast()
    try {
      // Shown only after the rows are in. If listing fails, the sheet stays as it was and the
      // error goes to the console.
      await history.render()
      history.show()
    } catch (error) {
      console.warn('[cw-pose] photos not listed', error)
    }
  }

  async function handleDownloadView(): Promise<void> {
    // The disabled button doubles as the lock: a second call during an export returns here, even
    // when it comes through the flow and not from a tap. Without the button nothing is exported.
    if (!downloadButton || downloadButton.disabled) return
    downloadButton.disabled = true
    try {
      await shareOrDownload(await options.app.exportBlob())
    } catch (error) {
      console.error('[cw-pose] view not saved', error)
      showToast('保存失败，请重试')
    } finally {
      downloadButton.disabled = false
    }
  }

  async function restoreReferences(): Promise<void> {
    const { A, B } = await loadRefPhotos()
    // These were just read from this device, so they needn't be stored again.
    if (A) tiles.set('A', A, { persist: false })
    if (B) tiles.set('B', B, { persist: false })
  }

  if (recordButton) recordButton.hidden = false
  setText(makeButton, '合影')
  // Inside the stage it would lie below dock and dialogs.
  if (toast?.closest('.viewer')) queryInQualityRoot('.app-shell')?.append(toast)
  onTap(recordButton, openPhotoHistory)
  onTap(downloadButton, handleDownloadView)
  if (!options.lockRefs) {
    // Not awaited: the flow is usable at once, and a failed read only leaves the tiles without the
    // stored photos.
    restoreReferences().catch((error: unknown) => console.warn('[cw-pose] reference photos not read', error))
  }

  const flow: PhotoFlow = {
    openPhotoHistory,
    closePhotoHistory: history.close,
    handleCouplePhoto: maker.handleCouplePhoto,
    handleDownloadView,
    onShotReady: tiles.paint,
    setRef: tiles.set,
    getRefs: tiles.blobs,
    // The async wrapper gives callers a promise whatever the shelf returns, and turns a throw into
    // a rejection.
    openViewer: async (id) => shelf.open(id),
    renderHistory: history.render,
    setLoading: maker.setLoading,
    paintProgress: progress.paint,
    finishProgress: progress.finish,
    stopProgress: progress.stop,
    getProgress: progress.get,
    closeTopLayer: history.closeTopLayer,
    release() {
      maker.release()
      progress.release()
      tiles.release()
      shelf.release()
      // A newer flow may have taken the place on `window`; releasing the older one must not remove
      // it.
      if (window.__photoFlow === flow) delete window.__photoFlow
    },
  }
  window.__photoFlow = flow
  return flow
}

const nothing = () => undefined
const nothingLater = async () => undefined

function createIdleFlow(): PhotoFlow {
  return {
    openPhotoHistory: nothingLater,
    closePhotoHistory: nothing,
    handleCouplePhoto: nothingLater,
    handleDownloadView: nothingLater,
    onShotReady: nothing,
    setRef: nothing,
    getRefs: () => ({ A: null, B: null }),
    openViewer: nothingLater,
    renderHistory: nothingLater,
    setLoading: nothing,
    paintProgress: nothing,
    finishProgress: nothingLater,
    stopProgress: nothing,
    getProgress: () => 0,
    // False tells the caller that nothing was closed here, so it can go on to its own layers.
    closeTopLayer: () => false,
    release: nothing,
  }
}
