/*
 * Decides the colour of the other side's bubbles, by day and on a warm night, for both apps. The
 * tables are keyed by the full setting key, and its last part selects the matching night colour.
 * resolvePeerBubbleColor tries the override, then the base value, then the night colour or the
 * fallback.
 */
import { isTrueFlag } from './appearance-numbers'
import { normalizeCssColor } from './bubble-colors'

type Values = Readonly<Record<string, string | undefined>>

/** Set when the user has chosen the other side's colours, even if they are the usual ones. */
export const PEER_BUBBLE_CUSTOMIZED_KEYS = {
  wechat: 'wechat.bubble.peer.customized',
  jianmian: 'jianmian.bubble.peer.customized',
} as const

export const PEER_BUBBLE_LIGHT_DEFAULTS: Values = {
  'wechat.bubble.peer.bg': '#FFFFFF',
  'wechat.bubble.peer.bg.to': '#FFFFFF',
  'wechat.bubble.peer.text': '#191919',
  'jianmian.bubble.peer.bg': '#FFFFFF',
  'jianmian.bubble.peer.bg.to': '#FFFFFF',
  'jianmian.bubble.peer.text': '#2B2320',
}

const NIGHT = { bg: '#33312e', to: '#2f2d2a', text: '#ffffff' } as const

/**
 * 'wechat.bubble.peer.bg.to' ends in 'to' and gets '#2f2d2a'. lastPart can be used above its own
 * line because function declarations are hoisted; a const arrow function there would throw while
 * the module loads.
 */
export const PEER_BUBBLE_WARM_NIGHT: Values = Object.fromEntries(
  Object.keys(PEER_BUBBLE_LIGHT_DEFAULTS).map((key) => [key, NIGHT[lastPart(key) as keyof typeof NIGHT]]),
)

function lastPart(key: string): string {
  return key.slice(key.lastIndexOf('.') + 1)
}

export function isPeerBubbleKey(key: string): boolean {
  return Object.hasOwn(PEER_BUBBLE_LIGHT_DEFAULTS, key)
}

const isSameColor = (one: string, other: string | undefined) =>
  other !== undefined && normalizeCssColor(one) === normalizeCssColor(other)

/**
 * At night, bubbles in their usual white turn dark with light text. Colours that somebody chose stay, and so
 * does the text on them.
 */
export function resolvePeerBubbleColor(
  key: string,
  overrideValue: string | null | undefined,
  baseValue: string | null | undefined,
  fallback: string,
  warmNight: boolean,
  overrideMap: Values,
  peerBgHint?: string | null,
): string {
  const usual = PEER_BUBBLE_LIGHT_DEFAULTS[key]
  // For a text key this is the usual background it stands on; other keys pass through unchanged.
  const usualBg = PEER_BUBBLE_LIGHT_DEFAULTS[key.replace(/text$/, 'bg')]
  const app = key.startsWith('jianmian.') ? 'jianmian' : 'wechat'
  const isFlagged = isTrueFlag(overrideMap[PEER_BUBBLE_CUSTOMIZED_KEYS[app]])
  // The hint is the background actually in use; without one, the text is judged by its own value.
  const isOnChosenBg = lastPart(key) === 'text' && Boolean(peerBgHint) && !isSameColor(peerBgHint!, usualBg)
  const remaps = warmNight && !isFlagged && !isOnChosenBg
  // When remapping, a value equal to the usual one counts as not chosen: '#fff' as the override is
  // skipped, and a base of '#DDEEFF' then wins.
  const chosen = [overrideValue, baseValue].find((value) => value && !(remaps && isSameColor(value, usual)))
  // Keys outside the night table have no night colour and end at the fallback.
  return chosen || (remaps ? PEER_BUBBLE_WARM_NIGHT[key] : undefined) || fallback
}
