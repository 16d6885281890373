/*
 * Turns the stored look of the friend circle into the colours, radius and button accent that the
 * page uses, and words the errors of loading and saving it. Values pass through
 * `mergeFriendcirclePageDefaults`, which fills the gaps, then through
 * `applyFriendcircleActionAccent`, which settles the buttons, and then become custom properties in
 * `friendcirclePageCssVars`. `normalizeFriendcirclePageValues` serves the stored form instead,
 * where a single accent stands for all the button colours. The functions leave their arguments
 * untouched and return new objects.
 */
import { parseAvatarRadiusPx } from '@/appearance/data/bubbles/appearance-numbers'
import { hexToRgba, isHexColor, normalizeCssColor } from '@/appearance/data/bubbles/bubble-colors'
import type { AppearanceValues } from '@/appearance/data/presentation-record'
import { isDarkColorScheme, type ResolvedThemeSlots } from '@/appearance/data/resolved-slots'

const key = (name: string): string => `friendcircle.page.${name}`

export const AVATAR_RADIUS = key('avatarRadius')
export const ACTION_MENU_BG = key('actionMenuBg')
export const COMPOSE_ICON = key('composeFabIcon')
export const LIKE_ICON = key('actionLikeIcon')
export const COMMENT_ICON = key('actionCommentIcon')
/** Of the buttons that publish; without one they follow the theme. */
export const FRIENDCIRCLE_ACTION_ACCENT_KEY = key('actionAccentBg')

const [COMPOSE_BG, PUBLISH_BG, PUBLISH_FG] = [key('composeFabBg'), key('publishBg'), key('publishFg')]
const [DISABLED_BG, DISABLED_FG] = [key('publishDisabledBg'), key('publishDisabledTextColor')]
/** Older looks have them; they follow from the accent. */
export const FRIENDCIRCLE_DERIVED_ACTION_KEYS: readonly string[] = [
  COMPOSE_BG,
  PUBLISH_BG,
  PUBLISH_FG,
  key('publishTextColor'),
  DISABLED_BG,
  DISABLED_FG,
]

/** By key: the property of the page, and the colour by day and at night. */
const COLORS: readonly [name: string, property: string, day: string, night: string][] = [
  ['authorNameColor', '--fc-author-name-color', '#576b95', '#99aed0'],
  ['postBodyColor', '--fc-post-body-color', '#1c1c1e', '#f0ede6'],
  ['commentBodyColor', '--fc-comment-body-color', '#1f2937', '#d4cfc6'],
  ['metaColor', '--fc-meta-color', '#b2b2b2', '#8e8a82'],
  ['commentsBg', '--fc-comments-bg', '#f3f4f6', 'rgba(44, 42, 40, 0.92)'],
  ['likesIconColor', '--fc-likes-icon-color', '#7b8794', '#a8a49c'],
  ['actionMenuBg', '--fc-action-menu-bg', 'rgba(54,54,54,0.94)', 'rgba(36, 34, 32, 0.96)'],
]

/**
 * The argument is a column of `COLORS`: 2 is the day colour and 3 the night colour. A new row
 * there therefore gets both defaults and its CSS property without further code.
 */
const defaults = (at: 2 | 3): AppearanceValues => ({
  [AVATAR_RADIUS]: '6px',
  ...Object.fromEntries(COLORS.map((color) => [key(color[0]), color[at]])),
})
export const FRIENDCIRCLE_PAGE_LIGHT_DEFAULTS = defaults(2)
export const FRIENDCIRCLE_PAGE_DARK_DEFAULTS = defaults(3)

interface ActionPalette {
  bg: string
  fg: string
  disabledBg: string
  disabledFg: string
}

const COCOA = '#3C2A24'
const DARK_PALETTE: ActionPalette = {
  bg: '#f2f0eb',
  fg: COCOA,
  disabledBg: '#3a3836',
  disabledFg: '#8e8a82',
}
/**
 * Used when the theme's primary colour is not a hex colour: "pink" without one gives #F3A7B8, with
 * #FF0088 it gives #FF0088. A style found in neither table falls back to cocoa.
 */
const STYLE_ACCENTS: Record<string, string> = { pink: '#F3A7B8', violet: '#8B5CF6' }
/** These styles have an accent of their own, whatever the theme's colours. */
const FIXED_ACCENTS: Record<string, string> = { '': COCOA, cheese: COCOA, letter: COCOA, ins: '#000000' }

/**
 * The button colours that the theme asks for, without regard to day or night. A style with a fixed
 * accent ignores both theme slots and gets white text, so "ins" is white on #000000 even if the
 * primary is #FF0088. The disabled pair is the same for every style.
 */
export function friendcircleThemeActionPalette(slots: ResolvedThemeSlots): ActionPalette {
  const style = (slots['system.visual.style'] ?? '').trim().toLowerCase()
  const themed = (slot: string, otherwise: string) => (isHexColor(slots[slot]) ? slots[slot] : otherwise)
  const fixed = FIXED_ACCENTS[style]
  return {
    bg: fixed ?? themed('system.color.primary', STYLE_ACCENTS[style] ?? COCOA),
    fg: fixed ? '#FFFFFF' : themed('system.color.onPrimary', '#FFFFFF'),
    disabledBg: '#E5E5EA',
    disabledFg: '#FFFFFF',
  }
}

export const hasCustomActionAccent = (values: AppearanceValues): boolean =>
  isHexColor(values[FRIENDCIRCLE_ACTION_ACCENT_KEY])

/**
 * The order is the precedence: the present key first, then the two older backgrounds, publish
 * before compose. A value that is no hex colour is passed over rather than ending the search.
 */
const storedAccent = (values: AppearanceValues): string | undefined =>
  [FRIENDCIRCLE_ACTION_ACCENT_KEY, PUBLISH_BG, COMPOSE_BG].map((each) => values[each]).find(isHexColor)

/** As it is stored: one accent, from which the rest follows. */
export function normalizeFriendcirclePageValues(values: AppearanceValues): AppearanceValues {
  // Must be read before the old keys are dropped, since the accent may be stored under one of
  // them: `publishBg` #00AA00 comes out as `actionAccentBg` #00AA00. Without a valid accent none
  // of these keys remains, and the theme decides. Unrelated keys pass through unchanged.
  const accent = storedAccent(values)
  const dropped = [...FRIENDCIRCLE_DERIVED_ACTION_KEYS, FRIENDCIRCLE_ACTION_ACCENT_KEY]
  return {
    ...Object.fromEntries(Object.entries(values).filter(([each]) => !dropped.includes(each))),
    ...(accent && { [FRIENDCIRCLE_ACTION_ACCENT_KEY]: accent }),
  }
}

/** At night the usual colours of the day turn into those of the night; chosen ones stay. */
export function mergeFriendcirclePageDefaults(values: AppearanceValues, isDark: boolean): AppearanceValues {
  // Both sides are normalized so that another spelling of the same colour, such as #B2B2B2 for
  // #b2b2b2, still counts as the default.
  const isUsual = (name: string, value: string) =>
    normalizeCssColor(value) === normalizeCssColor(FRIENDCIRCLE_PAGE_LIGHT_DEFAULTS[name])
  // Blank values are left out, otherwise they would cover the default when spread over it. At
  // night the day's defaults are left out too, so a stored #b2b2b2 for `metaColor` becomes
  // #8e8a82.
  const chosen = Object.entries(values)
    .map(([name, value]) => [name, String(value).trim()] as const)
    .filter(([name, value]) => value && !(isDark && isUsual(name, value)))
  return {
    ...(isDark ? FRIENDCIRCLE_PAGE_DARK_DEFAULTS : FRIENDCIRCLE_PAGE_LIGHT_DEFAULTS),
    ...Object.fromEntries(chosen),
  }
}

/**
 * Expects values already merged with the defaults. The result carries the same background under
 * the accent key and both older background keys, so whoever reads any of the three gets one
 * colour.
 */
export function applyFriendcircleActionAccent(
  merged: AppearanceValues,
  slots: ResolvedThemeSlots,
  isDark: boolean,
): AppearanceValues {
  const theme = friendcircleThemeActionPalette(slots)
  const accent = storedAccent(merged)
  // The theme's own accent belongs here as well: a stored copy of it is no personal choice and has
  // to yield at night like the fixed ones.
  const builtIn = [...Object.values(FIXED_ACCENTS), ...Object.values(STYLE_ACCENTS), theme.bg]
  const isBuiltIn = builtIn.some((each) => each.toLowerCase() === accent?.toLowerCase())
  // Night colours apply when no accent is stored or it is a built-in one. A stored #12AB34 makes
  // this false even in the dark, and then text and disabled colours come from the theme palette
  // too, so that they suit the chosen background.
  const isNight = isDark && (!accent || isBuiltIn)
  const palette = isNight ? DARK_PALETTE : theme
  const bg = (!isNight && accent) || palette.bg
  // Text and disabled colours that an older look still carries win over the palette. `||` rather
  // than `??` lets an empty string fall through to the palette.
  return {
    ...merged,
    [FRIENDCIRCLE_ACTION_ACCENT_KEY]: bg,
    [COMPOSE_BG]: bg,
    [PUBLISH_BG]: bg,
    [PUBLISH_FG]: merged[PUBLISH_FG]?.trim() || palette.fg,
    [DISABLED_BG]: merged[DISABLED_BG] || palette.disabledBg,
    [DISABLED_FG]: merged[DISABLED_FG] || palette.disabledFg,
  }
}

export function effectiveFriendcirclePageValues(
  values: AppearanceValues,
  slots: ResolvedThemeSlots,
  isDark = isDarkColorScheme(),
): AppearanceValues {
  return applyFriendcircleActionAccent(mergeFriendcirclePageDefaults(values, isDark), slots, isDark)
}

/** Custom properties for a page, from the values in effect. */
export function friendcirclePageCssVars(effective: AppearanceValues): Record<string, string> {
  // The fallbacks matter for values that have not passed through `applyFriendcircleActionAccent`;
  // after it the accent and its text colour are set.
  const accent = effective[FRIENDCIRCLE_ACTION_ACCENT_KEY] ?? COCOA
  const fg = effective[PUBLISH_FG] ?? ''
  return {
    '--fc-avatar-radius': `${parseAvatarRadiusPx(effective[AVATAR_RADIUS], 6)}px`,
    ...Object.fromEntries(COLORS.map(([name, property]) => [property, effective[key(name)] ?? ''])),
    '--fc-action-bg': accent,
    '--fc-action-fg': fg,
    '--fc-action-bg-disabled': effective[DISABLED_BG] ?? '',
    '--fc-action-fg-disabled': effective[DISABLED_FG] ?? '',
    '--fc-compose-fab-bg': accent,
    '--fc-compose-fab-fg': fg,
    '--fc-compose-fab-shadow': `0 14px 34px ${hexToRgba(accent, 0.36)}`,
  }
}

/**
 * The first match wins, so the order counts: "failed: 503" has to meet the row for an unavailable
 * service before the last row, whose 5xx pattern would match it too. The patterns are in lower
 * case because the message is lowered before the test.
 */
const ERROR_TEXTS: readonly [RegExp, load: string, save: string][] = [
  [
    /character_not_found_or_forbidden|character_id_required|acting_required/,
    '当前角色不可用，请重新选择面具后再试',
    '当前角色不可用，请重新选择面具后再试',
  ],
  [
    /session_invalid|unauthorized|failed:\s*401\b/,
    '登录状态已失效，请重新登录',
    '登录状态已失效，请重新登录',
  ],
  [
    /database_unavailable|service_unavailable|failed:\s*503\b/,
    '服务暂时不可用，请稍后再试',
    '服务暂时不可用，朋友圈美化保存失败，请稍后再试',
  ],
  [
    /timeout|timed out|ws_not_connected|network|failed to fetch|网络错误|时间过长|failed:\s*5\d\d\b/,
    '网络异常，朋友圈样式加载失败，请稍后再试',
    '网络异常，朋友圈美化保存失败，请稍后再试',
  ],
]

/**
 * For "request failed: 503" the third row matches, and `kind` picks between its two texts. A
 * message that fits no row, such as "?", gets the general text for loading or saving. Something
 * thrown that is no `Error` is turned into a string first.
 */
export function friendcircleAppearanceErrorText(error: unknown, kind: 'load' | 'save' = 'load'): string {
  const message = (error instanceof Error ? error.message : String(error)).toLowerCase()
  const texts = ERROR_TEXTS.find(([pattern]) => pattern.test(message))
  const [, load, save] = texts ?? [null, '朋友圈样式加载失败，请稍后再试', '朋友圈美化保存失败，请稍后再试']
  return kind === 'load' ? load : save
}
