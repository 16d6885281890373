import { FIGURE_PROPORTIONS } from '../../engine/figures/proportions'
import type { PersonId } from '../../engine/figures/person'
import type { Stage } from '../stage'
import { figureOf } from './figure-of'
import { findMattress, mattressTop, personsOnBed } from './presets/bed-support'

/** How high the ankles are of somebody whose feet stand on what is below them. */
export function groundHeight({ pose, environment }: Stage, person: PersonId): number {
  const mattress = personsOnBed(pose.rig).includes(person) && findMattress(environment?.colliders ?? [])
  const ankle = FIGURE_PROPORTIONS.ankleY * figureOf(pose, person).userData.height
  return ankle + (mattress ? mattressTop(mattress) : 0)
}
