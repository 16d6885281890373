/*
 * Keeps a platform, a set of plugins and a list of listeners in memory, and offers them through
 * the functions of the bridge. A test calls `become` to set the scene, the code under test uses
 * `bridge`, and `emit` plays the phone's events.
 */
import type { PlatformRuntime } from './bridge'

type Plugins = Record<string, Record<string, (options: never) => unknown>>

/** Stands in for `bridge.ts` in tests: `vi.mock('@/platform/bridge', () => phone.bridge)`. */
export class FakePhone {
  private runtime: PlatformRuntime = { nativeShell: false, platform: 'web' }
  private plugins: Plugins = {}
  private listeners: { of: string; handler: (data: never) => void }[] = []

  /**
   * The functions look up `this` at each call, so `become` still takes effect after the mock has
   * been handed out.
   */
  readonly bridge = {
    detectPlatformRuntime: () => this.runtime,
    bridgePlatformName: () => this.runtime.platform,
    convertFileSrc: (path: string) => path,
    isPluginAvailable: (name: string) => name in this.plugins,
    getPlugin: (name: string) =>
      new Proxy(this.plugins[name] ?? {}, {
        // A missing method, or any method of a missing plugin, gives a rejected promise instead of
        // throwing at the call.
        get: (methods, method: string) =>
          methods[method] ?? (() => Promise.reject(new Error(`"${name}.${method}" is not implemented`))),
      }),
    addPluginListener: async (plugin: string, event: string, handler: (data: never) => void) => {
      const listener = { of: `${plugin}.${event}`, handler }
      this.listeners.push(listener)
      return () => void (this.listeners = this.listeners.filter((each) => each !== listener))
    },
  }

  become(platform: PlatformRuntime['platform'], plugins: Plugins = {}): void {
    this.runtime = { nativeShell: platform !== 'web', platform }
    this.plugins = plugins
    // Listeners belong to the phone before, so code that should hear the new one must subscribe
    // after `become`.
    this.listeners = []
  }

  /**
   * Handlers run before this returns. The answer is how many heard the event, 0 when nobody
   * listens.
   */
  emit(plugin: string, event: string, data: unknown = {}): number {
    const heard = this.listeners.filter(({ of }) => of === `${plugin}.${event}`)
    for (const { handler } of heard) handler(data as never)
    return heard.length
  }
}
