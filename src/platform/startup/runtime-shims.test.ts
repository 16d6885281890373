/*
 * Installs the shims into a made-up global scope with bare prototypes, so they are defined even
 * though the runtime that runs the tests may have its own. `call` takes a method from such a
 * prototype and sets `this` by hand. The scope has no `AbortSignal`, `URL` or `document`, so the
 * shims that depend on those are passed over here, and listener signals are tested directly on a
 * subclass of `EventTarget`.
 */
import { describe, expect, it, vi } from 'vitest'
import { installListenerSignals } from './listener-signal'
import { installRelativeIndex, installRuntimeShims } from './runtime-shims'

type Method = (this: unknown, ...args: unknown[]) => unknown

/** A web view that lacks everything; what it has besides is passed in. */
function oldWebView(has: Record<string, Record<string, unknown>> = {}) {
  const names = ['Element', 'Document', 'DocumentFragment', 'String', 'Array', 'CanvasRenderingContext2D']
  const scope = Object.fromEntries(names.map((name) => [name, { prototype: { ...has[name] } }]))
  // These two get no prototype because their shims, `hasOwn` and `any`, are defined on the
  // constructor itself.
  Object.assign(scope, { Object: {}, Promise: {} })
  return {
    scope: scope as unknown as typeof globalThis,
    call: (owner: string, name: string, self: unknown, ...args: unknown[]) =>
      (Reflect.get(scope[owner]!.prototype, name) as Method).call(self, ...args),
  }
}

it('defines only the accessor that is missing', () => {
  // This `at` ignores its index and answers 'own', so the result below shows whether it was
  // replaced.
  const { scope, call } = oldWebView({ Array: { at: () => 'own' } })
  expect(installRelativeIndex(scope)).toEqual({ arrayAt: false, stringAt: true })
  expect(call('Array', 'at', [1])).toBe('own')
  expect(call('String', 'at', 'abc', -1)).toBe('c')
  expect(call('String', 'at', 'abc', 3)).toBeUndefined()
})

describe('the shims', () => {
  // One scope serves the whole block and is filled once; the tests only read from it.
  const { scope, call } = oldWebView()
  installRuntimeShims(scope)

  it('replace a text wherever it stands, whatever its characters mean in a pattern', () => {
    expect(call('String', 'replaceAll', 'a.b.c', '.', '-')).toBe('a-b-c')
    expect(call('String', 'replaceAll', 'aab', /a/g, 'x')).toBe('xxb')
    // A pattern without the `g` flag is refused, not applied once.
    expect(() => call('String', 'replaceAll', 'a', /a/, 'x')).toThrow(TypeError)
  })

  it('look through lists from their end, and sort copies of them', () => {
    const list = [3, 1, 2]
    const isOdd = (value: unknown) => Number(value) % 2 === 1
    // Both 3 and 1 are odd; 1 stands nearer the end, so it is the answer.
    expect(call('Array', 'findLast', list, isOdd)).toBe(1)
    expect(call('Array', 'findLastIndex', list, (value: unknown) => value === 5)).toBe(-1)
    // The second entry is the list itself, which must keep its order.
    expect([call('Array', 'toSorted', list), list]).toEqual([
      [1, 2, 3],
      [3, 1, 2],
    ])
  })

  it('change copies of lists', () => {
    expect(call('Array', 'toReversed', [1, 2])).toEqual([2, 1])
    // From index 1 one item, the 2, is taken out, and 5 and 6 take its place.
    expect(call('Array', 'toSpliced', [1, 2, 3], 1, 1, 5, 6)).toEqual([1, 5, 6, 3])
  })

  it('end listeners with their signal', () => {
    const heard: string[] = []
    const plain = { addEventListener: EventTarget.prototype.addEventListener }
    // An old web view: it doesn't look at the signal.
    class OldTarget extends EventTarget {
      override addEventListener(type: string, listener: EventListener, _options?: AddEventListenerOptions) {
        // The options are dropped on purpose: passing them on would let a modern runtime handle
        // the signal itself.
        plain.addEventListener.call(this, type, listener)
      }
    }
    const target = new OldTarget()
    // `OldTarget.prototype` has its own `addEventListener`, so the wrapper lands there and
    // `EventTarget.prototype` stays as it was for other tests.
    installListenerSignals(target)
    const life = new AbortController()
    target.addEventListener('tap', () => heard.push('tap'), { signal: life.signal })
    target.dispatchEvent(new Event('tap'))
    life.abort()
    target.dispatchEvent(new Event('tap'))
    // The signal is already aborted, so this listener is never added and 'late' isn't heard.
    target.addEventListener('tap', () => heard.push('late'), { signal: life.signal })
    target.dispatchEvent(new Event('tap'))
    expect(heard).toEqual(['tap'])
  })

  it('take the first success, and fail when there is none', async () => {
    const { any } = scope.Promise
    await expect(any([Promise.reject(new Error('a')), Promise.resolve(1)])).resolves.toBe(1)
    // The shim rejects with the first failure itself, where the standard method would give an
    // `AggregateError`.
    await expect(any([Promise.reject(new Error('a')), Promise.reject(new Error('b'))])).rejects.toThrow('a')
  })

  it('replace all children', () => {
    const list = document.createElement('ul')
    list.append('old', 'older')
    call('Element', 'replaceChildren', list, document.createElement('li'), undefined, '<b>')
    // The `li` and one text node: undefined is skipped, and '<b>' is added as text, not as markup.
    expect(list.childNodes).toHaveLength(2)
    expect(list.textContent).toBe('<b>')
  })

  it('copy data with its cycles, and refuse what is no data', () => {
    const original: Record<string, unknown> = { on: new Date(5), pattern: /a/gi, list: [1, { deep: null }] }
    original.self = original
    const copy = scope.structuredClone(original)
    expect(copy).toEqual(original)
    expect(copy).not.toBe(original)
    // The cycle must lead back to the copy, not to the original.
    expect(copy.self).toBe(copy)
    expect(() => scope.structuredClone({ run: () => {} })).toThrow(
      expect.objectContaining({ name: 'DataCloneError', message: 'could not be cloned' }),
    )
  })

  // In turn: the first radius of a list counts for all corners; 8 is cut to half the width of 10;
  // a negative or non-numeric radius gives square corners.
  it.each([
    [100, [8, 2], 8],
    [10, 8, 5],
    [100, -3, 0],
    [100, 'round', 0],
  ])('round the corners of a box %i wide with %j by %i', (width, radii, radius) => {
    const canvas = { moveTo: vi.fn(), arcTo: vi.fn(), closePath: vi.fn() }
    call('CanvasRenderingContext2D', 'roundRect', canvas, 0, 0, width, 100, radii)
    expect(canvas.moveTo).toHaveBeenCalledWith(radius, 0)
    // The fifth argument of `arcTo` is the radius.
    expect(canvas.arcTo.mock.calls.map((args) => args[4])).toEqual([radius, radius, radius, radius])
  })
})
