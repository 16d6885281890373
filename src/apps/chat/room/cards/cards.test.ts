/*
 * Tests two parts of a chat room: opening an order from its card, and asking for a message to be
 * read aloud. Navigation, toasts and the voice request are mocked, and `fakes.routeStack` decides
 * which page lies under the chat. The expectations count calls, so the order of the steps within a
 * test matters.
 */
import { ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import type { RoomConversation } from '../contracts'
import { useMessageCards } from './use-message-cards'
import { useRoomVoice } from './use-room-voice'

const ORDER = 'b6f3c1de-4c1a-4f0e-9a52-0d2f5f0e7a11'
const fakes = vi.hoisted(() => ({
  generateVoiceTts: vi.fn(),
  navigate: vi.fn(),
  goBack: vi.fn(),
  toast: vi.fn(),
  routeStack: { value: [] as object[] },
}))
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => fakes }))
vi.mock('@/shell/navigation/use-shell-navigation', () => ({ useShellNavigation: () => fakes }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: fakes.toast }))
beforeEach(() => void vi.clearAllMocks())

test('an order opens above the chat, unless the chat was opened from it', () => {
  const room = { conversationId: ref('dm:me:ann') } as unknown as RoomConversation
  const { openTarvoOrderFromCard: open } = useMessageCards(room, () => false)
  // The order page is the last but one entry; the empty object after it takes the place of the
  // page on top.
  const below = (props: object) => {
    fakes.routeStack.value = [{ appId: 'tarvo', pageName: 'OrderDetail', props }, {}]
  }
  chatPageStack.value = [{ innerKey: 'room', pageName: 'ChatRoom' }]
  below({ orderId: ORDER })
  open({ orderId: ORDER })
  // The same order lies directly below, so going back is expected instead of a second copy of its
  // page.
  expect([fakes.goBack.mock.calls.length, fakes.navigate.mock.calls.length]).toEqual([1, 0])
  below({ orderId: 'another' })
  open({ orderId: ORDER })
  // Index 14 is the version digit of the UUID, changed here from 4 to 6. This id must open
  // nothing, so the only navigation is that of the line before.
  open({ orderId: `${ORDER.slice(0, 14)}6${ORDER.slice(15)}` })
  expect(fakes.navigate.mock.calls).toEqual([
    ['tarvo', 'OrderDetail', { orderId: ORDER }, { transition: 'slide-forward' }],
  ])
})

test('a voice is asked for once, and a failure is told in the right place', async () => {
  const isHistoryOnly = ref(false)
  const { requestRoomVoiceTts: speak, isBatteryEmpty } = useRoomVoice({ isHistoryOnly } as never)
  fakes.generateVoiceTts.mockResolvedValueOnce({ metadata: { voiceUrl: ' /v.mp3 ' } })
  // Both requests start before the answer arrives and must share one call; the spaces around the
  // address are trimmed.
  expect(await Promise.all([speak('m'), speak('m')])).toEqual(['/v.mp3', '/v.mp3'])
  expect(fakes.generateVoiceTts).toHaveBeenCalledTimes(1)

  // An empty battery sets the flag and shows no toast. The next failure, of another kind, must
  // clear the flag and show one.
  fakes.generateVoiceTts.mockRejectedValueOnce(Object.assign(new Error(), { code: 'battery_insufficient' }))
  await expect(speak('m')).rejects.toThrow()
  expect([isBatteryEmpty.value, fakes.toast.mock.calls.length]).toEqual([true, 0])
  fakes.generateVoiceTts.mockRejectedValueOnce(new Error('offline'))
  await expect(speak('m')).rejects.toThrow()
  expect(isBatteryEmpty.value).toBe(false)
  expect(fakes.toast).toHaveBeenCalledWith('语音播放失败，电池不会扣减')

  isHistoryOnly.value = true
  expect(await speak('m')).toBe('')
  // One success and two failures make three requests; the history-only room answered '' without
  // adding a fourth.
  expect(fakes.generateVoiceTts).toHaveBeenCalledTimes(3)
})
