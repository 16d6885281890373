/*
 * Lists the stickers with their labels, categories and tints, for pickers to show. Rows are
 * written as short tuples under a category, and a helper turns them into full records. The groups
 * are then spread into one flat list, so the written order of groups and rows is the order of the
 * result.
 */
import type { CollectStickerAssetId } from '../data/collect-records'

export interface CollectSticker {
  /**
   * The sprite needs a symbol with this id after the `sticker-` prefix; the cover tests compare
   * the catalog, the drawings and the ids that can be stored.
   */
  id: CollectStickerAssetId
  label: string
  category: 'phone' | 'flower' | 'ribbon' | 'vintage' | 'sweet'
  tint: string
}

type Row = [id: CollectStickerAssetId, label: string, tint: string]

/**
 * Gives each tuple of a group the same category, and keeps the rows' order.
 */
const of = (category: CollectSticker['category'], rows: Row[]): CollectSticker[] =>
  rows.map(([id, label, tint]) => ({ id, label, category, tint }))

/** In the order in which pickers show them. */
export const COLLECT_STICKER_CATALOG: readonly CollectSticker[] = [
  ...of('phone', [
    ['corvane', '电话', '#D99CA5'],
    ['phone-charm', '翻盖手机', '#D99CA5'],
    ['wired-earbuds', '复古小闹钟', '#91AFBA'],
    ['headphones', '头戴耳机', '#91AFBA'],
    ['handset', '来电听筒', '#B9919B'],
    ['chat-heart', '爱心消息', '#D99CA5'],
    ['camera-mini', '小相机', '#D99CA5'],
    ['battery-spark', '闪光电池', '#8EAD82'],
    ['charging-cable', '充电线', '#8EAD82'],
    ['signal-stars', '星星信号', '#91AFBA'],
    ['music-player', '音乐播放器', '#B9919B'],
    ['message-envelope', '短信信封', '#D99CA5'],
  ]),
  ...of('flower', [
    ['camellia', '山茶花', '#D99CA5'],
    ['tulip', '郁金香', '#D99CA5'],
    ['lily', '铃兰', '#F7F0E6'],
    ['forget-me-not', '勿忘我', '#88AFC8'],
    ['berry-branch', '莓果枝', '#B97C78'],
  ]),
  ...of('ribbon', [
    ['ribbon-lace', '蕾丝蝴蝶结', '#D99CA5'],
    ['ribbon-velvet', '丝绒蝴蝶结', '#D99CA5'],
  ]),
  ...of('vintage', [
    ['wax-heart', '心形火漆', '#D99CA5'],
    ['postage-dove', '白鸽邮票', '#F7F0E6'],
    ['moon-stars', '月亮星星', '#E8C86E'],
  ]),
  ...of('sweet', [
    ['blue-bird', '蓝色小鸟', '#88AFC8'],
    ['cream-bear', '奶油小熊', '#C69F78'],
    ['strawberry', '草莓', '#D99CA5'],
    ['teacup', '下午茶', '#F7F0E6'],
    ['little-house', '小房子', '#E8C86E'],
    ['music-note', '唱片音符', '#B58A93'],
  ]),
]
