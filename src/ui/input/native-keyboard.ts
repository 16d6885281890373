/*
 * Keeps one record of the phone's keyboard for the whole module and publishes its inset as a CSS
 * property. The first `retainNativeKeyboard` installs the plugin listeners and the last
 * `releaseNativeKeyboard` removes them and resets the record. Events run through `show` or `close`
 * into `enter`, which sets the phase and then measures. The height has to be stored before
 * `enter`, since the measurement reads both.
 */
import { readonly, ref } from 'vue'
import { addPluginListener, detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { logAndroidImeDebug } from './android-ime-log'
import type { ImeDebugFields } from './android-ime-log'
import { KEYBOARD_CLOSE_MS, rootPx } from './keyboard-state'
import type { KeyboardPhase } from './keyboard-state'

interface KeyboardPlugin {
  setScroll(options: { isDisabled: boolean }): Promise<void>
  setAccessoryBarVisible(options: { isVisible: boolean }): Promise<void>
}

const phase = ref<KeyboardPhase>('idle')
const inset = ref(0)
/**
 * Null while no height is known. It outlasts `keyboardWillHide` and is dropped on
 * `keyboardDidHide`.
 */
const height = ref<number | null>(null)
let closeTimer: ReturnType<typeof setTimeout> | undefined
let consumers = 0
/**
 * Set while an installation is running or under way; null lets the next screen start one.
 */
let uninstall: (() => void) | null = null

/** The phone's keyboard as its shell reports it: one record for the whole app. */
export const nativeKeyboard = {
  phase: readonly(phase),
  inset: readonly(inset),
  height: readonly(height),
}

function measureInset(): number {
  // There the window shrinks by itself.
  if (detectPlatformRuntime().platform === 'android') return 0
  // A closing keyboard counts as gone at once, though its height may still be stored.
  if (phase.value === 'closing' || phase.value === 'idle' || height.value === null) return 0
  // An effective value of 0 falls back to the plain one as well. With a height of 336 and 34 px of
  // safe area, the inset is 302.
  const safeBottom = rootPx('--cw-effective-safe-bottom') || rootPx('--cw-safe-bottom')
  return Math.max(0, Math.round(height.value - safeBottom))
}

/** Measures again and tells the styles. */
export function syncNativeKeyboard(): void {
  inset.value = measureInset()
  document.documentElement.style.setProperty('--cw-native-keyboard-inset', `${inset.value}px`)
}

/**
 * Clearing the timer first keeps an earlier close from setting `idle` on a keyboard that has come
 * back within 320 ms.
 */
function enter(next: KeyboardPhase): void {
  clearTimeout(closeTimer)
  phase.value = next
  syncNativeKeyboard()
}

/**
 * A second call restarts the countdown, because `enter` clears the timer of the first.
 */
function close(): void {
  enter('closing')
  closeTimer = setTimeout(() => enter('idle'), KEYBOARD_CLOSE_MS)
}

function show(next: 'opening' | 'open', keyboardHeight: unknown): void {
  height.value = typeof keyboardHeight === 'number' ? Math.max(0, Math.round(keyboardHeight)) : 0
  enter(next)
}

const keyboardFacts = (): ImeDebugFields => ({
  ih: window.innerHeight,
  vv: window.visualViewport?.height,
  extra: { kb: height.value },
})

const listeners: [event: string, log: string, apply: (keyboardHeight: unknown) => void][] = [
  ['keyboardWillShow', 'cap:willShow', (keyboardHeight) => show('opening', keyboardHeight)],
  ['keyboardDidShow', 'cap:didShow', (keyboardHeight) => show('open', keyboardHeight)],
  ['keyboardWillHide', 'cap:willHide', close],
  [
    'keyboardDidHide',
    'cap:didHide',
    () => {
      height.value = null
      close()
    },
  ],
]

async function listen(isWanted: () => boolean): Promise<(() => void)[]> {
  const plugin = getPlugin<KeyboardPlugin>('Keyboard')
  // Both settings are optional: a rejection is swallowed and the listeners are still added.
  await Promise.allSettled([
    plugin.setScroll({ isDisabled: true }),
    plugin.setAccessoryBarVisible({ isVisible: false }),
  ])
  // Waits for all of them, even after a failure, so that the remover of each listener that was
  // added is known. `Promise.all` would reject early and lose them.
  const results = await Promise.allSettled(
    listeners.map(([event, log, apply]) =>
      addPluginListener<{ keyboardHeight?: unknown }>('Keyboard', event, (info) => {
        // Events can still arrive between the end of the installation and the removal of its
        // listeners.
        if (!isWanted()) return
        apply(info?.keyboardHeight)
        logAndroidImeDebug(log, info?.keyboardHeight === undefined ? {} : keyboardFacts())
      }),
    ),
  )
  const removers = results.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []))
  const failure = results.find((result) => result.status === 'rejected')
  if (!failure) return removers
  // All or nothing: a partial set could report an opening without its closing.
  removers.forEach((remove) => remove())
  throw failure.reason
}

/** Listens until the returned function is called, which also ends an installation still under way. */
function install(): () => void {
  let wanted = true
  const end = (): void => {
    wanted = false
    // Waits for the installation if it is still under way, then removes what it added.
    void removers.then((list) => list.forEach((remove) => remove()))
  }
  const removers = listen(() => wanted).catch((error: unknown) => {
    console.warn('[platform/keyboard] Failed to install native keyboard listeners', error)
    // Lets the next screen try again, but leaves a newer installation alone if this one was
    // already ended.
    if (uninstall === end) uninstall = null
    return []
  })
  return end
}

/** One more screen follows the keyboard. */
export function retainNativeKeyboard(): void {
  consumers += 1
  uninstall ??= install()
}

/**
 * The count stops at 0. After the last release, clearing the height and entering `idle` cancels a
 * pending close and publishes 0px.
 */
export function releaseNativeKeyboard(): void {
  consumers = Math.max(0, consumers - 1)
  if (consumers > 0) return
  uninstall?.()
  uninstall = null
  height.value = null
  enter('idle')
}
