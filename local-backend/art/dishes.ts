/** What lies in or on a dish; drawn where there is room for it. */
const TOPPINGS = {
  egg: '<ellipse rx="21" ry="17" fill="#fffaf0"/><circle cx="2" r="9" fill="#f9b233"/>',
  greens:
    '<path d="M-22 8Q-18-14 2-18 0 4-22 8ZM-6 14Q4-8 24-8 18 12-6 14Z" fill="#6fa35a"/><path d="M-20 7 0-15M-4 13l25-20" stroke="#a9cf8d" stroke-width="2" fill="none"/>',
  scallion:
    '<g fill="none" stroke="#6fa35a" stroke-width="3.5"><circle cx="-12" cy="-5" r="4"/><circle cx="6" cy="-10" r="4"/><circle cx="13" cy="7" r="4"/><circle cx="-4" cy="9" r="4"/></g>',
  beef: '<g fill="#a05a3c"><rect x="-24" y="-14" width="30" height="18" rx="7"/><rect x="-6" y="0" width="30" height="18" rx="7" fill="#8d4b32"/></g><path d="M-18-6h18M0 8h18" stroke="#d39a78" stroke-width="3"/>',
  shrimp:
    '<path d="M-16 8A17 17 0 1 1 14 12" fill="none" stroke="#f58f6c" stroke-width="12"/><path d="M-16 8A17 17 0 1 1 14 12" fill="none" stroke="#ffd0bb" stroke-width="4" stroke-dasharray="3 8"/>',
  mushroom:
    '<path d="M-20 4Q-18-18 0-18T20 4Q0 12-20 4Z" fill="#9a6b4a"/><rect x="-6" y="4" width="12" height="15" rx="5" fill="#f4e4cf"/>',
  tomato:
    '<circle r="17" fill="#e5553f"/><circle r="12" fill="#f27a61"/><path d="M0-9V9M-9 0H9" stroke="#fbd0c0" stroke-width="4"/>',
  tofu: '<g fill="#fff8e8" stroke="#efdcb8" stroke-width="2"><rect x="-21" y="-15" width="21" height="19" rx="4"/><rect x="1" y="-2" width="21" height="19" rx="4"/></g>',
  beans:
    '<g fill="#a8483e"><ellipse cx="-13" cy="-5" rx="8" ry="6"/><ellipse cx="5" cy="-11" rx="8" ry="6"/><ellipse cx="12" cy="5" rx="8" ry="6"/><ellipse cx="-6" cy="9" rx="8" ry="6"/></g>',
  osmanthus:
    '<g fill="#f4b619"><circle cx="-14" cy="-3" r="4"/><circle cx="-3" cy="-12" r="3.5"/><circle cx="10" cy="-5" r="4"/><circle cx="3" cy="8" r="3.5"/><circle cx="-10" cy="11" r="3"/></g>',
  mango:
    '<g fill="#fbb03b"><rect x="-20" y="-13" width="18" height="16" rx="4"/><rect x="1" y="-17" width="17" height="16" rx="4" fill="#f99d1c"/><rect x="-6" y="2" width="18" height="16" rx="4"/></g>',
  balls:
    '<g fill="#fffdf8" stroke="#f0e2d0" stroke-width="1.5"><circle cx="-12" cy="-6" r="11"/><circle cx="11" cy="-4" r="11"/><circle cy="13" r="11"/></g>',
  chili:
    '<path d="M-18 9Q-4 8 4-8M2 13Q14 8 19-7" fill="none" stroke="#d8402b" stroke-width="7"/><path d="M4-8l4-7M19-7l2-7" stroke="#6fa35a" stroke-width="4"/>',
  cutlet:
    '<path d="M-34-6Q-30-26 2-24 34-22 36 0 34 22 4 24-32 24-34-6Z" fill="#d58a3d"/><path d="M-18-18-8 20M0-22l8 42M18-19l6 34" stroke="#f3c27e" stroke-width="4"/>',
  sausage:
    '<g fill="#b5433a"><ellipse cx="-12" cy="-6" rx="13" ry="8"/><ellipse cx="9" cy="4" rx="13" ry="8"/></g><g fill="#e99a86"><circle cx="-15" cy="-7" r="2.5"/><circle cx="-8" cy="-5" r="2"/><circle cx="6" cy="3" r="2.5"/><circle cx="13" cy="6" r="2"/></g>',
  corn: '<rect x="-20" y="-10" width="40" height="21" rx="10" fill="#f8c63a"/><path d="M-12-9V10M-4-10V11M4-10V11M12-9V10M-19 0H19" stroke="#e5a81e" stroke-width="2"/>',
} as const

/**
 * Taken from the keys of TOPPINGS, so a new drawing there becomes a valid name by itself. It has
 * to be drawn around 0 0, because on moves it to its spot.
 */
export type Topping = keyof typeof TOPPINGS
export type Vessel =
  'bowl' | 'noodles' | 'rice' | 'plate' | 'steamer' | 'glass' | 'cup' | 'bread' | 'skewers' | 'onigiri'

/**
 * ground and food go straight into fill attributes, so they have to be SVG colours. What food
 * colours depends on the vessel: the broth under noodles, the buns in a steamer, the filling of an
 * onigiri.
 */
export interface DishLook {
  vessel: Vessel
  ground: string
  food: string
  /**
   * Left out means none. The steamer, cup, skewers and onigiri take no notice of them.
   */
  toppings?: Topping[]
}

/** Around the middle, so that each topping can be seen. */
const SPOTS = [
  [-30, -24],
  [30, -22],
  [28, 28],
  [-28, 28],
  [0, 2],
] as const

/**
 * spread moves the toppings closer together without making them smaller. The first spot lies at
 * (90, 96) with spread 1 and at (105, 108) with 0.5; the scale stays 1.36.
 */
const on = (toppings: Topping[], spread = 1): string => {
  const drawn = toppings.map((topping, at) => {
    // A single topping goes to the middle. From two on they take the spots in order, and a sixth
    // would land on the first spot again. The index stays within SPOTS, which is why the ! holds.
    const [x, y] = toppings.length === 1 ? [0, 0] : SPOTS[at % SPOTS.length]!
    return `<g transform="translate(${120 + x * spread} ${120 + y * spread}) scale(1.36)">${TOPPINGS[topping]}</g>`
  })
  // One filter around the group gives a joint shadow, so none falls from one topping onto another.
  // An empty list leaves an empty group, which draws nothing.
  return `<g filter="url(#lift)">${drawn.join('')}</g>`
}

/** A bowl or plate from above: deep towards its wall, with the window's light on rim and sauce. */
const round = (rim: string, food: string): string =>
  `<ellipse cx="124" cy="134" rx="94" ry="91" fill="#3c1d0e" opacity=".2"/><circle cx="120" cy="120" r="92" fill="${rim}"/><circle cx="120" cy="120" r="91" fill="url(#rim)"/><circle cx="120" cy="120" r="77" fill="#3c1d0e" opacity=".2"/><circle cx="120" cy="121" r="75" fill="${food}"/><circle cx="120" cy="121" r="75" fill="url(#deep)"/>`

/**
 * The inner arc shines on the food, which ends at a radius of 75, the outer one on the rim between
 * 77 and 92. The vessels add it after the toppings, which could otherwise cover the shine.
 */
const gloss = (): string =>
  '<path d="M58 104A66 66 0 0 1 98 60" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="5"/><path d="M40 108A82 82 0 0 1 84 47" fill="none" stroke="#fff" stroke-opacity=".75" stroke-width="4"/>'

const STEAM =
  '<g fill="none" stroke="#fff" stroke-width="9" opacity=".42"><path d="M92 74Q78 56 92 40T90 8"/><path d="M128 66Q114 48 128 32T126 0"/><path d="M162 78Q148 60 162 44T160 14"/></g>'

/** Strands in three tones over each other, and drops of golden oil between them. */
const STRANDS = 'M58 106Q90 74 122 102T184 98M54 126Q88 96 122 124T188 120M60 148Q94 118 124 146T182 142'
/**
 * The same strands three times: dark and 5 lower as their shadow, broad as the noodle, thin and
 * slightly shifted as its shine. The broad layer gets a few more, which works because STRANDS is
 * bare path data and a new M starts another line.
 */
const NOODLES = `<g fill="none"><path d="${STRANDS}" transform="translate(0 5)" stroke="#7a3a12" stroke-opacity=".35" stroke-width="9"/><path d="${STRANDS}M80 168Q104 146 128 164T164 162" stroke="#f2cf83" stroke-width="8"/><path d="${STRANDS}" transform="translate(1 -2)" stroke="#fff0c4" stroke-width="3"/></g><g fill="#ffd36b" opacity=".75"><circle cx="72" cy="92" r="4"/><circle cx="176" cy="86" r="5"/><circle cx="168" cy="164" r="4"/><circle cx="66" cy="160" r="3"/><circle cx="118" cy="58" r="4"/></g>`

const GRAINS =
  '<g fill="#e9e0d0"><ellipse cx="84" cy="92" rx="5" ry="3"/><ellipse cx="150" cy="84" rx="5" ry="3"/><ellipse cx="112" cy="72" rx="5" ry="3"/><ellipse cx="76" cy="140" rx="5" ry="3"/><ellipse cx="160" cy="150" rx="5" ry="3"/><ellipse cx="120" cy="170" rx="5" ry="3"/></g>'

/**
 * Drawn around 0 0 with a radius of 30 and then moved, so the folds meet in the middle of the bun
 * wherever it stands.
 */
const bun = (x: number, y: number, fill: string): string =>
  `<g transform="translate(${x} ${y})" filter="url(#lift)"><circle r="30" fill="${fill}"/><circle r="30" fill="url(#deep)" opacity=".6"/><ellipse cx="-9" cy="-14" rx="10" ry="6" fill="#fff" opacity=".6"/><path d="M0-20Q5-6 0 0M-17-9Q-6-4 0 0M17-9Q6-4 0 0M-13 14Q-4 6 0 0M13 14Q4 6 0 0" fill="none" stroke="#3c2a24" stroke-opacity=".16" stroke-width="3"/></g>`

/**
 * Each entry gives SVG for a field of 240 by 240, and what comes later in the string lies on top.
 * The shadings deep and rim and the shadow lift are defined in LIGHT, so these strings need
 * picture around them.
 */
const VESSELS: Record<Vessel, (food: string, toppings: Topping[]) => string> = {
  bowl: (food, toppings) => round('#fffdf8', food) + on(toppings) + gloss(),
  noodles: (food, toppings) => round('#fffdf8', food) + NOODLES + on(toppings) + gloss() + STEAM,
  // Here round gets the colour of rice, and the food is a second shape over the right half. That
  // shape is painted twice, once in its colour and once with the half-clear shading.
  rice: (food, toppings) =>
    `${round('#5f7d95', '#fffdf8')}${GRAINS}<path d="M120 46A74 74 0 0 1 120 194Q92 160 112 120T120 46Z" fill="${food}"/><path d="M120 46A74 74 0 0 1 120 194Q92 160 112 120T120 46Z" fill="url(#deep)"/>${on(toppings)}${gloss()}`,
  plate: (food, toppings) =>
    `${round('#fffdf8', '#f6efe3')}<path d="M66 128Q64 78 116 72T178 112Q184 164 128 170T66 128Z" fill="${food}" filter="url(#lift)"/>${on(toppings, 0.9)}${gloss()}`,
  // The buns stand 58 apart across and 56 down, a little less than two radii of 30, so neighbours
  // touch.
  steamer: (food) =>
    `<circle cx="120" cy="127" r="92" fill="#3c2a24" opacity=".1"/><circle cx="120" cy="120" r="92" fill="#c99a5f"/><circle cx="120" cy="120" r="78" fill="#ecd2a2"/><path d="M54 92H186M46 120H194M54 148H186" stroke="#d9b67d" stroke-width="4"/>${[
      [92, 92],
      [150, 92],
      [92, 148],
      [150, 148],
    ]
      .map(([x, y]) => bun(x!, y!, food))
      .join('')}${STEAM}`,
  // Moving the toppings down by 40 puts their middle at y 160, inside the drink that begins at y
  // 88. Half the spread suits the narrow glass.
  glass: (food, toppings) =>
    `<path d="M76 58H164L154 200Q153 208 144 208H96Q87 208 86 200Z" fill="#fff" opacity=".75"/><path d="M80 88H160L152 194Q151 200 144 200H96Q89 200 88 194Z" fill="${food}" filter="url(#lift)"/><path d="M92 100 98 186" stroke="#fff" stroke-opacity=".55" stroke-width="6"/><g fill="#fff" opacity=".5"><rect x="96" y="98" width="22" height="22" rx="5" transform="rotate(12 107 109)"/><rect x="124" y="108" width="22" height="22" rx="5" transform="rotate(-14 135 119)"/></g><path d="M134 96 150 26" stroke="#f0604c" stroke-width="7"/><g transform="translate(0 40) scale(1)">${on(toppings, 0.5)}</g>`,
  cup: (food) =>
    `<ellipse cx="116" cy="190" rx="76" ry="14" fill="#fffdf8" filter="url(#lift)"/><path d="M62 92H168V138Q168 186 116 186T62 138Z" fill="#fffdf8"/><path d="M62 92H168V138Q168 186 116 186T62 138Z" fill="url(#rim)"/><path d="M166 106H182Q198 106 198 124T180 146H164" fill="none" stroke="#fffdf8" stroke-width="11"/><ellipse cx="115" cy="94" rx="53" ry="14" fill="${food}"/><path d="M96 66Q86 54 96 42T96 20M128 66Q118 54 128 42T128 20" fill="none" stroke="#fff" stroke-width="7" opacity=".8"/>`,
  // Moved up by 26, the toppings have their middle at y 94, just under the top of the crust at 84.
  bread: (food, toppings) =>
    `<rect x="28" y="168" width="184" height="22" rx="11" fill="#b98252"/><path d="M44 168Q34 92 120 84T196 168Z" fill="${food}" filter="url(#lift)"/><path d="M44 168Q34 92 120 84T196 168Z" fill="url(#deep)"/><path d="M62 132Q72 98 110 94" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="7"/><path d="M82 104Q74 130 78 160M120 92V162M158 104Q166 130 162 160" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="8"/><g transform="translate(0 -26)">${on(toppings, 0.5)}</g>`,
  // A piece is 29 wide and the next one starts 34 further on, which leaves 5 of the skewer
  // showing. The white marks at 66, 100 and 134 are written out by hand, 8 to the left of each x,
  // so they have to move along with the columns.
  skewers: (food) =>
    `<rect x="30" y="46" width="180" height="148" rx="24" fill="#fffdf8" filter="url(#lift)"/><rect x="40" y="56" width="160" height="128" rx="17" fill="#f1e3cc"/>${[
      78, 120, 162,
    ]
      .map(
        (y) =>
          `<path d="M44 ${y}H202" stroke="#c99a5f" stroke-width="5"/>${[74, 108, 142]
            .map(
              (x) =>
                `<rect x="${x - 14}" y="${y - 14}" width="29" height="28" rx="10" fill="${food}" filter="url(#lift)"/><g fill="#fff3cf"><circle cx="${x + 6}" cy="${y + 3}" r="1.7"/><circle cx="${x - 6}" cy="${y + 7}" r="1.7"/></g><circle cx="${x + 1}" cy="${y + 8}" r="2" fill="#d8402b"/>`,
            )
            .join(
              '',
            )}<path d="M66 ${y - 4}h14M100 ${y - 4}h14M134 ${y - 4}h14" stroke="#fff" stroke-opacity=".5" stroke-width="4"/>`,
      )
      .join('')}`,
  onigiri: (food) =>
    `<path d="M120 46Q134 46 142 60L196 154Q206 178 180 184H60Q34 178 44 154L98 60Q106 46 120 46Z" fill="#fffdf8" filter="url(#lift)"/><path d="M120 46Q134 46 142 60L196 154Q206 178 180 184H60Q34 178 44 154L98 60Q106 46 120 46Z" fill="url(#deep)" opacity=".5"/>${GRAINS}<circle cx="120" cy="98" r="19" fill="${food}" filter="url(#lift)"/><ellipse cx="114" cy="91" rx="6" ry="4" fill="#fff" opacity=".55"/><path d="M86 132H154V184H86Z" fill="#3f5140"/>`,
}

/**
 * The gradients are partly clear and go over something that already has its colour. They are
 * measured by the shape they fill, so deep darkens a wide bowl and a small bun alike towards the
 * edge.
 */
const LIGHT =
  '<defs><radialGradient id="deep" cx=".46" cy=".42" r=".6"><stop offset=".5" stop-color="#fff" stop-opacity=".16"/><stop offset=".72" stop-color="#5a2408" stop-opacity=".05"/><stop offset="1" stop-color="#5a2408" stop-opacity=".42"/></radialGradient><linearGradient id="rim" x2=".7" y2="1"><stop stop-color="#fff" stop-opacity=".6"/><stop offset="1" stop-color="#a8764a" stop-opacity=".2"/></linearGradient><radialGradient id="sun" cx=".2" cy=".1" r="1.1"><stop stop-color="#fff" stop-opacity=".6"/><stop offset=".5" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#6b3a1c" stop-opacity=".26"/></radialGradient><filter id="lift" x="-20%" y="-20%" width="140%" height="150%"><feDropShadow dy="4" stdDeviation="3" flood-color="#4a1d06" flood-opacity=".42"/></filter></defs>'

/**
 * The sunlight lies on the ground but under the things. Without a width and height the picture
 * takes the size it is given, and the round line ends pass down to the strokes inside.
 */
const picture = (ground: string, things: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 240" stroke-linecap="round" stroke-linejoin="round">${LIGHT}<rect width="240" height="240" fill="${ground}"/><rect width="240" height="240" fill="url(#sun)"/>${things}</svg>`

const serve = ({ vessel, food, toppings = [] }: DishLook): string => VESSELS[vessel](food, toppings)

/** A dish from above, or a drink from the side, close enough to smell it. */
export function drawDish(dish: DishLook): string {
  // Enlarges about the middle: 120 × 1.18 - 22 is 119.6, so the dish stays centred. A bowl of
  // radius 92 grows to about 109 and still fits into the 240.
  return picture(dish.ground, `<g transform="translate(-22 -20) scale(1.18)">${serve(dish)}</g>`)
}

export interface ShopLook {
  ground: string
  awning: string
  wall: string
  /** What the shop is known for. */
  dish: DishLook
}

/** The shop's best dish on its counter, under its own awning. */
export function drawShop({ ground, awning, wall, dish }: ShopLook): string {
  // Six strips of 40 fill the width of 240. Each ends in a half circle of radius 20 that starts at
  // y 30, so the awning reaches down to 50.
  const scallops = Array.from({ length: 6 }, (_, at) => {
    const fill = at % 2 ? '#fffdf8' : awning
    return `<path d="M${at * 40} 0H${at * 40 + 40}V30A20 20 0 0 1 ${at * 40} 30Z" fill="${fill}"/>`
  }).join('')
  const counter = `<rect y="150" width="240" height="90" fill="${wall}"/><rect y="150" width="240" height="90" fill="#b9793f" opacity=".34"/><path d="M0 151H240" stroke="#fff" stroke-opacity=".5" stroke-width="3"/>`
  // The awning comes last and hangs over the rest. The dish moves to a middle of about y 147,
  // which puts the top of a bowl near 54, just clear of the awning.
  return picture(
    ground,
    `${counter}<g transform="translate(-1 26) scale(1.01)">${serve(dish)}</g><g filter="url(#lift)">${scallops}</g>`,
  )
}
