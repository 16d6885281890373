import type { Group, Vector3 } from 'three'
import type { QualityProfile } from '../../composer/quality/quality-profiles'
import { DezazFloor } from '../../engine/look/floor/dezaz-floor'
import type { StageTheme } from '../../engine/look/stage-theme'
import { StudioFloor } from './studio-floor'

/** What the couple stands on. */
export interface StageFloor {
  readonly group: Group
  /** From 0, the day, to 1, the night. */
  setNight(amount: number): void
  /** Takes the places of up to four soles. */
  follow(soles: readonly Vector3[]): void
  fitQuality(quality: QualityProfile): void
  dispose(): void
}

export const createStageFloor = (theme: StageTheme, quality: QualityProfile): StageFloor =>
  theme === 'dezaz' ? new DezazFloor(quality) : new StudioFloor(theme, quality)
