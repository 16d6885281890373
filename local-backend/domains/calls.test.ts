// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { openDirectConversation } from '../chat/delivery'
import { messagesIn, type Conversation } from '../chat/records'
import { batteryAssetsOf } from '../battery/assets'
import { calls } from './calls'
import { addCharacter, charactersOf } from './characters'
import { createFakeBackend } from './fake-backend'
import { befriend } from './friends'

let server: ReturnType<typeof createFakeBackend>
let conversation: Conversation
let account: string

beforeEach(() => {
  // Faked before the server exists, so that its timers run on the clock that the tests move.
  vi.useFakeTimers()
  server = createFakeBackend(calls)
  const { backend, userId } = server
  const me = addCharacter(backend, { ownerUserId: userId, displayName: '我', characterType: 'persona' })
  const linxia = charactersOf(backend, userId).find(({ manner }) => manner === 'linxia')!
  befriend(backend, me, linxia)
  account = me.virtualAccountId
  conversation = openDirectConversation(backend, account, linxia.virtualAccountId)
  // The server closes while the fake clock is still in place, and the real one comes back after
  // that.
  return () => {
    server.close()
    vi.useRealTimers()
  }
})

/**
 * The stored object itself: the tests below set balances by writing to it.
 */
const assets = () => batteryAssetsOf(server.backend, server.userId).asset
/**
 * The texts of the whole conversation, so a tip that was replaced instead of added shows up as a
 * single entry.
 */
const tips = () => messagesIn(server.backend, conversation.conversationLocalId).map(({ body }) => body)
async function dial(): Promise<string> {
  const { conversationLocalId } = conversation
  const payload = { conversationLocalId, initiatorVirtualAccountId: account }
  return String((await server.signal('voice_call_start', payload)).voiceCallId)
}
const step = (name: string, voiceCallId: string, more: object = {}) =>
  server.signal(`voice_call_${name}`, { voiceCallId, ...more })

test('a call is answered, talks back and leaves its length in the chat', async () => {
  const voiceCallId = await dial()
  // While one call is ringing, a second is refused, and the refusal names the running call so that
  // the phone can find it.
  await expect(dial()).rejects.toMatchObject({
    code: 'voice_call_already_active',
    extra: { voiceCallId, conversationLocalId: conversation.conversationLocalId },
  })
  expect(tips()).toEqual(['等待接听'])
  await step('connected', voiceCallId)
  // Within this second the character speaks first, before the user has said anything.
  await vi.advanceTimersByTimeAsync(1000)
  await step('utterance', voiceCallId, { transcript: '今天好累', sessionTurnId: 't1' })
  await vi.advanceTimersByTimeAsync(1000)
  expect(server.pushed('voice_call_npc_utterance')).toMatchObject([
    { voiceCallId, deliveryMode: 'proactive', text: expect.stringMatching(/./) },
    { deliveryMode: 'reactive', generationId: 'reactive:t1', text: expect.stringContaining('累') },
  ])
  // A blocked sentence gets no reply: 63 seconds later there are still just the two utterances
  // from before.
  const refused = { transcript: '我们来裸聊吧', sessionTurnId: 't2' }
  expect(await step('utterance', voiceCallId, refused)).toMatchObject({ sensitiveBlocked: true })
  await vi.advanceTimersByTimeAsync(63_000)
  expect(server.pushed('voice_call_npc_utterance')).toHaveLength(2)
  // The call was connected for 1 + 1 + 63 = 65 seconds, so it leaves its length even though the
  // reason says cancelled. The length takes the place of the waiting tip, and the 65 seconds come
  // off the 600.
  const { systemMessage } = await step('end', voiceCallId, { endReason: 'cancelled' })
  expect(systemMessage).toMatchObject({ side: 'system', body: '通话时长 01:05' })
  expect(tips()).toEqual(['通话时长 01:05'])
  expect(assets().callDurationSeconds).toBe(600 - 65)
  // Ending twice is harmless and says so, because a phone may repeat the signal.
  expect(await step('end', voiceCallId)).toEqual({ alreadyEnded: true })
})

test('talk time runs out to the second, then minutes cost batteries until there are none', async () => {
  // Of these 90 seconds 30 are used before the time together begins. That time doesn't count, so
  // 60 are left after it: no hangup after 59 seconds, and one after the next.
  assets().callDurationSeconds = 90
  const first = await dial()
  const { durationDeadlineAt } = await step('connected', first)
  expect(Date.parse(String(durationDeadlineAt)) - Date.now()).toBe(90_000)
  await vi.advanceTimersByTimeAsync(30_000)
  // While the clock stands still there is no moment at which the time would run out.
  expect(await step('together_start', first)).not.toHaveProperty('durationDeadlineAt')
  await vi.advanceTimersByTimeAsync(300_000)
  await step('together_end', first)
  await vi.advanceTimersByTimeAsync(59_000)
  expect(server.pushed('voice_call_force_hangup')).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  expect(server.pushed('voice_call_force_hangup')).toHaveLength(1)
  await step('end', first)

  // No talk time is left, so minutes cost 10 batteries each. 25 pay for two of them; the 5 that
  // remain don't cover a third, so the second boundary asks for a halt.
  assets().availableCoinBalance = 25
  const second = await dial()
  await step('connected', second)
  const paid = []
  for (const billableMinuteBoundary of [1, 2]) {
    paid.push((await step('keepalive_minute', second, { billableMinuteBoundary })).billingHalt === true)
  }
  expect([paid, assets().availableCoinBalance]).toEqual([[false, true], 5])
  await step('end', second)
  // With 5 batteries and no talk time, dialling still works and it is connecting that fails.
  await expect(step('connected', await dial())).rejects.toMatchObject({ code: 'battery_insufficient' })
})

test('a call that nobody answers, or whose phone is gone, ends by itself', async () => {
  const status = async (id: unknown) =>
    (await server.get(`/v1/rerazozivuriv/voice-call/incoming-status?voiceCallId=${String(id)}`)).ringing
  const lost = await dial()
  await step('connected', lost, { specialOpeningEnabled: false })
  // The phone sends nothing more for the lost call. The next dial still goes through, and the lost
  // one leaves its 200 seconds as 03:20.
  await vi.advanceTimersByTimeAsync(200_000)
  const voiceCallId = await dial()
  expect(tips()).toEqual(['通话时长 03:20', '等待接听'])
  // An unknown id counts as not ringing and isn't an error.
  expect([await status(voiceCallId), await status('other')]).toEqual([true, false])
})
