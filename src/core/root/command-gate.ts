import type { GatewayClient } from '@/core/gateway/gateway-client'
import { isStillThem } from '@/core/session/forgetting'
import { core } from './instances'

/** Brings the service of an app into use, which then takes its commands. */
type Loader = () => Promise<unknown>

const takeFeedCommands: Loader = async () => {
  const { handleFriendcircleCommand, handleVerideziCommand } = await import('./feed-events')
  const { commandRouter } = core()
  commandRouter.register('veridezi', handleVerideziCommand)
  commandRouter.register('vidavodidoraredezid', handleFriendcircleCommand)
}

const LOADERS = new Map<unknown, Loader>([
  ['veridezi', takeFeedCommands],
  ['vidavodidoraredezid', takeFeedCommands],
  ['rerazozivuriv', async () => (await import('./chat-service')).chatService()],
  ['dovuvarozire', async () => (await import('./use-story')).storyService()],
  ['jianmian', async () => (await import('./use-jianmian')).meetService()],
  ['ziverorozuz', async () => (await import('./use-todo')).todoService()],
  ['corvaneletter', async () => (await import('./use-letter')).lettersService()],
  ['radezazeravavu', async () => (await import('./use-collect')).collectService()],
  ['tarvo', async () => (await import('./use-tarvo')).tarvoService()],
  ['corvanepet', async () => (await import('./use-corvanepet')).petService()],
  ['zovadudureveviv', async () => (await import('./use-zovadudureveviv')).assistantService()],
])

/** A command comes once, so its service is asked for until it is there. */
async function loadPatiently(load: Loader): Promise<void> {
  for (let pause = 2000; ; pause = Math.min(pause * 2, 60_000)) {
    try {
      return void (await load())
    } catch {
      await new Promise((resolve) => setTimeout(resolve, pause))
    }
  }
}

/**
 * The gateway as the command router sees it: a command waits until the service that it is for is in use, and
 * those behind it wait their turn. Without the service it stays open for a later delivery.
 */
export function commandsOnceLoaded(
  gateway: Pick<GatewayClient, 'on'>,
  loaders: ReadonlyMap<unknown, Loader> = LOADERS,
): Pick<GatewayClient, 'on'> {
  const arrivals = new Map<unknown, Promise<unknown>>()

  function arrivalOf(appId: unknown, load: Loader): Promise<unknown> {
    const known = arrivals.get(appId)
    if (known) return known
    const arrival = loadPatiently(load)
    arrivals.set(appId, arrival)
    return arrival
  }

  return {
    on: (type, handle) =>
      gateway.on(type, (frame) => {
        const load = loaders.get(frame.appId)
        if (!load) return handle(frame)
        // The service may come so late that somebody else has signed in.
        const isStillTheirs = isStillThem('user')
        void arrivalOf(frame.appId, load).then(() => isStillTheirs() && handle(frame))
      }),
  }
}
