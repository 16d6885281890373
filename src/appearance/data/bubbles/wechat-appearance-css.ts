/*
 * Translates stored chat appearance values into CSS custom properties, one group each for fills,
 * shape, avatar and ring. Every group returns only the properties its values call for, and
 * wechatAppearanceCssVars merges them. Sizes are clamped by the number parsers before most of them
 * are written, and colours go through the fill and tint helpers.
 */
import type { AppearanceValues } from '../presentation-record'
import {
  formatFillOpacity,
  parseAvatarSizePx,
  parseBubblePaddingPx,
  parseBubbleRadiusPx,
  parseFillOpacity,
  parseMomentRingSize,
} from './appearance-numbers'
import { momentRingBlur, momentRingRadius, momentRingStroke } from './avatar-shape'
import { bubbleFill, bubbleGradient, hexToRgba, mixWithWhite } from './bubble-colors'
import { bubbleLayoutById } from './bubble-layouts'
import { WECHAT_APPEARANCE_KEYS as K } from './wechat-appearance'

type CssVars = Record<string, string>

/** Custom properties for the page that shows a chat. What isn't set is left to the stylesheets. */
export function wechatAppearanceCssVars(values: AppearanceValues): CssVars {
  // Blank opacity is read as 1, so fills stay opaque, while the opacity property itself is written
  // only when a value is set.
  const opacity = parseFillOpacity(values[K.fillOpacity])
  const names = {
    '--wechat-bubble-mine-text': values[K.mineText],
    '--wechat-bubble-mine-name': values[K.mineName],
    '--wechat-bubble-peer-text': values[K.peerText],
    '--wechat-bubble-peer-name': values[K.peerName],
  }
  return {
    ...fillVars('mine', values[K.mineBg], values[K.mineBgTo], opacity),
    ...fillVars('peer', values[K.peerBg], values[K.peerBgTo], opacity),
    ...Object.fromEntries(Object.entries(names).filter((entry): entry is [string, string] => !!entry[1])),
    ...(values[K.fillOpacity]?.trim() && { '--wechat-bubble-fill-opacity': formatFillOpacity(opacity) }),
    ...shapeVars(values),
    ...avatarVars(values),
    ...ringVars(values),
  }
}

function fillVars(
  side: 'mine' | 'peer',
  color: string | undefined,
  end: string | undefined,
  opacity: number,
): CssVars {
  // An end colour alone sets nothing, because a fill needs its start.
  if (!color) return {}
  const name = `--wechat-bubble-${side}`
  // The bg pair stays as given and the fill pair carries the opacity: '#95EC69' at 0.8 fills with
  // 'rgba(149, 236, 105, 0.8)'. Without an end colour both gradients are plain colours.
  return {
    [`${name}-bg`]: color,
    [`${name}-fill`]: bubbleFill(color, opacity),
    [`${name}-bg-gradient`]: bubbleGradient(color, end || color),
    [`${name}-fill-gradient`]: bubbleGradient(color, end || color, opacity),
  }
}

function shapeVars(values: AppearanceValues): CssVars {
  const vars: CssVars = {}
  if (values[K.layout]) {
    // An id that isn't known resolves to the first layout, so the property always names a real
    // one.
    const { id, tail } = bubbleLayoutById(values[K.layout])
    vars['--wechat-bubble-layout'] = id
    vars['--wechat-bubble-tail-size'] = tail === 'none' ? '0px' : '6px'
    // Layouts with a tail are drawn without a border on either side; the others leave borders to
    // the stylesheet.
    if (tail !== 'none') {
      vars['--wechat-bubble-mine-border'] = 'none'
      vars['--wechat-bubble-peer-border'] = 'none'
    }
    if (id === 'wechat') vars['--wechat-bubble-flatten-radius'] = '2px'
  }
  if (values[K.radius]) vars['--wechat-bubble-radius'] = `${parseBubbleRadiusPx(values[K.radius])}px`
  if (values[K.padding]) {
    const padding = parseBubblePaddingPx(values[K.padding])
    // The sides get 4px more than top and bottom: '10px' gives '10px 14px'.
    vars['--wechat-bubble-padding'] = `${padding}px ${padding + 4}px`
  }
  return vars
}

function avatarVars(values: AppearanceValues): CssVars {
  const [size, radius] = [values[K.avatarSize], values[K.avatarRadius]]
  // The ring's radius follows from the avatar's shape, so without size and radius it is left to
  // the stylesheet.
  if (!size && !radius) return {}
  const ringWidth = parseMomentRingSize(values[K.momentRingSize] || undefined)
  // A '40px' avatar with a '4px' radius and a ring of 2 gives '6px'; with a '30px' radius the ring
  // is a circle.
  return {
    ...(size && { '--wechat-avatar-chat': size }),
    ...(radius && { '--wechat-avatar-chat-radius': radius }),
    '--wechat-moment-ring-radius': momentRingRadius(parseAvatarSizePx(size || 40), radius, ringWidth),
  }
}

/** The ring tells of something new in a character's life. */
function ringVars(values: AppearanceValues): CssVars {
  const vars: CssVars = {}
  const [ring, glow, size] = [values[K.momentRing], values[K.momentGlow], values[K.momentRingSize]]
  // One colour gives three strengths. The start is mixed with white before it gets its alpha,
  // since rgba text can't be mixed any more.
  if (ring) {
    vars['--wechat-moment-ring-edge'] = hexToRgba(ring, 0.45)
    vars['--wechat-moment-ring-start'] = hexToRgba(mixWithWhite(ring, 0.45), 0.32)
    vars['--wechat-moment-ring-core'] = hexToRgba(ring, 0.18)
  }
  if (glow) {
    vars['--wechat-moment-ring-glow'] = hexToRgba(glow, 0.28)
    vars['--wechat-moment-ring-end'] = hexToRgba(glow, 0.22)
  }
  // Only the exact text 'false' hides the ring; any other value sets nothing.
  if (values[K.momentRingVisible] === 'false') vars['--wechat-moment-ring-display'] = 'none'
  // Tests the text and not the number, so '0' still counts as set and writes 0px for all three.
  if (size) {
    // Stroke and blur derive from the clamped width: '2px' gives a stroke of 1px and a blur of
    // 6px.
    const width = parseMomentRingSize(size)
    vars['--wechat-moment-ring-size'] = `${width}px`
    vars['--wechat-moment-ring-stroke'] = `${momentRingStroke(width)}px`
    vars['--wechat-moment-ring-blur'] = `${momentRingBlur(width)}px`
  }
  return vars
}
