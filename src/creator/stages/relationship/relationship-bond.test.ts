/*
 * Tests how the bond mode settles on a relationship and when it refuses to change. Each case
 * builds a small reactive flow with two preset relationships, and the support check of the phone
 * is mocked, so a test can switch it off. The results are read from the return values, the flow's
 * profile and the toast.
 */
import { reactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { createRelationshipBond } from './relationship-bond'

const { toast, isSupported } = vi.hoisted(() => ({ toast: vi.fn(), isSupported: vi.fn() }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))
// Keeps the module's other exports real and replaces the support check alone.
vi.mock('@/characters/life/data/bond-mode', async (original) => ({
  ...(await original<object>()),
  isBondModeNativeSupported: isSupported,
}))

function flow(relationship: string, writerDefaultValue?: string) {
  const profile: Record<string, unknown> = { relationship }
  return reactive({
    template: {},
    profile,
    relationshipField: { options: [{ value: '恋人' }, { value: '好友' }], ui: { writerDefaultValue } },
    text: (key: string) => String(profile[key] ?? ''),
    // Writes to the same profile that `text` reads, so a relationship set by the bond is visible
    // to the test.
    setField: (key: string, value: unknown) => (profile[key] = value),
  }) as unknown as CreateFlowState
}

beforeEach(() => {
  toast.mockClear()
  // Set before each test because the last one turns it to false, and clearing the toast wouldn't
  // undo that.
  isSupported.mockResolvedValue(true)
})

// A default counts only if it is among the options: '师父' isn't, so the first option, '恋人', is
// taken. A relationship already chosen outranks the default.
it.each([
  ['', undefined, '恋人'],
  ['', '师父', '恋人'],
  ['', '好友', '好友'],
  ['好友', '恋人', '好友'],
])('a new flow with %j and the default %j begins as %s', async (relationship, given, expected) => {
  const rp = flow(relationship, given)
  const bond = createRelationshipBond(rp)
  await bond.initialize()
  expect([bond.enabled, rp.text('relationship')]).toEqual([true, expected])
})

it('replaces a relationship in the user’s own words, or refuses', async () => {
  const rp = flow('师父', '好友')
  expect(await createRelationshipBond(rp).setEnabled(true)).toBe(true)
  expect(rp.text('relationship')).toBe('好友')
  expect(toast).toHaveBeenLastCalledWith('羁绊模式不支持自定义关系，已切换为【好友】')
  // Without a default nothing replaces the user's own words; the first option steps in only when a
  // new flow begins empty.
  expect(await createRelationshipBond(flow('师父')).setEnabled(true)).toBe(false)
  expect(toast).toHaveBeenLastCalledWith('羁绊模式不支持自定义关系，请先选择一个预设关系')
})

it('keeps to the phone’s age, to a lock and to what a draft remembered', async () => {
  isSupported.mockResolvedValue(false)
  const bond = createRelationshipBond(flow('好友'))
  expect(await bond.setEnabled(true)).toBe(false)
  // A preview doesn't depend on the phone: the check still says no here, and the bond goes on.
  expect(await createRelationshipBond(flow('好友'), { previewOnly: true }).setEnabled(true)).toBe(true)
  bond.restoreLocked(true)
  expect(await bond.setEnabled(false)).toBe(false)
  bond.restoreEditable(true)
  bond.rememberRestoredBond(false)
  await bond.initialize()
  expect(bond.enabled).toBe(false)

  isSupported.mockResolvedValue(true)
  // Not awaited on purpose, so that `reset` comes in between. The overtaken call must then yield
  // false and leave the bond off.
  const overtaken = bond.setEnabled(true)
  bond.reset()
  expect(await overtaken).toBe(false)
  expect(bond.enabled).toBe(false)
})
