import type { StickerStyle } from '../art/stickers'

export interface OfficialSticker {
  id: string
  semanticText: string
  style: StickerStyle
}

export interface OfficialPack {
  id: string
  title: string
  stickers: OfficialSticker[]
}

const BUN = '#ffe7ad'
const PEACH = '#fbd3c4'

export const OFFICIAL_PACKS: OfficialPack[] = [
  {
    id: 'bun',
    title: '小面包',
    stickers: [
      {
        id: 'bun-hi',
        semanticText: '你好呀',
        style: { skin: BUN, eyes: 'dots', mouth: 'smile', extra: 'spark' },
      },
      {
        id: 'bun-happy',
        semanticText: '开心',
        style: { skin: BUN, eyes: 'closed', mouth: 'open', animated: true },
      },
      {
        id: 'bun-love',
        semanticText: '喜欢你',
        style: { skin: BUN, eyes: 'closed', mouth: 'smile', extra: 'heart' },
      },
      { id: 'bun-wow', semanticText: '哇', style: { skin: BUN, eyes: 'stars', mouth: 'open' } },
      {
        id: 'bun-awkward',
        semanticText: '尴尬',
        style: { skin: BUN, eyes: 'dots', mouth: 'wave', extra: 'sweat' },
      },
      { id: 'bun-cry', semanticText: '呜呜', style: { skin: BUN, eyes: 'tears', mouth: 'pout' } },
      {
        id: 'bun-sleep',
        semanticText: '晚安',
        style: { skin: BUN, eyes: 'closed', mouth: 'flat', extra: 'zzz' },
      },
      { id: 'bun-speechless', semanticText: '无语', style: { skin: BUN, eyes: 'wide', mouth: 'flat' } },
    ],
  },
  {
    id: 'peach',
    title: '桃桃',
    stickers: [
      {
        id: 'peach-morning',
        semanticText: '早安',
        style: { skin: PEACH, eyes: 'closed', mouth: 'smile', extra: 'flower' },
      },
      {
        id: 'peach-thanks',
        semanticText: '谢谢',
        style: { skin: PEACH, eyes: 'dots', mouth: 'smile', extra: 'heart' },
      },
      { id: 'peach-ok', semanticText: '好的', style: { skin: PEACH, eyes: 'dots', mouth: 'open' } },
      { id: 'peach-question', semanticText: '真的吗', style: { skin: PEACH, eyes: 'wide', mouth: 'wave' } },
      { id: 'peach-angry', semanticText: '哼', style: { skin: PEACH, eyes: 'dots', mouth: 'pout' } },
      {
        id: 'peach-cheer',
        semanticText: '加油',
        style: { skin: PEACH, eyes: 'stars', mouth: 'smile', extra: 'spark' },
      },
      {
        id: 'peach-miss',
        semanticText: '想你了',
        style: { skin: PEACH, eyes: 'tears', mouth: 'smile', extra: 'heart' },
      },
      {
        id: 'peach-tired',
        semanticText: '好累',
        style: { skin: PEACH, eyes: 'closed', mouth: 'wave', extra: 'sweat' },
      },
    ],
  },
]
