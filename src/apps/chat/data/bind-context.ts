/**
 * Turns modules of functions that take a context first into one object whose methods no longer
 * need it. The types drop the first parameter and leave out functions that don't accept the
 * context, while at run time every entry is bound.
 */
type BoundFunctions<Context, Functions> = {
  [
    Name in keyof Functions as Functions[Name] extends (context: Context, ...rest: never[]) => unknown
      ? Name
      : never
  ]: Functions[Name] extends (context: Context, ...rest: infer Rest) => infer Result
    ? (...rest: Rest) => Result
    : never
}

type BoundModules<Context, Modules> = Modules extends [infer First, ...infer Others]
  ? BoundFunctions<Context, First> & BoundModules<Context, Others>
  : unknown

/** The functions of some modules as methods over one context, which each takes as its first argument. */
export function bindContext<Context, Modules extends object[]>(
  context: Context,
  ...modules: Modules
): BoundModules<Context, Modules> {
  const bound: Record<string, unknown> = {}
  for (const functions of modules) {
    // Names share one object, so a later module's function replaces an earlier one of the same
    // name.
    for (const [name, run] of Object.entries(functions)) bound[name] = run.bind(null, context)
  }
  return bound as BoundModules<Context, Modules>
}
