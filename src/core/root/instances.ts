import type { CharacterRefreshRequester } from '@/core/character-refresh'
import type { GatewayClient } from '@/core/gateway/gateway-client'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { AppServices } from './app-services'

/** The one instance of everything; empty until `initCore` has run. */
export interface CoreInstances extends AppServices {
  gateway: GatewayClient
  signal: SignalSubmitter
  characterRefresher: CharacterRefreshRequester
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
