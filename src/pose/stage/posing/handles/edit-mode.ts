/*
 * Switches editing on and off, with the state mirrored in a data attribute of the root element,
 * and narrows the handles by person and group. Switching in either direction ends a drag.
 */
import { PERSON_IDS } from '../../../engine/figures/person'
import { EDIT_GROUPS } from '../../handles/handle-table'
import type { EditFilter } from '../../pose-stage-api'
import { endDrag } from '../drags/gesture'
import type { Posing } from '../posing'

export function setEditMode(posing: Posing, isOn: boolean): void {
  const { stage } = posing
  stage.editMode = isOn
  stage.root.dataset.edit = isOn ? 'on' : 'off'
  endDrag(posing)
}

/** Which handles show. What isn't there to choose from changes nothing. */
export function setEditFilter({ stage }: Posing, { persons, group }: EditFilter): void {
  // Unknown ids drop out and anything but an array counts as empty, so the set of persons never
  // becomes empty here.
  const known = PERSON_IDS.filter((person) => Array.isArray(persons) && persons.includes(person))
  if (known.length > 0) stage.editFilter.persons = new Set(known)
  if (group && Object.hasOwn(EDIT_GROUPS, group)) stage.editFilter.group = group
}
