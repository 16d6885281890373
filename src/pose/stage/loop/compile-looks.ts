import { applyNight, settleNight } from '../night/night-look'
import type { Stage } from '../stage'

/** Shaders depend on the lamps that shine: day, night and the minutes between have their own. */
export function compileLooks(stage: Stage): void {
  const { renderer, scene, orbitCamera } = stage
  try {
    for (const amount of stage.night ? [1, 0.5, 0] : [0]) {
      applyNight(stage, amount)
      renderer.compile(scene, orbitCamera)
    }
    console.info('[quality] shaders precompiled')
  } catch (error) {
    console.info('[quality] shader compile skipped', error)
  } finally {
    settleNight(stage)
  }
}
