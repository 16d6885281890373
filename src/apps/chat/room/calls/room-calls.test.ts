/*
 * Runs the room's call entry against mocked battery, precheck, dialog, toast and navigation
 * functions. The one object `fakes` serves several mocked modules, and its default answers let a
 * call through. The tests then change an answer or the room's state, and check who was told and
 * whether navigation happened. The active call is kept by the real module, so the test that sets
 * one also clears it.
 */
import { computed, effectScope, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { clearActiveVoiceCall, setActiveVoiceCall } from '../../data/active-voice-call'
import type { RoomFacts } from '../page/use-room-conversation'
import { useRoomCalls } from './use-room-calls'

const fakes = vi.hoisted(() => ({
  getBatteryAssets: vi.fn(),
  fetchVoiceCallEntryPrecheck: vi.fn(),
  navigate: vi.fn(),
  toast: vi.fn(),
  alert: vi.fn(async () => undefined),
  banner: vi.fn(),
  promptVoiceSetup: vi.fn(),
  tip: vi.fn(async () => true),
}))
vi.mock('@/store/data/battery-assets', () => fakes)
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => fakes }))
vi.mock('@/core/notices/global-action-banner', () => ({ showBatteryInsufficientBanner: fakes.banner }))
vi.mock('@/shell/navigation/use-shell-navigation', () => ({ useShellNavigation: () => fakes }))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => fakes }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: fakes.toast }))
vi.mock('@/voice/data/call-telemetry', () => ({ reportVoiceCallStep: () => undefined }))
vi.mock('@/ui/chat/use-voice-setup', () => ({ useVoiceSetup: () => fakes.promptVoiceSetup }))
vi.mock('@/ui/chat/voice-call-tips', () => ({
  prefetchVoiceCallTips: () => undefined,
  showEntryBillingTipOnce: fakes.tip,
}))

beforeEach(() => {
  // This forgets recorded calls but keeps implementations, so the answers that a test replaced are
  // set again below.
  vi.clearAllMocks()
  // A balance of 0 with 60 seconds left is enough, and the seconds come as text to cover the
  // conversion to a number.
  fakes.getBatteryAssets.mockResolvedValue({ asset: { availableCoinBalance: 0, callDurationSeconds: '60' } })
  fakes.fetchVoiceCallEntryPrecheck.mockResolvedValue({ ok: true, blockReason: null })
})

function enterRoom() {
  const room = {
    conversationId: ref('dm:me:ann'),
    directContext: ref({ peerCharacterId: 'ann' }),
    peerCharacterId: ref('ann'),
    isDirect: ref(true),
    isLeft: ref(false),
    characters: computed(() => new Map([['ann', { displayName: '安', avatarUrl: null }]])),
  }
  const composer = { closeComposerAccessory: () => undefined }
  // The scope gives the watcher inside `useRoomCalls` an owner outside a component.
  const calls = effectScope().run(() => useRoomCalls(room as unknown as RoomFacts, composer))!
  return { room, calls }
}

test('one tap after another opens one call, paid from what talk time is left', async () => {
  const { calls } = enterRoom()
  // The first call sets `isEntering` before it first waits, so the second returns without doing
  // anything.
  await Promise.all([calls.openVoiceCallFromRoom(), calls.openVoiceCallFromRoom()])
  // The avatar is null, so the expected props have no `peerAvatarUrl` key at all.
  const call = { conversationLocalId: 'dm:me:ann', peerCharacterId: 'ann', peerDisplayName: '安' }
  expect(fakes.navigate.mock.calls).toEqual([['rerazozivuriv', 'VoiceCall', call]])
})

// Each row holds a name, the answer to change, the function that must be told, and its arguments.
// Without an asset both amounts are missing and count as no talk time; the rejected request
// reaches the toast through the catch in `enter`.
test.each([
  ['no battery', () => fakes.getBatteryAssets.mockResolvedValue({}), () => fakes.banner, []],
  [
    'no answer',
    () => fakes.getBatteryAssets.mockRejectedValue(new Error()),
    () => fakes.toast,
    ['请稍后重试'],
  ],
  [
    'no voice',
    () => fakes.fetchVoiceCallEntryPrecheck.mockResolvedValue({ ok: false, blockReason: 'voice_missing' }),
    () => fakes.promptVoiceSetup,
    ['ann'],
  ],
  [
    'another accent',
    () =>
      fakes.fetchVoiceCallEntryPrecheck.mockResolvedValue({
        ok: false,
        blockReason: 'official_accent_mismatch',
      }),
    () => fakes.toast,
    ['请使用口音一致的官方声音'],
  ],
])('%s: no call, and the next try is free', async (_case, arrange, told, words) => {
  arrange()
  const { calls } = enterRoom()
  await calls.openVoiceCallFromRoom()
  expect(told()).toHaveBeenCalledWith(...words)
  // The billing tip comes after both checks, so a blocked call must not show it. `isEntering` must
  // be false again, or the next tap would be ignored.
  expect([fakes.navigate.mock.calls.length, fakes.tip.mock.calls.length, calls.isEntering.value]).toEqual([
    0,
    0,
    false,
  ])
})

test('who has left the chat during the checks, or talks already, is taken to no call', async () => {
  const { room, calls } = enterRoom()
  // The tip is the last wait before the final check, so leaving the room here tests that check
  // alone.
  fakes.tip.mockImplementationOnce(async () => (room.isLeft.value = true))
  await calls.openVoiceCallFromRoom()
  room.isLeft.value = false
  // The active call belongs to another conversation and still blocks this one.
  setActiveVoiceCall({ voiceCallId: 'v', conversationLocalId: 'x', peerCharacterId: 'y', session: null })
  await calls.openVoiceCallFromRoom()
  // Cleared before the assertions, so that a failing one doesn't leave the call active.
  clearActiveVoiceCall()
  expect(fakes.toast).toHaveBeenCalledWith('正在通话')
  expect(fakes.navigate).not.toHaveBeenCalled()
})
