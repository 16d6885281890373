import { clampToContainer, PET_SIZE } from './pet-position'

const STEP = 56
const TRIES = 6
/** A wider one can be tapped beside the pet. */
const WIDEST_BUTTON = 160
const PROBES = [
  [0.5, 0.5],
  [0.5, 0.95],
  [0.1, 0.3],
  [0.9, 0.3],
  [0.1, 0.7],
  [0.9, 0.7],
] as const

/** From `rest` upwards, the first place at which the pet in this layer covers no button of the page. */
export function freeTop(layer: HTMLElement, rest: number, right: number): number {
  const { right: edge, top, height } = layer.getBoundingClientRect()
  const left = edge - right - PET_SIZE
  for (let step = 0; step < TRIES; step++) {
    const place = clampToContainer(rest - step * STEP, height)
    if (!coversButton(layer, left, top + place)) return place
  }
  return rest
}

function coversButton(layer: HTMLElement, left: number, top: number): boolean {
  return PROBES.some(([x, y]) =>
    document.elementsFromPoint(left + PET_SIZE * x, top + PET_SIZE * y).some((element) => {
      const button = element.closest('button, a, [role=button]')
      return button && !layer.contains(button) && button.getBoundingClientRect().width <= WIDEST_BUTTON
    }),
  )
}
