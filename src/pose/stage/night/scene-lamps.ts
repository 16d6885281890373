/*
 * Walks a set's nodes and dims or brightens those marked as lamps in their user data, either as
 * real lights or as glowing meshes.
 */
import { type Light, MathUtils, type Mesh, type MeshStandardMaterial } from 'three'
import type { SceneEnvironment } from '../../engine/scenes/scene-environment'

/** Lights the lamps that belong to a set, for an amount of night from 0 to 1. */
export function lightSceneLamps({ group }: SceneEnvironment, amount: number): void {
  group.traverse((node) => {
    const { dezazLamp, dezazLampIntensityNight, dezazLampEmissiveDay, dezazLampEmissiveNight } = node.userData
    if (dezazLamp === 'light') {
      node.visible = amount > 0.001
      ;(node as Light).intensity = (dezazLampIntensityNight ?? 1.85) * amount
    } else if (dezazLamp && dezazLampEmissiveDay !== undefined && dezazLampEmissiveNight !== undefined) {
      const { material } = node as Mesh<never, MeshStandardMaterial>
      // Skips materials that have no glow to set.
      if (material.emissiveIntensity === undefined) return
      material.emissiveIntensity = MathUtils.lerp(dezazLampEmissiveDay, dezazLampEmissiveNight, amount)
    }
  })
}
