/*
 * Runs the command router against a fake gateway and a Map as its storage, to pin down when a
 * command is handled once, again or not at all. deliver() emits a frame with defaults that a test
 * can override, and the router hears it through gateway.on. Two mocks show the outcome: handler
 * that a command was carried out, receipt that it was acknowledged.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { FrontendCommandRouter } from './command-router'
import type { GatewayFrame } from './gateway-client'
import { Listeners } from './listeners'

const commands = new Listeners<[GatewayFrame]>()
/**
 * The event's name is ignored, so whatever subscribes here gets every frame that is emitted.
 */
const gateway = { on: (_: string, handler: (frame: GatewayFrame) => void) => commands.add(handler) }
const deliver = (command: object) =>
  commands.emit({ type: 'cmd.frontend', appId: 'demo', commandType: 'demo.show', ...command })

let stored: Map<string, string>
/**
 * Both functions look up stored at each call, so assigning a new Map is enough to empty the
 * storage.
 */
const storage = {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => void stored.set(key, value),
}
let router: FrontendCommandRouter
const handler = vi.fn()
const receipt = vi.fn()

beforeEach(() => {
  stored = new Map()
  handler.mockReset()
  // Receipts fail by default, which shows along the way that a failed receipt doesn't make a
  // command count as unhandled.
  receipt.mockReset().mockRejectedValue(new Error('offline'))
  // The routers share one set of listeners, so the former one has to go, or it would handle the
  // next test's commands too. Before the first test there is none.
  router?.dispose()
  router = new FrontendCommandRouter(gateway, storage)
  router.register('demo', handler)
  router.setReceiptHandler(receipt)
})

/**
 * Ticket, index and type stay the same in these pairs, so only the payload's roundIndex or
 * batchSerial can tell two commands apart.
 */
const story = { ticketId: 't', commandIndex: 0, commandType: 'dovuvarozire.show_narrative_round' }
const scenes = { ticketId: 't', commandIndex: 0, commandType: 'dovuvarozire.show_scene_candidates' }

// The last column says how often the handler runs for both deliveries. ' c ' counts as c, and an
// equal commandId outweighs different tickets. Without an id it takes ticket and index together;
// either one alone isn't handled.
test.each([
  ['the same command', { commandId: 'c' }, { commandId: ' c ' }, 1],
  ['one id in two tickets', { commandId: 'c', ticketId: 1 }, { commandId: 'c', ticketId: 2 }, 1],
  ['two places of a ticket', { ticketId: 't', commandIndex: 0 }, { ticketId: 't', commandIndex: 1 }, 2],
  ['two rounds', { ...story, payload: { roundIndex: 1 } }, { ...story, payload: { roundIndex: 2 } }, 2],
  ['two batches', { ...scenes, payload: { batchSerial: 1 } }, { ...scenes, payload: { batchSerial: 2 } }, 2],
  ['without a key', { ticketId: 't' }, { commandIndex: 1 }, 0],
])('%s', (_, first, second, times) => {
  deliver(first)
  deliver(second)
  expect(handler).toHaveBeenCalledTimes(times)
  // Gives 0 for 0 and otherwise 2: a repeated command isn't handled again, but it is acknowledged
  // again.
  expect(receipt).toHaveBeenCalledTimes(times && 2)
})

test('what was handled stays handled over a reload, also when the store is full', () => {
  deliver({ commandId: 'a' })
  router.dispose()
  // The new router shares only the storage with the former one, so that is where it must learn
  // that a was handled.
  router = new FrontendCommandRouter(gateway, storage)
  router.register('demo', handler)
  deliver({ commandId: 'a' })
  expect(handler).toHaveBeenCalledTimes(1)

  // With every write failing, the second b can be recognised only by what the router holds in
  // memory.
  vi.spyOn(storage, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  deliver({ commandId: 'b' })
  deliver({ commandId: 'b' })
  expect(handler).toHaveBeenCalledTimes(2)
})

test('only the newest 2,000 commands are remembered', () => {
  // The keys join id, app and type in the form that the router looks up, and the values rise with
  // the index, which makes 0 the oldest.
  const old = Object.fromEntries(
    Array.from({ length: 2000 }, (_, index) => [`cmd:${index}:demo:demo.show`, index]),
  )
  stored.set('corvane_cmd_idem_v1', JSON.stringify(old))
  deliver({ commandId: 'new' })
  deliver({ commandId: '1' })
  deliver({ commandId: '0' })
  // With 2,000 entries kept, new pushes out 0 but not 1. So 1 is skipped as known, and 0 is
  // handled afresh.
  expect(handler.mock.calls.map(([command]) => command.commandId)).toEqual(['new', '0'])
})

test('a command without a handler, or whose handler fails, is handled when it comes again', () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  router.unregister('demo')
  deliver({ commandId: 'a' })
  router.register('demo', handler)
  handler.mockImplementationOnce(() => {
    throw new Error('broken')
  })
  deliver({ commandId: 'a' })
  // Neither the missing handler nor the thrown error may lead to a receipt or mark the command as
  // done, or the third delivery would be skipped.
  expect(receipt).not.toHaveBeenCalled()
  deliver({ commandId: 'a' })
  expect(handler).toHaveBeenCalledTimes(2)
  expect(receipt).toHaveBeenCalledTimes(1)
})

test('the interface’s own commands go to the page’s hooks, whichever app they name', () => {
  const toast = vi.fn()
  const bond = vi.fn()
  vi.stubGlobal('__cw_toast', toast)
  vi.stubGlobal('__cw_bond_toast', bond)
  deliver({ commandId: '1', commandType: 'ui.toast', payload: { toast: ' 好了 ' } })
  deliver({ commandId: '2', commandType: 'ui.toast', payload: { toast: ' ' } })
  deliver({ commandId: '3', commandType: 'ui.bond_toast', payload: { level: 2 } })
  deliver({ commandId: '4', commandType: 'ui.bond_level' })
  // The blank toast shows nothing and ui.bond_level calls neither stub, yet all four commands are
  // acknowledged.
  expect(toast.mock.calls).toEqual([['好了']])
  expect(bond.mock.calls).toEqual([[{ level: 2 }]])
  // The frames still name the app demo, so an untouched handler shows that the command type
  // decides here, not the app.
  expect(handler).not.toHaveBeenCalled()
  expect(receipt).toHaveBeenCalledTimes(4)
})
