import type { AppServiceDeps } from '@/core/app-service'
import type { GatewayClient, GatewayFrame } from '@/core/gateway/gateway-client'

/** The one instance of everything that is there from the start; empty until `initCore` has run. */
export interface CoreInstances extends AppServiceDeps {
  gateway: GatewayClient
}

let instances: CoreInstances | null = null

export function setCore(built: CoreInstances): void {
  instances = built
}

export function coreIfBuilt(): CoreInstances | null {
  return instances
}

export function core(): CoreInstances {
  if (!instances) throw new Error('core not initialized — call initCore() first')
  return instances
}

/** For features that hear messages of their own. Returns the way to end that. */
export function subscribeGatewayMessage(type: string, handler: (frame: GatewayFrame) => void): () => void {
  return instances?.gateway.on(type, handler) ?? (() => undefined)
}
