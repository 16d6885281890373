/*
 * Tests the switches for all characters and the quiet hours, with the dialog, the toast, the time
 * picker and the two server calls replaced by mocks. The normalizing function stays real, so the
 * made-up server answers have the same shape and defaults as true ones.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import {
  getUserProactiveMessageSettings,
  normalizeProactiveMessageSettings as settingsOf,
  patchUserProactiveMessageSettings,
} from '@/core/profile/proactive-settings'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { pickNativeTime } from './pick-native-time'
import { useProactiveSettings } from './use-proactive-settings'
import { useQuietHours } from './use-quiet-hours'

/**
 * vi.mock calls are moved above the imports, so the object that their factory uses has to be
 * hoisted too.
 */
const dialog = vi.hoisted(() => ({ confirm: vi.fn(), confirmDanger: vi.fn() }))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => dialog }))
vi.mock('@/ui/toast/global-toast')
vi.mock('./pick-native-time')
vi.mock('@/core/profile/proactive-settings', async (original) => ({
  ...(await original<object>()),
  getUserProactiveMessageSettings: vi.fn(),
  patchUserProactiveMessageSettings: vi.fn(),
}))

const patch = vi.mocked(patchUserProactiveMessageSettings)
const toasts = () => vi.mocked(showCwGlobalToast).mock.calls.map(([text]) => text)

beforeEach(() => {
  // This also wipes the answers that mocks were given, so the usual ones are set again below:
  // dialogs agree, and the server has the main switch on.
  vi.resetAllMocks()
  dialog.confirm.mockResolvedValue(true)
  dialog.confirmDanger.mockResolvedValue(true)
  vi.mocked(getUserProactiveMessageSettings).mockResolvedValue(settingsOf({ globalEnabled: true }))
})

test('a switch for everybody is asked for, goes back when it fails, and may be refused', async () => {
  const { settings, load, change } = useProactiveSettings()
  await load()
  dialog.confirmDanger.mockResolvedValueOnce(false)
  await change('globalEnabled', false, '主动聊天')
  expect([settings.globalEnabled, patch.mock.calls.length]).toEqual([true, 0])

  patch.mockRejectedValueOnce(new Error('保存角色主动消息设置失败：HTTP 500'))
  await change('globalEnabled', false, '主动聊天')
  expect(settings.globalEnabled).toBe(true)

  // The answer leaves voice calls off but turns letters on, which shows that one change takes over
  // all channels.
  patch.mockResolvedValueOnce(settingsOf({ globalEnabled: true, letterGlobalEnabled: true }))
  await change('voiceGlobalEnabled', true, '主动语音通话')
  expect(settings).toMatchObject({ voiceGlobalEnabled: false, letterGlobalEnabled: true })
  // Refusing the dialog brings no toast, so three attempts leave two.
  expect(toasts()).toEqual(['保存角色主动消息设置失败，请重试', '请在角色资料页配置声音'])
})

// Nothing is loaded here, so settings still holds the defaults, which have only a suggested
// period.
test('quiet hours without a period of their own take the proposed one', async () => {
  const { settings, changeQuietHours } = useProactiveSettings()
  patch.mockResolvedValueOnce(settingsOf({ quietHoursEnabled: true }))
  await changeQuietHours(true)
  expect(patch).toHaveBeenCalledWith({
    quietHoursEnabled: true,
    quietHours: { start: '23:00', end: '06:00' },
  })
  expect(settings.quietHoursEnabled).toBe(true)
})

test('a time chosen while another is saved is saved too, and equal times are not', async () => {
  const { stored, pick } = effectScope().run(() => useQuietHours(() => undefined))!
  // pick does nothing until the stored hours are there.
  await vi.waitFor(() => expect(stored.isLoaded.value).toBe(true))
  // Receives the resolver of the first save, which stays open until the test calls it.
  let finish = (): void => undefined
  const saved = settingsOf({})
  patch.mockImplementationOnce(() => new Promise((resolve) => (finish = () => resolve(saved))))
  patch.mockResolvedValue(saved)
  const choose = (side: 'start' | 'end', value: string) => {
    vi.mocked(pickNativeTime).mockResolvedValueOnce({ ok: true, value })
    return pick(side)
  }
  const first = choose('start', '22:00')
  // The first pick awaits the picker before it saves; without this wait the second choice might
  // come before the save it should overlap.
  await vi.waitFor(() => expect(patch).toHaveBeenCalledOnce())
  await choose('end', '07:00')
  finish()
  await first
  // The second choice sends nothing itself. Once the first save ends, it notices the new end and
  // sends both times again.
  expect(patch.mock.calls.map(([changes]) => changes.quietHours)).toEqual([
    { start: '22:00', end: '06:00' },
    { start: '22:00', end: '07:00' },
  ])
  // The start is 22:00 already, so the choice is shown but the count of requests stays at 2.
  await choose('end', '22:00')
  expect([stored.data.value?.end, patch.mock.calls.length, toasts()]).toEqual([
    '22:00',
    2,
    ['开始与结束时间不能相同'],
  ])
})
