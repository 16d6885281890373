/*
 * Tests the menu from outside: a fake phone takes the place of the bridge, `fetch` answers with
 * the ids to allow, and each section is read back as one line of titles. The allowed ids are
 * shared at module level, so they last from one step to the next, and into the next test, until a
 * `load` replaces them.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { FakePhone } from '@/platform/fake-phone'
import { applyMeFromLoginResponse, clearMeUser } from '@/platform/me-record'
import { useClientSettings } from '../data/client-settings'
import { useSettingsMenu } from './use-settings-menu'

/**
 * Filled only when the mock factory runs, hence null at first and the `?.` in the tests.
 */
const phone = vi.hoisted(() => ({ current: null as FakePhone | null }))
vi.mock('@/platform/bridge', async () => {
  const fake = await import('@/platform/fake-phone')
  phone.current = new fake.FakePhone()
  return phone.current.bridge
})
vi.mock('@/core/root/session-lifecycle', async () => {
  const { meUser } = await import('@/platform/me-record')
  return { useMe: () => ({ user: meUser }) }
})

/**
 * A section without entries reads '聊天：'; titles, if there are some, follow joined by commas.
 */
const shown = (hasAd = false) =>
  useSettingsMenu(() => hasAd).value.map(
    ({ title, entries }) => `${title}：${entries.map((entry) => entry.title).join()}`,
  )
/**
 * Goes through the real `load`, so reading the answer is tested along with the menu.
 */
async function allow(...settingIds: string[]): Promise<void> {
  vi.stubGlobal('fetch', async () => Response.json({ items: settingIds.map((settingId) => ({ settingId })) }))
  await useClientSettings().load()
}

afterEach(() => {
  clearMeUser()
  vi.unstubAllGlobals()
})

it('holds only what the server, the phone and the user allow', async () => {
  phone.current?.become('web')
  // Nothing has been loaded yet, so only the sections marked `stays` are left.
  const bare = ['聊天：', '通知：', '个性化：', '账号与关于：']
  expect(shown()).toEqual(bare)
  phone.current?.become('android', { SystemBars: { setStyle: () => undefined } })
  expect(shown().at(-1)).toBe('账号与关于：兼容设置')

  // A single legal document is enough to bring up the legal page. The entries come out in the
  // menu's order, not in the order allowed here.
  await allow('legal-sdk-inventory', 'youth-mode', 'real-name-verification')
  expect(shown().at(-1)).toBe('账号与关于：实名认证,法律与协议,未成年人模式,兼容设置')
  // The ids from above still hold. The web takes away 实名认证 and 兼容设置, and the user's youth mode,
  // being on, takes away its own entry.
  phone.current?.become('web')
  applyMeFromLoginResponse({ user: { id: 'u', uiPrefs: { youthMode: { enabled: true } } } }, 'u')
  expect(shown(true)).toEqual(['奖励与任务：看广告奖励', ...bare.slice(0, 3), '账号与关于：法律与协议'])
})

it('stays as it was when it cannot be loaded anew', async () => {
  phone.current?.become('web')
  await allow('haptics')
  vi.stubGlobal('fetch', async () => new Response('', { status: 502 }))
  await expect(useClientSettings().load()).rejects.toThrow('fetch client settings failed: 502')
  expect(useClientSettings()).toMatchObject({ loaded: { value: true }, loading: { value: false } })
  expect(shown()).toContain('个性化：震动')
  // An answer without `items` is a success that allows nothing, so 震动 goes now, though it
  // outlasted the 502.
  vi.stubGlobal('fetch', async () => Response.json({}))
  await useClientSettings().load()
  expect(shown()).toContain('个性化：')
})
