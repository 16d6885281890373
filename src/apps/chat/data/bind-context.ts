type BoundFunctions<Context, Functions> = {
  [
    Name in keyof Functions as Functions[Name] extends (context: Context, ...rest: never[]) => unknown
      ? Name
      : never
  ]: Functions[Name] extends (context: Context, ...rest: infer Rest) => infer Result
    ? (...rest: Rest) => Result
    : never
}

/** The functions of a module as methods over one context, which each takes as its first argument. */
export function bindContext<Context, Functions extends object>(
  context: Context,
  functions: Functions,
): BoundFunctions<Context, Functions> {
  const bound = Object.entries(functions).map(([name, run]) => [name, run.bind(null, context)])
  return Object.fromEntries(bound)
}
