/** A deep copy of plain data, with the cycles that it holds. */
export function cloneStructure(value: unknown, copies = new Map<object, unknown>()): unknown {
  // Fails as structuredClone does, with the same error name, also for a function deep inside the
  // value.
  if (typeof value === 'function' || typeof value === 'symbol') {
    throw Object.assign(new Error('could not be cloned'), { name: 'DataCloneError' })
  }
  if (typeof value !== 'object' || value === null) return value
  // An object that is reached twice gets one copy, which keeps shared references shared and ends
  // cycles.
  if (copies.has(value)) return copies.get(value)
  if (value instanceof Date) return remember(new Date(value.getTime()))
  if (value instanceof RegExp) return remember(new RegExp(value.source, value.flags))
  if (Array.isArray(value)) {
    const list: unknown[] = []
    // Registered before its items are copied: a list that contains itself would otherwise recurse
    // without end. The same holds for the record below.
    remember(list)
    for (const item of value) list.push(cloneStructure(item, copies))
    return list
  }
  const record: Record<string, unknown> = {}
  remember(record)
  for (const [key, item] of Object.entries(value)) {
    // An own key named "__proto__" is data as well.
    Object.defineProperty(record, key, {
      value: cloneStructure(item, copies),
      enumerable: true,
      writable: true,
      configurable: true,
    })
  }
  return record

  function remember<T>(copy: T): T {
    copies.set(value as object, copy)
    return copy
  }
}
