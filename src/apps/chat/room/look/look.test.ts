/*
 * Checks that late answers can't overwrite newer ones when the persona changes, and that the
 * background isn't called ready before its refresh has answered. Both composables run against one
 * mocked persona, and the test resolves their requests by hand in the order it needs.
 */
import { effectScope, nextTick, ref } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import type { RoomConversation } from '../contracts'
import { useRoomBackground } from './use-room-background'
import { useRoomBondLevel } from './use-room-bond-level'

const fetchNpcBond = vi.hoisted(() => vi.fn())
/**
 * The mock factory reads this while the modules load, before ordinary constants are set, so it
 * must be hoisted.
 */
const refresh = vi.hoisted(() => vi.fn())
/**
 * Read only when the mocked function is called, so it needs no hoisting.
 */
const me = ref('one')

vi.mock('@/core/session/acting-identity', () => ({
  useEffectiveMask: () => ({ characterId: me, virtualAccountId: ref('va') }),
}))
vi.mock('@/core/root/use-relationship-progression-api', () => ({
  useRelationshipProgressionApi: () => ({ fetchNpcBond }),
}))
vi.mock('@/core/root/use-theme-library', () => ({ useThemeLibrary: () => ({}) }))
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => ({}) }))
vi.mock('@/appearance/data/conversation-background', async (original) => ({
  ...(await original<object>()),
  refreshConversationBackground: refresh,
}))

const scope = effectScope()
afterEach(() => scope.stop())
/**
 * A timer fires after the pending promise callbacks, so the answers have been worked through by
 * then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

test('after a switch of persona only the new one’s bond counts, and an unknown picture waits for its answer', async () => {
  const answers: ((level: number) => void)[] = []
  fetchNpcBond.mockImplementation(
    () =>
      new Promise((resolve) =>
        answers.push((level) => resolve({ status: 'ready', bond: { level, stage: null } })),
      ),
  )
  let answerBackground: (url: string | null) => void = () => undefined
  refresh.mockImplementation(() => new Promise((resolve) => (answerBackground = resolve)))

  const room = { conversationId: ref('dm:me:ann') } as unknown as RoomConversation
  const [level, background] = scope.run(
    () => [useRoomBondLevel(ref('ann')), useRoomBackground(room, () => true)] as const,
  )!
  me.value = 'two'
  await nextTick()
  answers[1]!(5)
  await settle()
  // The first persona's answer comes last and must be dropped.
  answers[0]!(2)
  await settle()
  expect(level.value).toBe(5)
  me.value = 'one'
  // Had the late 2 been stored for 'one', it would show here.
  expect(level.value).toBe(null)

  expect([background.url.value, background.isReady.value]).toEqual(['', false])
  // Lets the switch back start its own refresh, so that the answer below goes to the newest
  // request.
  await nextTick()
  answerBackground('/sea.jpg')
  await settle()
  expect([background.url.value, background.isReady.value]).toEqual(['/sea.jpg', true])
})
