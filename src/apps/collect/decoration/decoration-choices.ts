/*
 * Holds the options offered when an entry is decorated with paper, tape and stickers, and picks
 * the tab to open first. The lists give the order and the Chinese labels, while their ids are tied
 * to the types of the stored appearance.
 */
import type { CollectItemAppearance } from '../data/collect-records'

export type DecorationTab = 'paper' | 'tape' | 'sticker'

/**
 * With Id bound to a field of the appearance, a misspelt id fails to compile. An id that is
 * missing from a list does not.
 */
interface Choice<Id extends string> {
  id: Id
  label: string
}

export const DECORATION_TABS: readonly (Choice<DecorationTab> & { icon: string })[] = [
  { id: 'paper', label: '纸张', icon: 'ph-note-blank' },
  { id: 'tape', label: '胶带', icon: 'ph-bandaids' },
  { id: 'sticker', label: '贴纸', icon: 'ph-sticker' },
]

export const TAPE_STYLE_CHOICES: readonly Choice<CollectItemAppearance['tapeStyle']>[] = [
  { id: 'plain', label: '素色' },
  { id: 'grid', label: '方格' },
  { id: 'floral', label: '小花' },
  { id: 'text', label: '字母' },
  { id: 'torn', label: '手撕' },
]

export const TAPE_POSITION_CHOICES: readonly Choice<CollectItemAppearance['tapePosition']>[] = [
  { id: 'top-left', label: '左上' },
  { id: 'top-center', label: '上方' },
  { id: 'top-right', label: '右上' },
  { id: 'bottom-left', label: '左下' },
  { id: 'bottom-center', label: '下方' },
  { id: 'bottom-right', label: '右下' },
]

/**
 * Stickers go only into the corners; the two centre places are for tape.
 */
export const STICKER_POSITION_CHOICES: readonly Choice<CollectItemAppearance['stickerPosition']>[] = [
  { id: 'top-left', label: '左上' },
  { id: 'top-right', label: '右上' },
  { id: 'bottom-left', label: '左下' },
  { id: 'bottom-right', label: '右下' },
]

export const DEFAULT_ENTRY_PAPER = '#FFFDF8'
export const DEFAULT_ENTRY_TAPE = '#E8D8C2'

/**
 * With the paper locked, 'paper' becomes 'tape'; the other tabs open as wanted.
 */
export function firstDecorationTab(wanted: DecorationTab, isPaperLocked: boolean): DecorationTab {
  return isPaperLocked && wanted === 'paper' ? 'tape' : wanted
}
