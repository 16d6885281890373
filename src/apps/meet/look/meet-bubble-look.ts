/*
 * Turns appearance values into CSS variables; the usual gradient comes first, so one from the
 * values replaces it.
 */
import { meetBubbleCssVars } from '@/appearance/data/bubbles/meet-bubble-style'
import type { AppearanceValues } from '@/appearance/data/presentation-record'

/** Deep enough for white words. */
const USUAL_OWN_BUBBLE = 'linear-gradient(135deg, #7f5bc9, #6942b4)'

export const meetBubbleStyle = (values: AppearanceValues): Record<string, string> => ({
  '--jianmian-bubble-mine-bg-gradient': USUAL_OWN_BUBBLE,
  ...meetBubbleCssVars(values),
})
