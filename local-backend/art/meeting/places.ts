/*
 * Draws six settings, each by a function without arguments that returns a whole SVG through
 * picture. A body is painted from far to near: the background, then what stands before it, then
 * leaves close to the eye. Gradients are declared in defs and used by their id. Ids such as sky
 * and wall come back with other colors in another setting, so the results have to stay separate
 * documents. What looks like chance has fixed seeds, so a setting looks the same on each call.
 */
import { books, chance, down, farLights, ground, leaves, light, over, picture } from './drawing'

/**
 * The body ends at 49 in its own coordinates, which the shift by 150 puts at y 199, on the top
 * board of the bookshop's shelves at 198. The tail hangs down over that board, so the cat has to
 * be painted after it, and has to move if the shelves do.
 */
const CAT = `<g transform="translate(282 150)"><path d="M70 46c14 4 20 14 15 28-3 8-10 9-11 4-1-4 4-5 4-11 0-7-8-10-14-12z" fill="#e79a56"/><path d="M6 49c-4-22 14-34 34-34 22 0 40 12 40 34z" fill="#f0a964"/><path d="M40 15c8 0 15 2 21 5-2 8-8 10-11 5-3 6-10 5-12-1-3 3-8 2-9-2 3-5 7-7 11-7z" fill="#d98845" opacity=".75"/><path d="M1 33l1-14 10 6c4-1 9-1 13 0l9-7 2 15c2 12-7 17-17 17S-1 45 1 33z" fill="#f4b473"/><path d="M8 37c1.500 2 4.500 2 6 0M22 37c1.500 2 4.500 2 6 0M16.500 42c1 1.200 2.600 1.200 3.600 0" stroke="#5c3726" stroke-width="1.500" fill="none" stroke-linecap="round"/><path d="M26 49c2-5 12-5 15 0z" fill="#fbd7ae"/></g>`

function rain(): string {
  // Made anew on each call. Kept outside the function, the sequence would run on, and a second
  // drawing would get other rain.
  const next = chance(11)
  const drops = Array.from({ length: 34 }, () => {
    // x stays between 34 and 214 and y between 126 and 446. With a length of up to 23 a drop ends
    // at 469 at most, above the sill at 470. The arch is narrower at the top, so drops in its
    // corners are cut off by the pane's clip path, and the rain has to stay inside that group.
    const [x, y] = [34 + next() * 180, 126 + next() * 320].map(Math.round)
    return `M${x} ${y}l-2 ${Math.round(9 + next() * 14)}`
  })
  // All drops share one path, so where two cross, the half-clear white doesn't get denser.
  return `<path d="${drops.join('')}" stroke="#fff" stroke-width="1.1" stroke-linecap="round" opacity=".42"/>`
}

/**
 * The y on which the books of each shelf stand, which is also the top of its board. The smallest
 * room is above the first: 282 less the lower edge of the top board at 209 gives 73, enough for
 * books of up to 64. A new shelf needs the same room.
 */
const SHELVES = [282, 372, 462, 556, 650, 744]

/**
 * The pane's clip path and the window frame draw the same arch, with 188 across and a radius of
 * 94, so they have to change together. The view is painted first and the frame over its edge. Each
 * shelf passes its own seed, 3 to 8, or the rows would be alike. The books may run past 390, where
 * the picture ends. The table comes after the shelves and covers them from y 596 down.
 */
const bookshop = (): string =>
  picture({
    defs: `${down('wall', '#f6e3c6', '#efcfa6 .35', '#c98f63')}${down('sky', '#7f93bd', '#bfa3bf .34', '#f0b49b .62', '#ffd9a0')}
${over('wood', '#9b6544', '#7a4a31')}${down('table', '#c98a5b', '#b27348 .2', '#8a5233')}<clipPath id="pane"><path d="M30 470V214a94 94 0 0 1 188 0v256z"/></clipPath>`,
    body: `${ground('url(#wall)')}
<g clip-path="url(#pane)"><rect x="30" y="110" width="188" height="370" fill="url(#sky)"/>
<path d="M20 480V300l26-20 26 20v-16h34v30l20-26 30 22v-44h26v60l40-18v180z" fill="#6e6a8c" opacity=".5" filter="url(#b2)"/>
${farLights(7, [40, 190, 170, 130], 10)}${rain()}</g>
<g fill="none" stroke="#8d5b3d"><path d="M30 474V214a94 94 0 0 1 188 0v260" stroke-width="11"/><path d="M124 122v350M34 214h180M34 342h180" stroke-width="5"/></g>
<path d="M14 470h220v13a4 4 0 0 1-4 4H18a4 4 0 0 1-4-4z" fill="#a06a47"/><path d="M14 470h220v4H14z" fill="#d9a274"/>
<rect x="262" y="206" width="140" height="640" fill="#5c3726"/><rect x="262" y="206" width="140" height="640" fill="url(#wood)" opacity=".35"/>
${SHELVES.map((floor, at) => `${books(at + 3, 273, 390, floor)}<rect x="266" y="${floor}" width="130" height="8" fill="#8a563a"/><path d="M266 ${floor + 1}h130" stroke="#c48a60" stroke-width="1.6"/>`).join('')}
<rect x="256" y="198" width="140" height="11" rx="2" fill="#a06a47"/><path d="M256 199h140" stroke="#e0ac7e" stroke-width="2.4"/><rect x="258" y="206" width="11" height="640" fill="#96613f"/>${CAT}
${light(240, 262, 120)}<path d="M240 300v-25" stroke="#b98746" stroke-width="3"/><ellipse cx="240" cy="301" rx="6" ry="3" fill="#c99a58"/><circle cx="239" cy="262" r="14" fill="#fff8de"/><path d="M229 274h20l-3 6h-14z" fill="#c99a58"/>
${ground('url(#table)', 596)}<path d="M0 597h390" stroke="#edbb8c" stroke-width="3"/><path d="M60 599h150l90 245H130z" fill="#ffe3b0" opacity=".2" filter="url(#b5)"/>${leaves(['#4c6846', '#65845a', '#587850'])}`,
  })

/**
 * The sun comes before the ridges: its edge reaches y 348, while the far ridge passes x 262 at
 * about 340, so it sits just behind the crest. The three ridges end at 608, 638 and 644, below the
 * start of the meadow at 590, so no sky shows through between them. The small things on the rail
 * end at 521, and the rail starts at 520; they have to be painted after it and moved with it.
 */
const lookout = (): string =>
  picture({
    defs: `${down('sky', '#8fa3cf', '#d9b1c4 .34', '#f8bd97 .52', '#ffe0a8 .68')}${down('far', '#b79bb9', '#dcb5b4')}${down('middle', '#8b7fa3', '#b597a6')}${down('near', '#6a7a72', '#7f8f74')}${down('meadow', '#7d9262', '#5c7450')}${down('wood', '#b27c54', '#85563a')}`,
    body: `${ground('url(#sky)')}${light(262, 316, 190)}<circle cx="262" cy="316" r="32" fill="#fff6d8"/>
<g fill="#fff" opacity=".5" filter="url(#b5)"><ellipse cx="90" cy="196" rx="72" ry="10"/><ellipse cx="140" cy="210" rx="60" ry="8"/><ellipse cx="330" cy="236" rx="62" ry="8"/></g>
<path d="M0 392l52-46 40 30 62-78 50 62 44-32 62 54 34-28 46 34v220H0z" fill="url(#far)"/>
<path d="M0 448l70-44 58 34 66-52 74 56 58-36 64 42v190H0z" fill="url(#middle)"/>
<path d="M0 500q90-50 190-16t200-20v180H0z" fill="url(#near)"/>
<path d="M64 230q7-7 12 0 6-7 13 0M104 254q5-5 9 0 5-5 10 0M46 262q5-5 9 0 5-5 10 0" fill="none" stroke="#5b5570" stroke-width="2" stroke-linecap="round"/>
${ground('url(#meadow)', 590)}
<g fill="url(#wood)"><rect x="-6" y="520" width="402" height="15" rx="5"/><rect x="-6" y="568" width="402" height="10" rx="4"/>${[26, 134, 242, 350].map((x) => `<rect x="${x}" y="506" width="16" height="132" rx="4"/>`).join('')}</g><path d="M-6 522h402" stroke="#e0b083" stroke-width="2.4"/>
<g><rect x="176" y="484" width="14" height="37" rx="5" fill="#cfe6ea"/><rect x="179" y="477" width="8" height="9" rx="2" fill="#6d8ca3"/><path d="M176 498h14v11h-14z" fill="#fff" opacity=".8"/><rect x="197" y="484" width="14" height="37" rx="5" fill="#f6d9c4"/><rect x="200" y="477" width="8" height="9" rx="2" fill="#c76b4b"/><path d="M197 498h14v11h-14z" fill="#fff" opacity=".8"/></g>
<path d="M90 640l190-30 40 234H150z" fill="#ffe9b8" opacity=".2" filter="url(#b14)"/>${leaves(['#4c6846', '#7b9a62', '#5f7f52'])}`,
  })

/**
 * The sky ends at 390 and the sea starts at 386, so no seam shows, and the sea cuts off the lowest
 * 4 of the sun. The bright strokes on the water are centred on about x 150, under the sun, and
 * have to move with it. Foam and wet sand follow the same curve 12 apart, which leaves a white
 * edge of that width. The prints in the sand go 26 across and 30 down each time, with 8 more for
 * odd ones: the second lies at (276, 678).
 */
const seaside = (): string =>
  picture({
    defs: `${down('sky', '#93a7d6', '#d8b3cd .4', '#fbbf9c .75', '#ffe2ae')}${down('sea', '#e6ae9c', '#8f9dbb .3', '#6d97ab .75', '#8fb7b6')}${down('sand', '#ecd0a6', '#d9b283')}`,
    body: `${ground('url(#sky)', 0, 390)}${light(150, 356, 200)}<circle cx="150" cy="352" r="38" fill="#fff4d2"/>
<g fill="#fff" opacity=".55" filter="url(#b5)"><ellipse cx="300" cy="190" rx="74" ry="11"/><ellipse cx="250" cy="206" rx="54" ry="8"/><ellipse cx="60" cy="240" rx="60" ry="8"/></g>
${ground('url(#sea)', 386, 260)}
<path d="M112 392h76M104 408h92M120 424h62M98 444h104M126 466h50M108 490h84" stroke="#fff1c8" stroke-width="5" stroke-linecap="round" opacity=".62"/>
<path d="M20 430h54M250 420h66M300 462h70M10 486h64M240 512h80" stroke="#fff" stroke-width="2" stroke-linecap="round" opacity=".34"/>
<g><path d="M286 388l6-10h46l8 10z" fill="#6b4a4a"/><path d="M312 376v-46l24 42z" fill="#fff7ea"/><path d="M308 376v-38l-16 34z" fill="#f4c6a8"/><circle cx="312" cy="326" r="3" fill="#ffe08a"/></g>
<path d="M0 560q96-34 196-6t194-12v302H0z" fill="#fffaf0" opacity=".9"/><path d="M0 572q96-34 196-6t194-12v290H0z" fill="#c99f7a"/><path d="M0 604q110-34 214-8t176-16v264H0z" fill="url(#sand)"/>
<g fill="#b98c62" opacity=".55">${[0, 1, 2, 3].map((at) => `<ellipse cx="${250 + at * 26}" cy="${640 + at * 30 + (at % 2) * 8}" rx="7" ry="11" transform="rotate(-28 ${250 + at * 26} ${640 + at * 30})"/>`).join('')}</g>
<path d="M66 664c-12-2-18-14-10-22 6-6 22-5 26 3 4 9-5 20-16 19z" fill="#fbe3d2"/><path d="M66 662l-8-16M66 662l2-20M66 662l11-14" stroke="#d99f86" stroke-width="1.6"/>${leaves(['#8c8a58', '#b3a868', '#9c9660'])}`,
  })

/**
 * x and y are the lower left corner, so a shelf's floor can be passed as it is. The base is 48
 * wide and the loaf 24 high; the bakery sets them 52 apart, which leaves a small gap.
 */
const loaf = (x: number, y: number, color: string): string =>
  `<g><path d="M${x} ${y}c-3-17 8-24 24-24s27 7 24 24z" fill="${color}"/><path d="M${x + 12} ${y - 19}l5 9M${x + 22} ${y - 21}l5 10M${x + 32} ${y - 19}l4 8" stroke="#fbe5bd" stroke-width="2.6" stroke-linecap="round"/></g>`

/**
 * The cord hangs from the top of the picture to y, and the shade ends 18 below that. The glow is
 * painted first, so that cord and shade stay clear in front of it.
 */
const lamp = (x: number, y: number): string =>
  `${light(x, y + 20, 86, 0.8)}<path d="M${x} 0v${y}" stroke="#6b4a38" stroke-width="2"/><path d="M${x - 20} ${y + 18}c0-14 9-20 20-20s20 6 20 20z" fill="#d98f6e"/><ellipse cx="${x}" cy="${y + 18}" rx="12" ry="5" fill="#fff6d4"/>`

/**
 * The street fills the whole screen and is clipped to the pane, so its gradient runs over 844 and
 * not over the window. Between y 150 and 450 it shows from about 0.18 to 0.53, short of the stop
 * at .6. Clip path and frame repeat the same rectangle and have to change together. The awning
 * comes after the frame, whose top it covers, and the cup and plate come after the counter they
 * stand on.
 */
const bakery = (): string =>
  picture({
    defs: `${down('wall', '#fbeed8', '#f5dcb8 .5', '#dcb286')}${down('street', '#cfe4ee', '#f3efdc .6', '#f7dfae')}${down('counter', '#d7a273', '#b67c50 .25', '#8f5b3a')}<clipPath id="pane"><rect x="24" y="150" width="176" height="300" rx="10"/></clipPath>`,
    body: `${ground('url(#wall)')}
<g clip-path="url(#pane)">${ground('url(#street)')}<path d="M20 460V300h44v-40h50v60h36v-34h60v180z" fill="#c9b9a6" opacity=".6" filter="url(#b2)"/><circle cx="160" cy="338" r="44" fill="#a9bf8c" filter="url(#b2)"/><path d="M156 370h8v90h-8z" fill="#8f6f55"/></g>
<rect x="24" y="150" width="176" height="300" rx="10" fill="none" stroke="#a06a47" stroke-width="10"/><path d="M112 154v292M28 260h168" stroke="#a06a47" stroke-width="5"/><path d="M8 450h208v10a5 5 0 0 1-5 5H13a5 5 0 0 1-5-5z" fill="#8d5b3d"/>
<path d="M14 136h196l10 34q-10 12-21 0-10 12-21 0-11 12-22 0-11 12-22 0-11 12-22 0-11 12-22 0-11 12-22 0-11 12-22 0-10 12-21 0-10 12-21 0z" fill="#e9a08c"/><path d="M14 136h196l3 10H11z" fill="#f4bba9"/>
${[270, 356, 442].map((floor, at) => `${loaf(238, floor, at % 2 ? '#c98a4e' : '#d89a58')}${loaf(290, floor, at % 2 ? '#e0a862' : '#c07f47')}${loaf(342, floor, '#d2924f')}<rect x="226" y="${floor}" width="176" height="9" rx="2" fill="#a06a47"/><path d="M226 ${floor + 1}h176" stroke="#e0ac7e" stroke-width="2"/>`).join('')}
${lamp(268, 148)}${lamp(344, 128)}
${ground('url(#counter)', 560)}<path d="M0 562h390" stroke="#f0c596" stroke-width="4"/>
<g><ellipse cx="118" cy="560" rx="46" ry="8" fill="#fffaf0"/><path d="M84 556c4-22 20-28 34-28s30 6 34 28z" fill="#d89a58"/><path d="M100 534l8 12M116 529l6 14M132 532l4 10" stroke="#fbe5bd" stroke-width="3" stroke-linecap="round"/><path d="M262 524h40v26a10 10 0 0 1-10 10h-20a10 10 0 0 1-10-10z" fill="#fffaf0"/><path d="M302 532c14-2 14 18 0 17" fill="none" stroke="#fffaf0" stroke-width="5"/><path d="M274 514q-5-8 0-15t0-15M288 514q-5-8 0-15t0-15" fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round" opacity=".7"/></g>
<path d="M40 570h190l80 274H110z" fill="#fff0c8" opacity=".24" filter="url(#b14)"/>${leaves(['#5f7f52', '#86a66c', '#6d8d5c'])}`,
  })

/**
 * The moon is a pale circle with a second one over its left side, in a color close to the sky's at
 * that height; another sky needs another color there. The stars are lines of length .1 that show
 * as dots through their round ends. The sofa reaches down to y 584 and the floor starts at 566, so
 * the floor has to come first. The lamp's glow is painted before the sofa, or it would lie over
 * it.
 */
const livingRoom = (): string =>
  picture({
    defs: `${down('wall', '#e9cfae', '#dcae86 .5', '#a9724f')}${down('sky', '#3a4472', '#6b648f .6', '#a5829a')}${down('sofa', '#7f9a8a', '#5d7a6c')}${down('blanket', '#f3d9b0', '#e0b27e')}${down('floor', '#a9724f', '#7a4c34')}<clipPath id="pane"><rect x="34" y="132" width="158" height="230" rx="8"/></clipPath>`,
    body: `${ground('url(#wall)')}
<g clip-path="url(#pane)">${ground('url(#sky)')}<circle cx="146" cy="184" r="19" fill="#fff3cf"/><circle cx="138" cy="179" r="17" fill="#4a5180"/><path d="M58 168h.1M84 204h.1M70 236h.1M112 224h.1M172 232h.1M100 158h.1" stroke="#fff6d8" stroke-width="3" stroke-linecap="round"/><path d="M30 370v-70h34v-26h40v40h26v-22h42v80z" fill="#4c4a70"/><path d="M72 290h5v7h-5zM86 300h5v7h-5zM142 306h5v7h-5zM156 318h5v7h-5z" fill="#ffd98a"/></g>
<rect x="34" y="132" width="158" height="230" rx="8" fill="none" stroke="#f6e6cc" stroke-width="9"/><path d="M113 136v222M38 246h150" stroke="#f6e6cc" stroke-width="5"/>
<path d="M14 122h34q4 130-20 260H8q10-130 6-260zM212 122h-34q-4 130 20 260h20q-10-130-6-260z" fill="#c9846a" opacity=".92"/><path d="M4 122h218" stroke="#7a4a31" stroke-width="6" stroke-linecap="round"/>
<g><rect x="262" y="150" width="58" height="72" rx="4" fill="#fff8ea" stroke="#96613f" stroke-width="5"/><path d="M270 206l14-20 11 12 8-9 9 17z" fill="#8fae93"/><circle cx="302" cy="172" r="6" fill="#f4b473"/><rect x="334" y="184" width="40" height="50" rx="4" fill="#f7dccb" stroke="#96613f" stroke-width="5"/><path d="M354 222c-14-10-10-22 0-15 10-7 14 5 0 15z" fill="#d9705f"/></g>
${light(308, 320, 170)}<path d="M308 332v214M286 548h44" stroke="#6b4a38" stroke-width="5" stroke-linecap="round"/><path d="M276 338l14-48h36l14 48z" fill="#fff1cc"/><path d="M276 338h64" stroke="#e8c07e" stroke-width="3"/>
${ground('url(#floor)', 566)}
<g><rect x="10" y="414" width="262" height="120" rx="30" fill="url(#sofa)"/><rect x="-14" y="456" width="52" height="128" rx="24" fill="#6d8a7b"/><rect x="246" y="456" width="48" height="128" rx="24" fill="#6d8a7b"/><rect x="26" y="494" width="234" height="74" rx="18" fill="#8fab9b"/><path d="M143 498v66" stroke="#6d8a7b" stroke-width="3"/><rect x="46" y="446" width="62" height="58" rx="14" fill="#f0b38c" transform="rotate(-10 77 475)"/><path d="M160 424q46-14 88 0l8 112q-12 10-24 0-12 10-24 0-12 10-24 0-10 8-18 0z" fill="url(#blanket)"/><path d="M164 452q44-12 86 0M166 480q44-12 86 0" fill="none" stroke="#c98a5b" stroke-width="4" opacity=".6"/></g>
<ellipse cx="200" cy="716" rx="230" ry="92" fill="#e9c79c" opacity=".55"/><ellipse cx="200" cy="716" rx="180" ry="68" fill="none" stroke="#fff1d6" stroke-width="4" opacity=".5"/>${leaves(['#3f5b45', '#5c7c5c', '#4c6b4e'])}`,
  })

/**
 * The river starts at 398 and covers the lower half of the bright line along the shore, so it has
 * to follow it. The streaks on the water have their own fixed places and don't follow farLights;
 * another seed there leaves them where they are. Their start repeats after three and their length
 * after four, so no two of the seven have both alike: the fifth starts at y 416 and is 70 long.
 * The bank begins above the river's end at 598 and hides it.
 */
const riverside = (): string =>
  picture({
    defs: `${down('sky', '#3d4a7c', '#7a6c9c .45', '#d79a93 .9')}${down('river', '#b98a94', '#5f638f .35', '#3c4673')}${down('bank', '#5c7058', '#3c5145')}${down('wood', '#b27c54', '#7a4a31')}`,
    body: `${ground('url(#sky)', 0, 400)}<path d="M40 150h.1M96 128h.1M150 176h.1M206 140h.1M262 168h.1M66 210h.1M228 214h.1M340 140h.1M120 232h.1" stroke="#fff6d8" stroke-width="3" stroke-linecap="round" opacity=".85"/>
<path d="M0 400v-62h30v-30h34v44h28v-70h36v52h30v-24h42v40h30v-58h32v44h34v-26h40v36h54v54z" fill="#554f7c"/>
${farLights(21, [10, 318, 370, 70], 14)}<path d="M0 398h390" stroke="#ffd9a0" stroke-width="3" opacity=".6"/>
${ground('url(#river)', 398, 200)}
<g stroke-linecap="round" stroke-width="5" opacity=".6">${[34, 92, 128, 196, 262, 318, 362].map((x, at) => `<path d="M${x} ${410 + (at % 3) * 6}v${70 + (at % 4) * 18}" stroke="${['#ffc76b', '#ffe2a0', '#ff9e6b'][at % 3]}" stroke-dasharray="9 12"/>`).join('')}</g>
<path d="M20 470h70M210 452h80M120 512h90M288 534h78" stroke="#fff" stroke-width="2" stroke-linecap="round" opacity=".26"/>
<path d="M0 578q120-22 220-8t170-10v284H0z" fill="url(#bank)"/>
${light(318, 214, 150)}<path d="M318 232v378" stroke="#2f3350" stroke-width="7" stroke-linecap="round"/><path d="M302 612h32" stroke="#2f3350" stroke-width="9" stroke-linecap="round"/><path d="M300 232l6-34h24l6 34z" fill="#fff4cf"/><path d="M300 198q18-16 36 0z" fill="#2f3350"/>
<g><rect x="56" y="520" width="196" height="13" rx="5" fill="url(#wood)"/><rect x="56" y="540" width="196" height="13" rx="5" fill="url(#wood)"/><rect x="48" y="572" width="212" height="16" rx="6" fill="url(#wood)"/><path d="M48 575h212" stroke="#e0ac7e" stroke-width="2"/><path d="M72 516v104M236 516v104" stroke="#2f3350" stroke-width="7" stroke-linecap="round"/><path d="M168 572v-22h26v16a6 6 0 0 1-6 6z" fill="#fff3df"/><path d="M194 554c9-1 9 11 0 11" fill="none" stroke="#fff3df" stroke-width="3.5"/></g>
<path d="M210 600h180v244H150z" fill="#ffe3b0" opacity=".16" filter="url(#b14)"/>${leaves(['#2f4638', '#4a6a50', '#3b5744'])}`,
  })

/** Where people meet, each as seen by whoever sits there. */
export const MEETING_PLACES = { bookshop, lookout, seaside, bakery, livingRoom, riverside }
/**
 * The keys are the names of the functions themselves, so renaming one changes the key its callers
 * use. The values are functions too, and a picture is drawn when one is called, not when the
 * module loads.
 */
export type MeetingPlaceKey = keyof typeof MEETING_PLACES
