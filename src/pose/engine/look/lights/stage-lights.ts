import type { Object3D } from 'three'
import { STAGE_THEME, type StageTheme } from '../stage-theme'
import { addDezazDayLights, type DezazDayLights } from './dezaz-lights'
import { addFilmLights, addLegacyLights } from './studio-lights'

/** Lights the stage. Only the lamps of the dezaz day change later, so only they come back. */
export function addStageLights(scene: Object3D, theme: StageTheme = STAGE_THEME): DezazDayLights | undefined {
  if (theme === 'dezaz') return addDezazDayLights(scene)
  if (theme === 'film') addFilmLights(scene)
  else addLegacyLights(scene)
  return undefined
}
