/*
 * Reads the picture behind a widget out of its stored appearance, and works out the appearance
 * after a change. Reading fills every gap with a default, so a widget can draw even from nothing.
 * Changing starts from the new picture if there is one, otherwise from the stored one, and only
 * then lays tone and position over it. The result is for the caller to store, with undefined
 * meaning that no picture is left.
 */
import { isFields } from './home-widget-switches'

export type WidgetTextTone = 'light' | 'dark'

/** The point of a picture, in percent of its width and height, that the widget aligns with its own frame. */
export interface BackgroundFocusPoint {
  x: number
  y: number
}

/** A widget's own picture as it is stored. */
export interface WidgetBackground {
  backgroundImageUrl: string
  backgroundObjectKey: string
  textTone: WidgetTextTone
  backgroundPosition: BackgroundFocusPoint
}

/**
 * What a widget gets to draw with: no picture is null here, and the stored textTone goes by
 * backgroundTextTone.
 */
export interface WidgetBackgroundView {
  backgroundImageUrl: string | null
  backgroundObjectKey: string | null
  backgroundTextTone: WidgetTextTone
  backgroundPosition: BackgroundFocusPoint
}

export function normalizeWidgetFocalPoint(value: unknown): BackgroundFocusPoint {
  const { x, y } = isFields(value) ? value : {}
  return { x: percentOf(x), y: percentOf(y) }
}

/**
 * Gives a whole number from 0 to 100: 33.6 becomes 34, -3.4 becomes 0 and 120 becomes 100.
 * Whatever isn't a finite number, NaN and text included, means the middle, 50; NaN would otherwise
 * slip through min and max.
 */
function percentOf(value: unknown): number {
  const position = typeof value === 'number' && Number.isFinite(value) ? value : 50
  return Math.min(Math.max(Math.round(position), 0), 100)
}

/**
 * Keeps an empty string, unlike the helper of the same name in the widget settings.
 */
const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null)

export function readWidgetBackground(appearance: unknown): WidgetBackgroundView {
  const stored = isFields(appearance) ? appearance : {}
  const url = textOrNull(stored.backgroundImageUrl)
  const tone = stored.textTone
  // A stored tone wins, even without a picture. Failing that, words are dark over a picture and
  // light without one, and a blank address counts as none.
  const isDark = tone === 'dark' || (tone !== 'light' && Boolean(url?.trim()))
  return {
    backgroundImageUrl: url,
    backgroundObjectKey: textOrNull(stored.backgroundObjectKey),
    backgroundTextTone: isDark ? 'dark' : 'light',
    backgroundPosition: normalizeWidgetFocalPoint(stored.backgroundPosition),
  }
}

export interface WidgetBackgroundChange {
  /** Null takes the picture away. */
  backgroundImage?: WidgetBackground | null
  backgroundTextTone?: WidgetTextTone
  backgroundPosition?: BackgroundFocusPoint
}

/** The stored picture after a change; tone and position mean nothing without one. */
export function changedAppearance(appearance: unknown, change: WidgetBackgroundChange): unknown {
  // A picture left undefined keeps the stored one; null, or a picture without an address, removes
  // it.
  const { backgroundImage, backgroundTextTone, backgroundPosition } = change
  let next = appearance
  if (backgroundImage !== undefined)
    next = backgroundImage?.backgroundImageUrl ? storedForm(backgroundImage) : undefined
  // Without a picture the tone and position of the change are ignored.
  if (!isFields(next) || !next.backgroundImageUrl) return next
  return {
    ...next,
    ...(backgroundTextTone && { textTone: backgroundTextTone }),
    ...(backgroundPosition && { backgroundPosition: normalizeWidgetFocalPoint(backgroundPosition) }),
  }
}

/**
 * Takes over just these four fields, so anything else the given object carries isn't stored.
 */
const storedForm = (image: WidgetBackground): WidgetBackground => ({
  backgroundImageUrl: image.backgroundImageUrl,
  backgroundObjectKey: image.backgroundObjectKey,
  textTone: image.textTone,
  backgroundPosition: normalizeWidgetFocalPoint(image.backgroundPosition),
})
