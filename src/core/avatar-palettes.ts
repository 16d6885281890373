/**
 * Builds the colours for avatars without a picture as ready CSS strings. Small builders take a few
 * hex colours and fill a whole tone for one treatment, and the table at the end calls them for
 * each style. A palette is made at its first call and then kept, so callers share the same objects
 * and must not alter them. The cheese and letter styles use the same rows and differ only in the
 * plate.
 */
export type AvatarPaletteStyle = 'cheese' | 'letter' | 'ins' | 'pink' | 'violet'

/** How an avatar without a picture is painted, by day and by night. */
export interface AvatarPaletteTone {
  treatment: 'glow' | 'solid' | 'ring' | 'dark' | 'ins'
  plate: string
  ink: string
  plateNight: string
  inkNight: string
  glow: string
  glowNight: string
  shadow: string
  shadowNight: string
  /**
   * Set only on the first ins tone; the ring treatment draws its line through shadow instead, so a
   * reader has to cope with both being absent.
   */
  ring?: string
  ringNight?: string
  /** Behind large surfaces. */
  wash: string
  /** On the dark call screen. */
  callFace: string
  callInk: string
  /** The one colour that stands for the tone. */
  tint: string
}

/**
 * Needs the six-digit form with its leading sign: '#FEE500' at 0.2 gives 'rgba(254, 229, 0, 0.2)'.
 * A three-digit colour would put NaN into the result.
 */
export function rgba(hex: string, opacity: number): string {
  const channels = [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16))
  return `rgba(${[...channels, opacity].join(', ')})`
}

/**
 * The centre lies on the middle of the top edge, so the first stop shows there and the later ones
 * spread downwards.
 */
const fromTop = (stops: string) => `radial-gradient(circle at 50% 0%, ${stops})`
const dayGlow = (c: string) => fromTop(`${rgba(c, 0.95)} 0, ${rgba(c, 0.38)} 58%, ${rgba(c, 0.1)} 100%`)
const nightGlow = (c: string, peak: number, mid: number) =>
  fromTop(`${rgba(c, peak)} 0, ${rgba(c, mid)} 58%, transparent 100%`)
const softNightGlow = (c: string) => fromTop(`${rgba(c, 0.42)} 0, ${rgba(c, 0.12)} 55%, transparent 100%`)
const darkGlow = (c: string) => fromTop(`${rgba(c, 0.22)} 0, transparent 70%`)

/**
 * The gradient has to come before the plain colour: CSS paints the first background layer on top
 * and accepts a colour only in the last.
 */
const onLargeSurfaces = (c: string) => ({
  wash: `radial-gradient(circle at 50% 30%, ${rgba(c, 0.2)} 0, transparent 70%), #121212`,
  callFace: `${fromTop(`${rgba(c, 0.55)} 0, ${rgba(c, 0.16)} 60%, transparent 100%`)}, #2E2C2A`,
  callInk: '#F6F2EC',
})

const THIN = {
  shadow: 'inset 0 0 0 0.5px rgba(25,25,25,.06)',
  shadowNight: 'inset 0 0 0 0.5px rgba(255,255,255,.08)',
}
const RAISED_SHADOW = 'inset 0 1px 0 rgba(255,255,255,.55), inset 0 0 0 0.5px rgba(0,0,0,.08)'
const PRISM =
  'linear-gradient(125deg, rgba(255,255,255,0) 30%, rgba(170,190,255,.55) 44%, rgba(255,190,230,.45) 52%, rgba(190,255,236,.40) 60%, rgba(255,255,255,0) 72%)'

/**
 * Values are told apart by position alone. Swapping two neighbouring colours still compiles, so
 * keep the order of these labels when adding a row.
 */
type GlowRow = [
  day: string,
  ink: string,
  plateNight: string,
  light: string,
  peak: number,
  mid: number,
  inkNight: string,
]

/**
 * Takes what all rows of a palette share and returns the function for map. The accent colours the
 * large surfaces, so these look alike in all six tones, while the tint comes from each row's own
 * light.
 */
const glowFromRow =
  (plate: string, accent: string) =>
  ([day, ink, plateNight, light, peak, mid, inkNight]: GlowRow): AvatarPaletteTone => ({
    treatment: 'glow',
    plate,
    ink,
    plateNight,
    inkNight,
    glow: dayGlow(day),
    glowNight: nightGlow(light, peak, mid),
    ...THIN,
    ...onLargeSurfaces(accent),
    tint: light,
  })

/**
 * Unlike the rows, one colour here serves the day glow, the night glow, the large surfaces and the
 * tint.
 */
const glowOf = (c: string, plate: string, plateNight: string, ink: string): AvatarPaletteTone => ({
  treatment: 'glow',
  plate,
  ink,
  plateNight,
  inkNight: '#F6F2EC',
  glow: dayGlow(c),
  glowNight: softNightGlow(c),
  ...THIN,
  ...onLargeSurfaces(c),
  tint: c,
})

/**
 * The ring is an inset shadow in the ink colour, so it takes no layout space and follows the ink
 * by day and by night.
 */
const ringOf = (ink: string, inkNight: string, plate: string, plateNight: string): AvatarPaletteTone => ({
  treatment: 'ring',
  plate,
  ink,
  plateNight,
  inkNight,
  glow: 'none',
  glowNight: 'none',
  shadow: `inset 0 0 0 2.5px ${ink}`,
  shadowNight: `inset 0 0 0 2.5px ${inkNight}`,
  ...onLargeSurfaces(ink),
  tint: ink,
})

/**
 * Ink and glow stay the same at night; only the plate changes and the outline goes from 0.25 to
 * 0.38 opacity.
 */
const darkOf = (plate: string, plateNight: string, ink: string): AvatarPaletteTone => ({
  treatment: 'dark',
  plate,
  ink,
  plateNight,
  inkNight: ink,
  glow: darkGlow(ink),
  glowNight: darkGlow(ink),
  shadow: `inset 0 0 0 1px ${rgba(ink, 0.25)}`,
  shadowNight: `inset 0 0 0 1px ${rgba(ink, 0.38)}`,
  ...onLargeSurfaces(ink),
  tint: ink,
})

/**
 * The tint falls back to the accent, which works because accent stands earlier in the parameter
 * list. The dark red tone gets no glow and its own accent as tint, while the last violet tone
 * passes PRISM and a darker grey.
 */
const solidOf = (
  plate: string,
  plateNight: string,
  ink: string,
  accent: string,
  { glow = 'none', tint = accent } = {},
): AvatarPaletteTone => ({
  treatment: 'solid',
  plate,
  ink,
  plateNight,
  inkNight: ink,
  glow,
  glowNight: glow,
  shadow: RAISED_SHADOW,
  shadowNight: RAISED_SHADOW,
  ...onLargeSurfaces(accent),
  tint,
})

/**
 * White would not tell a tone apart, so the tint is the plate when the ink is white: plate
 * '#262626' with white ink gives '#262626'. The comparison is by text, so white must be written
 * exactly as '#FFFFFF'.
 */
const monochrome = (plate: string, ink: string, plateNight: string, inkNight: string): AvatarPaletteTone => ({
  treatment: 'ins',
  plate,
  ink,
  plateNight,
  inkNight,
  glow: 'none',
  glowNight: 'none',
  shadow: 'none',
  shadowNight: 'none',
  wash: 'radial-gradient(circle at 50% 30%, rgba(255, 255, 255, 0.06) 0, transparent 70%), #121212',
  callFace: '#2A2A2A',
  callInk: '#FFFFFF',
  tint: ink === '#FFFFFF' ? plate : ink,
})

/**
 * The order of the rows is the order of the tones, so moving a row changes which tone an index
 * yields.
 */
const WARM: GlowRow[] = [
  ['#FFFCE8', '#3C2A24', '#34302A', '#FFE4AA', 0.62, 0.16, '#F6F2EC'],
  ['#FFF4C8', '#3C2A24', '#3A3218', '#FFC440', 0.7, 0.18, '#F6F2EC'],
  ['#F8E7B0', '#3C2A24', '#3A2C16', '#D6A040', 0.68, 0.18, '#F6F2EC'],
  ['#F3E6D0', '#3C2A24', '#3A3026', '#C4966E', 0.62, 0.16, '#F6F2EC'],
  ['#F2E3E6', '#6D4049', '#372A2C', '#D28294', 0.62, 0.16, '#EBD6DA'],
  ['#E2E7EE', '#3E4F65', '#27303A', '#8CAAD2', 0.62, 0.16, '#D7E0EC'],
]
const PINK: GlowRow[] = [
  ['#FFFFFF', '#3A242B', '#322A2C', '#FFDCE6', 0.52, 0.14, '#F8EEF2'],
  ['#FCE7EF', '#3A242B', '#3A2A30', '#FCB4C8', 0.58, 0.16, '#F8EEF2'],
  ['#FAD7E1', '#3A242B', '#402430', '#F496B0', 0.62, 0.16, '#F8EEF2'],
  ['#E7D5DA', '#3A242B', '#32282C', '#C4A0AA', 0.55, 0.14, '#F8EEF2'],
  ['#F6C5D2', '#3A242B', '#3E2230', '#E67896', 0.64, 0.16, '#F8EEF2'],
  ['#F3C3CF', '#3A242B', '#421E2C', '#D66488', 0.66, 0.18, '#F8EEF2'],
]

/**
 * Calls make on first use and returns the same value afterwards. A result of null or undefined
 * would not count as made and would be built again.
 */
function once<T>(make: () => T): () => T {
  let made: T | undefined
  return () => (made ??= make())
}

/** Six tones for each look of a theme, drawn when first asked for; a seed always picks the same one. */
export const AVATAR_FALLBACK_PALETTES: Readonly<
  Record<AvatarPaletteStyle, () => readonly AvatarPaletteTone[]>
> = {
  cheese: once(() => WARM.map(glowFromRow('#FFFFFF', '#FEE500'))),
  letter: once(() => WARM.map(glowFromRow('#FFFCF3', '#FEE500'))),
  pink: once(() => PINK.map(glowFromRow('#FFF7FA', '#F3A7B8'))),
  violet: once(() => [
    glowOf('#A898EE', '#FBFAFE', '#23233F', '#26243A'),
    ringOf('#3C8BC2', '#5FA0CD', '#FBFAFE', '#23233F'),
    glowOf('#EE7590', '#FBFAFE', '#23233F', '#26243A'),
    darkOf('#1E2846', '#2C3551', '#F5A04A'),
    solidOf('#8E1A22', '#7D171E', '#FFFFFF', '#8E1A22'),
    solidOf('#E4E1EE', '#A9A6B0', '#26243A', '#E4E1EE', { glow: PRISM, tint: '#A9A6B0' }),
  ]),
  ins: once(() => [
    {
      ...monochrome('#FFFFFF', '#000000', '#000000', '#FFFFFF'),
      ring: 'inset 0 0 0 2px #000000',
      ringNight: 'inset 0 0 0 2px #FFFFFF',
    },
    monochrome('#FAFAFA', '#262626', '#1A1A1A', '#FFFFFF'),
    monochrome('#EFEFEF', '#262626', '#262626', '#FFFFFF'),
    monochrome('#DBDBDB', '#000000', '#4A4A4A', '#FFFFFF'),
    monochrome('#262626', '#FFFFFF', '#DBDBDB', '#000000'),
    monochrome('#000000', '#FFFFFF', '#FFFFFF', '#000000'),
  ]),
}
