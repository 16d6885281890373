/**
 * Builds the backgrounds of the photo as ready SVG strings on its 360 by 450 canvas. They do not
 * depend on the person, so they are joined once at load, and the helpers have to be defined above
 * the table. Later shapes cover earlier ones: at night a sky-coloured circle laid over the moon
 * leaves a crescent. Things on shelves are placed by the height they stand on, which is the y of
 * the board below them.
 */
const rect = (x: number, y: number, width: number, height: number, fill: string, rx = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${rx}" fill="${fill}"/>`
/**
 * y is the upper face, so the same number serves as floor for what stands there: the board at 96
 * carries books with floor 96.
 */
const board = (x: number, y: number, width: number) => rect(x, y, width, 8, '#c99767', 4)

/**
 * books cycles through these, so the length may change; neighbours differ as long as adjacent
 * entries do, the last and the first included.
 */
const SPINES = ['#c9705c', '#7f9b6d', '#e0a458', '#5f7d95', '#f0d3a8', '#8c7bbf', '#b98457']
/**
 * from shifts both heights and colours, so that shelves do not look alike. Books are 12 wide in
 * steps of 14: seven of them from x 2 end at 98, on a board that reaches 120.
 */
const books = (x: number, floor: number, count: number, from: number) =>
  Array.from({ length: count }, (_, at) => {
    // Gives 46, 53, 60 or 67. With from 0 a row runs 46, 67, 60, 53 and repeats. The tallest fits
    // between two boards, which leave 82 free from 104 to 186.
    const height = 46 + ((at * 7 + from * 5) % 4) * 7
    // y grows downwards, so the top edge is the floor less the height. The remainder keeps the
    // index inside SPINES, which is why the ! holds.
    return rect(x + at * 14, floor - height, 12, height, SPINES[(at + from) % SPINES.length]!, 2)
  }).join('')

/**
 * The stalk end is at (0, 0) and the tip at -52, so the leaf turns around its stalk; a size of
 * 0.85 makes it about 44 long.
 */
const leaf = (x: number, y: number, turn: number, size: number, fill: string) =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${size})" d="M0 0C14-10 16-34 0-52C-16-34-14-10 0 0Z" fill="${fill}"/>`
/**
 * The leaves start at floor - 28, two below the rim, and the pot is added after them to hide where
 * they begin.
 */
const pot = (x: number, floor: number, fill: string) =>
  [-34, 28, -4]
    .map((turn, at) => leaf(x, floor - 28, turn, 0.85, ['#86a873', '#9dbb8a', '#93b37f'][at]!))
    .join('') + `<path d="M${x - 16} ${floor - 30}h32l-4 30h-24z" fill="${fill}"/>`

/**
 * view goes between the sky and the bars, so that the bars cross it. Nothing clips it: it has to
 * stay within the glass, which ends at x 104 and y 242.
 */
const pane = (sky: string, view: string) =>
  `<path d="M-10 250V92C-10 30 112 30 112 92V250Z" fill="#fffaf0"/><path d="M-10 242V94C-10 40 104 40 104 94V242Z" fill="${sky}"/>
${view}<path d="M47 52V242M-10 148H104" stroke="#fffaf0" stroke-width="6"/>`
/**
 * Ends exactly where the glass of pane does; any further and it would paint over the frame.
 */
const HILLS = '<path d="M-10 206C20 176 40 206 62 190S96 190 104 200V242H-10Z" fill="#bfd6ae"/>'
/**
 * The four tips lie 8 from the middle at size 1, so 0.5 brings them to 4.
 */
const star = (x: number, y: number, size = 1) =>
  `<path transform="translate(${x} ${y}) scale(${size})" d="M0-8 2-2 8 0 2 2 0 8-2 2-8 0-2-2Z" fill="#fff3b8"/>`

/** Where somebody is met, behind them: wall first, then what stands there. */
export const PLACES = {
  office: `${rect(0, 0, 360, 450, '#e4ebf2')}${rect(18, 0, 326, 300, '#cfe0ee')}
<g fill="#a9c1d6">${rect(30, 150, 44, 150, '#a9c1d6')}${rect(82, 110, 34, 190, '#b8cddf')}${rect(250, 96, 42, 204, '#b8cddf')}${rect(300, 160, 38, 140, '#a9c1d6')}</g>
<path d="M124 0v300M236 0v300M18 96h326" stroke="#f6fafd" stroke-width="7"/>${rect(0, 300, 360, 150, '#d6c7b6')}`,
  kitchen: `${rect(0, 0, 360, 450, '#fbe9cf')}<path d="M0 230h360v220H0z" fill="#f4d9b4"/>
<path d="M0 180h360M0 130h360M60 80v150M120 80v150M240 80v150M300 80v150" stroke="#fff6e6" stroke-width="3"/>
${board(-10, 92, 118)}${board(252, 92, 118)}<path d="M20 92V66h34v26zM66 92V58h24v34z" fill="#e89f7e"/><path d="M272 92c-8-22 40-22 32 0zM316 92V62h26v30z" fill="#9db7c4"/>
<path d="M284 100v30M322 100v22" stroke="#8a6a52" stroke-width="4"/><circle cx="284" cy="146" r="18" fill="#7b6a60"/><path d="M310 122h24c0 18-24 18-24 0z" fill="#c98d5a"/>`,
  books: `${rect(0, 0, 360, 450, '#efdcc0')}${board(-10, 96, 130)}${board(-10, 186, 110)}${board(246, 96, 130)}${board(256, 186, 130)}${board(-10, 276, 90)}${board(276, 276, 100)}
${books(2, 96, 7, 0)}${books(0, 186, 6, 3)}${books(262, 96, 7, 2)}${books(274, 186, 6, 5)}${books(0, 276, 4, 1)}${books(292, 276, 5, 4)}`,
  clinic: `${rect(0, 0, 360, 450, '#dcebe2')}${pane('#e6f3f6', HILLS)}${board(254, 130, 120)}${pot(284, 130, '#f2a58e')}
${rect(316, 92, 30, 38, '#fffaf0', 6)}<path d="M331 100v20M321 110h20" stroke="#e07a66" stroke-width="6"/>
<g fill="#b9d2c2"><circle cx="300" cy="204" r="13"/><circle cx="282" cy="186" r="6"/><circle cx="295" cy="178" r="6"/><circle cx="309" cy="179" r="6"/><circle cx="320" cy="188" r="6"/></g>`,
  sea: `${rect(0, 0, 360, 450, '#fde4c4')}<circle cx="286" cy="112" r="34" fill="#fff1c9"/><path d="M0 216h360v234H0z" fill="#9cc4d6"/>
<path d="M0 250c40-12 80 12 120 0s80 12 120 0 80 12 120 0v200H0z" fill="#86b3c9"/><path d="M36 216l6-92h22l6 92z" fill="#fffaf0"/><path d="M39 170h28l2 22H37z" fill="#e07a66"/><path d="M40 124h26V106H40z" fill="#5f7d95"/><path d="M36 106h34L53 92z" fill="#e07a66"/>`,
  studio: `${rect(0, 0, 360, 450, '#f3e6ee')}<g stroke="#fffaf0" stroke-width="7">${rect(16, 60, 82, 104, '#f9c9a6')}${rect(258, 44, 90, 70, '#b9d0e2')}${rect(274, 138, 70, 90, '#cfe0c2')}</g>
<circle cx="58" cy="106" r="18" fill="#fff1c9"/><path d="M20 160l30-34 22 22 12-10 12 22z" fill="#e08f6c"/><path d="M262 110l26-32 20 20 14-12 24 24z" fill="#8fb0c8"/><path d="M309 222c-20-20-14-50 0-60 14 10 20 40 0 60z" fill="#86a873"/>${rect(0, 300, 360, 150, '#e2cdbd')}`,
  records: `${rect(0, 0, 360, 450, '#e9dff2')}${[
    [44, 78, '#e07a66'],
    [316, 78, '#f0c24e'],
    [52, 190, '#7f9b6d'],
    [312, 186, '#5f7d95'],
  ]
    .map(
      ([x, y, fill]) =>
        `<circle cx="${x}" cy="${y}" r="40" fill="#4a3f55"/><circle cx="${x}" cy="${y}" r="29" fill="none" stroke="#65586f" stroke-width="2"/><circle cx="${x}" cy="${y}" r="14" fill="${fill}"/><circle cx="${x}" cy="${y}" r="3" fill="#e9dff2"/>`,
    )
    .join('')}${rect(0, 320, 360, 130, '#cdb7a3')}`,
  night: `${rect(0, 0, 360, 450, '#4c4a72')}<path d="M0 0h360v290H0z" fill="#3f3f66"/><circle cx="292" cy="76" r="30" fill="#fff1c9"/><circle cx="304" cy="68" r="26" fill="#3f3f66"/>
${star(46, 60)}${star(104, 34, 0.6)}${star(30, 138, 0.7)}${star(236, 40, 0.6)}${star(332, 142, 0.9)}${star(84, 104, 0.5)}
<path d="M0 290V232h40v-30h34v44h26v44zM360 290V216h-36v-26h-32v58h-26v42z" fill="#5b5a86"/><g fill="#ffd98a">${rect(12, 246, 8, 10, '#ffd98a')}${rect(52, 218, 8, 10, '#ffd98a')}${rect(304, 206, 8, 10, '#ffd98a')}${rect(336, 234, 8, 10, '#ffd98a')}</g>`,
  plants: `${rect(0, 0, 360, 450, '#fbe9c6')}${pane('#dfeef2', HILLS)}${board(252, 118, 120)}${board(252, 222, 120)}${pot(286, 118, '#e89f7e')}${pot(334, 118, '#fff8ea')}${pot(304, 222, '#bbd3e4')}
<path d="M232 0c-2 16 8 24 2 40M250 0c4 22-8 36 0 56" stroke="#93b37f" stroke-width="3" fill="none"/>${leaf(233, 30, 70, 0.36, '#9dbb8a')}${leaf(250, 34, -60, 0.36, '#9dbb8a')}${leaf(248, 54, 60, 0.36, '#86a873')}`,
  hills: `${rect(0, 0, 360, 450, '#dcecf4')}<circle cx="66" cy="84" r="28" fill="#fff1c9"/><path d="M-20 280L90 110l70 100 60-80 160 170z" fill="#a9c3b4"/><path d="M90 110l24 36-20-6-16 12-10-14zM220 130l22 24-16-2-14 8-8-14z" fill="#fffaf0"/>
<path d="M0 262c60-30 120 10 180-6s120-20 180 6v188H0z" fill="#8fb08a"/>`,
} as const
