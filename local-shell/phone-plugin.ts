/** What crosses the bridge is JSON, in both directions. */
export type Options = Record<string, unknown>

/** What a plugin of the simulated phone may use of it. */
export interface Phone {
  platform: 'android' | 'ios'
  /** Calls the page's listeners of this plugin's event. */
  emit(event: string, data?: Options): void
  /** Runs the handler at every change of whether the app is in front. */
  onActiveChange(handler: (active: boolean) => void): void
  isActive(): boolean
  /** Puts the app behind the phone's home screen, or back in front. */
  setActive(active: boolean): void
}

export interface PhonePlugin {
  name: string
  /** Without it both phones have the plugin. */
  only?: Phone['platform']
  create(phone: Phone): Record<string, (options: Options) => unknown>
}

/** The default export of each file in `plugins/`. */
export function phonePlugin(plugin: PhonePlugin): PhonePlugin {
  return plugin
}

/** Refuses a call the way a phone does. */
export function refusal(message: string, code: string): Error {
  return Object.assign(new Error(message), { code })
}
