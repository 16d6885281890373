/*
 * Ties each person's card to the composer's state and the stage. A change on a slider, colour
 * input or swatch is written to the state first, then painted on the card, then passed to the app:
 * colours at once, heights with the next animation frame. bindPersonCards wires this up and paints
 * the current state on the cards without sending it to the app. Swatch clicks are caught on the
 * card, so swatches put in later work too.
 */
import { PERSON_IDS, type PersonId } from '@/pose/engine/figures/person'
import type { Composer } from '../composer'
import { createButton, setText } from '../elements'
import type { ColorSwatch } from '../mount-types'
import { bindHeightSlider } from './height-slider'

const keyOf = (person: PersonId) => person.toLowerCase()
const cardOf = (composer: Composer, person: PersonId) =>
  composer.find(`.person-card[data-person="${keyOf(person)}"]`)
const sliderOf = (composer: Composer, person: PersonId) =>
  composer.find<HTMLInputElement>(`#height-${keyOf(person)}`)

/** Shows a person's height on the card; the stage hears of it elsewhere. */
function showHeight(composer: Composer, person: PersonId): void {
  const slider = sliderOf(composer, person)
  if (!slider) return
  const [min, max] = [Number(slider.min), Number(slider.max)]
  const height = composer.state[`height${person}`]
  slider.value = String(height)
  setText(composer.find(`#height-${keyOf(person)}-value`), `${height} cm`)
  // Read back from the slider, because a range input holds its value within its limits. From 150
  // to 190, a height of 160 fills 10 / 40, or 25%. Equal limits give 0 instead of a division by
  // zero.
  const share = max === min ? 0 : (Number(slider.value) - min) / (max - min)
  cardOf(composer, person)?.style.setProperty('--fill', `${share * 100}%`)
}

/**
 * Goes to the app at once, without a booked frame. Should a frame still be pending, it sends these
 * same heights, as it reads the state only when it runs.
 */
export function setComposerHeights(composer: Composer, heightA: number, heightB: number): void {
  Object.assign(composer.state, { heightA, heightB })
  for (const person of PERSON_IDS) showHeight(composer, person)
  composer.app.setHeights(heightA, heightB)
}

/** However fast the finger is, the couple grows once a picture. */
function createHeightBooking({ app, state, cleanUps }: Composer): () => void {
  let frame = 0
  // The closure reads the variable at clean-up time, so it cancels the latest frame and not the
  // one known now.
  cleanUps.push(() => cancelAnimationFrame(frame))
  return () => {
    // Drops the frame booked before; several input events between two pictures thus lead to one
    // call with the newest heights.
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(() => app.setHeights(state.heightA, state.heightB))
  }
}

function showColor(composer: Composer, person: PersonId): void {
  const color = composer.state[`color${person}`]
  const card = cardOf(composer, person)
  const input = composer.find<HTMLInputElement>(`#color-${keyOf(person)}`)
  if (input) input.value = color
  card?.style.setProperty('--accent', color)
  for (const swatch of card?.querySelectorAll<HTMLElement>('[data-color]') ?? []) {
    // Only the swatch's side is lowered here; the state's side was lowered by wear. "#FF8800" on a
    // swatch therefore matches "#ff8800" in the state.
    swatch.setAttribute('aria-pressed', String(swatch.dataset.color?.toLowerCase() === color))
  }
}

function wear(composer: Composer, person: PersonId, color: string): void {
  const { state, app } = composer
  state[`color${person}`] = color.toLowerCase()
  showColor(composer, person)
  app.setColors(state.colorA, state.colorB)
}

/** The host's colours in place of the page's own. */
export function applyHostSwatches(composer: Composer, swatches: readonly ColorSwatch[]): void {
  // An empty list leaves the page's own swatches in place.
  if (swatches.length === 0) return
  for (const palette of composer.findAll('.palette')) {
    // Only the swatches go. The .custom-color element stays and marks the spot before which the
    // new ones are put.
    palette.querySelectorAll('.swatch').forEach((swatch) => swatch.remove())
    // Built anew for each palette, since an element can stand in only one place in the page.
    const buttons = swatches.map(({ color, label }) => {
      // The button's own handler does nothing: the click bubbles to the listener on the card,
      // which reads data-color.
      const button = createButton({ className: 'swatch', label, data: { color } }, () => undefined)
      button.style.setProperty('--swatch', color)
      button.setAttribute('aria-pressed', 'false')
      return button
    })
    palette.querySelector('.custom-color')?.before(...buttons)
  }
}

export function bindPersonCards(composer: Composer): void {
  const bookHeights = createHeightBooking(composer)
  for (const person of PERSON_IDS) {
    const slider = sliderOf(composer, person)
    slider?.addEventListener('input', () => {
      composer.state[`height${person}`] = Number(slider.value)
      showHeight(composer, person)
      bookHeights()
    })
    // A drag ends in the same input event that the listener above handles, so dragging and keys
    // share one path.
    if (slider) bindHeightSlider(slider, composer.app.setOrbitEnabled)
    const input = composer.find<HTMLInputElement>(`#color-${keyOf(person)}`)
    input?.addEventListener('input', () => wear(composer, person, input.value))
    cardOf(composer, person)?.addEventListener('click', ({ target }) => {
      // closest also finds the swatch when the click lands on something inside it. A click
      // elsewhere on the card yields no colour and changes nothing.
      const color = (target as Element).closest<HTMLElement>('[data-color]')?.dataset.color
      if (color) wear(composer, person, color)
    })
    showHeight(composer, person)
    showColor(composer, person)
  }
}
