/*
 * Puts a theme's resolved slots on the document's root element as CSS properties and data
 * attributes. Plain colours go through a fixed table, while font size, font family and visual
 * style each have a step of their own. The colour scheme is read from the root during the call, so
 * it must be set beforehand and the slots applied again after it changes. Whatever the new theme
 * lacks is removed, so nothing of the previous one remains.
 */
import { applyFontSizeCssVars } from './font-sizes'
import { fontStackFor } from './font-catalog'
import { applyIconPackVars } from './icon-pack-vars'
import { letterIconPackCssVars } from './letter-icon-pack'
import { isUiFontReady } from './ui-fonts'
import { iconPackStyleFamily } from './visual-style'

/** A theme's values as the server resolved them, by slot. */
export type ResolvedThemeSlots = Readonly<Record<string, string>>

/**
 * Slots outside this table have no effect in the loop that reads it; font and style slots are
 * picked out by name later.
 */
export const THEME_TOKEN_CSS_VARS: Readonly<Record<string, string>> = {
  'system.color.primary': '--app-primary',
  'system.color.bg': '--cw-ambient-bg',
  'system.color.surface': '--cw-surface-bg',
  'system.color.text': '--cw-color-text',
  'system.color.text.secondary': '--cw-color-text-secondary',
  'system.color.border': '--cw-color-border',
  'system.color.notification': '--cw-color-notification',
  'system.color.onPrimary': '--cw-color-on-primary',
  'wechat.bubble.mine.bg': '--wechat-bubble-mine-bg',
  'wechat.bubble.mine.text': '--wechat-bubble-mine-text',
  'wechat.bubble.peer.bg': '--wechat-bubble-peer-bg',
  'wechat.bubble.peer.text': '--wechat-bubble-peer-text',
  'tuijian.color.accent': '--tj-accent',
}

/** Chosen for daylight: at night the stylesheets' own dark palette shows instead. */
const SCHEME_LOCKED_COLOR_SLOTS = new Set([
  'system.color.bg',
  'system.color.surface',
  'system.color.text',
  'system.color.text.secondary',
  'system.color.border',
])

/**
 * The typeof check lets this run where there is no document, since naming an undeclared global
 * would throw.
 */
const currentDocument = () => (typeof document === 'undefined' ? undefined : document)

export function isDarkColorScheme(of = currentDocument()): boolean {
  return of?.documentElement.getAttribute('data-color-scheme') === 'dark'
}

/** Gives the whole document a theme's look in the colour scheme that it has now. */
export function applyResolvedSlotsToDom(slots: ResolvedThemeSlots, to = currentDocument()): void {
  if (!to) return
  const root = to.documentElement
  const isDark = isDarkColorScheme(to)
  // Goes through the table and not through the slots, so that a colour the new theme doesn't name
  // is cleared too.
  for (const [slot, property] of Object.entries(THEME_TOKEN_CSS_VARS)) {
    // An empty value leads to removal. An inline property on the root would win over the
    // stylesheets' dark palette, so it can't just be left there.
    const value = isDark && SCHEME_LOCKED_COLOR_SLOTS.has(slot) ? '' : slots[slot]
    if (value) root.style.setProperty(property, value)
    else root.style.removeProperty(property)
  }
  root.style.removeProperty('--cw-color-bg')
  root.style.removeProperty('--cw-color-surface')
  applyFontSizeCssVars(root, slots['system.font.size.body'])
  const font = slots['system.font.family']
  // A font that isn't ready gives way to the default stack, and it takes another call once it is
  // ready to show it.
  root.style.setProperty('--cw-font-family', fontStackFor(isUiFontReady(font) ? font : 'default'))
  applyVisualStyle(root, slots, isDark ? 'dark' : 'light')
}

function applyVisualStyle(root: HTMLElement, slots: ResolvedThemeSlots, scheme: string): void {
  const style = slots['system.visual.style']
  if (style) root.setAttribute('data-theme-style', style)
  else root.removeAttribute('data-theme-style')
  // Set without regard to the primary colour, so the family can be 'letter' while no pack
  // properties are made.
  root.setAttribute('data-cw-icon-family', iconPackStyleFamily(style))
  const [primary, text] = [slots['system.color.primary'], slots['system.color.text']]
  // The null of a style without a pack is passed on as well, since the properties of an earlier
  // pack have to go.
  applyIconPackVars(root, letterIconPackCssVars({ style, scheme, primary, text }))
}
