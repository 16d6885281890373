import { validateLoginResponse, type LoginResponse } from '@/account/data/auth-api'
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'

interface AppleAuthPlugin {
  /** Signs in with Apple on the device and then with the back end at `apiBaseUrl`. */
  signInAndLogin(options: { deviceId: string; apiBaseUrl: string; anonymousId?: string }): Promise<unknown>
}

/** An identity travels only over a line that nobody else can read, or stays on this machine. */
const PRIVATE_ADDRESS = /^(https:\/\/|http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$)/

export async function signInWithApple(options: {
  deviceId: string
  apiBaseUrl: string
  anonymousId?: string
}): Promise<LoginResponse> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform !== 'ios') throw new Error('apple_auth_unavailable')
  const deviceId = options.deviceId.trim()
  const apiBaseUrl = options.apiBaseUrl.trim().replace(/\/+$/, '')
  if (!deviceId) throw new Error('device_id_required')
  if (!PRIVATE_ADDRESS.test(apiBaseUrl)) throw new Error('apple_auth_unavailable')
  const { anonymousId } = options
  const plugin = getPlugin<AppleAuthPlugin>('AppleAuth')
  return validateLoginResponse(
    await plugin.signInAndLogin({ deviceId, apiBaseUrl, ...(anonymousId && { anonymousId }) }),
  )
}
