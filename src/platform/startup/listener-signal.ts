/**
 * Makes an aborted signal remove its listener in browsers that ignore the `signal` option. A probe
 * listener first shows whether the browser reads that option; if it does, nothing is changed.
 * Otherwise the wrapper goes onto the prototype that owns `addEventListener`, so it serves all
 * objects inheriting from there, not just the given target.
 */
type Listener = EventListenerOrEventListenerObject | null
type Options = boolean | AddEventListenerOptions

/** Listeners that end with a signal: older web views take no notice of it, and would keep them for ever. */
export function installListenerSignals(target: EventTarget): void {
  const prototype = prototypeWithListeners(target)
  if (!prototype || readsSignal(target)) return
  const { addEventListener } = prototype
  prototype.addEventListener = function (
    this: EventTarget,
    type: string,
    listener: Listener,
    options?: Options,
  ) {
    const signal = typeof options === 'object' ? options.signal : undefined
    // An aborted signal fires no second `abort` event, so a listener added now would never be
    // removed by it.
    if (signal?.aborted) return
    addEventListener.call(this, type, listener, options)
    signal?.addEventListener('abort', () => this.removeEventListener(type, listener, options))
  }
}

function prototypeWithListeners(target: EventTarget): EventTarget | null {
  let owner: object | null = target
  while (owner && !Object.prototype.hasOwnProperty.call(owner, 'addEventListener')) {
    owner = Object.getPrototypeOf(owner) as object | null
  }
  return owner as EventTarget | null
}

function readsSignal(target: EventTarget): boolean {
  let isRead = false
  const options = {
    // Reading the getter is the proof; it yields undefined, so the probe listener gets no signal.
    get signal() {
      return void (isRead = true)
    },
  }
  const nothing = () => undefined
  target.addEventListener('cw-signal', nothing, options)
  target.removeEventListener('cw-signal', nothing)
  return isRead
}
