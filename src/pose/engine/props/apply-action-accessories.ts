import type { AccessoryContext } from './accessories/accessory'
import { ACCESSORY_BUILDERS } from './accessories/accessory-builders'

/** Dresses the scene around the figures, after arms and hand props and before the pair is turned. */
export function applyActionAccessories(context: Omit<AccessoryContext, 'options'>): void {
  for (const options of context.rig.actionAccessories) {
    const accessory = ACCESSORY_BUILDERS.get(options.type)?.({ ...context, options })
    if (!accessory) continue
    accessory.traverse((node) => {
      node.userData.accessory = true
    })
    accessory.userData.accessory = options.type
    context.pose.add(accessory)
  }
}
