import { addPluginListener, getPlugin } from '@/platform/bridge'
import { tokenOf } from './vendor-push'

/** The bridge's own push plugin: Apple's service on iPhones, Google's on Android. */
interface PushPlugin {
  checkPermissions(): Promise<{ receive?: unknown }>
  requestPermissions(): Promise<{ receive?: unknown }>
  register(): Promise<unknown>
  unregister(): Promise<unknown>
}

export const PUSH_PLUGIN = 'PushNotifications'
const REGISTER_MS = 30_000

export const platformPush = (): PushPlugin => getPlugin<PushPlugin>(PUSH_PLUGIN)

let asking: Promise<string> | null = null

/** One question at a time; whoever asks meanwhile shares the answer. */
export function requestPlatformToken(): Promise<string> {
  asking ??= askForToken().finally(() => {
    asking = null
  })
  return asking
}

async function askForToken(): Promise<string> {
  const removers: (() => void)[] = []
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    let settle: (token: string) => void = () => undefined
    let fail: (reason: unknown) => void = () => undefined
    const answer = new Promise<string>((resolve, reject) => {
      settle = resolve
      fail = reject
    })
    // It may fail while the listeners below are still being added.
    answer.catch(() => undefined)
    removers.push(
      await addPluginListener<{ value?: unknown }>(PUSH_PLUGIN, 'registration', ({ value }) =>
        settle(tokenOf(value)),
      ),
    )
    removers.push(
      await addPluginListener<{ error?: unknown }>(PUSH_PLUGIN, 'registrationError', ({ error }) =>
        fail(new Error(tokenOf(error) || 'native push registration failed')),
      ),
    )
    timer = setTimeout(() => fail(new Error('native push registration timeout')), REGISTER_MS)
    platformPush().register().catch(fail)
    return await answer
  } finally {
    clearTimeout(timer)
    for (const remove of removers) remove()
  }
}
