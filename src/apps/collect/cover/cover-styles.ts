/*
 * Pairs the ids of cover styles and title variants, and the kinds of cover items, with their
 * Chinese labels.
 */
import type { CoverStyle, TitleVariant } from '../data/collect-records'

/** In the order of the editor's picker. */
export const COLLECT_COVER_STYLES: readonly { id: CoverStyle; label: string }[] = [
  { id: 'linen', label: '布面精装' },
  { id: 'soft', label: '软皮手账' },
  { id: 'spiral', label: '线圈本' },
  { id: 'elastic', label: '松紧带' },
  { id: 'kraft', label: '牛皮剪贴册' },
  { id: 'gingham', label: '格纹随身本' },
]

/**
 * The type checks that each listed id is valid, but doesn't notice a variant that is left out.
 */
export const COVER_TITLE_VARIANTS: readonly { id: TitleVariant; label: string }[] = [
  { id: 'paper', label: '奶油便签' },
  { id: 'tape', label: '韩系标签机' },
  { id: 'plain', label: '手写字贴' },
  { id: 'grid', label: '格纹便签' },
  { id: 'ticket', label: '复古票签' },
  { id: 'ribbon', label: '丝带题签' },
]

export const COVER_KIND_LABELS = { title: '手帐名字', photo: '照片', sticker: '贴纸' } as const
