/*
 * Keeps the switches for height and name tags in the composer's state and tells the app which tags
 * to draw. Each setter writes the state, then the switch's aria-checked, then calls showTags,
 * which reads the state back. The poses sheet holds tags back without changing the stored choices,
 * so they return when showTags next runs under another sheet.
 */
import type { Composer } from '../composer'
import { onTap } from '../elements'

/** The tags rest while the couple is as small as above the poses; a shot has them as the switches say. */
export function showTags({ app, state, sheet }: Composer, { inShot = false } = {}): void {
  const isRoomy = inShot || sheet !== 'poses'
  app.setHeightLabelsVisible(isRoomy && state.heightLabelsVisible)
  app.setNameLabelsVisible(isRoomy && state.nameLabelsVisible)
}

export function setHeightLabelsVisible(composer: Composer, isOn: boolean): void {
  composer.state.heightLabelsVisible = isOn
  composer.find('#height-toggle')?.setAttribute('aria-checked', String(isOn))
  showTags(composer)
}

export function setNameLabelsVisible(composer: Composer, isOn: boolean): void {
  composer.state.nameLabelsVisible = isOn
  composer.find('#name-toggle')?.setAttribute('aria-checked', String(isOn))
  showTags(composer)
}

export function bindTagSwitches(composer: Composer): void {
  const { state, find } = composer
  // The state is read at the tap, so a change made through the setter in between is toggled
  // correctly.
  onTap(find('#height-toggle'), () => setHeightLabelsVisible(composer, !state.heightLabelsVisible))
  onTap(find('#name-toggle'), () => setNameLabelsVisible(composer, !state.nameLabelsVisible))
}
