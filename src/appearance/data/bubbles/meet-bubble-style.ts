/*
 * Carries the meet bubbles' colours between stored values, an editable draft and CSS custom
 * properties. resolveMeetBubbleValues layers the character's values over the theme's and the usual
 * ones, and hands the other side's colours to the night rule. The draft functions leave the theme
 * out and convert field by field. All of them walk FIELDS, so a new colour needs an entry in the
 * keys and in the default draft.
 */
import type { AppearanceValues } from '../presentation-record'
import type { ResolvedThemeSlots } from '../resolved-slots'
import { bubbleGradient, hexColorOr, isHexColor } from './bubble-colors'
import { isPeerBubbleKey, resolvePeerBubbleColor } from './peer-bubble-color'

/** The colours of the meet app's bubbles. */
export interface MeetBubbleDraft {
  mineBg: string
  mineBgTo: string
  mineText: string
  peerBg: string
  peerBgTo: string
  peerText: string
}

/**
 * The order counts: FIELDS takes it over, and meetBubbleCssVars unpacks the colours by position.
 * The `satisfies` clause makes a forgotten field a type error.
 */
export const MEET_BUBBLE_KEYS = {
  mineBg: 'jianmian.bubble.mine.bg',
  mineBgTo: 'jianmian.bubble.mine.bg.to',
  mineText: 'jianmian.bubble.mine.text',
  peerBg: 'jianmian.bubble.peer.bg',
  peerBgTo: 'jianmian.bubble.peer.bg.to',
  peerText: 'jianmian.bubble.peer.text',
} as const satisfies Record<keyof MeetBubbleDraft, string>

export const MEET_BUBBLE_DEFAULT_DRAFT: MeetBubbleDraft = {
  mineBg: '#8B5CF6',
  mineBgTo: '#8B5CF6',
  mineText: '#FFFFFF',
  peerBg: '#FFFFFF',
  peerBgTo: '#FFFFFF',
  peerText: '#2B2320',
}

const FIELDS = Object.keys(MEET_BUBBLE_KEYS) as (keyof MeetBubbleDraft)[]
const hexOf = (value: unknown): string | undefined => (isHexColor(value) ? value : undefined)

/** The theme's colours under the character's own. */
export function resolveMeetBubbleValues(
  baseSlots: ResolvedThemeSlots,
  values: AppearanceValues = {},
  { renderWarmNightPeer = false }: { renderWarmNightPeer?: boolean } = {},
): AppearanceValues {
  return Object.fromEntries(
    FIELDS.map((field) => {
      const key = MEET_BUBBLE_KEYS[field]
      // Only six-digit hex gets through, so an unusable own colour lets the theme's show instead
      // of hiding it.
      const [own, base, usual] = [hexOf(values[key]), hexOf(baseSlots[key]), MEET_BUBBLE_DEFAULT_DRAFT[field]]
      // The whole of `values` goes along because the mark for chosen colours is stored there,
      // under a key that isn't among FIELDS.
      const color = isPeerBubbleKey(key)
        ? resolvePeerBubbleColor(key, own, base, usual, renderWarmNightPeer, values)
        : (own ?? base ?? usual)
      return [key, color]
    }),
  )
}

export function meetBubbleDraftFromValues(values: AppearanceValues): MeetBubbleDraft {
  // Copied, since the loop writes to it and the defaults are shared.
  const draft = { ...MEET_BUBBLE_DEFAULT_DRAFT }
  for (const field of FIELDS) draft[field] = hexColorOr(values[MEET_BUBBLE_KEYS[field]], draft[field])
  return draft
}

export function meetBubbleValuesFromDraft(draft: MeetBubbleDraft): AppearanceValues {
  return Object.fromEntries(FIELDS.map((field) => [MEET_BUBBLE_KEYS[field], draft[field]]))
}

/** The usual own colour gets no gradient: the stylesheet has its own for it. */
export function meetBubbleCssVars(values: AppearanceValues): Record<string, string> {
  // The names must stand in the order of MEET_BUBBLE_KEYS. Missing colours become '' and set no
  // variable below.
  const [mineBg, mineBgTo, mineText, peerBg, peerBgTo, peerText] = FIELDS.map(
    (field) => values[MEET_BUBBLE_KEYS[field]] ?? '',
  )
  // A missing end counts as the start, so '#8b5cf6' alone is the usual look, while '#8B5CF6' to
  // '#EC4899' is not.
  const isUsual = [mineBg, mineBgTo || mineBg].every(
    (color) => color.toLowerCase() === MEET_BUBBLE_DEFAULT_DRAFT.mineBg.toLowerCase(),
  )
  return {
    ...(mineBg && { '--jianmian-bubble-mine-bg': mineBg }),
    ...(mineBg &&
      !isUsual && { '--jianmian-bubble-mine-bg-gradient': bubbleGradient(mineBg, mineBgTo || mineBg) }),
    ...(mineText && { '--jianmian-bubble-mine-text': mineText }),
    ...(peerBg && {
      '--jianmian-bubble-peer-bg': peerBg,
      '--jianmian-bubble-peer-bg-gradient': bubbleGradient(peerBg, peerBgTo || peerBg),
    }),
    ...(peerText && { '--jianmian-bubble-peer-text': peerText }),
  }
}
