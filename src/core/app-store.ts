/** The state container of one mini-app: replaced on every change, never altered in place. */
export interface MiniAppStore<S extends object> {
  readonly appId: string
  getState(): S
  /** Shallow merge, then every subscriber is told. */
  update(partial: Partial<S>): void
  subscribe(listener: (state: S) => void): () => void
}

export function createAppStore<S extends object>(appId: string, initialState: S): MiniAppStore<S> {
  let state = { ...initialState }
  const listeners = new Set<(state: S) => void>()
  return {
    appId,
    getState: () => state,
    update(partial) {
      state = { ...state, ...partial }
      for (const listener of listeners) listener(state)
    },
    subscribe(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}
