import type { Backend } from './context'

/** Something that one domain brings about, or asks, and others answer in their own way. */
export function createBackendEvent<Given extends unknown[], Answer = void>() {
  type Listener = (...given: Given) => Answer
  const listeners = new WeakMap<Backend, Listener[]>()
  return {
    on(backend: Backend, listener: Listener): void {
      listeners.set(backend, [...(listeners.get(backend) ?? []), listener])
    },
    emit(backend: Backend, ...given: Given): Answer[] {
      return (listeners.get(backend) ?? []).map((listener) => listener(...given))
    },
  }
}
