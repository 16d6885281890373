/*
 * Builds the heading above a meeting's record in three parts, so the place can be shown apart from
 * the words around it.
 */
import type { MeetState } from '../data/meet-state'

const MOST_CHARACTERS = 8

export interface SceneHeading {
  lead: string
  place: string | null
  trail: string
}

/** Who met whom and where, above the record of a meeting. */
export function sceneHeading(state: MeetState): SceneHeading {
  const { currentMaskName: own, currentParticipantNames: names, currentSceneNameSnapshot } = state
  // Split by code point, so cutting can't break a surrogate pair; nine characters become eight and
  // '…'.
  const place = [...(currentSceneNameSnapshot?.trim() ?? '')]
  // While the history loads, names already in the state are not shown.
  const hasPeople = own && names.length && state.status !== 'loading_history'
  if (!hasPeople) return { lead: '', place: null, trail: '' }
  const people = `${own}和${names.join('、')}`
  if (!place.length) return { lead: `${people}开始见面`, place: null, trail: '' }
  const shown = place.slice(0, MOST_CHARACTERS).join('') + (place.length > MOST_CHARACTERS ? '…' : '')
  return { lead: `${people}在`, place: shown, trail: '见面了' }
}
