/*
 * Runs a single timer for one store field and sets it anew whenever the field's identity changes;
 * a falsy field has none.
 */
import type { MiniAppStore } from '@/core/app-store'

/** Clears a field when its time is over, unless something else stands there by then. */
export function armStoreFieldExpiry<State extends object, Field extends keyof State>(
  store: MiniAppStore<State>,
  field: Field,
  identityOf: (value: NonNullable<State[Field]>) => unknown,
): void {
  let armedFor: unknown
  let timer: ReturnType<typeof setTimeout> | undefined
  const identity = () => {
    const value = store.getState()[field]
    return value ? identityOf(value) : undefined
  }
  store.subscribe((state) => {
    const current = identity()
    // Other store changes leave the timer alone, and so does a new value with the same identity.
    if (current === armedFor) return
    clearTimeout(timer)
    armedFor = current
    if (current === undefined) return
    const { expiresAt } = state[field] as { expiresAt: number }
    timer = setTimeout(
      () => {
        if (identity() === current) store.update({ [field]: null } as unknown as Partial<State>)
      },
      Math.max(0, expiresAt - Date.now()),
    )
  })
}
