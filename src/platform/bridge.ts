import { Capacitor, registerPlugin, SystemBars, type PluginListenerHandle } from '@capacitor/core'

export type DevicePlatform = 'ios' | 'android' | 'web'

export interface PlatformRuntime {
  /** The page runs inside the phone app, not in a browser. */
  nativeShell: boolean
  platform: DevicePlatform
}

interface ListeningPlugin {
  addListener(event: string, handler: (data: never) => void): Promise<PluginListenerHandle>
}

/** The package itself registers what it brings; a second time it would warn. */
const plugins = new Map<string, unknown>([['SystemBars', SystemBars]])

export function detectPlatformRuntime(): PlatformRuntime {
  const platform = Capacitor.getPlatform()
  return {
    nativeShell: Capacitor.isNativePlatform(),
    platform: platform === 'ios' || platform === 'android' ? platform : 'web',
  }
}

/** What the phone bridge itself calls its platform, for diagnostics. */
export function bridgePlatformName(): string {
  return Capacitor.getPlatform()
}

export function isPluginAvailable(name: string): boolean {
  return Capacitor.isPluginAvailable(name)
}

/** Where the page can load a file of the phone from. */
export function convertFileSrc(path: string): string {
  return Capacitor.convertFileSrc(path)
}

/** Its methods answer promises. Never return it from an async function: it would be asked for `then`. */
export function getPlugin<Plugin>(name: string): Plugin {
  if (!plugins.has(name)) plugins.set(name, registerPlugin(name))
  return plugins.get(name) as Plugin
}

/** Resolves with the function that removes the listener, once the phone has taken it. */
export async function addPluginListener<Data = unknown>(
  plugin: string,
  event: string,
  handler: (data: Data) => void,
): Promise<() => void> {
  const handle = await getPlugin<ListeningPlugin>(plugin).addListener(event, handler)
  return () => {
    handle.remove().catch((error: unknown) => console.debug('[cw-bridge] listener stays', event, error))
  }
}
