import { isTrueFlag, parseAvatarRadiusPx, pxNumber } from '../data/bubbles/appearance-numbers'
import { PEER_BUBBLE_CUSTOMIZED_KEYS } from '../data/bubbles/peer-bubble-color'
import { resolveWechatAppearance, WECHAT_APPEARANCE_KEYS as K } from '../data/bubbles/wechat-appearance'
import type { AppearanceValues } from '../data/presentation-record'
import type { ResolvedThemeSlots } from '../data/resolved-slots'

/** Colours as #RRGGBB; a name may have none. */
export interface BubbleColorDraft {
  mineBg: string
  /** The same as the first for one colour, else the end of a gradient. */
  mineBgTo: string
  mineText: string
  mineName: string
  peerBg: string
  peerBgTo: string
  peerText: string
  peerName: string
}

const COLOR_FIELDS = [
  'mineBg',
  'mineBgTo',
  'mineText',
  'mineName',
  'peerBg',
  'peerBgTo',
  'peerText',
  'peerName',
] as const satisfies (keyof BubbleColorDraft)[]

export const PEER_CUSTOMIZED = PEER_BUBBLE_CUSTOMIZED_KEYS.wechat

/** What is stored, complete: what the user hasn't chosen is kept as it looks now. */
export function wholeAppearance(slots: ResolvedThemeSlots, values: AppearanceValues): AppearanceValues {
  const { [K.themePack]: themePack, [PEER_CUSTOMIZED]: customized } = values
  const whole = {
    ...resolveWechatAppearance(slots, values),
    ...(themePack && { [K.themePack]: themePack }),
    ...(isTrueFlag(customized) && { [PEER_CUSTOMIZED]: 'true' }),
  }
  return Object.fromEntries(Object.entries(whole).filter(([, value]) => value))
}

export function colorDraftOf(resolved: AppearanceValues): BubbleColorDraft {
  const entries = COLOR_FIELDS.map((field) => [field, resolved[K[field]] ?? ''])
  return Object.fromEntries(entries) as BubbleColorDraft
}

/** At night one colour of the other side's is drawn as two; to whoever chooses colours it still is one. */
export function drawnColors<T extends Pick<BubbleColorDraft, 'peerBg' | 'peerBgTo'>>(stored: T, drawn: T): T {
  const isOne = stored.peerBg.toUpperCase() === stored.peerBgTo.toUpperCase()
  return isOne ? { ...drawn, peerBgTo: drawn.peerBg } : drawn
}

export const pxOf = (value: string | undefined): number => pxNumber(value)
export const avatarRadiusOf = (values: AppearanceValues): number =>
  parseAvatarRadiusPx(values[K.avatarRadius])
