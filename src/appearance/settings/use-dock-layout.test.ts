/*
 * Runs the dock's working copy against a fake shell made of refs, so a test can change the saved
 * dock from outside and decide how a patch ends. The helper `open` starts a fresh copy from given
 * ids; the tests then compare copy, change flag, error and toast. The validation function is
 * tested apart, with a plain rule for availability.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { globalToast, showCwGlobalToast } from '@/ui/toast/global-toast'
import { dockProblem, useDockLayout } from './use-dock-layout'

/**
 * Mock factories are lifted above the imports, so the holder must be lifted too. It is read at
 * each call, which lets every test get its own shell.
 */
const shell = vi.hoisted(() => ({ current: {} as Record<string, unknown> }))
vi.mock('@/core/root/shell-profile', () => ({ useShell: () => shell.current }))
vi.mock('@/core/root/session-lifecycle', () => ({ useMe: () => ({ user: { value: null } }) }))

/**
 * Six apps, two more than a dock holds, so the limit can be reached.
 */
const APPS = ['chat', 'people', 'meet', 'letters', 'settings', 'pet'].map((appId) => ({ appId }))
const dockAppIds = ref<string[]>([])
const profile = ref<{ extras: { dockShowLabels?: boolean } } | null>(null)
const patchShellProfile = vi.fn()

async function open(saved: string[]) {
  // Set before the composable starts, since it fills its copy from this right away.
  dockAppIds.value = saved
  const dock = effectScope().run(useDockLayout)!
  await flushPromises()
  return dock
}

beforeEach(() => {
  profile.value = { extras: {} }
  patchShellProfile.mockReset().mockResolvedValue({})
  shell.current = { apps: ref(APPS), dockAppIds, profile, visibleApps: () => APPS, patchShellProfile }
  // A marker: while the toast still reads '-', nothing has been announced.
  showCwGlobalToast('-')
})

it('shows the first four apps that are there, and knows a change from none', async () => {
  const { appIds } = await open(['gone', 'chat', 'people', 'meet', 'letters', 'settings'])
  // The missing app is dropped before the cut to four, so 'letters' still gets in and 'settings'
  // does not.
  expect(appIds.value).toEqual(['chat', 'people', 'meet', 'letters'])

  const dock = await open(['chat', 'people'])
  dock.move(0, 1)
  expect([dock.appIds.value, dock.isChanged.value]).toEqual([['people', 'chat'], true])
  // This undoes the first move. The next two point past the ends of the list and change nothing.
  dock.move(1, -1)
  dock.move(0, -1)
  dock.move(1, 1)
  expect(dock.isChanged.value).toBe(false)
  // 'chat' is there already, 'meet' and 'letters' fill the dock to four, and 'pet' finds no room.
  for (const id of ['chat', 'meet', 'letters', 'pet']) dock.add(id)
  expect(dock.appIds.value).toEqual(['chat', 'people', 'meet', 'letters'])
})

it('asks for the first dock again, together with the switch as it stands', async () => {
  const dock = await open(['chat'])
  dock.showLabels.value = true
  // Plays the server: the saved dock changes before the patch resolves. The switch was turned on
  // unsaved, so the watcher holds back and the copy follows only through the reset's own sync.
  patchShellProfile.mockImplementation(async () => {
    dockAppIds.value = ['people', 'settings']
    profile.value = { extras: { dockShowLabels: true } }
    return {}
  })
  await dock.reset()
  expect(patchShellProfile).toHaveBeenCalledWith({ extras: { dockAppIds: null, dockShowLabels: true } })
  expect([dock.appIds.value, dock.isChanged.value]).toEqual([['people', 'settings'], false])
  expect(globalToast.message).toBe('已恢复默认应用列表')
})

it('says so when nothing was saved, and keeps what was chosen', async () => {
  const dock = await open(['chat'])
  dock.add('pet')
  // A readable message is passed on, a technical one gives way to the general sentence, and an
  // empty result counts as a failure.
  for (const [outcome, message] of [
    [() => Promise.reject(new Error('Dock 中有已下架的应用')), 'Dock 中有已下架的应用'],
    [() => Promise.reject(new Error('patchShellProfile failed: 500 ')), '保存失败，请重试'],
    [() => Promise.resolve(null), '保存失败，请重试'],
  ] as const) {
    patchShellProfile.mockImplementation(outcome)
    await dock.save()
    expect([dock.error.value, dock.appIds.value]).toEqual([message, ['chat', 'pet']])
  }
  expect(globalToast.message).toBe('-')
})

it('follows a dock that changed elsewhere, but never over unsaved changes', async () => {
  const dock = await open(['chat'])
  dockAppIds.value = ['people']
  await flushPromises()
  expect(dock.appIds.value).toEqual(['people'])
  dock.add('pet')
  // The copy now holds 'pet' beyond what was saved, so the outside change must not replace it.
  dockAppIds.value = ['chat']
  await flushPromises()
  expect(dock.appIds.value).toEqual(['people', 'pet'])
})

// The rows also fix the order of the checks: five apps with a missing one report the number, and a
// missing app before a duplicate is named first.
it.each([
  [['a', 'b', 'c', 'd', 'gone'], 'Dock 最多显示 4 个应用'],
  [['a', 'gone', 'a'], 'Dock 中包含不可用应用，请重新选择'],
  [['a', 'b', 'a'], 'Dock 中不能重复添加同一个应用'],
  [['a', 'b'], ''],
])('%j: %s', (ids, problem) => expect(dockProblem(ids, (id) => id !== 'gone')).toBe(problem))
