/** What a character's camera sees: a place at an hour, in the shape of the picture. */
export interface SceneStyle {
  place: 'hills' | 'sea' | 'window' | 'street'
  /**
   * Picks the colours from SKIES, and night also darkens the water and sand of the sea.
   */
  hour: 'morning' | 'noon' | 'dusk' | 'night'
  /**
   * Width and height serve as both the picture's size and its viewBox, so one unit is one pixel.
   */
  width: number
  height: number
}

/**
 * The sky fades from top to low, and light fills the disc in it. Only hills and street use ground;
 * the other two places bring their own colours.
 */
const SKIES: Record<SceneStyle['hour'], { top: string; low: string; light: string; ground: string }> = {
  morning: { top: '#cfe3f1', low: '#fdeccb', light: '#fff4cf', ground: '#9dbb8a' },
  noon: { top: '#a9d3ee', low: '#e7f4fb', light: '#fffbe6', ground: '#86b06f' },
  dusk: { top: '#b79ac9', low: '#fbc79a', light: '#ffe1a8', ground: '#7c6f7f' },
  night: { top: '#2b3350', low: '#55607f', light: '#f3ecd2', ground: '#2f3a3f' },
}

export function drawScene({ place, hour, width, height }: SceneStyle): string {
  const { top, low, light, ground } = SKIES[hour]
  const [sea, sand] = hour === 'night' ? ['#3b5674', '#a3967f'] : ['#6f9fb8', '#f1dcb4']
  // Measuring the disc, window bars and cup by the shorter side keeps their proportions in wide
  // and tall pictures alike: 800 by 400 gives a disc of radius 40.
  const short = Math.min(width, height)
  const y = (share: number) => Math.round(height * share)
  const x = (share: number) => Math.round(width * share)
  // One crest, then a trough mirrored by t, closed along the bottom edge. At 800 by 400,
  // wave(0.62, 0.2) starts at y 248 with its control point 80 higher, so the crest itself rises
  // 40.
  const wave = (from: number, depth: number) =>
    `M0 ${y(from)}q${x(0.25)} ${-y(depth)} ${x(0.5)} 0t${x(0.5)} 0V${height}H0z`
  const places: Record<SceneStyle['place'], string> = {
    hills: `<path d="${wave(0.62, 0.2)}" fill="${ground}" opacity=".6"/><path d="${wave(0.76, 0.12)}" fill="${ground}"/>`,
    sea: `<path d="M0 ${y(0.6)}H${width}V${height}H0z" fill="${sea}"/><path d="${wave(0.8, 0.05)}" fill="${sand}"/>`,
    window: `<path d="M0 ${y(0.78)}H${width}V${height}H0z" fill="#b98a5e"/>
<path d="M${x(0.5)} 0V${y(0.78)}M0 ${y(0.4)}H${width}" stroke="#fff8ec" stroke-width="${short / 24}"/>
<rect x="${x(0.62)}" y="${y(0.78) - short / 6}" width="${short / 7}" height="${short / 6}" rx="${short / 40}" fill="#f4b6b0"/>`,
    street: `<path d="M0 ${y(0.3)}H${x(0.26)}V${height}H0zM${x(0.74)} ${y(0.2)}H${width}V${height}H${x(0.74)}z" fill="${ground}"/>
<path d="M${x(0.26)} ${height}L${x(0.46)} ${y(0.6)}H${x(0.54)}L${x(0.74)} ${height}z" fill="#d9cbb8"/>`,
  }
  // The place is painted last, so its shapes can cover the sky and the disc.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
<linearGradient id="s" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${low}"/></linearGradient>
<rect width="${width}" height="${height}" fill="url(#s)"/>
<circle cx="${x(0.7)}" cy="${y(0.26)}" r="${short / 10}" fill="${light}"/>
${places[place]}</svg>`
}
