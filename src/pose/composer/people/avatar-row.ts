/*
 * Builds a row of buttons, one for each id in PERSON_IDS, and repaints which of them is chosen. A
 * fresh row has no card pressed; the choice shows once markAvatar runs, and that finds cards only
 * inside the sheet of the given context.
 */
import { PERSON_IDS, type PersonId } from '@/pose/engine/figures/person'
import type { Composer } from '../composer'
import { createButton, createGroup } from '../elements'

/** Chooses one of the two by name. */
export function buildAvatarRow(
  { names }: Composer,
  context: 'people' | 'props',
  onPick: (person: PersonId) => void,
): HTMLElement {
  const row = createGroup('dezaz-avatar-row', '选择人物')
  row.dataset.avatarContext = context
  for (const who of PERSON_IDS) {
    const name = names[who]
    const card = createButton(
      { className: 'dezaz-avatar-card', text: name, label: name, data: { who } },
      () => onPick(who),
    )
    card.setAttribute('aria-pressed', 'false')
    row.append(card)
  }
  return row
}

export function markAvatar({ findAll }: Composer, context: 'people' | 'props', person: PersonId): void {
  for (const card of findAll(`#sheet-${context} .dezaz-avatar-card`)) {
    // The id that buildAvatarRow stored as data-who is compared unchanged, so upper and lower case
    // matter here.
    const isChosen = card.dataset.who === person
    card.classList.toggle('is-selected', isChosen)
    card.setAttribute('aria-pressed', String(isChosen))
  }
}
