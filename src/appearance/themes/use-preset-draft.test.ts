/*
 * Tests when the theme editor saves, what it sends and what the user is told, and the icon preview
 * at the end. The library and the top-page flag are mocks shared by the module; `open` mounts an
 * editor on them, `pause` lets the autosave delay run out, and setting `isTopPage` to false plays
 * the page being left.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { globalToast } from '@/ui/toast/global-toast'
import { themePreviewCells } from './icon-cells'
import { usePresetDraft } from './use-preset-draft'

const service = { getPreset: vi.fn(), listSlots: vi.fn(), updatePreset: vi.fn() }
const isTopPage = ref(true)
vi.mock('@/core/root/use-theme-library', () => ({ useThemeLibrary: () => service }))
vi.mock('@/shell/navigation/use-is-top-page', () => ({ useIsTopPage: () => isTopPage }))

const RED = { 'system.color.primary': '#FF0000' }
const sent = (displayName: string, values: object) => ['p', { displayName, description: null, values }]

enableAutoUnmount(afterEach)

async function open(source: string) {
  service.getPreset.mockResolvedValue({ source, displayName: '旧名', values: {} })
  let draft!: ReturnType<typeof usePresetDraft>
  mount({ setup: () => void (draft = usePresetDraft('p')), template: '<i />' })
  await flushPromises()
  return draft
}
const pause = () => vi.advanceTimersByTimeAsync(650)

beforeEach(() => {
  vi.useFakeTimers()
  isTopPage.value = true
  service.listSlots.mockResolvedValue([])
  service.updatePreset.mockReset().mockResolvedValue({})
})
afterEach(() => void vi.useRealTimers())

test('a theme without a name keeps its former one, and a name taken back during a save is saved too', async () => {
  const draft = await open('user')
  draft.name.value = ' '
  await pause()
  // Blank name and unchanged values: nothing is left to send, so the user gets the message alone.
  expect([draft.errorText.value, service.updatePreset.mock.calls]).toEqual(['名称不能为空', []])
  draft.setSlotValue('system.color.primary', ' #FF0000 ')
  await pause()
  // The values did change, so they go out trimmed, under the saved name.
  expect(service.updatePreset.mock.calls).toEqual([sent('旧名', RED)])

  let finish = (): void => undefined
  // Holds the save open until `finish` is called.
  service.updatePreset.mockImplementationOnce(() => new Promise<void>((resolve) => (finish = resolve)))
  draft.name.value = '新名'
  expect(draft.errorText.value).toBe('')
  await pause()
  // While '新名' is on its way, the last saved name is still '旧名'. Were the draft skipped as
  // unchanged, the server would be left with '新名'.
  draft.name.value = '旧名'
  await pause()
  finish()
  await flushPromises()
  expect(service.updatePreset.mock.calls.slice(1)).toEqual([sent('新名', RED), sent('旧名', RED)])
})

test('a last change that could not be saved is told after the page is left, an untouched theme is not', async () => {
  service.updatePreset.mockRejectedValue(new Error('offline'))
  const leaving = async () => {
    isTopPage.value = false
    await flushPromises()
    return globalToast.message
  }
  const draft = await open('user')
  // Leaving sends the untouched theme as well, but its failure loses nothing, so there is no
  // toast.
  expect(await leaving()).toBe('')
  isTopPage.value = true
  await flushPromises()
  draft.setSlotValue('system.color.primary', '#FF0000')
  expect(await leaving()).toBe('保存失败，请重试')
})

test('an official theme is never saved', async () => {
  const draft = await open('official')
  draft.name.value = '我的'
  isTopPage.value = false
  // Lets the watcher of `isTopPage` run before the clock moves.
  await nextTick()
  await pause()
  expect([draft.isReadOnly.value, service.updatePreset.mock.calls]).toEqual([true, []])
})

test('the preview repeats what stands on two pages and leaves out what nobody knows', () => {
  const home = {
    apps: [{ appId: 'guest', displayName: '客人' }],
    screenLayout: [
      ['jianmian', 'gone'],
      ['jianmian', 'guest'],
    ],
    dockAppIds: ['gone', 'settings'],
  }
  // 'gone' is neither a preset nor in `apps`, so it falls out. 'guest' stands in `apps`, and
  // 'settings' gets its label from the fallback list.
  const { desktop, dock } = themePreviewCells(home, () => '')
  expect(desktop.map(({ label }) => label)).toEqual(['见面', '见面', '客人'])
  expect(dock.map(({ label }) => label)).toEqual(['首屏', '设置'])
})
