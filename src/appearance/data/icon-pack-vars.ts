/**
 * Turns the shape and colours of an icon pack into CSS custom properties and puts them on an
 * element. One table pairs each property with the function that reads its value, and the list of
 * names is taken from that table, so writing, removing and resetting cover the same set. The
 * values are built first and applied in a second step, which lets a preview use them without the
 * page's element.
 */
export interface IconPackParams {
  shape: string
  radius: number
  glyphScale: number
}

/**
 * The three parts become separate properties, so a stylesheet can use the plain colour without the
 * gradient.
 */
export interface IconPackGradient {
  start: string
  end: string
  solid: string
}

export interface IconPackColors {
  chat: IconPackGradient
  warm: IconPackGradient
  cool: IconPackGradient
  ink: string
  label: string
  dockBg: string
  dockBgStart: string
  dockBgEnd: string
  dockSolid: string
  dockBlur: string
  dockShadow: string
  chatInk: string
  heart: string
  lightCatch: number
  sheen: number
  caustic: number
  shadow: string
  blur: string
  sheenRadial: string
  sheenLinear: string
}

export type CssVars = Record<string, string>

/** Properties of former icon packs, which a document may still carry. */
const RETIRED_ICON_PACK_CSS_VARS = [
  '--cw-pack-icon-stroke-scale',
  '--cw-pack-icon-chat-fill',
  '--cw-pack-icon-inner-frame',
  '--cw-pack-icon-inner-frame-color',
  '--cw-pack-icon-rim-top',
  '--cw-pack-icon-rim-bottom',
  '--cw-pack-icon-accent',
  '--cw-pack-icon-accent-start',
  '--cw-pack-icon-accent-end',
  '--cw-pack-icon-accent-ink',
  '--cw-pack-icon-heart-knockout',
  '--cw-pack-dock-border',
]

/**
 * The radius is a fraction and becomes a percentage with at most one decimal: 0.225 gives 22.5%.
 * Rounding also removes floating-point remains, as 0.07 × 100 isn't exactly 7. Two entries ignore
 * their arguments and give a fixed value.
 */
const SOURCES: Record<string, (colors: IconPackColors, params: IconPackParams) => string | number> = {
  '--cw-pack-icon-shape': (_, params) => params.shape,
  '--cw-pack-icon-radius': (_, params) => `${Number((params.radius * 100).toFixed(1))}%`,
  '--cw-pack-icon-glyph-scale': (_, params) => params.glyphScale,
  '--cw-pack-icon-ink': ({ ink }) => ink,
  '--cw-pack-icon-chat-start': ({ chat }) => chat.start,
  '--cw-pack-icon-chat-end': ({ chat }) => chat.end,
  '--cw-pack-icon-chat-solid': ({ chat }) => chat.solid,
  '--cw-pack-icon-chat-ink': ({ chatInk }) => chatInk,
  '--cw-pack-icon-warm-start': ({ warm }) => warm.start,
  '--cw-pack-icon-warm-end': ({ warm }) => warm.end,
  '--cw-pack-icon-warm-solid': ({ warm }) => warm.solid,
  '--cw-pack-icon-cool-start': ({ cool }) => cool.start,
  '--cw-pack-icon-cool-end': ({ cool }) => cool.end,
  '--cw-pack-icon-cool-solid': ({ cool }) => cool.solid,
  '--cw-pack-icon-heart-fill': ({ heart }) => heart,
  '--cw-pack-icon-light-catch': ({ lightCatch }) => lightCatch,
  '--cw-pack-icon-sheen': ({ sheen }) => sheen,
  '--cw-pack-icon-caustic': ({ caustic }) => caustic,
  '--cw-pack-icon-shadow': ({ shadow }) => shadow,
  '--cw-pack-icon-blur': ({ blur }) => blur,
  '--cw-pack-dock-bg': ({ dockBg }) => dockBg,
  '--cw-pack-dock-bar-solid': ({ dockSolid }) => dockSolid,
  '--cw-pack-dock-sheen-radial': ({ sheenRadial }) => sheenRadial,
  '--cw-pack-dock-sheen-linear-start': ({ sheenLinear }) => sheenLinear,
  '--cw-pack-dock-sheen-linear-end': () => 'transparent',
  '--cw-pack-dock-bg-start': ({ dockBgStart }) => dockBgStart,
  '--cw-pack-dock-bg-end': ({ dockBgEnd }) => dockBgEnd,
  '--cw-pack-dock-blur': ({ dockBlur }) => dockBlur,
  '--cw-pack-dock-shadow': ({ dockShadow }) => dockShadow,
  '--cw-pack-label-color': ({ label }) => label,
  '--cw-pack-label-shadow': () => 'none',
}

/**
 * Derived from the table, so a new entry there is also cleared when the next pack is applied.
 */
export const ICON_PACK_CSS_VARS = Object.keys(SOURCES)

export function iconPackCssVars(params: IconPackParams, colors: IconPackColors): CssVars {
  // Numbers become text here, which matters later: a sheen of 0 turns into '0', which is not
  // empty, so `applyIconPackVars` writes it instead of removing the property.
  return Object.fromEntries(
    Object.entries(SOURCES).map(([property, read]) => [property, String(read(colors, params))]),
  )
}

export function applyIconPackVars(element: HTMLElement | null | undefined, vars: CssVars | null): void {
  if (!element) return
  // Walks the known names instead of the given ones. What the previous pack set and this one lacks
  // is removed, and names outside the list are ignored. With null for the values, all of them are
  // removed.
  for (const property of ICON_PACK_CSS_VARS) {
    const value = vars?.[property]
    if (value) element.style.setProperty(property, value)
    else element.style.removeProperty(property)
  }
  // Runs on every call, also when a new pack is set, since the loop above doesn't know these
  // names.
  for (const property of RETIRED_ICON_PACK_CSS_VARS) element.style.removeProperty(property)
}

/** For a preview, which must not inherit the pack of the page around it. */
export function iconPackCssVarsOrReset(vars: CssVars | null): CssVars {
  // Leaving the properties out would let them inherit. 'initial' makes a custom property count as
  // unset, so `var()` uses its fallback. Given values are copied, so a caller may add to the
  // result without changing the pack.
  return vars ? { ...vars } : Object.fromEntries(ICON_PACK_CSS_VARS.map((property) => [property, 'initial']))
}
