/*
 * Fills the people sheet and keeps one chosen person in step on the cards, in the avatar row and
 * on the stage. Setting up builds the row, places it in the sheet and selects 'A'; later picks in
 * the row go through the same selection. Two further functions write the composer's names into the
 * page.
 */
import type { PersonId } from '@/pose/engine/figures/person'
import type { Composer } from '../composer'
import { createPart, setLabel, setText } from '../elements'
import { buildAvatarRow, markAvatar } from './avatar-row'

export function selectPeoplePerson(composer: Composer, person: PersonId): void {
  composer.peoplePerson = person
  for (const card of composer.findAll('.person-card')) {
    // The page's cards carry lower-case ids, so person 'A' matches data-person "a".
    card.classList.toggle('is-selected', card.dataset.person === person.toLowerCase())
  }
  markAvatar(composer, 'people', person)
  // The choice is stored and painted whichever sheet is open, but the stage is touched only while
  // the people sheet is.
  if (composer.sheet !== 'people') return
  composer.app.setPersonHighlight(person)
  composer.app.setHandMarker(null)
}

export function setUpPeopleSheet(composer: Composer): void {
  const cards = composer.find('.person-grid')
  const avatars = buildAvatarRow(composer, 'people', (person) => selectPeoplePerson(composer, person))
  // Appending a grid that is already in the page moves it, so it ends up below the avatars.
  composer.find('#sheet-people')?.append(avatars, ...(cards ? [cards] : []))
  // Has to follow the append, because markAvatar looks for the cards under #sheet-people.
  selectPeoplePerson(composer, 'A')
}

/** Their names on the cards, each with a dot in the colour that the host chose for them. */
export function nameCards({ find, names, state }: Composer, hasHostColors: boolean): void {
  for (const person of ['A', 'B'] as const) {
    const name = find(`.person-card[data-person="${person.toLowerCase()}"] .person-name`)
    const dot = createPart('person-dot')
    setText(name, names[person])
    name?.prepend(dot)
    // Without colours from the host the dot gets no inline style.
    if (!hasHostColors) continue
    const color = state[`color${person}`]
    dot.style.background = color
    dot.style.boxShadow = `0 0 0 2px rgb(255 255 255 / 75%), 0 0 8px ${color}`
  }
}

/** Names where the page has those of the catalogue. */
export function showNames({ find, names }: Composer): void {
  for (const person of ['A', 'B'] as const) {
    setText(find(`[data-free-person="${person}"]`), names[person])
    const tile = find(`.shot-ref[data-who="${person}"]`)
    setText(tile?.querySelector('.shot-ref-name') ?? null, names[person])
    setLabel(tile?.querySelector('input') ?? null, `上传${names[person]}的参考图`)
  }
}
