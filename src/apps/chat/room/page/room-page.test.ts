/*
 * Tests composables of the room page without mounting a component. openRoom builds a room out of
 * plain refs, and run starts a composable on it inside an effect scope that is stopped after the
 * test. The tests then change the refs, the page stack or the fake clock, and look at the calls to
 * the fakes or at the values returned. Module mocks stand in for the chat, the session and the
 * profile requests.
 */
import { computed, effectScope, nextTick, ref, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import type { ChatHangFx } from '../../data/chat-state'
import type { DirectSendContext } from '../../data/rules/send-context'
import { useHangEffect } from './use-hang-effect'
import { useOpenedRecord } from './use-opened-record'
import { useProactivePrompt } from './use-proactive-prompt'
import { useReturnToNewest } from './use-return-to-newest'
import type { RoomFacts } from './use-room-conversation'

const CHAT = 'dm:me:ann'
/**
 * Vitest lifts vi.mock above the imports, so the functions its factories hand out must be lifted
 * with vi.hoisted too.
 */
const fakes = vi.hoisted(() => ({
  recordConversationOpened: vi.fn(),
  consumeHangFx: vi.fn(),
  ask: vi.fn(),
  markShown: vi.fn(async () => undefined),
}))
/**
 * Needs no hoisting: the mocked state reads it only when its computed is evaluated, long after the
 * module has been set up.
 */
const hangFx = shallowRef<ChatHangFx | null>(null)

vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({
    ...fakes,
    state: computed(() => ({ hangFx: hangFx.value })),
    activeConversationId: () => CHAT,
  }),
}))
// The user id must not be empty, or useProactivePrompt would give up before asking.
vi.mock('@/core/session/access', () => ({ getSessionUserId: () => 'user', getAccessToken: () => 'token' }))
vi.mock('@/core/profile/proactive-permission-prompt', () => ({
  getWechatProactivePermissionPrompt: fakes.ask,
}))
vi.mock('@/core/profile/proactive-settings', () => ({
  markUserProactiveMessagePromptShown: fakes.markShown,
  dismissUserProactiveMessagePrompt: vi.fn(async () => undefined),
  setUserProactiveMessageCharacterEnabled: vi.fn(async () => undefined),
}))

/**
 * The peer is a parameter because useOpenedRecord counts its half minute per set of characters;
 * another peer makes another key.
 */
const context = (peerCharacterId = 'ann') =>
  ({ initiatorCharacterId: 'c-me', initiatorVirtualAccountId: 'me', peerCharacterId }) as DirectSendContext

/**
 * Declared out here so that afterEach can stop the watchers and timers of the scope opened last.
 */
let scope = effectScope()
function openRoom() {
  const room = {
    conversationId: ref(CHAT),
    directContext: shallowRef<DirectSendContext | null>(context()),
    groupContext: ref(null),
    isGroup: ref(false),
    isActing: ref(false),
    isReadOnly: ref(false),
    messages: shallowRef<object[]>([]),
    temps: shallowRef<object[]>([]),
    oldPlaceId: ref('m1'),
    isAtOldMessage: ref(true),
    newestMessages: ref([]),
    isLeft: ref(false),
  }
  scope = effectScope()
  // Running inside the scope gives watch and onScopeDispose an owner, as a component's setup
  // would.
  const run = <T>(use: (facts: RoomFacts) => T): T => scope.run(() => use(room as unknown as RoomFacts))!
  return { ...room, run }
}

beforeEach(() => {
  // Date is faked along with the timers, so advancing the clock moves the throttle in
  // useOpenedRecord as well as the pending timeouts.
  vi.useFakeTimers()
  vi.clearAllMocks()
  // The code under test calls catch on the result, so the fake has to return a promise.
  fakes.recordConversationOpened.mockResolvedValue({})
  hangFx.value = null
  chatPageStack.value = [{ innerKey: 'room', pageName: 'ChatRoom', props: { conversationLocalId: CHAT } }]
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

test('a chat that is opened is told once in half a minute, and again when telling it failed', async () => {
  const { run, directContext } = openRoom()
  fakes.recordConversationOpened.mockRejectedValueOnce(new Error('offline'))
  run((room) => useOpenedRecord(room, 'room'))
  const [top] = chatPageStack.value
  // Laying a page over the room and taking it away changes the stack twice, and each change is an
  // occasion to record.
  const visitInfo = async () => {
    chatPageStack.value = [top!, { innerKey: 'info', pageName: 'ChatInfo' }]
    await nextTick()
    chatPageStack.value = [top!]
    await nextTick()
  }
  // Lets the rejection arrive, which deletes the key and so opens the way for another record.
  await vi.advanceTimersByTimeAsync(0)
  await visitInfo()
  // The failed call and one from the visit; the visit's other turn falls within the half minute.
  expect(fakes.recordConversationOpened).toHaveBeenCalledTimes(2)
  // One second short of ONCE_EVERY_MS, so the visit that follows still adds nothing.
  await vi.advanceTimersByTimeAsync(29_000)
  await visitInfo()
  expect(fakes.recordConversationOpened).toHaveBeenCalledTimes(2)
  // The new peer changes the key from dm:me:ann:c-me:ann to dm:me:ann:c-me:bob, which has no
  // record yet, so it is told at once.
  directContext.value = context('bob')
  await nextTick()
  expect(fakes.recordConversationOpened).toHaveBeenCalledTimes(3)
})

test('nobody is told while the user looks into a character’s phone, or while another chat lies above', () => {
  const inspected = openRoom()
  inspected.isActing.value = true
  inspected.run((room) => useOpenedRecord(room, 'room'))
  // The topmost ChatRoom has the key room, so an entry with the key below counts as covered.
  openRoom().run((room) => useOpenedRecord(room, 'below'))
  expect(fakes.recordConversationOpened).not.toHaveBeenCalled()
})

test('a character asks to write first once the chat has settled, and only the last answer counts', async () => {
  const { run, messages, isReadOnly } = openRoom()
  // Holding the resolvers lets the test answer the questions in any order it likes.
  const answers: ((answer: object) => void)[] = []
  fakes.ask.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const { prompt } = run(useProactivePrompt)
  await vi.advanceTimersByTimeAsync(350)
  messages.value = [{}]
  await vi.advanceTimersByTimeAsync(350)
  // The later question is answered first; the refusal to the earlier one then comes too late and
  // must not remove the prompt.
  answers[1]!({ show: true, characterId: 'ann' })
  answers[0]!({ show: false })
  await vi.advanceTimersByTimeAsync(0)
  expect(prompt.value).toMatchObject({ show: true })

  messages.value = [{}, {}]
  await vi.advanceTimersByTimeAsync(350)
  answers[2]!({ show: true, characterId: 'ann' })
  await vi.advanceTimersByTimeAsync(0)
  // The third answer names ann again, but a character is reported as shown only once per room.
  expect(fakes.markShown).toHaveBeenCalledTimes(1)
  isReadOnly.value = true
  await nextTick()
  expect(prompt.value).toBe(null)
})

test('a picture hangs once, and only in its own chat', async () => {
  const fx = { playId: 'p', conversationLocalId: CHAT, assetUrl: 'https://a/b.png', hangMs: 900 }
  const { conversationId, run } = openRoom()
  const { effect, end } = run(() => useHangEffect(conversationId))
  const play = async (given: ChatHangFx) => {
    hangFx.value = given
    await nextTick()
    // Read before end clears it, so each call tells what its own picture did.
    const playing = effect.value
    end()
    return playing
  }
  expect(await play({ ...fx, conversationLocalId: 'dm:me:bob' })).toBe(null)
  expect(await play({ ...fx, assetUrl: 'fx/unknown.png' })).toBe(null)
  expect(await play(fx)).toMatchObject({ src: 'https://a/b.png', hangMs: 900 })
  // The picture for the other chat and the one without a usable address are consumed too, though
  // they never hang.
  expect(fakes.consumeHangFx).toHaveBeenCalledTimes(3)
  // The copy is a new object, so the watcher runs again; it is the playId already played that
  // stops it.
  expect(await play({ ...fx })).toBe(null)
})

test('whoever writes at an old message is back at the newest', async () => {
  const tail = { scrollToTail: vi.fn(), requestTailScroll: vi.fn() }
  const { run, temps, oldPlaceId } = openRoom()
  run((room) => useReturnToNewest(room, tail as never))
  temps.value = [{}]
  // The composable reacts to the new unsent message through a watcher, which has to run before the
  // check.
  await nextTick()
  expect([oldPlaceId.value, tail.scrollToTail.mock.calls.length]).toEqual(['', 1])
})
