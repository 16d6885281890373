/*
 * Chooses a place and an hour by the words of a pose and draws them as two SVG strings, one to go
 * behind the couple and one to go over them. drawScene supplies the base picture; the decorations
 * are strings built once when the module loads, so they are the same in each drawing. Their
 * coordinates count on a canvas of 400 by 711.
 */
import { drawScene, type SceneStyle } from '../scenes'

interface Surroundings {
  pose: string
  hands: string
  isNight: boolean
}

/** Where a pose belongs, by what it is called. */
const PLACES: [words: RegExp, place: SceneStyle['place']][] = [
  [/躺|睡|膝枕|坐|忙碌|摸摸头|电视|弹琴|装箱|书|壁咚|大头贴|衣服/, 'window'],
  [/伞|围巾|牵手|边拍|青春/, 'street'],
  [/婚礼|单膝|散步|背着|公主/, 'sea'],
]

/**
 * Spreads the points by fixed steps instead of chance, so the picture stays the same. With height
 * 400 they begin at (37, 23), (186, 234) and (335, 45), where the third y, 445, has wrapped round.
 */
const scatter = (count: number, height: number, draw: (x: number, y: number, at: number) => string): string =>
  Array.from({ length: count }, (_, at) => draw((at * 149 + 37) % 400, (at * 211 + 23) % height, at)).join('')

const STARS = `<g fill="#fff6dc">${scatter(26, 400, (x, y, at) => `<circle cx="${x}" cy="${y}" r="${at % 3 ? 1 : 1.8}"/>`)}</g>`

const CLOUDS = `<g fill="#fff" opacity=".6"><path d="M28 150a16 16 0 0 1 24-16 23 23 0 0 1 42 2 15 15 0 0 1 12 14z"/><path d="M262 74a11 11 0 0 1 17-11 17 17 0 0 1 31 1 11 11 0 0 1 9 10z"/></g>`

const PETALS = `<g fill="#fbd3d6">${scatter(14, 640, (x, y, at) => `<ellipse cx="${x}" cy="${y}" rx="5" ry="3" transform="rotate(${at * 47} ${x} ${y})"/>`)}</g>`

const RAIN = `<g stroke="#fff" stroke-width="1.5" stroke-linecap="round" opacity=".55">${scatter(44, 711, (x, y) => `<path d="M${x} ${y}l-4 15"/>`)}</g>`

const FLOWERS = scatter(11, 60, (x, y, at) => {
  const color = ['#fff8ec', '#f9c98b', '#f7b6c2'][at % 3]
  return `<g transform="translate(${x} ${650 + y})"><path d="M0 0V12" stroke="#6f9160" stroke-width="2"/><circle r="4.6" fill="${color}"/><circle r="1.7" fill="#e6a93a"/></g>`
})

const lit = (x: number, top: number) =>
  Array.from({ length: 8 }, (_, at) => {
    const y = top + at * 50
    return `<rect x="${x}" y="${y}" width="17" height="24" rx="3" opacity="${at % 3 ? 0.85 : 0.3}"/><rect x="${x + 32}" y="${y}" width="17" height="24" rx="3" opacity="${at % 2 ? 0.85 : 0.3}"/>`
  }).join('')
const HOUSES = `<g fill="#ffdf9e">${lit(18, 240)}${lit(326, 168)}</g>`

const CURTAINS = `<path d="M0 0H62Q50 250 24 420Q14 480 18 556H0zM400 0H338Q350 250 376 420Q386 480 382 556H400z" fill="#f4d9c6"/>
<path d="M20 0Q22 260 6 470M380 0Q378 260 394 470" fill="none" stroke="#e6c3ab" stroke-width="4"/>`

/** A string of little lamps. */
const LAMPS = `<path d="M-10 60Q100 150 200 96T410 70" fill="none" stroke="#20263c" stroke-width="1.6"/>
<g fill="#ffe3a0">${[
  [22, 78],
  [70, 102],
  [122, 112],
  [172, 106],
  [226, 85],
  [280, 72],
  [334, 68],
  [382, 68],
]
  .map(([x, y]) => `<circle cx="${x}" cy="${y}" r="16" opacity=".24"/><circle cx="${x}" cy="${y}" r="5"/>`)
  .join('')}</g>`

/** The place behind the two, and what lies between them and the camera. */
export function drawSurroundings({ pose, hands, isNight }: Surroundings): { behind: string; before: string } {
  // The first match wins: 牵手散步 fits street and sea and goes to the street.
  const place = PLACES.find(([words]) => words.test(pose))?.[1] ?? 'hills'
  const hour = isNight ? 'night' : place === 'sea' || place === 'street' ? 'dusk' : 'morning'
  // Keyed by place, so a new place needs an entry here too.
  const dressing = { hills: FLOWERS, sea: '', street: HOUSES, window: CURTAINS }[place]
  const isOutside = place !== 'window'
  // An umbrella among the hands brings rain as well, though the place depends on the pose alone.
  const isRaining = isOutside && /伞/.test(pose + hands)
  // This goes in before the first circle of the scene, so what the scene paints from there on
  // covers it. A scene without a circle would drop it.
  const air = isNight ? STARS : isOutside ? CLOUDS : ''
  // The sky first, then what stands before it.
  const scene = drawScene({ place, hour, width: 400, height: 711 }).replace(/<circle/, `${air}<circle`)
  return {
    behind: `${scene}${dressing}${isNight ? LAMPS : isOutside && !isRaining ? PETALS : ''}`,
    before: [
      isRaining ? RAIN : '',
      isNight ? '<path d="M0 0H400V711H0z" fill="#1d2450" opacity=".12"/>' : '',
    ].join(''),
  }
}
