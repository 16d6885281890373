/*
 * Builds a simulated phone from the plugin files and puts it on window in the shape Capacitor
 * expects. Calls from the page go through nativePromise to a plugin's method, and events come back
 * through the shared listeners under the plugin's name. It must run before the app's code looks
 * for these globals.
 */
import { createActivity } from './activity'
import { createListeners } from './listeners'
import type { Options, PhonePlugin } from './phone-plugin'

/**
 * Loaded eagerly, since the plugins must be there when installBridge runs, which doesn't wait.
 */
const files = import.meta.glob<{ default: PhonePlugin }>(['./plugins/*.ts', '!**/*.test.ts'], { eager: true })

const COMMON_METHODS = [
  { name: 'addListener', rtype: 'callback' },
  { name: 'removeListener', rtype: 'callback' },
  { name: 'removeAllListeners', rtype: 'promise' },
]

/** Puts on the page what a phone puts there before the app loads. */
export function installBridge(platform: 'android' | 'ios'): void {
  const listeners = createListeners()
  const activity = createActivity()
  const plugins = new Map(
    Object.values(files)
      .map((file) => file.default)
      .filter(({ only }) => !only || only === platform)
      .map(({ name, create }) => {
        const emit = (event: string, data: Options = {}) => listeners.emit(name, event, data)
        return [name, create({ platform, emit, ...activity })]
      }),
  )

  async function nativePromise(name: string, method: string, options: Options = {}): Promise<unknown> {
    if (method === 'removeAllListeners') return listeners.removeAll(name)
    // Options and result are both copied, so page and plugin share no objects. An unknown plugin
    // or method resolves to undefined.
    return overBridge(await plugins.get(name)?.[method]?.(overBridge(options) as Options))
  }

  function nativeCallback(
    name: string,
    method: string,
    options: { eventName: string; callbackId?: string },
    callback: (data: unknown) => void,
  ): string | Promise<void> {
    // Adding returns the listener's id at once, and removal needs that id as callbackId.
    if (method === 'addListener') return listeners.add(name, options.eventName, callback)
    return Promise.resolve(listeners.remove(options.callbackId ?? ''))
  }

  // The methods are read from the created plugins, so a new one is announced to the page without a
  // list to maintain.
  const PluginHeaders = [...plugins].map(([name, methods]) => ({
    name,
    methods: [...COMMON_METHODS, ...Object.keys(methods).map((each) => ({ name: each, rtype: 'promise' }))],
  }))
  const postMessage = () => undefined
  // Capacitor tells the platforms apart by which of these message objects exists, so just one of
  // them is set.
  Object.assign(window, {
    Capacitor: { PluginHeaders, nativePromise, nativeCallback },
    ...(platform === 'android'
      ? { androidBridge: { postMessage } }
      : { webkit: { messageHandlers: { bridge: { postMessage } } } }),
    /** For journeys and the console: what a hand or the system does to the phone. */
    localPhone: { emit: listeners.emit, setActive: activity.setActive },
  })
}

function overBridge(value: unknown): unknown {
  // Undefined is handled apart because JSON has no text for it and parsing would throw. Fields
  // that are undefined vanish, and dates become text.
  return value === undefined ? undefined : JSON.parse(JSON.stringify(value))
}
