/** How a sheet of paper looks; lengths in px, colours as #rrggbb. */
export interface LetterPaperAppearance {
  version: 1
  texture: 'plain' | 'cotton' | 'linen'
  color: string
  ink: string
  lines: 'none' | 'ruled' | 'grid'
  spacing: number
  weight: number
  lineColor: string
  lineOpacity?: number
  frame: 'none' | 'thin'
  decoration: string
}

export interface LetterEnvelopeAppearance {
  version: 1
  skinKey: string
  /** A skin or a stamp. */
  sealKey: string
  /** Null for the skin's own. */
  color: string | null
}

export const DEFAULT_PAPER_APPEARANCE: LetterPaperAppearance = {
  version: 1,
  texture: 'plain',
  color: '#ffffff',
  ink: '#25283a',
  lines: 'none',
  spacing: 32,
  weight: 1,
  lineColor: '#b6b0a2',
  frame: 'none',
  decoration: 'none',
}

export const DEFAULT_ENVELOPE_APPEARANCE: LetterEnvelopeAppearance = {
  version: 1,
  skinKey: 'normal_cotton',
  sealKey: 'normal_cotton',
  color: null,
}
