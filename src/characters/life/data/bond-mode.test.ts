/*
 * Checks which app builds may use bond mode, how a relationship changes with it and where its
 * switch stands in a form. The app's platform and build come from a mock.
 */
import { expect, test, vi } from 'vitest'
import {
  coerceBondModeRelationship,
  ensureBondModeSupported,
  insertBondModeField,
  isBondModeUpdateRequired,
  relationshipAfterBondModeOff,
  shiftIndexForBondModeField,
} from './bond-mode'

/**
 * Hoisted because vi.mock is moved above the imports, where an ordinary constant would not be set
 * yet.
 */
const appInfo = vi.hoisted(() => vi.fn())
vi.mock('@/platform/native-app-info', () => ({ loadNativeAppInfo: appInfo }))

// 180002 is the lowest build allowed, blanks around it aside. An empty or wordy build parses to
// NaN, which fails the comparison; the web needs no build.
test.each([
  ['ios', ' 180002 ', true],
  ['android', '180001', false],
  ['android', '', false],
  ['ios', 'beta', false],
  ['web', '', true],
])('the %s app of build "%s" may use bond mode: %s', async (platform, nativeAppBuildNumber, may) => {
  appInfo.mockResolvedValue({ platform, nativeAppBuildNumber })
  const toast = vi.fn()
  vi.stubGlobal('__cw_toast', toast)
  const asked = ensureBondModeSupported('cultivate')
  if (may) expect(await asked).toBe('cultivate')
  else expect(isBondModeUpdateRequired(await asked.catch((error: unknown) => error))).toBe(true)
  expect(toast).toHaveBeenCalledTimes(may ? 0 : 1)
})

test('only preset relationships live in bond mode, and the own one comes back', () => {
  expect(coerceBondModeRelationship(' 恋人 ')).toEqual({
    relationship: '恋人',
    toast: '',
    snapshot: ' 恋人 ',
  })
  const { relationship, toast, snapshot } = coerceBondModeRelationship('室友')
  expect([relationship, toast]).toEqual(['好友', '羁绊模式不支持自定义关系，已改为好友'])
  expect(relationshipAfterBondModeOff(snapshot, relationship)).toBe('室友')
})

test('the switch stands once, right before the relationship', () => {
  const fields = insertBondModeField([{ key: 'age' }, { key: 'relationship' }])
  expect(fields.map(({ key }) => key)).toEqual(['age', '__bond_mode', 'relationship'])
  expect(insertBondModeField(fields)).toBe(fields)
  // The switch took place 1, so the relationship moves from 1 to 2 while age stays at 0.
  expect([0, 1].map((at) => shiftIndexForBondModeField(at, fields, true))).toEqual([0, 2])
})
