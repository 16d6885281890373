/*
 * Tells the server which app is in use and whether a device is in the foreground. The awaited
 * heartbeats reject when the request fails, while the keepalive variants return nothing and drop
 * the failure. A foreground claim carries its lifetime in seconds and has to be repeated before
 * that runs out; a background mark carries none.
 */
import { engagementKeepalive, engagementRequest } from './engagement-request'

/** Each heartbeat says for how long the server may believe it. */
const ACTIVE_APP_TTL_S = 35
const FOREGROUND_TTL_S = 25

type NativePlatform = 'ios' | 'android'

export async function heartbeatActiveApp(appId: string, ttlSeconds = ACTIVE_APP_TTL_S): Promise<void> {
  await engagementRequest('POST', 'active-app', { appId, ttlSeconds })
}

/**
 * The platform only selects the path, such as ios-foreground; the body is the same for both.
 */
async function heartbeat(platform: NativePlatform, deviceId: string, ttlSeconds: number): Promise<void> {
  await engagementRequest('POST', `${platform}-foreground`, { deviceId, ttlSeconds })
}

export function heartbeatIosForeground(deviceId: string, ttlSeconds = FOREGROUND_TTL_S): Promise<void> {
  return heartbeat('ios', deviceId, ttlSeconds)
}

/**
 * Sends the same path and body as heartbeatIosForeground, so the two must change together.
 */
export function heartbeatIosForegroundKeepalive(deviceId: string, ttlSeconds = FOREGROUND_TTL_S): void {
  engagementKeepalive('ios-foreground', { deviceId, ttlSeconds })
}

export function markIosBackgroundKeepalive(deviceId: string): void {
  engagementKeepalive('ios-background', { deviceId })
}

export function heartbeatAndroidForeground(deviceId: string, ttlSeconds = FOREGROUND_TTL_S): Promise<void> {
  return heartbeat('android', deviceId, ttlSeconds)
}

export function heartbeatAndroidForegroundKeepalive(deviceId: string, ttlSeconds = FOREGROUND_TTL_S): void {
  engagementKeepalive('android-foreground', { deviceId, ttlSeconds })
}

export function markAndroidBackgroundKeepalive(deviceId: string): void {
  engagementKeepalive('android-background', { deviceId })
}
