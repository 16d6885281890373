/*
 * Gives access to the bridge's push plugin and turns its event-based registration into a promise
 * of one token. The token or the error arrives as an event, so listeners are added before
 * register() is called and removed however the wait ends.
 */
import { addPluginListener, getPlugin } from '@/platform/bridge'
import { trimmedText } from '@/platform/read-values'
import { PUSH_PLUGIN } from './push-store'
import { rejectAfter } from '@/platform/within'

interface PushPlugin {
  checkPermissions(): Promise<{ receive?: unknown }>
  requestPermissions(): Promise<{ receive?: unknown }>
  register(): Promise<unknown>
  unregister(): Promise<unknown>
}

const REGISTER_MS = 30_000

export const platformPush = (): PushPlugin => getPlugin(PUSH_PLUGIN)

let asking: Promise<string> | null = null

/** One question at a time; whoever asks meanwhile shares the answer. */
export function requestPlatformToken(): Promise<string> {
  // Cleared after a failure too, so that the next caller asks afresh.
  asking ??= askForToken().finally(() => {
    asking = null
  })
  return asking
}

async function askForToken(): Promise<string> {
  let settle!: (token: string) => void
  let fail!: (reason: unknown) => void
  const answer = new Promise<string>((resolve, reject) => {
    settle = resolve
    fail = reject
  })
  const listening = Promise.all([
    addPluginListener<{ value?: unknown }>(PUSH_PLUGIN, 'registration', ({ value }) =>
      settle(trimmedText(value)),
    ),
    addPluginListener<{ error?: unknown }>(PUSH_PLUGIN, 'registrationError', ({ error }) =>
      fail(new Error(trimmedText(error) || 'native push registration failed')),
    ),
  ])
  // If the listeners can't be added or register() itself fails, the wait ends now and not after 30
  // seconds.
  listening.then(() => platformPush().register()).catch(fail)
  try {
    return await rejectAfter(answer, REGISTER_MS, 'native push registration timeout')
  } finally {
    // Goes through the promise because the time limit may strike while listeners are still being
    // added; they are then removed once they exist.
    listening.then(
      (removers) => removers.forEach((remove) => remove()),
      () => undefined,
    )
  }
}
