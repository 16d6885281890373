/** Everything is drawn on the screen of a phone; a wider window shows the middle of it. */
export const [WIDTH, HEIGHT] = [390, 844]

interface Picture {
  defs?: string
  body: string
}

const gradient = (id: string, colors: string[], across = 'x2="0" y2="1"'): string => {
  const stops = colors.map((each, at) => {
    // A place written after the color wins; otherwise the stops are spread evenly, so the middle
    // one of three gets 0.5. A lone color needs its own place, since 0 / 0 is no number.
    const [color, offset = String(at / (colors.length - 1))] = each.split(' ')
    return `<stop offset="${offset}" stop-color="${color}"/>`
  })
  return `<linearGradient id="${id}" ${across}>${stops.join('')}</linearGradient>`
}
/** From top to bottom; a color may say where it stands: "#fff .3". */
export const down = (id: string, ...colors: string[]): string => gradient(id, colors)
export const over = (id: string, ...colors: string[]): string => gradient(id, colors, 'x2="1" y2="0"')

/**
 * The id comes from the amount, and picture makes 2, 5 and 14; another blur has to be added there
 * first. The wide region keeps soft edges from being cut off.
 */
const blur = (amount: number): string =>
  `<filter id="b${amount}" x="-60%" y="-60%" width="220%" height="220%"><feGaussianBlur stdDeviation="${amount}"/></filter>`

export function picture({ defs = '', body }: Picture): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH * 2}" height="${HEIGHT * 2}" viewBox="0 0 ${WIDTH} ${HEIGHT}" preserveAspectRatio="xMidYMid slice"><defs>
<radialGradient id="glow"><stop stop-color="#fff2c2" stop-opacity=".95"/><stop offset=".3" stop-color="#ffdf95" stop-opacity=".5"/><stop offset="1" stop-color="#ffd27a" stop-opacity="0"/></radialGradient>
${[2, 5, 14].map(blur).join('')}${defs}</defs>
${body}</svg>`
}

/** The same picture each time: numbers from 0 to 1 that only look like chance. */
export function chance(seed: number): () => number {
  // The seed must not be 0, which would stay 0. The products stay far below 2 ** 53 and so remain
  // exact. Small seeds start low: 7 gives about 0.00005 first.
  let state = seed
  return () => (state = (state * 16807) % 2147483647) / 2147483647
}

/**
 * Without a height it reaches the lower edge: y 596 gives 248.
 */
export const ground = (fill: string, y = 0, height = HEIGHT - y): string =>
  `<rect y="${y}" width="${WIDTH}" height="${height}" fill="${fill}"/>`

export const light = (x: number, y: number, radius: number, opacity = 1): string =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="url(#glow)" opacity="${opacity}"/>`

/** Lights that are too far away to be sharp. */
export function farLights(seed: number, [left, top, width, height]: number[], count: number): string {
  // Each light takes four numbers in turn: x, y, opacity, radius. One more call, or another order,
  // would change the lights that follow.
  const next = chance(seed)
  const colors = ['#ffc76b', '#ffb057', '#ffe2a0', '#ff9e6b', '#fff0c4']
  const lights = Array.from({ length: count }, (_, at) => {
    const [x, y] = [left! + next() * width!, top! + next() * height!].map(Math.round)
    const opacity = (0.45 + next() * 0.35).toFixed(2)
    return `<circle cx="${x}" cy="${y}" r="${Math.round(5 + next() * 18)}" fill="${colors[at % 5]}" opacity="${opacity}"/>`
  })
  return `<g filter="url(#b2)">${lights.join('')}</g>`
}

/**
 * Nine colors, as many as books picks from with next() * 9; a change has to be made in both.
 */
const SPINES = [
  '#d98f6e',
  '#7e9c6c',
  '#6d8ca3',
  '#c76b4b',
  '#e2a651',
  '#b8c4a0',
  '#46566a',
  '#a95a58',
  '#8a6d95',
]

/** A row of books that stand on `floor`. */
export function books(seed: number, left: number, right: number, floor: number): string {
  const next = chance(seed)
  const row: string[] = []
  for (let x = left; x < right;) {
    // Widths run from 7 to 15 and heights from 46 to 64. A book may begin just before right and
    // stick out by less than 15, so the caller has to let the end run out of sight.
    const [width, height] = [7 + next() * 8, 46 + next() * 18].map(Math.round) as [number, number]
    const top = floor - height
    // Turned around its lower left corner, so that corner stays on the floor.
    const lean = next() > 0.86 ? ` transform="rotate(7 ${x} ${floor})"` : ''
    const label =
      next() > 0.5
        ? `<path d="M${x + 1.5} ${top + 8}h${width - 3}" stroke="#fff3d6" stroke-width="2" opacity=".7"/>`
        : ''
    row.push(
      `<g${lean}><rect x="${x}" y="${top}" width="${width}" height="${height}" rx="1.4" fill="${SPINES[Math.floor(next() * 9)]}"/><path d="M${x + 1} ${top + 1}v${height - 2}" stroke="#fff" stroke-width="1.6" opacity=".16"/>${label}</g>`,
    )
    // x moves on by at least 8, which ends the loop; now and then a gap of 12 stays open.
    x += width + (next() > 0.85 ? 12 : 1)
  }
  return row.join('')
}

/** Leaves close to the eye, in the lower left corner. */
export const leaves = ([dark, bright, middle]: [string, string, string]): string =>
  `<g filter="url(#b5)"><path d="M-26 850C-4 760 30 700 78 664 74 742 40 806-8 858z" fill="${dark}"/><path d="M-34 800C-26 700-2 640 26 596 46 676 26 756-16 820z" fill="${bright}"/><path d="M-14 862C40 812 84 792 130 786 104 830 56 856 0 872z" fill="${middle}"/></g>`
