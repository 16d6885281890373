/**
 * Builds the pack pictures and posters as SVG strings on a shared 640 by 360 page. The pack
 * pictures are put together once, when the module loads, and drawPack merely looks one up by name.
 * A poster is composed anew on each call from a ground colour, a ready motif, its lines and an
 * amount. Small helpers place and repeat shapes, and the order in which strings are joined is the
 * order of painting, so later pieces cover earlier ones. The battery figure is drawn around its
 * own origin so that it can be turned and scaled in place.
 */
const BATTERY =
  '<g><rect x="-34" y="-50" width="68" height="104" rx="20" fill="#fee500"/><rect x="-13" y="-61" width="26" height="14" rx="6" fill="#3c2a24"/><circle cx="-13" cy="-8" r="4.500" fill="#3c2a24"/><circle cx="13" cy="-8" r="4.500" fill="#3c2a24"/><path d="M-8 5Q0 13 8 5" fill="none" stroke="#3c2a24" stroke-width="4" stroke-linecap="round"/><g fill="#f58f6c" opacity=".55"><ellipse cx="-21" cy="3" rx="6" ry="4"/><ellipse cx="21" cy="3" rx="6" ry="4"/></g></g>'
/**
 * The pattern needs the two eye circles side by side, left one first, as they stand in BATTERY. If
 * they were moved apart or reordered, nothing would match and the figure would keep its open eyes.
 */
const SLEEPING = BATTERY.replace(
  /<circle cx="-13"[^>]*><circle cx="13"[^>]*>/,
  '<path d="M-19-8Q-13-2-7-8M7-8Q13-2 19-8" fill="none" stroke="#3c2a24" stroke-width="3.500" stroke-linecap="round"/>',
)

/**
 * What is passed as more comes after the translate, so it acts around the drawing's own origin:
 * 'rotate(11) scale(.86)' shrinks and turns the figure first, and only then is it moved to its
 * place.
 */
const at = (x: number, y: number, drawing: string, more = '') =>
  `<g transform="translate(${x} ${y}) ${more}">${drawing}</g>`
/**
 * There is a viewBox but no width or height, so whoever shows the picture decides its size. The
 * ground is painted first, under the drawing.
 */
const page = (ground: string, drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 360"><rect width="640" height="360" fill="${ground}"/>${drawing}</svg>`
const dots = (fill: string, places: [x: number, y: number, r: number][]) =>
  `<g fill="${fill}">${places.map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}"/>`).join('')}</g>`

/**
 * Pieces run from back to front. In gift the batteries come before the box, whose lid starts at y
 * 180 and hides their lower ends; in evening the blanket comes after the sleeper for the same
 * reason.
 */
const PACKS = {
  gift: page(
    '#ffefc2',
    dots('#ffe08a', [
      [90, 70, 46],
      [560, 300, 70],
      [530, 60, 26],
    ]) +
      '<ellipse cx="320" cy="318" rx="170" ry="14" fill="#3c2a24" opacity=".12"/>' +
      at(262, 142, BATTERY, 'rotate(-12)') +
      at(378, 136, BATTERY, 'rotate(11) scale(.86)') +
      '<rect x="196" y="196" width="248" height="122" rx="20" fill="#f27a61"/><rect x="180" y="180" width="280" height="42" rx="14" fill="#f9a08c"/><rect x="302" y="180" width="36" height="138" fill="#fff6dc"/><path d="M320 182Q262 128 262 164 262 186 320 182 378 186 378 164 378 128 320 182Z" fill="#fff6dc" stroke="#f6dfa6" stroke-width="4"/>',
  ),
  evening: page(
    '#35406b',
    dots('#fff3c4', [
      [80, 70, 3],
      [180, 40, 4],
      [300, 84, 3],
      [560, 150, 3],
      [600, 60, 4],
      [420, 44, 3],
    ]) +
      '<path d="M500 52A52 52 0 1 0 552 128 62 62 0 0 1 500 52Z" fill="#ffe9a3"/><path d="M0 296Q150 250 320 292T640 280V360H0Z" fill="#2a3258"/>' +
      '<rect x="150" y="226" width="340" height="96" rx="46" fill="#f4ead9"/>' +
      at(320, 206, SLEEPING, 'rotate(-6) scale(1.25)') +
      '<path d="M268 196Q262 116 320 112T374 190" fill="none" stroke="#f27a61" stroke-width="11" stroke-linecap="round"/><rect x="252" y="182" width="26" height="44" rx="13" fill="#f27a61"/><rect x="364" y="176" width="26" height="44" rx="13" fill="#f27a61"/><path d="M158 262Q320 216 482 262V300Q482 330 452 330H188Q158 330 158 300Z" fill="#8fa3d9"/>' +
      '<g fill="#fff3c4" font-family="sans-serif" font-weight="700"><text x="410" y="150" font-size="30">z</text><text x="434" y="124" font-size="22">z</text></g>',
  ),
  morning: page(
    '#cfe8f5',
    '<circle cx="320" cy="250" r="120" fill="#ffd45c"/><path d="M0 250Q160 210 320 246T640 236V360H0Z" fill="#a9cf8d"/><path d="M0 300Q200 256 400 300T640 296V360H0Z" fill="#8fbc6a"/>' +
      at(250, 250, BATTERY, 'rotate(-5)') +
      '<g transform="translate(386 262)"><path d="M-34-30H34L27 40H-27Z" fill="#fff"/><path d="M-33-18H33L31 0H-31Z" fill="#f27a61"/><path d="M-12-46q8-8 0-18M10-46q8-8 0-18" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/></g>',
  ),
}
export type PackPicture = keyof typeof PACKS

/**
 * These are already in page coordinates and keep to the right, from about x 350. Lines start at x
 * 44, and six full-width signs at size 46 take 276 units, ending near x 320, so the two don't
 * meet.
 */
const MOTIFS = {
  words:
    '<rect x="400" y="92" width="176" height="74" rx="30" fill="#fff"/><path d="M424 150l-14 34 44-20Z" fill="#fff"/><rect x="430" y="120" width="110" height="14" rx="7" fill="#eadfce"/><rect x="356" y="206" width="176" height="74" rx="30" fill="#fee500"/><path d="M508 262l18 34-50-18Z" fill="#fee500"/><rect x="386" y="236" width="92" height="14" rx="7" fill="#d9bd00"/>',
  letter:
    '<g transform="rotate(-7 470 200)"><rect x="362" y="116" width="216" height="150" rx="16" fill="#fffaf0"/><path d="M366 124 470 206 574 124" fill="none" stroke="#e9c9a4" stroke-width="8" stroke-linejoin="round"/><circle cx="470" cy="212" r="24" fill="#d6402c"/><path d="M470 224q-16-11-11-20 6-7 11 1 5-8 11-1 5 9-11 20Z" fill="#fff3dc"/></g><path d="M556 300q34-44 50 0-26 22-50 0Z" fill="#e07a4c"/><path d="M390 316q26-36 40 0-20 18-40 0Z" fill="#f0b429"/>',
}

export interface Poster {
  motif: keyof typeof MOTIFS
  ground: string
  /** Each a line of at most six signs. */
  lines: string[]
  /**
   * Printed in the pill below the lines; nothing in the layout depends on it.
   */
  amount: number
}

/**
 * Checking own keys keeps inherited names such as "toString" from being found, so an unknown
 * picture gives undefined and the cast holds for the rest.
 */
export const drawPack = (picture: string): string | undefined =>
  Object.hasOwn(PACKS, picture) ? PACKS[picture as PackPicture] : undefined

/** The title stands in the picture. */
export function drawPoster({ motif, ground, lines, amount }: Poster): string {
  // Baseline of the first line. Each further line moves it up by 30 while rows are 58 apart, which
  // keeps the block roughly centred: one line stands at 176, two at 146 and 204, three at 116, 174
  // and 232.
  const top = 176 - (lines.length - 1) * 30
  const words = lines.map((line, row) => `<text x="44" y="${top + row * 58}">${line}</text>`).join('')
  // The pill hangs from the row after the last line, so it moves with their number: two lines put
  // its upper edge at 146 + 116 - 26 = 236.
  return page(
    ground,
    `<circle cx="600" cy="40" r="110" fill="#fff" opacity=".3"/><circle cx="40" cy="350" r="80" fill="#fff" opacity=".26"/>${MOTIFS[motif]}` +
      `<g font-family="'PingFang SC','Noto Sans SC','Noto Sans CJK SC',sans-serif" fill="#3c2a24"><g font-size="46" font-weight="700">${words}</g>` +
      `<rect x="44" y="${top + lines.length * 58 - 26}" width="178" height="46" rx="23" fill="#3c2a24"/><text x="133" y="${top + lines.length * 58 + 5}" font-size="23" font-weight="600" fill="#fff3c4" text-anchor="middle">${amount} 个小电池</text></g>`,
  )
}
