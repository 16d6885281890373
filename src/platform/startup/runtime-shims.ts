/*
 * Fills gaps in the built-in objects of a scope. Everything but the listener signals goes through
 * `define`, which leaves an existing function alone and tells whether it added one. The relative
 * index can be installed ahead of the rest, so that its caller learns what was missing; the full
 * installation then finds it in place. The shims for prototypes are plain functions that work on
 * `this`, so they must not become arrow functions.
 */
import { cloneStructure } from './clone-structure'
import { installListenerSignals } from './listener-signal'

/**
 * What the oldest supported web views lack. Each is defined only where it is missing, so a newer web view
 * keeps its own.
 */
export function installRuntimeShims(scope: typeof globalThis = globalThis): void {
  installRelativeIndex(scope)
  // An owner that the scope lacks is skipped, as reading its `prototype` would throw.
  for (const owner of [scope.Element, scope.Document, scope.DocumentFragment]) {
    if (owner) define(owner.prototype, 'replaceChildren', replaceChildren)
  }
  // The wrapper passes on the value alone, so a caller's second argument never reaches
  // `cloneStructure`.
  define(scope, 'structuredClone', (value: unknown) => cloneStructure(value))
  define(scope.String.prototype, 'replaceAll', replaceAll)
  define(scope.Array.prototype, 'findLastIndex', findLastIndex)
  define(scope.Array.prototype, 'findLast', findLast)
  define(scope.Array.prototype, 'toSorted', toSorted)
  define(scope.Array.prototype, 'toReversed', toReversed)
  define(scope.Array.prototype, 'toSpliced', toSpliced)
  define(scope.Object, 'hasOwn', hasOwn)
  define(scope.Promise, 'any', firstSuccess)
  if (scope.AbortSignal) define(scope.AbortSignal, 'timeout', abortAfter)
  if (scope.URL) define(scope.URL, 'canParse', canParse)
  // The document is only the way in: the change is made on the prototype from which it inherits
  // `addEventListener`.
  if (scope.document) installListenerSignals(scope.document)
  define(scope, 'FinalizationRegistry', InertRegistry)
  define(scope, 'WeakRef', HeldRef)
  if (scope.CanvasRenderingContext2D) define(scope.CanvasRenderingContext2D.prototype, 'roundRect', roundRect)
}

/**
 * True means that the shim was put in, so the web view had no such method.
 */
export interface DefinedAccessors {
  arrayAt: boolean
  stringAt: boolean
}

/** Tells which of the two accessors were missing. */
export function installRelativeIndex(scope: typeof globalThis = globalThis): DefinedAccessors {
  return {
    arrayAt: define(scope.Array.prototype, 'at', relativeIndex),
    stringAt: define(scope.String.prototype, 'at', relativeIndex),
  }
}

function define(owner: object, name: string, value: unknown): boolean {
  // `Reflect.get` also finds inherited methods, so these count as present.
  if (typeof Reflect.get(owner, name) === 'function') return false
  // Not enumerable, or `for...in` over any array would list the added names.
  Object.defineProperty(owner, name, { value, enumerable: false, writable: true, configurable: true })
  return true
}

function relativeIndex(this: ArrayLike<unknown>, index?: number): unknown {
  // A missing or non-numeric index becomes 0, and fractions are cut off. For 'abc' and -1, 3 - 1
  // reads index 2, the 'c'; an index out of range reads undefined.
  const from = Math.trunc(Number(index)) || 0
  return this[from < 0 ? this.length + from : from]
}

function replaceChildren(this: ParentNode & Node, ...children: (Node | string | null | undefined)[]): void {
  while (this.firstChild) this.removeChild(this.firstChild)
  // A document's own `ownerDocument` is null; then it creates the text nodes itself.
  const owner = this.ownerDocument ?? (this as unknown as Document)
  for (const child of children) {
    if (child === null || child === undefined) continue
    this.appendChild(typeof child === 'string' ? owner.createTextNode(child) : child)
  }
}

function replaceAll(this: string, pattern: string | RegExp, replacement: string): string {
  if (pattern instanceof RegExp) {
    if (!pattern.global) throw new TypeError('replaceAll must be called with a global RegExp')
    return this.replace(pattern, replacement)
  }
  // `replace` with a string changes only the first match, hence a global pattern with its special
  // characters escaped: '.' becomes '\.', and 'a.b.c' turns into 'a-b-c'.
  return this.replace(new RegExp(String(pattern).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'g'), replacement)
}

type Test = (value: unknown, index: number, list: readonly unknown[]) => unknown

function findLastIndex(this: readonly unknown[], test: Test): number {
  // With no match, or an empty list, the index runs down to -1, which is the answer.
  let index = this.length - 1
  while (index >= 0 && !test(this[index], index, this)) index -= 1
  return index
}

function findLast(this: readonly unknown[], test: Test): unknown {
  // Without a match this reads index -1, which an array doesn't have, and so gives undefined.
  return this[findLastIndex.call(this, test)]
}

function toSorted(this: readonly unknown[], compare?: (a: unknown, b: unknown) => number): unknown[] {
  // Without `compare`, `sort` orders by text, so 10 comes before 9.
  return [...this].sort(compare)
}

function toReversed(this: readonly unknown[]): unknown[] {
  return [...this].reverse()
}

function toSpliced(this: readonly unknown[], ...change: [start: number, deleted: number, ...unknown[]]) {
  const copy = [...this]
  copy.splice(...change)
  return copy
}

function canParse(address: string, base?: string): boolean {
  try {
    return Boolean(new URL(address, base))
  } catch {
    return false
  }
}

function hasOwn(owner: object, name: PropertyKey): boolean {
  return Object.prototype.hasOwnProperty.call(owner, name)
}

/** Fails only when all have, with the first failure. */
function firstSuccess(work: Iterable<unknown>): Promise<unknown> {
  // Read once into an array, because the total must be known to recognise the last failure.
  const all = [...work]
  return new Promise((resolve, reject) => {
    const failures: unknown[] = []
    for (const each of all) {
      Promise.resolve(each).then(resolve, (failure: unknown) => {
        // `push` returns the new length: of two promises, the second failure makes it 2 and
        // rejects. `failures[0]` is the one that failed earliest, not the first in the list.
        if (failures.push(failure) === all.length) reject(failures[0])
      })
    }
    // With nothing to wait for, no callback would ever settle the promise.
    if (!all.length) reject(new Error('All promises were rejected'))
  })
}

function abortAfter(ms: number): AbortSignal {
  const controller = new AbortController()
  setTimeout(() => controller.abort(), ms)
  return controller.signal
}

/**
 * Accepts registrations but keeps none, so clean-up callbacks never run; code must not rely on
 * them.
 */
class InertRegistry {
  register(): void {}
  unregister(): boolean {
    return false
  }
}

/**
 * Holds its target strongly: the object stays in memory as long as this reference does, and
 * `deref` never comes back empty.
 */
class HeldRef<T extends object> {
  constructor(private readonly target: T) {}
  deref(): T {
    return this.target
  }
}

function roundRect(
  this: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
  radii?: number | readonly unknown[],
): void {
  const first: unknown = Array.isArray(radii) ? radii[0] : radii
  const wanted = typeof first === 'number' && Number.isFinite(first) && first > 0 ? first : 0
  // No more than half of either side, or opposite corners would overlap: a box 10 wide with radius
  // 8 gets 5. `Math.abs` allows for negative sizes.
  const radius = Math.min(wanted, Math.abs(width) / 2, Math.abs(height) / 2)
  const right = x + width
  const bottom = y + height
  // Starts just past the top left corner; each `arcTo` also draws the straight edge leading to its
  // arc.
  this.moveTo(x + radius, y)
  this.arcTo(right, y, right, bottom, radius)
  this.arcTo(right, bottom, x, bottom, radius)
  this.arcTo(x, bottom, x, y, radius)
  this.arcTo(x, y, right, y, radius)
  this.closePath()
}
