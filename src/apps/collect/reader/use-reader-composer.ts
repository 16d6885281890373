/*
 * Keeps the one writing task open in the notebook: a new entry, an edit, or a comment. Each way in
 * prepares its own part of the task and passes through a shared open step, which pauses audio and
 * fills the rest with defaults. A refused edit or comment shows a toast and leaves the current
 * task alone.
 */
import { shallowRef } from 'vue'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { albumHostIdOf, canAddComment } from '../album/comment-threads'
import { isCollectCommentItem } from '../data/item-order'
import { collectDateKeyOfIso } from '../compose/entry-dates'
import type { ManualEntryMode } from '../compose/manual-entry'
import type { CollectItem } from '../data/collect-records'
import { COLLECT_TEXT_STICKER_ONLY_TEXT } from '../data/collect-texts'
import { classifyEditMode } from './entry-menu'

interface ComposerTask {
  mode: ManualEntryMode
  initialDate: string
  editingItem: CollectItem | null
  hostItemId: string
  parentCommentItemId: string
}

/** What the user writes in the open notebook, if anything. */
export function useReaderComposer(items: () => readonly CollectItem[], pauseAudio: () => void) {
  const task = shallowRef<ComposerTask | null>(null)

  function open(mode: ManualEntryMode, given: Partial<ComposerTask>): void {
    const nothing = { editingItem: null, hostItemId: '', parentCommentItemId: '' }
    pauseAudio()
    // The given fields come last and so override the defaults; a comment gives no date and keeps
    // the one made from null.
    task.value = { mode, initialDate: collectDateKeyOfIso(null), ...nothing, ...given }
  }

  return {
    task,
    close: (): void => void (task.value = null),
    add(mode: 'text' | 'audio' | 'image', suggestedDate: string | null | undefined): void {
      open(mode, { initialDate: collectDateKeyOfIso(suggestedDate) })
    },
    edit(item: CollectItem): void {
      const editMode = classifyEditMode(item)
      if (editMode === 'blocked') return showCwGlobalToast(COLLECT_TEXT_STICKER_ONLY_TEXT)
      // Manual entries and snapshots both open as text; only comments keep a mode of their own.
      open(editMode === 'comment' ? 'comment' : 'text', {
        editingItem: item,
        initialDate: collectDateKeyOfIso(item.occurredAt),
      })
    },
    /** On an entry, or in answer to another comment. */
    comment(item: CollectItem): void {
      // Answering a comment still counts against the entry that hosts it, not against the comment.
      const hostItemId = albumHostIdOf(item)
      if (!canAddComment(items(), hostItemId)) return showCwGlobalToast('10条评论已满')
      open('comment', { hostItemId, parentCommentItemId: isCollectCommentItem(item) ? item.id : '' })
    },
  }
}
