/*
 * Decides from an entry's source, kind, media and title how its words may be edited, and which
 * actions its menu offers.
 */
import { isCollectCommentItem } from '../data/item-order'
import type { CollectItem } from '../data/collect-records'
import { COLLECT_SOURCE_KIND_BOND_CHANGE_VOICE, HANDWRITTEN_LETTER_LABEL } from '../data/collect-texts'
import { isTarvoSourceApp } from '../data/receipt/receipt-text'

export type EditMode = 'comment' | 'blocked' | 'manual' | 'snapshot'

const FIXED_KINDS = ['voice_memo', COLLECT_SOURCE_KIND_BOND_CHANGE_VOICE]
const FIXED_TITLES = [HANDWRITTEN_LETTER_LABEL, '红包', '转账']

/** Whether an entry's words can be changed, and as what. */
export function classifyEditMode(item: CollectItem): EditMode {
  const { media, sourceAppId, sourceKind, contentType, title } = item
  // Has to come first: a comment stays editable as a comment even if its media or title would
  // block another entry.
  if (isCollectCommentItem(item)) return 'comment'
  const isFixed =
    media.length > 0 ||
    isTarvoSourceApp(sourceAppId) ||
    FIXED_KINDS.includes(sourceKind ?? '') ||
    ['image', 'audio'].includes(contentType) ||
    FIXED_TITLES.includes(title?.trim() ?? '')
  if (isFixed) return 'blocked'
  return sourceKind === 'manual' ? 'manual' : 'snapshot'
}

/** What a long press on an entry offers. */
export function entryMenuActions(item: CollectItem) {
  // The menu leaves out editing only for entries of that one source app. Others that classify as
  // blocked, such as a voice memo, still show it, and the composer answers with a toast.
  return [
    { key: 'beautify', label: '美化', icon: 'sticker' },
    ...(isTarvoSourceApp(item.sourceAppId) ? [] : [{ key: 'edit', label: '编辑', icon: 'pencil' }]),
    ...(isCollectCommentItem(item) ? [] : [{ key: 'move', label: '移动', icon: 'folders' }]),
    { key: 'delete', label: '删除', icon: 'trash', danger: true },
  ]
}
