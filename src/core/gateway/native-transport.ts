import { detectPlatformRuntime, isPluginAvailable } from '@/platform/bridge'
import type { GatewayTransport } from './gateway-transport'
import { NativeGatewaySocket } from './native-gateway-socket'

/** Phones hold the connection themselves, so that it survives what a web view doesn't. */
export function isNativeGatewayAvailable(): boolean {
  const { platform } = detectPlatformRuntime()
  return (platform === 'ios' || platform === 'android') && isPluginAvailable('NativeGateway')
}

export class NativeGatewayTransport implements GatewayTransport {
  create(url: string): NativeGatewaySocket {
    return new NativeGatewaySocket(url)
  }
}
