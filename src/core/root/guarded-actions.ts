type Check = (...args: never[]) => void

/** The same actions; those named in `checks` look at their arguments first and may refuse by throwing. */
export function guardedActions<Actions extends object>(
  actions: Actions,
  checks: Record<string, Check>,
): Actions {
  return new Proxy(actions, {
    get(target, name) {
      const action: unknown = Reflect.get(target, name)
      if (typeof action !== 'function') return action
      const check = checks[String(name)] as ((...args: unknown[]) => void) | undefined
      if (!check) return action.bind(target)
      return async (...args: unknown[]) => {
        check(...args)
        return action.apply(target, args)
      }
    },
  })
}
