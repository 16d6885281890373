/*
 * Checks when useRoomReveal lets incoming messages appear, to the millisecond, on a fake clock.
 * openRoom runs it in an effect scope over a small hand-made room and returns helpers: arrive and
 * remove replace the message list, pass moves the clock, and shown lists the visible ids. The
 * mocked store reads the module's typing and page refs, so think can start and stop the other
 * side's typing. Many steps stop one millisecond before a limit and then cross it, which pins the
 * limit from both sides.
 */
import { computed, effectScope, nextTick, ref, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { CHAT_APP_ID, createHomeEntry, createRouteEntry } from '@/shell/navigation/route-entry'
import { routeStack } from '@/shell/navigation/route-stack'
import { markPageLoadedIds } from '../data/page-loaded-ids'
import { normalizeChatMessage, type ChatMessage } from '../data/rules/chat-message'
import type { RoomConversation } from './contracts'
import { useRoomReveal } from './use-room-reveal'

const CHAT = 'dm:me:ann'
/**
 * Vitest lifts vi.mock above the imports, so the spies are hoisted as well. typing and page are
 * read only inside functions that run later and can be plain constants.
 */
const store = vi.hoisted(() => ({ refreshMessagesBestEffort: vi.fn() }))
const typing = ref<Record<string, { npcCharacterIds: string[]; expiresAt: number }>>({})
const page = ref({ loadingInitial: true, loadingOlder: false, oldestCursor: null })

vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({
    ...store,
    state: computed(() => ({ typing: { [CHAT]: typing.value } })),
    messagePageFor: () => page.value,
    activeConversationId: () => CHAT,
  }),
}))

beforeEach(() => {
  vi.useFakeTimers()
  store.refreshMessagesBestEffort.mockClear()
  // A fixed random value takes chance out of the delays, so the tests can state exact times.
  vi.spyOn(Math, 'random').mockReturnValue(0)
  typing.value = {}
  page.value = { loadingInitial: true, loadingOlder: false, oldestCursor: null }
  // The chat has to be the topmost page in both stacks to count as seen. Tests cover it by pushing
  // another page on either one.
  routeStack.value = [createHomeEntry(), createRouteEntry(CHAT_APP_ID, 'Layout')]
  chatPageStack.value = [{ innerKey: 'room', pageName: 'ChatRoom', props: { conversationLocalId: CHAT } }]
})
let scope = effectScope()
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

/**
 * Messages made in the same fake millisecond share their createdAt, so this counter gives them an
 * order. It runs on across tests.
 */
let order = 0
function message(id: string, fields: Record<string, unknown> = {}): ChatMessage {
  order += 1
  const createdAt = new Date().toISOString()
  const given = { id, createdAt, messageOrder: order, side: 'npc', senderCharacterId: 'ann', body: id }
  return normalizeChatMessage({ ...given, ...fields }, CHAT)
}

/** A chat that has been open for a moment, with one old message. */
async function openRoom() {
  const messages = shallowRef<readonly ChatMessage[]>([message('old')])
  const room = {
    conversationId: ref(CHAT),
    messages,
    messagePage: page,
    isAtOldMessage: ref(false),
    temps: ref([]),
  }
  const translation = { holdTranslations: vi.fn(), enqueueAutoTranslation: vi.fn() }
  // Outside a component the watchers need a scope of their own. Stopping it has the effect of
  // leaving the page, and a second stop in afterEach does nothing.
  scope = effectScope()
  const reveal = scope.run(() =>
    useRoomReveal(room as unknown as RoomConversation, {
      stackEntryKey: 'room',
      tail: { scrollToTailIfFollowing: () => undefined },
      translation,
    }),
  )!
  // The first load ends only once the composable is running. The six seconds then let what the
  // opening started run out, so the times in the tests begin in a quiet room.
  page.value = { ...page.value, loadingInitial: false }
  await nextTick()
  await vi.advanceTimersByTimeAsync(6000)
  return {
    reveal,
    translation,
    leave: () => scope.stop(),
    async arrive(...arrived: ChatMessage[]) {
      const ids = arrived.map(({ id }) => id)
      // A message that arrives again under its id replaces the old version and moves to the end of
      // the list, which matters for the order that shown returns.
      messages.value = [...messages.value.filter(({ id }) => !ids.includes(id)), ...arrived]
      await nextTick()
    },
    async remove(id: string) {
      messages.value = messages.value.filter((each) => each.id !== id)
      await nextTick()
    },
    // Leaves out 'old', the first message of the list.
    shown: () => reveal.visibleMessages.value.map(({ id }) => id).slice(1),
    pass: (ms: number) => vi.advanceTimersByTimeAsync(ms),
  }
}

const think = async (isOn: boolean) => {
  // The ticket lasts ten seconds of fake time, so a test that needs somebody typing has to stay
  // below that.
  typing.value = isOn ? { ticket: { npcCharacterIds: ['ann'], expiresAt: Date.now() + 10_000 } } : {}
  await nextTick()
}

test('a first reply shows at once, the next after the time that it takes to type it', async () => {
  const { arrive, shown, pass, reveal } = await openRoom()
  await arrive(message('a'))
  expect(shown()).toEqual(['a'])
  await pass(200)
  await arrive(message('b', { body: '十个字的话要打一秒多' }))
  expect(shown()).toEqual(['a'])
  // 'b' came 200 ms after 'a'. The typing sign is due 420 + 450 = 870 ms after 'a', so 670 ms are
  // left, and the clock stops one short of it.
  await pass(420 - 200 + 450 - 1)
  expect(reveal.isTypingShown.value).toBe(false)
  await pass(1)
  expect(reveal.isTypingShown.value).toBe(true)
  // The body has ten characters, which gives 700 + 42 * 10 = 1120 ms of typing. 'b' therefore
  // shows 1990 ms after 'a'.
  await pass(700 + 42 * 10 - 1)
  expect(shown()).toEqual(['a'])
  await pass(1)
  expect(shown()).toEqual(['a', 'b'])
  expect([...reveal.popInIds.value]).toEqual(['b'])
  // The mark for the pop-in is taken away again, so that it does not stay on the message.
  await pass(260)
  expect(reveal.popInIds.value.size).toBe(0)
})

test('only what a character says before the eyes of the user is paced', async () => {
  const { arrive, shown } = await openRoom()
  const ago = (ms: number) => ({ createdAt: new Date(Date.now() - ms).toISOString() })
  // Marks both ids as loaded with a page, so they are history and not something just said. The
  // others are exempt by age, by side or by being revoked.
  markPageLoadedIds(CHAT, [{ id: 'fetched' }, { id: 'fetched-2' }])
  const own = message('own', { side: 'user' })
  const unpaced = [own, message('line', { side: 'system' }), message('gone', { isRevoked: true })]
  await arrive(message('fetched'), message('fetched-2'), message('before', ago(20_000)), ...unpaced)
  expect(shown()).toEqual(['fetched', 'fetched-2', 'before', 'own', 'line', 'gone'])

  // Another app now covers the chat. 'x' and 'y' show together, although the second would
  // otherwise have to wait; slice(6) skips the six from before.
  routeStack.value = [...routeStack.value, createRouteEntry('char_manager', 'Profile')]
  await arrive(message('x'), message('y'))
  expect(shown().slice(6)).toEqual(['x', 'y'])
})

test('covering the chat shows everything that was held back', async () => {
  const { arrive, shown, reveal } = await openRoom()
  await arrive(message('a'), message('b'))
  await arrive(message('c', { requiresLanguageGate: true }))
  expect(shown()).toEqual(['a'])
  expect([...reveal.unshownIds.value]).toEqual(['b', 'c'])
  // Covering releases 'b', which waited only for its turn. 'c' stays back, because its display
  // text is not there yet.
  chatPageStack.value = [...chatPageStack.value, { innerKey: 'info', pageName: 'ChatInfo' }]
  await nextTick()
  expect(shown()).toEqual(['a', 'b'])
  // The same message comes again with its text ready and, with the chat covered, shows without a
  // typing time.
  await arrive(message('c', { displayTextStatus: 'succeeded' }))
  expect(shown()).toEqual(['a', 'b', 'c'])
  expect(reveal.isAnswering.value).toBe(false)
})

test('a lone reply waits while somebody still thinks, until the next one or the end of it', async () => {
  const { arrive, shown, pass, reveal } = await openRoom()
  await think(true)
  await arrive(message('a'))
  await pass(3000)
  expect(shown()).toEqual([])
  expect(reveal.isTypingShown.value).toBe(true)
  // The arrival of a second reply ends the wait of the first, which shows at once.
  await arrive(message('b'))
  expect(shown()).toEqual(['a'])
  await pass(5000)
  expect(shown()).toEqual(['a', 'b'])

  // 3 s and 5 s have passed, less than the ten the ticket lasts, so 'c' still finds somebody
  // thinking and waits.
  await arrive(message('c'))
  expect(shown()).toEqual(['a', 'b'])
  await think(false)
  expect(shown()).toEqual(['a', 'b', 'c'])
})

test('a picture comes together with the text that belongs to it', async () => {
  const { arrive, shown, pass } = await openRoom()
  await arrive(message('sticker', { messageKind: 'sticker' }))
  expect(shown()).toEqual([])
  await pass(50)
  // The text arrives 50 ms after the sticker and releases it at once; the text itself then takes
  // its own time.
  await arrive(message('text'))
  expect(shown()).toEqual(['sticker'])
  await pass(5000)
  expect(shown()).toEqual(['sticker', 'text'])

  await arrive(message('alone', { messageKind: 'image' }))
  await pass(80)
  await arrive(message('second', { messageKind: 'sticker' }))
  // 80 + 99 = 179 ms after 'alone' came it is still hidden, and at 180 ms it shows. A second
  // picture is no text, so it neither releases the first nor restarts its wait.
  await pass(99)
  expect(shown()).toHaveLength(2)
  await pass(1)
  expect(shown().slice(2)).toEqual(['alone'])
  await pass(5000)
  expect(shown().slice(2)).toEqual(['alone', 'second'])
})

test('a foreign reply waits for its display text, its sticker waits for it, and then its translation unfolds', async () => {
  const { arrive, shown, pass, reveal, translation } = await openRoom()
  const hello = message('hello', { requiresLanguageGate: true })
  await arrive(hello)
  await arrive(message('wave', { messageKind: 'sticker' }))
  // After three seconds without the display text the chat is read again, once, even though two
  // messages are waiting.
  await pass(2999)
  expect(shown()).toEqual([])
  expect(reveal.hasLocalActivity.value).toBe(true)
  expect(store.refreshMessagesBestEffort).not.toHaveBeenCalled()
  await pass(1)
  expect(store.refreshMessagesBestEffort).toHaveBeenCalledOnce()

  await arrive({ ...hello, displayTextStatus: 'succeeded', displayText: 'hello' })
  expect(shown()).toEqual([])
  // 200 ms of pause, then 420 ms and 28 for each of the five letters, 760 ms in all. The Chinese
  // text in the first test takes longer for each character.
  await pass(200 + 420 + 28 * 5)
  expect(shown()).toEqual(['hello'])
  expect(reveal.isTypingShown.value).toBe(true)
  expect(translation.enqueueAutoTranslation).not.toHaveBeenCalled()
  await pass(250 + 160)
  // 'hello' was shown first, but its second arrival moved it behind 'wave' in the list. The
  // translation gets the ids in the order hello, wave, and only after both are visible.
  expect(shown()).toEqual(['wave', 'hello'])
  expect(translation.enqueueAutoTranslation).toHaveBeenCalledWith(['hello', 'wave'])
  expect(reveal.isAnswering.value).toBe(false)
})

test('nothing stays hidden when what it waited for is gone or never comes', async () => {
  const { arrive, remove, shown, pass } = await openRoom()
  await arrive(message('hello', { requiresLanguageGate: true }))
  await arrive(message('wave', { messageKind: 'sticker' }))
  await pass(500)
  // The sticker waited for 'hello'. Once that is removed, it must not wait for something that can
  // no longer come.
  await remove('hello')
  await pass(2000)
  expect(shown()).toEqual(['wave'])

  // The date lies far in the past, so the display text is no longer expected. 'lost' stays hidden
  // itself but does not hold back the sticker that follows.
  const lost = message('lost', { requiresLanguageGate: true, createdAt: '2020-01-01T00:00:00Z' })
  await arrive(lost)
  await arrive(message('later', { messageKind: 'sticker' }))
  await pass(2000)
  expect(shown()).toEqual(['wave', 'later'])
})

test('reads the chat again after a message was sent and after the other stopped typing', async () => {
  const { reveal, pass, leave } = await openRoom()
  reveal.armReplyCatchUp(CHAT)
  const calls = () => store.refreshMessagesBestEffort.mock.calls.length
  const seen: number[] = []
  // The sums are 7999, 8000, 30,000 and 90,000 ms after arming. The first reading falls exactly on
  // 8 s, and one more has happened by each of the later two times.
  for (const ms of [7999, 1, 22_000, 60_000]) {
    await pass(ms)
    seen.push(calls())
  }
  expect(seen).toEqual([0, 1, 2, 3])
  // The end of typing brings a further reading within 350 ms, apart from the armed ones.
  await think(true)
  await think(false)
  await pass(350)
  expect(calls()).toBe(4)
  // Stopping the scope must also end the timers, so a long wait adds no more readings.
  leave()
  await pass(200_000)
  expect(calls()).toBe(4)
})
