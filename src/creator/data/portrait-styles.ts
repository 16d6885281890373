export const PORTRAIT_STYLE_KEY = 'portrait_style'

export interface PortraitStyle {
  key: string
  label: string
  /** What is laid over the preview, as a CSS filter. */
  filter: string
  icon: string
}

/** The first one is meant where a profile names none. */
export const PORTRAIT_STYLES: readonly [PortraitStyle, ...PortraitStyle[]] = [
  { key: 'real', label: '写实', icon: 'ph-camera', filter: 'none' },
  {
    key: 'film',
    label: '胶片',
    icon: 'ph-film-strip',
    filter: 'sepia(0.32) contrast(1.06) brightness(0.96)',
  },
  { key: 'manhwa', label: '韩漫', icon: 'ph-paint-brush-broad', filter: 'contrast(1.12) brightness(1.08)' },
  {
    key: 'illust',
    label: '插画',
    icon: 'ph-palette',
    filter: 'contrast(0.88) brightness(1.1) hue-rotate(-8deg)',
  },
  { key: 'soft', label: '柔光', icon: 'ph-sun-horizon', filter: 'brightness(1.14) contrast(0.86)' },
  { key: 'mono', label: '黑白', icon: 'ph-circle-half', filter: 'grayscale(1) contrast(1.12)' },
]
