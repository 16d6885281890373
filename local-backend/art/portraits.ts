/** How a flat portrait is drawn: one warm ground, simple shapes, two dots and a smile, a little blush. */
export interface PortraitStyle {
  /**
   * Only drawPortrait paints this and top; drawHead reads just hair, skin and cut.
   */
  ground: string
  hair: string
  top: string
  skin: string
  cut: 'long' | 'short' | 'bob'
}

/**
 * Paths lie in the portrait's 200 by 200 space. The back is painted before the shoulders and the
 * front last, so the fringe covers the top of the face. Each cut needs both halves, or the Record
 * fails to compile.
 */
const CUTS: Record<PortraitStyle['cut'], { back: string; front: string }> = {
  long: {
    back: 'M60 92c0-32 17-50 40-50s40 18 40 50v48c0 6-5 10-10 10h-8V92H78v58h-8c-5 0-10-4-10-10z',
    front: 'M68 92c-2-28 12-44 32-44s34 16 32 44c-3-8-5-13-8-17-14-1-26-6-34-14-5 10-13 21-22 31z',
  },
  bob: {
    back: 'M62 94c0-32 16-50 38-50s38 18 38 50c0 10-2 20-6 26-4 5-12 4-14-2V92H82v26c-2 6-10 7-14 2-4-6-6-16-6-26z',
    front: 'M69 92c-2-27 12-42 31-42s33 15 31 42c-4-9-8-15-14-19-16 2-30-2-37-8-2 10-6 19-11 27z',
  },
  short: {
    back: 'M66 92c-4-30 10-48 34-48s38 18 34 48c-2 4-4 6-6 6H72c-2 0-4-2-6-6z',
    front: 'M68 88c-6-26 8-42 32-42s38 16 32 42c-3-7-5-12-8-15-16 2-34 0-46-6-4 6-7 13-10 21z',
  },
}

/** Where the head turns, each from -1 to 1, and whether its eyes are open. */
export interface Expression {
  /**
   * Scaled by 12 across and 8 down, so [1, -0.5] moves the features 12 units right and 4 up.
   */
  turn?: readonly [x: number, y: number]
  isDreaming?: boolean
}

const OPEN_EYES =
  '<circle cx="88" cy="95" r="3.4" fill="#3c2a24"/><circle cx="112" cy="95" r="3.4" fill="#3c2a24"/>'
const CLOSED_EYES =
  '<path d="M82 94q6 6 12 0M106 94q6 6 12 0" fill="none" stroke="#3c2a24" stroke-width="2.6" stroke-linecap="round"/>'

/** The head alone, its face around (100, 94): the hair that falls behind the shoulders, and the rest. */
export function drawHead(
  { hair, skin, cut }: PortraitStyle,
  { turn = [0, 0], isDreaming = false }: Expression = {},
): { behind: string; front: string } {
  const { back, front } = CUTS[cut]
  // Eyes, cheeks and mouth are kept together so that a turn shifts them as one, while skull, neck
  // and hair stay where they are.
  const face = `${isDreaming ? CLOSED_EYES : OPEN_EYES}
<ellipse cx="79" cy="105" rx="6" ry="3.6" fill="#f29c9c" opacity=".55"/><ellipse cx="121" cy="105" rx="6" ry="3.6" fill="#f29c9c" opacity=".55"/>
<path d="M92 109q8 7 16 0" fill="none" stroke="#c9705c" stroke-width="3" stroke-linecap="round"/>`
  // With both at 0 the face goes in without a group around it; one value other than 0 is enough to
  // add the translate.
  const [x, y] = turn
  return {
    behind: `<path d="${back}" fill="${hair}"/>`,
    front: `<path d="M87 122h26v24c0 9-26 9-26 0z" fill="${skin}"/>
<path d="M87 128c8 6 18 6 26 0v8c-8 5-18 5-26 0z" fill="#000" opacity=".05"/>
<ellipse cx="100" cy="94" rx="32" ry="35" fill="${skin}"/>
${x || y ? `<g transform="translate(${x * 12} ${y * 8})">${face}</g>` : face}
<path d="${front}" fill="${hair}"/>`,
  }
}

export function drawPortrait(style: PortraitStyle): string {
  // The two halves come apart because the shoulders must be painted between them. No expression is
  // passed, so a portrait looks straight ahead with open eyes.
  const { behind, front } = drawHead(style)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 200 200">
<rect width="200" height="200" fill="${style.ground}"/>
${behind}
<path d="M36 206c0-40 26-58 64-58s64 18 64 58z" fill="${style.top}"/>
${front}
</svg>`
}
