export type BubbleLayoutId = 'classic' | 'stacked' | 'wechat' | 'sms'

/** A style of drawing a conversation. */
export interface BubbleLayout {
  id: BubbleLayoutId
  label: string
  /** Beside the bubbles, above them with the name, or left out. */
  avatar: 'side' | 'stack' | 'none'
  names: boolean
  /** The corners where two bubbles of one sender meet are flat. */
  flatten: boolean
  tail: 'none' | 'side-start' | 'bottom-end'
  /** The page's colour when it has no wallpaper; empty for the usual one. */
  barePageBg: string
  radius: number
  padding: number
  /** What the layout starts with, when that differs from the usual look. */
  face?: BubbleFace
}

export interface BubbleFace {
  mineBg: string
  mineText: string
  peerBg: string
  peerText: string
  avatarSize: string
  avatarRadius: string
}

export const DEFAULT_BUBBLE_LAYOUT = 'classic'

const side = { avatar: 'side', names: false, flatten: true, tail: 'none', barePageBg: '' } as const

export const BUBBLE_LAYOUTS: readonly BubbleLayout[] = [
  { ...side, id: 'classic', label: '真实', radius: 18, padding: 10 },
  {
    ...side,
    id: 'stacked',
    label: '对白',
    avatar: 'stack',
    names: true,
    flatten: false,
    radius: 22,
    padding: 10,
  },
  {
    ...side,
    id: 'wechat',
    label: '经典',
    tail: 'side-start',
    barePageBg: '#EDEDED',
    radius: 6,
    padding: 8,
    face: {
      mineBg: '#95EC69',
      mineText: '#191919',
      peerBg: '#FFFFFF',
      peerText: '#191919',
      avatarSize: '40px',
      avatarRadius: '4px',
    },
  },
  {
    ...side,
    id: 'sms',
    label: '短信',
    avatar: 'none',
    flatten: false,
    tail: 'bottom-end',
    radius: 18,
    padding: 10,
    face: {
      mineBg: '#007AFF',
      mineText: '#FFFFFF',
      peerBg: '#E9E9EB',
      peerText: '#191919',
      avatarSize: '40px',
      avatarRadius: '30px',
    },
  },
]

const textOf = (id: unknown): string => (typeof id === 'string' ? id.trim() : '')

export function isBubbleLayoutId(id: unknown): id is BubbleLayoutId {
  return BUBBLE_LAYOUTS.some((layout) => layout.id === id)
}

export function bubbleLayoutById(id: unknown): BubbleLayout {
  return BUBBLE_LAYOUTS.find((layout) => layout.id === textOf(id)) ?? BUBBLE_LAYOUTS[0]!
}

export function normalizeBubbleLayoutId(id: unknown): BubbleLayoutId {
  return bubbleLayoutById(id).id
}

export function bubbleLayoutRadius(id: unknown): number {
  return bubbleLayoutById(id).radius
}

export function bubbleLayoutPadding(id: unknown): number {
  return bubbleLayoutById(id).padding
}
