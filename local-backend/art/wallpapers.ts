/**
 * Draws phone wallpapers as SVG from a table of sky colours and ready fragments. Every fragment is
 * laid out for a screen of 390 by 844, and drawWallpaper puts it over a vertical gradient of its
 * sky. Stars and petals are computed when the module loads, with plain arithmetic in place of
 * random numbers, so a picture looks the same after every start.
 */
const WIDTH = 390
const HEIGHT = 844

interface WallpaperArt {
  displayName: string
  /** From top to bottom. */
  sky: string[]
  /**
   * Markup in the 390 by 844 space, painted over the sky. An id used in it must differ from "s",
   * which drawWallpaper gives to the gradient.
   */
  draw: string
}

/**
 * The filter area reaches half a width and height past the shape on each side, so that the soft
 * edge isn't cut off.
 */
const blur = (id: string, by: number) =>
  `<filter id="${id}" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="${by}"/></filter>`

/**
 * Radius repeats every four stars, from 0.6 to 1.65, and opacity every three, from 0.4 to 0.9, so
 * the two patterns coincide only every twelve.
 */
const stars = (count: number) =>
  Array.from({ length: count }, (_, index) => {
    // Multiples wrapped by the remainder scatter the points: star 3 has x 412.5 % 390 = 22.5 and y
    // 267.9. Wrapping y at 460 keeps the stars above the hills.
    const [x, y] = [(index * 137.5) % WIDTH, (index * 89.3) % 460]
    return `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${(0.6 + (index % 4) * 0.35).toFixed(2)}" opacity="${0.4 + (index % 3) * 0.25}"/>`
  }).join('')

/** Calm pictures, quiet where the home screen's icons and names stand. */
export const WALLPAPER_ART: Record<string, WallpaperArt> = {
  morning: {
    displayName: '晨雾',
    sky: ['#dfeaf2', '#fbead1', '#f8e3cf'],
    draw: `<circle cx="286" cy="214" r="42" fill="#fff6da"/>
<path d="M0 470c70-60 120-66 190-30s130 30 200-34v438H0z" fill="#cfdccb"/>
<path d="M0 590c90-56 150-40 220-16s120 18 170-30v300H0z" fill="#b3c9ae"/>
<path d="M0 716c80-36 170-44 250-14s110 12 140-8v150H0z" fill="#93b08f"/>`,
  },
  sea: {
    displayName: '海盐',
    sky: ['#bfe0ef', '#e6f4f6', '#fdf3dd'],
    draw: `<circle cx="96" cy="180" r="34" fill="#fffbe8"/>
<path d="M0 470h390v374H0z" fill="#9cc9d6"/><path d="M0 540c60-14 130 14 200 0s130-14 190 0v304H0z" fill="#7fb5c6"/>
<path d="M0 690c70-26 140 10 210-6s120-20 180 4v156H0z" fill="#f2dfba"/><path d="M0 682c70-26 140 10 210-6s120-20 180 4" fill="none" stroke="#fff" stroke-width="7" opacity=".8"/>`,
  },
  dusk: {
    displayName: '晚霞',
    sky: ['#8d86b8', '#e7a9a9', '#fbd3a1'],
    draw: `<circle cx="195" cy="452" r="58" fill="#ffe9bd"/>
<path d="M0 520l74-66 62 50 70-86 84 92 54-40 46 44v330H0z" fill="#9b7f9f"/>
<path d="M0 620c80-50 130-20 200-34s120-40 190-4v262H0z" fill="#77688c"/><path d="M0 730c90-34 160-8 240-14s110-16 150 0v128H0z" fill="#5a5272"/>`,
  },
  night: {
    displayName: '星夜',
    sky: ['#161b30', '#2a3357', '#4b5480'],
    draw: `<g fill="#fff">${stars(70)}</g><path d="M300 150a44 44 0 1 1-40-62 36 36 0 0 0 40 62z" fill="#f5ecd0"/>
<path d="M0 610c70-50 140-40 210-12s120 10 180-26v272H0z" fill="#232a47"/><path d="M0 720c90-40 170-20 240-8s110-8 150-22v154H0z" fill="#181d33"/>`,
  },
  cloud: {
    displayName: '奶油云',
    sky: ['#cfe1f4', '#e9eefb', '#fbeef0'],
    draw: `${blur('c', 9)}<g fill="#fff" filter="url(#c)" opacity=".92">
<path d="M-30 300c10-44 62-58 92-30 22-46 96-40 106 14 42-8 66 40 36 66H-12c-22-8-28-30-18-50z"/>
<path d="M210 500c8-40 56-52 82-24 24-40 88-30 96 16 44-6 60 44 30 64H226c-24-8-30-36-16-56z"/>
<path d="M-40 742c14-48 78-56 104-20 30-44 104-34 112 18 50-12 86 40 52 76H-30z"/></g>`,
  },
  petals: {
    displayName: '落花',
    sky: ['#fdeff1', '#fbe3e6', '#f9d5da'],
    draw: Array.from({ length: 16 }, (_, index) => {
      // The same wrapping, with y kept from 40 to 819: petal 3 lands at x 447 % 390 = 57 and y 40
      // + 633 = 673, turned by 141 degrees.
      const [x, y, turn] = [(index * 149) % WIDTH, 40 + ((index * 211) % 780), index * 47]
      // Sizes cycle through 0.7, 1.05 and 1.4 while the two pinks alternate.
      return `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${0.7 + (index % 3) * 0.35})" d="M0 0c14-16 30-8 26 8s-22 18-26-8z" fill="${index % 2 ? '#f2b3bd' : '#f7c9d0'}" opacity=".8"/>`
    }).join(''),
  },
  lamp: {
    displayName: '窗光',
    sky: ['#efe2cf', '#e9d6bb', '#dcc19d'],
    draw: `${blur('l', 5)}<g transform="skewY(-14)" fill="#fff3d6" opacity=".75" filter="url(#l)">
<path d="M70 250h110v150H70zM196 250h110v150H196zM70 416h110v150H70zM196 416h110v150H196z"/></g>
<path d="M0 760h390v84H0z" fill="#b98f66"/>`,
  },
  ink: {
    displayName: '远山',
    sky: ['#f4f3f0', '#e9e8e4', '#dedcd6'],
    draw: `<circle cx="292" cy="190" r="30" fill="#d9604c" opacity=".85"/>
<path d="M0 500c40-20 70-90 110-92s60 60 100 54 50-50 84-48 60 60 96 62v368H0z" fill="#b9b9b5" opacity=".6"/>
<path d="M0 610c60-10 90-72 140-70s70 54 120 50 80-30 130-10v264H0z" fill="#8e908e" opacity=".7"/><path d="M0 740c70-30 150-34 220-8s120 6 170-8v120H0z" fill="#5d6161" opacity=".85"/>`,
  },
}

export function drawWallpaper({ sky, draw }: WallpaperArt): string {
  // Spreads the colours evenly, three of them at 0, 0.5 and 1. A sky needs at least two, since a
  // single one would divide 0 by 0.
  const stops = sky.map((color, at) => `<stop offset="${at / (sky.length - 1)}" stop-color="${color}"/>`)
  // The stated size is three times the drawing space, 1170 by 2532. On a screen of other
  // proportions, slice fills it and crops the overhang equally on both sides instead of leaving
  // bars.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH * 3}" height="${HEIGHT * 3}" viewBox="0 0 ${WIDTH} ${HEIGHT}" preserveAspectRatio="xMidYMid slice">
<linearGradient id="s" x2="0" y2="1">${stops.join('')}</linearGradient><rect width="${WIDTH}" height="${HEIGHT}" fill="url(#s)"/>${draw}</svg>`
}
