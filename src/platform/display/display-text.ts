import { shallowRef, type App } from 'vue'
import { loadTextConverters, type TextConverters } from './text-converters'

/** The script that texts are shown in: Simplified as written, or Traditional of Taiwan or Hong Kong. */
export type DisplayScript = 'hans' | 'tw' | 'hk'

const CACHE_LIMIT = 4000
const caches = { tw: new Map<string, string>(), hk: new Map<string, string>() }
const script = shallowRef<DisplayScript>('hans')
let converters: TextConverters | null = null
let loading: Promise<void> | null = null

/** Every shown text passes through here. Reading the script makes a screen follow the reader's choice. */
export function displayText(text: string): string
export function displayText<T>(value: T): T
export function displayText(value: unknown): unknown {
  const target = script.value
  if (typeof value !== 'string' || value === '' || target === 'hans' || !converters) return value
  const cache = caches[target]
  const known = cache.get(value)
  if (known !== undefined) return known
  const converted = converters[target](value)
  if (converted === value) return value
  if (cache.size > CACHE_LIMIT) cache.clear()
  cache.set(value, converted)
  return converted
}

export function setDisplayScript(next: DisplayScript): void {
  script.value = next
}

/** One load for all who ask. A failed one is forgotten, so that the next need tries again. */
export function ensureTextConverters(load = loadTextConverters): Promise<void> {
  loading ??= load().then(
    (loaded) => void (converters = loaded),
    (error: unknown) => {
      loading = null
      throw error
    },
  )
  return loading
}

declare module 'vue' {
  interface ComponentCustomProperties {
    /** Written into templates by the compiler, never by hand. */
    $text: typeof displayText
    displayText: typeof displayText
  }
}

export function installDisplayTextGlobal(app: App): void {
  app.config.globalProperties.$text = displayText
  app.config.globalProperties.displayText = displayText
}
