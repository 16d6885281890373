/*
 * Picks the dome for a theme: a studio for `legacy` or `film`, otherwise the dezaz day sky,
 * whatever the night state.
 */
import { STAGE_THEME, type StageTheme } from '../stage-theme'
import { buildDezazDayBackdrop } from './dezaz-day-sky'
import type { SkyDome } from './sky-dome'
import { buildFilmBackdrop, buildLegacyBackdrop } from './studio-skies'

export function buildStageBackdrop(theme: StageTheme = STAGE_THEME): SkyDome {
  if (theme === 'legacy') return buildLegacyBackdrop()
  return theme === 'film' ? buildFilmBackdrop() : buildDezazDayBackdrop()
}
