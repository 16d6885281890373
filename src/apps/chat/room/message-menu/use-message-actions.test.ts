/*
 * Drives the message menu as a user would, with a mounted component, a test room and a mocked
 * `useWechat`. Each test opens the menu on a bubble, chooses an entry, answers the dialog if one
 * comes, and then looks at the calls made, the id sets, the messages and the toast. Time is faked,
 * and advancing it by 0 lets the pending promises settle between the steps.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, ref, shallowRef } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session-state'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import { dialogState, resolveDialog } from '@/ui/dialog/use-dialog'
import { globalToast } from '@/ui/toast/global-toast'
import { fakeMessage } from '../../data/fake-chat'
import type { ChatMessage } from '../../data/rules/chat-message'
import { openTestRoom } from '../sending/test-room'
import { useMessageActions, type MessageActions } from './use-message-actions'

/**
 * `vi.mock` is lifted above the imports, so the object that its factory returns must be hoisted as
 * well.
 */
const wechat = vi.hoisted(() => ({
  messages: [] as ChatMessage[],
  recallMessage: vi.fn(),
  requestRegenerateLastNpc: vi.fn(),
  resendNpcImage: vi.fn(),
  regenerateVoiceTts: vi.fn(),
  editMessage: vi.fn(),
  refreshMessages: vi.fn(),
  refreshMessagesBestEffort: vi.fn(),
  // Reads the list at the time of the call, so a test can swap `wechat.messages` while a request
  // is under way.
  messagesFor: () => wechat.messages,
  replaceMessagesForConv: (_id: string, messages: ChatMessage[]) => void (wechat.messages = messages),
  wechatBlocks: () => [],
  state: { value: {} },
}))
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => wechat }))

/**
 * The sender is the active mask's character set up below; otherwise recalling would not be
 * offered.
 */
const mine = { side: 'user', senderCharacterId: 'c-me' }
/**
 * The code is put both into the error's message and into its `code` field.
 */
const refuse = (code: string) => Promise.reject(Object.assign(new Error(code), { code }))
const ids = () => wechat.messages.map(({ id }) => id)

beforeEach(() => {
  vi.useFakeTimers()
  // Has to come before the line below, since it also drops the results that mocks were given.
  vi.resetAllMocks()
  wechat.refreshMessages.mockResolvedValue(undefined)
  setAuthSession({ userId: 'u', accessToken: 'key' })
  const me = { id: 'u', activeMaskCharacterId: 'c-me', activeMaskVirtualAccountId: 'me' }
  applyMeFromLoginResponse({ user: me }, 'u')
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => vi.useRealTimers()
})

/**
 * The list goes to two places: the menu finds its message in `room.messages`, while `ids()` reads
 * the mocked store.
 */
function openMenu(messages: ChatMessage[]) {
  const { room } = openTestRoom()
  wechat.messages = messages
  room.messages.value = messages
  const recalledIds = shallowRef<ReadonlySet<string>>(new Set())
  const resendingIds = shallowRef<ReadonlySet<string>>(new Set())
  let actions!: MessageActions
  // The composable runs inside a component's setup, as in the app, so its watcher belongs to an
  // instance. Mounting runs the setup at once, which fills `actions` before anyone reads it.
  const Room = defineComponent(() => {
    actions = useMessageActions(room, {
      fieldRef: ref(null),
      recalledIds,
      resendingIds,
      translatedIds: ref(new Set<string>()),
      translateMessage: () => undefined,
      hideMessageTranslation: () => undefined,
      collectMessage: () => undefined,
      openLens: () => undefined,
      unsentImages: { tempIdOf: () => null, takeBack: async () => undefined },
      isMenuBlocked: () => false,
    })
    return () => null
  })
  mount(Room)
  async function choose(id: string, key: string): Promise<void> {
    // Without this event there is no target, and the chosen key would do nothing.
    actions.onBubble(id).contextmenu!(new MouseEvent('contextmenu') as never)
    actions.onContextMenuAction(key)
    await vi.advanceTimersByTimeAsync(0)
  }
  return { room, recalledIds, resendingIds, actions, choose }
}

async function answer(yes: boolean): Promise<void> {
  resolveDialog(yes)
  await vi.advanceTimersByTimeAsync(0)
}

test('a recalled message looks so at once, and back when the server refuses', async () => {
  const { recalledIds, choose } = openMenu([fakeMessage(1, mine)])
  let fail = (_error: Error): void => undefined
  // The promise stays open until `fail` is called, so the state before the server's answer can be
  // seen.
  wechat.recallMessage.mockReturnValue(new Promise((_resolve, reject) => (fail = reject)))
  await choose('m1', 'recall')
  expect([...recalledIds.value]).toEqual(['m1'])
  fail(new Error('wechat_recall_forbidden'))
  await vi.advanceTimersByTimeAsync(0)
  // The refusal takes the id out of the set again, so the message is shown as before.
  expect(recalledIds.value.size).toBe(0)
  expect(globalToast.message).toBe('无法撤回这条消息')
})

test('a reply that was not written anew comes back beside what arrived meanwhile', async () => {
  const { choose } = openMenu([fakeMessage(1, mine), fakeMessage(2), fakeMessage(3)])
  let fail = (_error: Error): void => undefined
  wechat.requestRegenerateLastNpc.mockReturnValue(new Promise((_resolve, reject) => (fail = reject)))
  await choose('m3', 'regenerate')
  expect(dialogState.title).toBe('重新生成后将替换当前最新回复')
  await answer(true)
  // Both replies since the user's message disappear at once, not just the one whose menu was used.
  expect(ids()).toEqual(['m1'])
  // A message arrives while the request is open. Putting back a copy of the old list would lose
  // m4, so the replies have to be merged in.
  wechat.messages = [...wechat.messages, fakeMessage(4)]
  fail(new Error('offline'))
  await vi.advanceTimersByTimeAsync(0)
  expect(ids()).toEqual(['m1', 'm2', 'm3', 'm4'])
  expect(globalToast.message).toBe('重新生成失败，请重试')
})

test('only the latest reply is written anew, also when another comes while the user is asked', async () => {
  const { room, choose } = openMenu([fakeMessage(1)])
  await choose('m1', 'regenerate')
  // m2 comes while the dialog is open, so m1 is no longer the latest when the user agrees. It must
  // be checked again after the answer.
  room.messages.value = [fakeMessage(1), fakeMessage(2)]
  await answer(true)
  expect(wechat.requestRegenerateLastNpc).not.toHaveBeenCalled()
  expect(globalToast.message).toBe('仅支持重新生成最新的消息')
})

test('a photo is sent again once the user has agreed to each thing that the server asks', async () => {
  const { resendingIds, choose } = openMenu([
    fakeMessage(1, { messageKind: 'image', canResendNpcImage: true }),
  ])
  const same = 'wechat_npc_image_resend_confirm_same'
  const lens = 'wechat_npc_image_resend_confirm_lens'
  // The first two refusals are questions, each with its own dialog; the third is final and ends in
  // a toast.
  wechat.resendNpcImage
    .mockImplementationOnce(() => refuse(same))
    .mockImplementationOnce(() => refuse(lens))
    .mockImplementationOnce(() => refuse('battery_insufficient'))
  await choose('m1', 'resend-image')
  expect(dialogState.title).toBe('角色将重新发送照片，确认么？')
  await answer(true)
  expect(dialogState.title).toBe('将使用新镜头重新拍照，确认么？')
  await answer(true)
  // Each repeated call carries the code that was just agreed to, so consent to the same photo does
  // not pass for consent to the new lens.
  expect(wechat.resendNpcImage.mock.calls).toEqual([
    ['m1', false, undefined],
    ['m1', true, same],
    ['m1', true, lens],
  ])
  expect(globalToast.message).toBe('Corvane电量已用完，无法继续互动')
  // The mark is gone after the failure too; otherwise the photo could not be sent again.
  expect(resendingIds.value.size).toBe(0)
})

test('a voice message is read again for battery only when the user agrees', async () => {
  const { choose } = openMenu([fakeMessage(1, { messageKind: 'voice' })])
  wechat.regenerateVoiceTts.mockImplementation(() => refuse('wechat_voice_tts_revoice_confirmation_required'))
  await choose('m1', 'revoice')
  expect(dialogState.title).toBe('将使用当前音色重新朗读，并消耗小电池')
  await answer(false)
  // The first attempt goes out unconfirmed, and the server's refusal brings up the question. After
  // a no there is no second call.
  expect(wechat.regenerateVoiceTts).toHaveBeenCalledExactlyOnceWith('m1', false)
})

test('a changed text stays in its sheet until the server has it', async () => {
  const { actions, choose } = openMenu([fakeMessage(1, { body: ' 旧的 ' })])
  const { edit } = actions
  await choose('m1', 'edit')
  // The sheet opens with the trimmed body.
  expect(edit.editText.value).toBe('旧的')
  edit.editText.value = ' 新的 '
  wechat.editMessage.mockRejectedValueOnce(new Error('ws_not_connected'))
  edit.saveEdit()
  await vi.advanceTimersByTimeAsync(0)
  // After the failure the sheet is still open on m1.
  expect([edit.editedId.value, globalToast.message]).toEqual(['m1', '网络错误，请重试'])
  const later = openMenu([fakeMessage(1, { body: '旧的' })])
  await later.choose('m1', 'edit')
  // A second room, whose stored text is still the old one, gets the unsaved draft with its blanks.
  // The draft thus outlives the instance that it was typed in.
  expect(later.actions.edit.editText.value).toBe(' 新的 ')
  edit.saveEdit()
  await vi.advanceTimersByTimeAsync(0)
  // The blanks are trimmed off on sending, and success closes the first sheet.
  expect(wechat.editMessage).toHaveBeenLastCalledWith('dm:me:ann', 'm1', '新的')
  expect(edit.editedId.value).toBeNull()
})
