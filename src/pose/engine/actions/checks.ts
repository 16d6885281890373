/**
 * Small tests for values of unknown type, from which the checks of an action definition can be
 * built. The predicates answer true or false; `assertAction` turns a false answer into an error
 * whose message starts with a fixed prefix. `fieldsOf` gives a record for whatever it gets, so
 * reading a field of null or of a list doesn't fail.
 */
export type Fields = Record<string, unknown>

export function assertAction(condition: boolean, detail: string): asserts condition {
  if (!condition) throw new Error(`Invalid action definition: ${detail}`)
}

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {})

export const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''
export const isFlag = (value: unknown): value is boolean => typeof value === 'boolean'
/**
 * Nothing is converted: '1', NaN and Infinity all fail.
 */
export const isNumber = (value: unknown): value is number => Number.isFinite(value)
export const isOneOf = (names: readonly string[], value: unknown): boolean =>
  typeof value === 'string' && names.includes(value)

export const isPoint = (value: unknown): value is [number, number, number] =>
  Array.isArray(value) && value.length === 3 && value.every(isNumber)

/**
 * An empty list fails, which `every` alone would let pass.
 */
export const isNumberList = (value: unknown): boolean =>
  Array.isArray(value) && value.length > 0 && value.every(isNumber)

/** Runs the check on a field that may be left out. */
export const isAbsentOr = (value: unknown, check: (value: unknown) => boolean): boolean =>
  value === undefined || check(value)
