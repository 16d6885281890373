/** What crosses the bridge is JSON, in both directions. */
export type Options = Record<string, unknown>

/** What a plugin of the simulated phone may use of it. */
export interface Phone {
  platform: 'android' | 'ios'
  /** Calls the page's listeners of this plugin's event; false when there is none. */
  emit(event: string, data?: Options): boolean
  isActive(): boolean
  onActiveChange(handler: (active: boolean) => void): void
  /** Puts the app behind the phone's home screen, or back in front. */
  setActive(active: boolean): void
}

/** The default export of each file in `plugins/`, which needs no other entry. */
export interface PhonePlugin {
  name: string
  /** Without it both phones have the plugin. */
  only?: Phone['platform']
  /** The methods that the page may call. */
  create(phone: Phone): Record<string, (options: Options) => unknown>
}

export function phonePlugin(plugin: PhonePlugin): PhonePlugin {
  return plugin
}
