/*
 * Holds the colours the two people start with and the swatches offered for them. The first two
 * swatches use the default constants, so changing a default changes its swatch too.
 */
import type { ColorSwatch } from '@/pose/composer/mount-types'

/**
 * The composer gives this one to person A and the next to person B.
 */
export const DEFAULT_MASK_COLOR = '#c3b2ce'
export const DEFAULT_PEER_COLOR = '#5a5a64'

/** What the two may wear. */
export const HOST_COLOR_SWATCHES: readonly ColorSwatch[] = [
  { label: '雾紫', color: DEFAULT_MASK_COLOR },
  { label: '炭灰', color: DEFAULT_PEER_COLOR },
  { label: '灰粉', color: '#d6b1ba' },
  { label: '深雾蓝', color: '#738fae' },
  { label: '藕粉', color: '#bd8ca0' },
  { label: '灰绿', color: '#6e9b94' },
  { label: '藏青', color: '#4e5c74' },
  { label: '香槟', color: '#ddb8a4' },
  { label: '酒红', color: '#7c4b52' },
  { label: '奶茶', color: '#d2b39c' },
  { label: '鼠尾草', color: '#8a9c8b' },
  { label: '杏色', color: '#ddb69c' },
  { label: '橄榄', color: '#6f755b' },
  { label: '莓粉', color: '#d8afc4' },
  { label: '深梅', color: '#5b4a5e' },
]
