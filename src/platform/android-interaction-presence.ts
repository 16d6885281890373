import { addPluginListener, detectPlatformRuntime, getPlugin, isPluginAvailable } from './bridge'

export type AndroidInteractionState = 'interactive' | 'background' | 'unknown' | 'unsupported'

interface PresencePlugin {
  getState(): Promise<unknown>
}

const PLUGIN = 'AndroidInteractionPresence'

/** Whether the phone is in its user's hands. Resolves with the function that ends it, null without a plugin. */
export async function listenAndroidInteractionPresence(
  onState: (state: AndroidInteractionState) => void,
): Promise<(() => void) | null> {
  if (detectPlatformRuntime().platform !== 'android' || !isPluginAvailable(PLUGIN)) {
    onState('unsupported')
    return null
  }
  let heard = false
  let remove: () => void
  try {
    remove = await addPluginListener(PLUGIN, 'interactionStateChange', (event) => {
      heard = true
      onState(stateOf(event))
    })
  } catch {
    onState('unknown')
    return null
  }
  // What happens while the question is under way is newer than its answer.
  const state = await getPlugin<PresencePlugin>(PLUGIN)
    .getState()
    .then(stateOf, () => 'unknown' as const)
  if (!heard) onState(state)
  return remove
}

function stateOf(answer: unknown): AndroidInteractionState {
  const { interactive } = Object(answer) as { interactive?: unknown }
  if (typeof interactive !== 'boolean') return 'unknown'
  return interactive ? 'interactive' : 'background'
}
