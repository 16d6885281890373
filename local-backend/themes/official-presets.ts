/**
 * Builds the fixed list of presets that presetsFor puts before a user's own. Each row gives a
 * style and four colours, which the builder spreads over the slot keys of a theme.
 */
export interface PresetRecord {
  id: string
  source: 'official' | 'user'
  displayName: string
  description: string | null
  values: Record<string, string>
}

/**
 * The colours go by position. For 'ins', #262626 becomes the primary colour, the user's own bubble
 * and the tuijian accent, while #EFEFEF fills only the peer's bubble.
 */
const official = (
  style: string,
  displayName: string,
  description: string,
  [primary, onPrimary, peer, peerText]: [string, string, string, string],
): PresetRecord => ({
  id: `official-${style}`,
  source: 'official',
  displayName,
  description,
  values: {
    'system.visual.style': style,
    'system.color.primary': primary,
    'system.color.onPrimary': onPrimary,
    'wechat.bubble.mine.bg': primary,
    'wechat.bubble.mine.text': onPrimary,
    'wechat.bubble.peer.bg': peer,
    'wechat.bubble.peer.text': peerText,
    'tuijian.color.accent': primary,
  },
})

export const OFFICIAL_PRESETS = [
  official('cheese', '晨曦奶酪', '暖纸、可可和一点黄油', ['#FEE500', '#191919', '#FFFFFF', '#191919']),
  official('letter', '午间来信', '半透明的图标，像压在信纸上', ['#FEE500', '#191919', '#FFFFFF', '#191919']),
  official('ins', '黑白', '只留黑与白', ['#262626', '#FFFFFF', '#EFEFEF', '#262626']),
  official('pink', '粉色心动', '草莓牛奶一样的粉', ['#F3A7B8', '#3A242B', '#FFFFFF', '#3A242B']),
  official('violet', '恋与自由', '薰衣草和夜空', ['#A898EE', '#26243A', '#FFFFFF', '#26243A']),
]
