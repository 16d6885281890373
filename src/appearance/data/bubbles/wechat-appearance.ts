/*
 * Turns loosely stored strings into a complete chat look. Raw values, the user's and the theme's
 * alike, first pass through the sanitizer, where '' means nothing usable, so a chain of `||` can
 * move on to the next source. Peer bubble colours have a resolver of their own. Radius and padding
 * wait until the layout is known, since they follow it when the user set none.
 */
import type { AppearanceValues } from '../presentation-record'
import type { ResolvedThemeSlots } from '../resolved-slots'
import {
  avatarRadiusPx,
  formatFillOpacity,
  parseAvatarRadiusPx,
  parseAvatarSizePx,
  parseBubblePaddingPx,
  parseBubbleRadiusPx,
  parseFillOpacity,
  parseMomentRingSize,
  pxNumber,
} from './appearance-numbers'
import { hexColorOr } from './bubble-colors'
import {
  bubbleLayoutPadding,
  bubbleLayoutRadius,
  DEFAULT_BUBBLE_LAYOUT,
  isBubbleLayoutId,
  normalizeBubbleLayoutId,
} from './bubble-layouts'
import { isPeerBubbleKey, resolvePeerBubbleColor } from './peer-bubble-color'

/** Where each part of a character's chat look is stored. */
export const WECHAT_APPEARANCE_KEYS = {
  mineBg: 'wechat.bubble.mine.bg',
  mineBgTo: 'wechat.bubble.mine.bg.to',
  mineText: 'wechat.bubble.mine.text',
  mineName: 'wechat.bubble.mine.name',
  peerBg: 'wechat.bubble.peer.bg',
  peerBgTo: 'wechat.bubble.peer.bg.to',
  peerText: 'wechat.bubble.peer.text',
  peerName: 'wechat.bubble.peer.name',
  momentRing: 'wechat.avatar.moment.ring',
  momentGlow: 'wechat.avatar.moment.glow',
  momentRingVisible: 'wechat.avatar.moment.ring.visible',
  momentRingSize: 'wechat.avatar.moment.ring.size',
  avatarSize: 'wechat.avatar.chat.size',
  avatarRadius: 'wechat.avatar.chat.radius',
  layout: 'wechat.bubble.layout',
  fillOpacity: 'wechat.bubble.fill.opacity',
  radius: 'wechat.bubble.radius',
  padding: 'wechat.bubble.padding',
  themePack: 'wechat.bubble.themePack',
} as const

const K = WECHAT_APPEARANCE_KEYS

/**
 * The name colours have no entry, so they resolve to '' unless the user or the theme sets one.
 */
export const WECHAT_APPEARANCE_DEFAULTS: Readonly<AppearanceValues> = {
  [K.mineBg]: '#FEE500',
  [K.mineBgTo]: '#FEE500',
  [K.mineText]: '#191919',
  [K.peerBg]: '#FFFFFF',
  [K.peerBgTo]: '#FFFFFF',
  [K.peerText]: '#191919',
  [K.momentRing]: '#FEE500',
  [K.momentGlow]: '#FFD54A',
  [K.momentRingVisible]: 'true',
  [K.momentRingSize]: '2px',
  [K.avatarSize]: '40px',
  [K.avatarRadius]: '30px',
  [K.layout]: DEFAULT_BUBBLE_LAYOUT,
  [K.fillOpacity]: '1',
  [K.radius]: '18px',
  [K.padding]: '10px',
}

/** A theme has no say in these. */
const OWN_ONLY: ReadonlySet<string> = new Set([
  K.avatarSize,
  K.avatarRadius,
  K.layout,
  K.fillOpacity,
  K.radius,
  K.padding,
])

/**
 * The end anchor matters: `moment.ring` is a colour, while `moment.ring.visible` and
 * `moment.ring.size` must reach the switch below.
 */
const COLOR_KEY = /\.(bg|text|name|ring|glow|bg\.to)$/

/** The value as it is used; '' for one that can't be. */
export function sanitizeWechatAppearanceValue(key: string, value: unknown): string {
  const text = String(value ?? '').trim()
  if (!text) return ''
  if (COLOR_KEY.test(key)) return hexColorOr(value, '')
  switch (key) {
    case K.momentRingVisible:
      return /^(true|false)$/i.test(text) ? text.toLowerCase() : ''
    // This case and the avatar size below always give a text ending in px, so an unreadable value
    // does not fall through to the default as it does for the radius.
    case K.momentRingSize:
      return `${parseMomentRingSize(text)}px`
    case K.avatarSize:
      return `${parseAvatarSizePx(text)}px`
    case K.avatarRadius:
      return avatarRadiusPx(parseAvatarRadiusPx(text))
    case K.layout:
      return isBubbleLayoutId(text) ? text : ''
    case K.fillOpacity:
      return Number.isFinite(Number(text)) ? formatFillOpacity(Number(text)) : ''
    case K.radius:
      // Text without a number gives '', so 'abc' leads to the layout's radius. A number out of
      // range is brought to the nearest limit: '30px' becomes 22px and '3' becomes 4px.
      return Number.isFinite(pxNumber(text)) ? `${parseBubbleRadiusPx(text)}px` : ''
    case K.padding:
      return Number.isFinite(pxNumber(text)) ? `${parseBubblePaddingPx(text)}px` : ''
    default:
      return ''
  }
}

/** How a character's chats look: what the user chose over the theme over the usual look. */
export function resolveWechatAppearance(
  baseSlots: ResolvedThemeSlots,
  values: AppearanceValues = {},
  { renderWarmNightPeer = false }: { renderWarmNightPeer?: boolean } = {},
): AppearanceValues {
  const own = (key: string) => sanitizeWechatAppearanceValue(key, values[key])
  const themed = (key: string) => sanitizeWechatAppearanceValue(key, baseSlots[key])
  // Has no default mixed in, so '' tells the peer resolver that neither the user nor the theme
  // chose a background.
  const peerBg = own(K.peerBg) || themed(K.peerBg)

  function pick(key: string): string {
    const usual = WECHAT_APPEARANCE_DEFAULTS[key] ?? ''
    if (isPeerBubbleKey(key)) {
      // The raw values go along because they hold the customized flag, which has no key here; at
      // night it tells a chosen white from a merely stored one.
      return resolvePeerBubbleColor(key, own(key), themed(key), usual, renderWarmNightPeer, values, peerBg)
    }
    return own(key) || (OWN_ONLY.has(key) ? '' : themed(key)) || usual
  }

  // The pack keeps the looks of other layouts and is nothing to show, so it stays out of the
  // result.
  const { themePack: _packs, ...shown } = K
  const resolved = Object.fromEntries(Object.values(shown).map((key) => [key, pick(key)]))
  const layout = normalizeBubbleLayoutId(resolved[K.layout])
  // The entries after the spread replace those in it. Radius and padding ask `own` again, because
  // the resolved radius may be the usual 18px, which would hide the 6px of the layout 'wechat'.
  return {
    ...resolved,
    [K.layout]: layout,
    [K.fillOpacity]: formatFillOpacity(parseFillOpacity(resolved[K.fillOpacity])),
    [K.radius]: own(K.radius) || `${bubbleLayoutRadius(layout)}px`,
    [K.padding]: own(K.padding) || `${bubbleLayoutPadding(layout)}px`,
  }
}
