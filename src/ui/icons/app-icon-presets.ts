/*
 * Keeps the looks of the apps in one table and derives the lookups by app id from it, so that an
 * app's font glyph, background and pack glyph can't drift apart. The two records are built once,
 * when the module loads. A new app needs just one row, and its columns must keep their order
 * because the lookups read them by position.
 */
import type { PackGlyphName } from './pack-glyphs'

export interface AppIconPreset {
  iconClass: string
  /**
   * A reference to a CSS variable, not a colour, so the stylesheet in force decides what it shows.
   */
  iconBg: string
}

export type PackTone = 'chat' | 'warm' | 'cool'

/** Every app of the phone: its glyph in the icon font, its colour, and its glyph in the letter pack. */
const APPS: [appId: string, glyph: string, color: string, packGlyph: PackGlyphName, tone: PackTone][] = [
  ['rerazozivuriv', 'ph-chat-teardrop-dots', 'wechat', 'chat', 'chat'],
  ['vidavodidoraredezid', 'ph-aperture', 'friendcircle', 'aperture', 'cool'],
  ['jianmian', 'ph-hand-heart', 'jianmian', 'meet', 'warm'],
  ['veridezi', 'ph-bird', 'x', 'bird', 'cool'],
  ['dovuvarozire', 'ph-book-open-text', 'story', 'book', 'cool'],
  ['theme_center', 'ph-palette', 'theme', 'palette', 'warm'],
  ['char_manager', 'ph-address-book', 'character', 'contacts', 'cool'],
  ['mask_manager', 'ph-mask-happy', 'mask', 'mask', 'cool'],
  ['zizeruzerozora', 'ph-binoculars', 'chagang', 'binoculars', 'cool'],
  ['settings', 'ph-gear-six', 'settings', 'gear', 'cool'],
  ['notification_center', 'ph-bell-ringing', 'notification', 'bell', 'warm'],
  ['corvanepet', 'ph-cat', 'pet', 'cat', 'warm'],
  ['ziverorozuz', 'ph-check-square', 'todo', 'todo', 'cool'],
  ['corvaneletter', 'ph-envelope-simple', 'letter', 'letter', 'warm'],
  ['radezazeravavu', 'ph-notebook', 'collect', 'collect', 'warm'],
  ['tarvo', 'ph-shopping-bag', 'tarvo', 'bag', 'warm'],
  ['tuijian', 'ph-user-circle-plus', 'tuijian', 'friend', 'cool'],
  ['character_moment', 'ph-clock-counter-clockwise', 'moment', 'moment', 'warm'],
  ['zovadudureveviv', 'ph-robot', 'deepseek', 'robot', 'cool'],
]

/**
 * The row of 'settings' becomes the class 'ph-bold ph-gear-six' and the background
 * 'var(--cw-app-icon-settings-bg)'.
 */
export const APP_ICON_PRESETS: Readonly<Record<string, AppIconPreset>> = Object.fromEntries(
  APPS.map(([appId, glyph, color]) => [
    appId,
    { iconClass: `ph-bold ${glyph}`, iconBg: `var(--cw-app-icon-${color}-bg)` },
  ]),
)

export const APP_PACK_GLYPHS: Readonly<Record<string, PackGlyphName>> = Object.fromEntries(
  APPS.map(([appId, , , packGlyph]) => [appId, packGlyph]),
)

/**
 * Index 4 is the tone column: 'jianmian' gives 'warm'. A missing id, or one without a row, gives
 * 'cool'.
 */
export function appPackTone(appId: string | null | undefined): PackTone {
  return APPS.find(([id]) => id === appId)?.[4] ?? 'cool'
}
