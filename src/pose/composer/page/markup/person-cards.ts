/*
 * Builds the two person cards, each with a height slider and a palette, from one table. The limits
 * of the slider come from the engine, so page and figures share one range.
 */
import { HEIGHT_RANGE_CM } from '@/pose/engine/figures/proportions'

interface PersonCard {
  /** As ids spell the person. */
  readonly key: 'a' | 'b'
  readonly name: string
  /**
   * Starting height in centimetres. It has to lie within `HEIGHT_RANGE_CM`: a range input clamps
   * its value, but the text beside it shows the number as written.
   */
  readonly height: number
  /** The first one is worn. */
  readonly colors: readonly (readonly [color: string, label: string])[]
}

const PEOPLE: readonly PersonCard[] = [
  {
    key: 'a',
    name: '人物 A',
    height: 165,
    colors: [
      ['#91a7bd', '雾蓝'],
      ['#d98772', '陶土珊瑚'],
      ['#738fae', '深雾蓝'],
      ['#bd8ca0', '灰粉'],
    ],
  },
  {
    key: 'b',
    name: '人物 B',
    height: 185,
    colors: [
      ['#d6b1ba', '灰粉'],
      ['#6e9b94', '灰绿'],
      ['#c1846f', '砖红'],
      ['#9e8baf', '灰紫'],
    ],
  },
]

const { min, max, step } = HEIGHT_RANGE_CM

function personCard({ key, name, height, colors }: PersonCard): string {
  // The cast promises at least one colour; an empty list would throw while the module loads. For
  // `a` this gives `#91a7bd`, which becomes the accent, the value of the colour input and the one
  // swatch with `aria-pressed="true"`.
  const [[worn]] = colors as [readonly [string, string]]
  const swatches = colors.map(
    ([color, label]) =>
      `<button type="button" class="swatch" data-color="${color}" style="--swatch: ${color}" aria-label="${label}" aria-pressed="${color === worn}"></button>`,
  )
  return `
<article class="person-card" data-person="${key}" style="--accent: ${worn}">
  <div class="person-head">
    <span class="person-name"><i class="person-dot"></i>${name}</span>
    <output id="height-${key}-value" class="height-value" for="height-${key}">${height} cm</output>
  </div>
  <label class="sr-only" for="height-${key}">${name} 身高</label>
  <div class="height-slider-hit">
    <input type="range" id="height-${key}" class="height-control" min="${min}" max="${max}" step="${step}" value="${height}" />
  </div>
  <div class="palette" data-heading="服饰配色" role="group" aria-label="${name} 主色">
    ${swatches.join('')}
    <label class="custom-color" aria-label="自定义${name} 主色"><input type="color" id="color-${key}" value="${worn}" aria-label="自定义${name} 主色" /></label>
  </div>
</article>`
}

export const personCards = `<div class="person-grid">${PEOPLE.map(personCard).join('')}</div>`
