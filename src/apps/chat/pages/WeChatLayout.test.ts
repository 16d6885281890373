/*
 * Checks what the layout does around its page stack: when the open chat is forgotten, when the
 * list is hidden, and how refreshes after a reconnect are held together. Both pages are replaced
 * by stubs. The tests drive the layout through chatPageStack and two refs, and read the calls that
 * reach the fakes.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { chatPageStack, createChatInnerEntry } from '@/shell/navigation/chat-page-stack'
import WeChatLayout from './WeChatLayout.vue'

const fakes = vi.hoisted(() => ({
  clearActiveConversation: vi.fn(),
  refreshConversations: vi.fn(),
  refreshMessages: vi.fn(),
}))
/**
 * The mock factories reach these two through functions that run when a layout is set up, so they
 * may be initialised after the hoisted mocks.
 */
const account = ref<string | null>('me')
const recovery = ref(0)

vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({ ...fakes, activeConversationId: () => null, loadGroupRoster: vi.fn() }),
}))
vi.mock('@/core/root/connection', () => ({
  useConnectionRecovery: () => ({ revision: recovery }),
  useAppResume: () => ({ revision: ref(0) }),
}))
vi.mock('@/core/session/acting-identity', () => ({ useEffectiveMask: () => ({ virtualAccountId: account }) }))
vi.mock('@/platform/journey-events')
vi.mock('../room/ChatRoomPage.vue', () => ({ default: {} }))
vi.mock('./ConversationListPage.vue', () => ({ default: { template: '<p class="rows" />' } }))

const openRoom = (props = {}) => {
  chatPageStack.value = [createChatInnerEntry('ChatRoom', { conversationLocalId: 'dm:me:ann', ...props })]
}
// A layout left mounted would go on reacting to the stack and the refs, which the tests share.
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.clearAllMocks()
  account.value = 'me'
  chatPageStack.value = []
})

test('the open chat is forgotten on the list, but not when another layout takes it over', async () => {
  const layout = mount(WeChatLayout)
  await nextTick()
  expect(fakes.clearActiveConversation).toHaveBeenCalledTimes(1)
  openRoom()
  await nextTick()
  // A chat is open at this point, so unmounting must not clear it; the count stays at the one call
  // made for the empty stack.
  layout.unmount()
  expect(fakes.clearActiveConversation).toHaveBeenCalledTimes(1)
})

test('the list is hidden while a page lies over it', async () => {
  vi.useFakeTimers()
  openRoom()
  const list = mount(WeChatLayout).get<HTMLElement>('.list').element
  expect(list.style.display).toBe('none')
  chatPageStack.value = []
  await nextTick()
  expect(list.style.display).toBe('')
  // Opened over a visible list, the page lets it show at first, and 480 ms later it is hidden.
  // Mounting with a room already open, as above, hides it at once.
  openRoom()
  await nextTick()
  expect(list.style.display).toBe('')
  await vi.advanceTimersByTimeAsync(480)
  expect(list.style.display).toBe('none')
  vi.useRealTimers()
})

test('however often the connection comes back, the chats are brought up to date once more at most', async () => {
  openRoom()
  mount(WeChatLayout)
  const answers: (() => void)[] = []
  // A refresh stays unfinished until its entry in answers is called, which keeps later reconnects
  // waiting.
  fakes.refreshConversations.mockImplementation(() => new Promise<void>((resolve) => answers.push(resolve)))
  for (let time = 0; time < 3; time += 1) {
    recovery.value += 1
    await nextTick()
  }
  // Three reconnects make one request; the two that came while it ran become a single second one.
  expect(answers).toHaveLength(1)
  answers[0]!()
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!()
  // Waits for a macrotask, so that a third request would have shown up before the count.
  await new Promise((resolve) => setTimeout(resolve))
  expect(answers).toHaveLength(2)
  expect(fakes.refreshMessages.mock.calls).toEqual([['dm:me:ann'], ['dm:me:ann']])
})

test('without a persona nothing is asked', async () => {
  openRoom()
  mount(WeChatLayout)
  // Both refs change within one tick, so the layout meets the reconnect with no persona.
  account.value = null
  recovery.value += 1
  await nextTick()
  expect(fakes.refreshConversations).not.toHaveBeenCalled()
})
