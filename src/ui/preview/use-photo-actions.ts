/*
 * Runs the actions of the photo menu and decides where their results are shown. Each request
 * remembers the photo and the menu session it began with; when it ends, both are compared with
 * what is shown by then, so a late result doesn't land on another photo or in a menu opened since.
 * pending drives the spinner and is cleared with the menu, while isSaving and isCollecting last as
 * long as the requests themselves.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { COLLECT_FAILED_TEXT, COLLECT_PICK_NOTEBOOK_TEXT } from '@/apps/collect/data/collect-texts'
import { getSessionUserId } from '@/core/session/access'
import { meUser } from '@/platform/me-record'
import { LocalStorageAdapter } from '@/platform/storage'
import type { CollectToNotebook } from '@/ui/collect/use-collect-to-notebook'
import { saveImageToAlbum } from '@/ui/share/save-image-to-album'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { explicitMarkForSave } from './ai-mark'
import { isImageAlbumSaved, markImageAlbumSaved } from './album-saved'
import { useAiWatermark } from './use-ai-watermark'
import { usePhotoMenu, type PhotoMenuAction } from './use-photo-menu'
import type { PhotoPreviewItem } from './use-photo-pager'
import { usePhotoLines } from './use-photo-lines'

/** Each answers whether the viewer has shown the text itself. */
export interface CollectReports {
  onAlreadyCollected: (text: string) => boolean
  onCollectFailed: (text: string) => boolean
  onJoinedFolder: (text: string) => boolean
}

/** What the viewer needs of the notebook's controller. */
export type PhotoCollector = CollectToNotebook

export interface PhotoActionOptions {
  photo: () => PhotoPreviewItem | null
  explicitAi: () => boolean
  can: (action: Exclude<PhotoMenuAction, 'close'>) => boolean
  createCollector?: (reports: CollectReports) => PhotoCollector
  /** Whether the collect bar speaks of the photo that is shown. */
  collectBelongsTo?: (photoId: string, collectedId: string) => boolean
  onLens: () => void
}

/** What a viewer offers for its photo: collect, save, watermark and lens, with the short lines that answer. */
export function usePhotoActions(options: PhotoActionOptions) {
  const { can } = options
  let isGone = false
  onScopeDispose(() => (isGone = true))
  // Answers null once the scope is gone, so late results no longer match a photo: collect reports
  // answer false and save reports become global toasts.
  const photo = () => (isGone ? null : options.photo())
  const pending = ref<'' | 'collect' | 'save' | 'again'>('')
  let isSaving = false
  /** Longer than its spinner: closing the menu doesn't end it. */
  let isCollecting = false
  // The photo and menu session of the latest collect, against which the collector's reports and
  // the collect bar are checked.
  let collected = { photoId: '', session: 0 }

  const menu = usePhotoMenu(run)
  const { result, notice, clearResult, clearNotice, ...lines } = usePhotoLines()
  const watermark = useAiWatermark()
  const collector = options.createCollector?.({
    onAlreadyCollected: (text) => reportCollect(() => lines.showNotice(text)),
    onCollectFailed: (text) => reportCollect(() => showResult(text.trim() || COLLECT_FAILED_TEXT, false)),
    onJoinedFolder: (text) => reportCollect(() => showResult(text, true)),
  })
  const collectBar = computed(() => {
    const id = photo()?.id ?? ''
    const belongs = options.collectBelongsTo ?? ((shown, last) => shown === last)
    if (!collector?.collectBarVisible.value || !belongs(id, collected.photoId)) return null
    return { action: collector.collectBarFolderName.value || COLLECT_PICK_NOTEBOOK_TEXT }
  })

  // Clears only the spinner and raises the menu session; a running save or collect goes on.
  function closeMenu(): void {
    menu.close()
    pending.value = ''
  }

  function showResult(text: string, check: boolean): void {
    closeMenu()
    lines.showResult(text, check)
  }

  /** The menu was opened anew since the action began: its result has nothing to say there. */
  const isOutdated = (session: number): boolean => menu.isOpen.value && session !== menu.session()

  // Answers false when another photo is shown or the scope is gone, which leaves the text to the
  // caller. For the same photo it answers true, even if the line is held back because the menu was
  // opened anew.
  function reportCollect(show: () => void): boolean {
    if (photo()?.id !== collected.photoId) return false
    if (!isOutdated(collected.session)) show()
    return true
  }

  function reportSave(photoId: string, session: number, text: string, check = false): void {
    // The user has moved on to another photo or left the viewer, so the line can't appear over its
    // photo and goes to the global toast.
    if (photo()?.id !== photoId) showCwGlobalToast(text, undefined, { layer: 'above-preview' })
    else if (!isOutdated(session)) showResult(text, check)
  }

  async function savePhoto({ id, src }: PhotoPreviewItem): Promise<void> {
    // User, session and mark are read before the wait, so the photo is recorded for the user who
    // began the save even if the session changes meanwhile.
    const userId = getSessionUserId()
    const session = menu.session()
    const explicitMark = explicitMarkForSave(options.explicitAi(), meUser.value?.aiExplicitMarkAckAt)
    isSaving = true
    try {
      const outcome = await saveImageToAlbum(src, { explicitMark })
      if (outcome === 'album') {
        markImageAlbumSaved(new LocalStorageAdapter(), userId, id)
        collector?.hideCollectBar()
        reportSave(id, session, '已保存到系统相册', true)
      } else reportSave(id, session, '已开始下载')
    } catch {
      reportSave(id, session, '没能保存到相册')
    } finally {
      isSaving = false
      // Closing the menu clears pending while the save still runs, so a collect may have begun
      // since; its spinner must stay.
      if (pending.value !== 'collect') pending.value = ''
    }
  }

  function save(): void {
    const shown = photo()
    // pending alone isn't enough: closing the menu empties it, and only isSaving then keeps a
    // second save from starting beside the first.
    if (!shown || !can('save') || pending.value || isSaving) return
    const isAgain = menu.form.value === 'saved'
    // A photo already in the album isn't saved at once: the menu changes to its 'saved' form and
    // nothing is written. Choosing save in that form makes isAgain true, skips this check and
    // saves with pending 'again'.
    if (!isAgain && isImageAlbumSaved(new LocalStorageAdapter(), getSessionUserId(), shown.id)) {
      menu.form.value = 'saved'
      collector?.hideCollectBar()
      clearResult()
      return
    }
    pending.value = isAgain ? 'again' : 'save'
    void savePhoto(shown)
  }

  async function collect(): Promise<void> {
    const shown = photo()
    if (!collector || !shown || !can('collect') || pending.value || isCollecting) return
    const session = menu.session()
    // Must be set before the collector is called, as its reports are matched against this photo
    // and session.
    collected = { photoId: shown.id, session }
    pending.value = 'collect'
    isCollecting = true
    try {
      await collector.collect(shown.id)
    } catch {
      reportCollect(() => showResult(COLLECT_FAILED_TEXT, false))
    } finally {
      isCollecting = false
    }
    // A report that showed its result, or the user closing the menu, has already emptied pending,
    // so nothing is left to close.
    if (pending.value !== 'collect') return
    pending.value = ''
    // Still the same photo and the same opening of the menu. Had it been closed and opened again,
    // say from session 3 to 4, the new menu would stay open.
    if (photo()?.id === shown.id && session === menu.session()) closeMenu()
  }

  function run(action: PhotoMenuAction): void {
    if (action === 'close') closeMenu()
    else if (action === 'save') save()
    else if (action === 'collect') void collect()
    else if (can(action)) {
      // The menu closes first, as the lens or the watermark notice takes its place.
      closeMenu()
      if (action === 'lens') options.onLens()
      else void watermark.toggle()
    }
  }

  return {
    menu,
    pending,
    result,
    notice,
    watermark,
    collectBar,
    collector,
    run,
    openFolderPicker: () => collector?.openCollectFolderPicker(),
    canCollect: () => collector !== undefined && can('collect'),
    /** Something lies over the photo, which then keeps still. */
    isCovered: computed(
      () =>
        menu.isOpen.value || notice.value !== '' || collectBar.value !== null || watermark.isNoticeOpen.value,
    ),

    /** A tap beside whatever is open. */
    dismissTopmost(): void {
      // One tap closes one layer: the notice before the menu, and only with both closed the short
      // notice and the collect bar.
      if (watermark.isNoticeOpen.value) watermark.closeNotice()
      else if (menu.isOpen.value) closeMenu()
      else {
        clearNotice()
        collector?.hideCollectBar()
      }
    },

    /** For another photo. */
    reset(): void {
      closeMenu()
      watermark.closeNotice()
      clearNotice()
      clearResult()
      collector?.hideCollectBar()
    },
  }
}
