/**
 * Holds the pixel sizes of each text role at seven steps and writes them to an element as CSS
 * properties. The order of the steps ties it together: a step's place in this list is also its
 * column in the size rows and its numeric position. Values from outside are normalized first, and
 * null means that no step was named, which is not the same as 'standard'.
 */
export const FONT_SIZE_STEPS = [
  'xsmall',
  'small',
  'medium',
  'standard',
  'large',
  'xlarge',
  'xxlarge',
] as const
export type FontSizeStep = (typeof FONT_SIZE_STEPS)[number]

/** Pixel sizes by text role, one for each step. */
const SIZES = {
  body: [12, 13, 14, 15, 17, 19, 21],
  sm: [10, 11, 12, 13, 15, 16, 17],
  wechatBubble: [12, 13, 14, 15, 17, 19, 21],
  wechatSecondary: [10, 11, 12, 13, 15, 16, 17],
  wechatMeta: [10, 11, 11, 12, 13, 14, 15],
  fcAuthor: [12, 13, 14, 15, 17, 18, 20],
  fcBody: [13, 14, 15, 16, 18, 19, 21],
  fcMeta: [10, 11, 12, 13, 14, 15, 16],
  fcCompose: [14, 15, 16, 17, 18, 19, 21],
  fcCover: [15, 16, 17, 18, 20, 21, 23],
  jmSecondary: [10, 11, 12, 13, 15, 16, 17],
  jmMeta: [10, 11, 11, 12, 13, 14, 15],
  tvXs: [10, 10, 10, 11, 12, 13, 14],
  tvS: [10, 10, 11, 12, 13, 14, 15],
  tvM: [10, 11, 12, 13, 14, 15, 16],
  tvL: [12, 13, 14, 15, 16, 17, 18],
  tvXl: [14, 15, 16, 17, 18, 19, 20],
  tvXxl: [17, 18, 19, 20, 21, 22, 23],
} as const

type FontSizeRole = keyof typeof SIZES
export type FontSizeSet = Record<FontSizeRole, string>

/**
 * Turns rows by role into sets by step: 'standard' has index 3, so its body size is the fourth
 * number, 15px. Every row therefore needs as many numbers as there are steps.
 */
export const FONT_SIZE_TABLE = Object.fromEntries(
  FONT_SIZE_STEPS.map((step, index) => [
    step,
    Object.fromEntries(Object.entries(SIZES).map(([role, sizes]) => [role, `${sizes[index]}px`])),
  ]),
) as Record<FontSizeStep, FontSizeSet>

/**
 * Several properties may share a role, as the list title, bubble and input do. This list drives
 * both writing and removing, so a property added here gets both.
 */
const FONT_SIZE_CSS_VARS: Record<string, FontSizeRole> = {
  '--cw-font-size-body': 'body',
  '--cw-font-size-sm': 'sm',
  '--cw-font-size-meta': 'wechatMeta',
  '--wechat-font-size-list-title': 'wechatBubble',
  '--wechat-font-size-bubble': 'wechatBubble',
  '--wechat-font-size-input': 'wechatBubble',
  '--wechat-font-size-secondary': 'wechatSecondary',
  '--fc-font-size-author': 'fcAuthor',
  '--fc-font-size-body': 'fcBody',
  '--fc-font-size-meta': 'fcMeta',
  '--fc-font-size-compose': 'fcCompose',
  '--fc-font-size-cover': 'fcCover',
  '--jianmian-font-size-secondary': 'jmSecondary',
  '--tv-fs-xs': 'tvXs',
  '--tv-fs-s': 'tvS',
  '--tv-fs-m': 'tvM',
  '--tv-fs-l': 'tvL',
  '--tv-fs-xl': 'tvXl',
  '--tv-fs-xxl': 'tvXxl',
}

export function normalizeFontSizeStep(value: unknown): FontSizeStep | null {
  const name = typeof value === 'string' ? value.trim() : ''
  // Case counts: ' large ' is accepted after trimming, 'Large' gives null.
  return FONT_SIZE_STEPS.find((step) => step === name) ?? null
}

export function fontSizeStepIndex(step: unknown): number {
  // An unknown step gets the position of 'standard', 3, so the result is never -1.
  return FONT_SIZE_STEPS.indexOf(normalizeFontSizeStep(step) ?? 'standard')
}

export function fontSizeStepAt(position: unknown): FontSizeStep {
  // Text that is no number becomes 0 and so 'xsmall'. 3.6 rounds to 4, 'large', and 9 is held at
  // the last step.
  const index = Math.round(Number(position)) || 0
  return FONT_SIZE_STEPS[Math.min(Math.max(index, 0), FONT_SIZE_STEPS.length - 1)] ?? 'standard'
}

/** Writes the sizes of a step, or leaves them to the stylesheets when the value names none. */
export function applyFontSizeCssVars(element: HTMLElement, value: unknown): void {
  const step = normalizeFontSizeStep(value)
  // Goes through every property on each call, so nothing of an earlier step stays behind.
  for (const [property, role] of Object.entries(FONT_SIZE_CSS_VARS)) {
    if (step) element.style.setProperty(property, FONT_SIZE_TABLE[step][role])
    else element.style.removeProperty(property)
  }
}
