type Check = (...args: never[]) => void

/** The same actions; those named in `checks` look at their arguments first and may refuse by throwing. */
export function guardedActions<Actions extends object>(
  actions: Actions,
  checks: Record<string, Check>,
): Actions {
  const guarded = Object.entries(actions).map(([name, run]) => {
    const check = checks[name] as ((...args: unknown[]) => void) | undefined
    if (!check || typeof run !== 'function') return [name, run]
    return [
      name,
      async (...args: unknown[]) => {
        check(...args)
        return run(...args)
      },
    ]
  })
  return Object.fromEntries(guarded)
}
