/*
 * Draws the things that people hold, each designed around the origin and then moved to the hand.
 * What to draw is found by searching the thing's name for known words, so a longer name such as
 * "红气球" works as well. The umbrella has a function of its own, because it depends on the height of
 * the heads as well as on the hand.
 */
import type { Point } from './figure'

/** Drawn around the hand that holds them, in centimetres. */
const THINGS: [name: RegExp, drawing: string][] = [
  [
    /书信/,
    '<rect x="-10" y="-11" width="20" height="14" rx="1.5" fill="#fff8ec"/><path d="M-10 -10L0 -3L10 -10" fill="none" stroke="#d7b89a" stroke-width="1.4"/><circle cy="-3" r="2.2" fill="#d8604f"/>',
  ],
  [
    /书/,
    '<path d="M-13 -13Q-6 -16 0 -12Q6 -16 13 -13V4Q6 1 0 5Q-6 1 -13 4z" fill="#fff8ec"/><path d="M0 -12V5" stroke="#c99b6d" stroke-width="1.4"/><path d="M-13 4Q-6 1 0 5Q6 1 13 4" fill="none" stroke="#7c8fb0" stroke-width="2.4"/>',
  ],
  [
    /手机/,
    '<rect x="-5" y="-15" width="10" height="18" rx="2.4" fill="#3c2a24"/><rect x="-3.6" y="-13" width="7.2" height="13" rx="1" fill="#bcd8ee"/>',
  ],
  [
    /花/,
    `<path d="M-9 -8L0 10L9 -8z" fill="#fff3dc"/><circle cx="-7" cy="-13" r="6" fill="#f49b9b"/><circle cx="7" cy="-13" r="6" fill="#f9c98b"/><circle cy="-19" r="6.5" fill="#f7b6c2"/><circle cy="-10" r="6" fill="#fff8ec"/><circle cx="-7" cy="-13" r="2" fill="#d8604f"/><circle cx="7" cy="-13" r="2" fill="#d98a3a"/><circle cy="-19" r="2" fill="#d06a86"/><circle cy="-10" r="2" fill="#f1c94b"/>`,
  ],
  [
    /奶茶/,
    '<path d="M2 -12L5 -24" stroke="#d8604f" stroke-width="2"/><path d="M-6.5 -13H6.5L5 5H-5z" fill="#e6c6a0"/><path d="M-7.5 -15H7.5V-12H-7.5z" fill="#fff8ec"/><g fill="#5b3d30"><circle cx="-2.6" cy="2" r="1.3"/><circle cx="1" cy="0" r="1.3"/><circle cx="2.8" cy="3" r="1.3"/></g>',
  ],
  [
    /冰淇淋/,
    '<path d="M-5.5 -8H5.5L0 8z" fill="#dca668"/><circle cy="-11" r="7" fill="#fbd3d6"/><circle cy="-19" r="5.4" fill="#fff3dc"/>',
  ],
  [
    /气球/,
    '<path d="M0 2C6 -20 -5 -34 1 -58" fill="none" stroke="#a79d95" stroke-width=".9"/><path d="M1 -58l-3 4h6z" fill="#e8705f"/><ellipse cx="1" cy="-75" rx="14.5" ry="17.5" fill="#f0806f"/><ellipse cx="-4" cy="-81" rx="3" ry="5" fill="#fff" opacity=".45"/>',
  ],
  [
    /熊|玩偶/,
    '<g fill="#c99a6b"><ellipse cy="0" rx="9" ry="10"/><circle cx="-6.5" cy="-19" r="3.6"/><circle cx="6.5" cy="-19" r="3.6"/><circle cy="-12" r="8.6"/></g><ellipse cy="-9.5" rx="4" ry="3" fill="#f4e0c4"/><g fill="#3c2a24"><circle cx="-3" cy="-13.5" r="1"/><circle cx="3" cy="-13.5" r="1"/><circle cy="-10.6" r="1.1"/></g>',
  ],
  [
    /戒指/,
    '<circle cy="-9" r="3.6" fill="none" stroke="#e6b93a" stroke-width="1.5"/><path d="M-2.4 -14.5L0 -17L2.4 -14.5L0 -11.8z" fill="#cfeaf7"/>',
  ],
  [
    /巧克力/,
    '<rect x="-7" y="-13" width="14" height="17" rx="2" fill="#6d4330"/><path d="M-7 -4H7V4H-7z" fill="#f49b8a"/>',
  ],
]

/** The hand is drawn once more, or the thing would lie on it. */
export function drawThing(name: string, [x, y]: Point, skin: string): string {
  // The first match wins, so a narrower word must stand before one it contains: "书信" would be
  // drawn as a book if /书/ came first. A name that matches nothing gives an empty string; that
  // includes "伞", so an umbrella passed here along with the other things isn't drawn twice.
  const drawing = THINGS.find(([words]) => words.test(name))?.[1]
  return drawing ? `<g transform="translate(${x} ${y})">${drawing}<circle r="4.8" fill="${skin}"/></g>` : ''
}

/** Held above both heads, of which the higher ends at `top`. It belongs behind them. */
export function drawUmbrella([x, y]: Point, top: number): string {
  // Two centimetres above the higher head, negative like all heights: a `top` of 175 gives -177.
  const rim = -top - 2
  // The canopy is centred over the hand, not between the two people. Inside the group y counts
  // from the rim, so the pole's end is converted: with the hand at -84 and the rim at -177 it is
  // 99, which is -78 in the picture, six centimetres below the hand.
  return `<g transform="translate(${x} ${rim})"><path d="M0 -30V${y - rim + 6}" stroke="#8a6a50" stroke-width="2.2" stroke-linecap="round"/>
<path d="M-58 2C-50 -46 50 -46 58 2Q43 -7 29 1Q15 -7 0 1Q-15 -7 -29 1Q-43 -7 -58 2z" fill="#f49b8a"/>
<path d="M-29 1Q-21 -28 0 -34Q21 -28 29 1Q15 -7 0 1Q-15 -7 -29 1z" fill="#f8b7a6"/></g>`
}
