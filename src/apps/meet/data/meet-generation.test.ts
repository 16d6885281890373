/*
 * Plays whole rounds of a meeting against a fake server and checks when the wait for an answer
 * begins and ends. A test sets what the server would acknowledge, report or list, runs an action
 * or pushes a command, and then reads the store. The order of these steps is the point of most
 * cases, as answers may overtake acknowledgements, get lost or belong to an earlier attempt.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeMeet, line, row } from './fake-meet'

// Rechecks run on timers, so fake ones let a test step through the pauses without real waiting.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const running = { currentGeneration: { status: 'running' } }

test('a round: the line shows at once, its answer ends the wait', async () => {
  const meet = fakeMeet()
  meet.submit.mockResolvedValue({ ok: true, messageId: 'u', messageRound: 3, factId: 'f' })
  const sending = meet.actions.sendMessage(' 你好 ', 'u')
  // Checked before the acknowledgement is awaited: the text is trimmed already, and round -1
  // stands in until the server names the real one.
  expect(meet.store.getState()).toMatchObject({
    waitingForNpc: true,
    messages: [{ text: '你好', round: -1 }],
  })
  await sending
  meet.command('scene_response', { sessionId: 's', round: 3, messages: [line('a', 3), line('b', 3)] })
  expect(meet.store.getState()).toMatchObject(meet.rest)
  // The user's line comes first, and of the two lines in the batch just the first is revealed.
  expect([meet.ids(), meet.hidden()]).toEqual([['u', 'a', 'b'], ['b']])
})

test('an answer that overtakes the acknowledgement ends the wait with it', async () => {
  const meet = fakeMeet()
  // Holds the acknowledgement back until the test releases it, so that the answer can come in
  // first.
  let acknowledge = (_ack: object): void => undefined
  meet.submit.mockReturnValue(new Promise((resolve) => (acknowledge = resolve as never)))
  const sending = meet.actions.sendMessage('hi', 'u')
  meet.command('scene_response', { round: 3, messages: [line('a', 3)] })
  // The answer is in the list, but until the acknowledgement names round 3 nothing ties it to this
  // line, so the wait must go on.
  expect(meet.store.getState().waitingForNpc).toBe(true)
  expect(meet.ids()).toEqual(['u', 'a'])
  acknowledge({ ok: true, messageId: 'u', messageRound: 3 })
  await sending
  expect(meet.store.getState()).toMatchObject(meet.rest)
})

test('a line whose answer was lost is found again; one that never arrived goes', async () => {
  const meet = fakeMeet()
  meet.submit.mockRejectedValue(new Error('ws_connection_closed'))
  // The page holds 'u', which proves that the line arrived although its acknowledgement failed.
  meet.setPage({ messages: [line('u', 1)], ...running })
  const found = meet.actions.sendMessage('hi', 'u')
  await vi.runAllTimersAsync()
  expect(await found).toEqual({ ok: true, deduped: true })
  // The page has no 'u2', so the error reaches the caller and the row goes. The catch is attached
  // at once, because the rejection comes while the timers run and would otherwise count as
  // unhandled.
  const lost = meet.actions.sendMessage('hi', 'u2').catch((error: Error) => error.message)
  await vi.runAllTimersAsync()
  expect(await lost).toBe('ws_connection_closed')
  expect(meet.ids()).toEqual(['u'])
  expect(meet.store.getState()).toMatchObject(meet.rest)
})

test('a report about an earlier answer does not end the wait', async () => {
  const meet = fakeMeet()
  meet.submit.mockResolvedValue({ ok: true, messageId: 'u', messageRound: 3, factId: 'f' })
  await meet.actions.sendMessage('hi', 'u')
  // Names a different fact than the 'f' that was acknowledged, so its answer 'x' isn't the awaited
  // one.
  meet.setReport({ observedGenerationFactId: 'old', observedNpcMessageId: 'x' })
  await meet.actions.refreshGenerationStatusSilently()
  expect(meet.store.getState().waitingForNpc).toBe(true)

  meet.setReport({
    observedGenerationFactId: 'f',
    observedUserMessageId: 'u',
    observedNpcMessageId: 'a',
  })
  // The report only says that there is an answer; the line itself comes from the page, so both
  // have to be set.
  meet.setPage({ messages: [line('u', 3), line('a', 3)] })
  await meet.actions.refreshGenerationStatusSilently()
  expect(meet.store.getState()).toMatchObject({ ...meet.rest, messages: [{}, { messageId: 'a' }] })
})

test('what the server writes by itself is waited for', async () => {
  const meet = fakeMeet()
  // Nothing was sent here: the report alone starts the wait.
  meet.setReport({ currentGeneration: { status: 'running', reason: 'plot_event' } })
  await meet.actions.refreshGenerationStatusSilently()
  expect(meet.store.getState()).toMatchObject({
    waitingForNpc: true,
    currentGeneration: { reason: 'plot_event' },
  })
})

test('last lines that cannot be fetched are asked for again, ever more slowly', async () => {
  const meet = fakeMeet()
  meet.store.update({
    waitingForNpc: true,
    currentGeneration: { ...meet.rest.currentGeneration, status: 'running' },
  })
  meet.calls.fetchMessages.mockRejectedValue(new Error('network'))
  // The first failure reaches the caller and is fetch number one in the counts below.
  await expect(meet.actions.refreshGenerationStatusSilently()).rejects.toThrow('network')
  // Each pair is the time to advance and the total of fetches after it. The pauses are 1000, 2000,
  // 4000 and 8000 ms, then 10000 where doubling would give 16000. The steps of 999 and 1 prove
  // that no fetch comes early.
  for (const [ms, calls] of [
    [999, 1],
    [1, 2],
    [1999, 2],
    [1, 3],
    [4000, 4],
    [8000, 5],
    [9999, 5],
    [1, 6],
  ]) {
    await vi.advanceTimersByTimeAsync(ms)
    expect(meet.calls.fetchMessages).toHaveBeenCalledTimes(calls)
  }
  meet.calls.fetchMessages.mockResolvedValue({ messages: [], currentGeneration: {} } as never)
  await vi.advanceTimersByTimeAsync(10_000)
  // One success ends the series, so no timer may be left.
  expect(vi.getTimerCount()).toBe(0)
})

test('of a round that is written anew only the new lines count', async () => {
  const meet = fakeMeet()
  meet.store.update({ messages: [row('u', 2), row('a', 2)] })
  meet.submit.mockResolvedValue({ ok: true, factId: 'f' })
  // Old and new answers both carry round 2, so the ticket is what tells them apart.
  meet.setReport({ ...running, observedGenerationFactId: 'f', observedGenerationTicketId: 'new' })
  await meet.actions.retryLastRound('e')
  expect(meet.ids()).toEqual(['u'])
  // The old ticket is turned away right after the retry and again once the timers that were due
  // have run.
  meet.command('scene_response', { round: 2, messages: [line('late', 2)] }, 'old')
  await vi.advanceTimersByTimeAsync(0)
  meet.command('scene_response', { round: 2, messages: [line('late', 2)] }, 'old')
  expect(meet.ids()).toEqual(['u'])
  meet.command('scene_response', { round: 2, messages: [line('b', 2)] }, 'new')
  expect([meet.ids(), meet.store.getState().waitingForNpc]).toEqual([['u', 'b'], false])
})

test('who comes is there at once; who is replaced stays until the others speak', async () => {
  const meet = fakeMeet()
  const change = (ids: string[], names: string[]) =>
    meet.actions.submitChangeParticipants(ids, { joinedNames: names })
  // The same person named twice counts once, so this is no change to the list.
  await expect(change(['a', 'a'], [])).rejects.toThrow('participant list unchanged')

  meet.submit.mockResolvedValue({ ok: true, messageId: 'n1', messageRound: 1, characterIds: ['a', 'b'] })
  await change(['a', 'b'], ['乙'])
  expect(meet.store.getState()).toMatchObject({
    characterIds: ['a', 'b'],
    messages: [{ messageId: 'n1', text: '乙加入了这场见面。' }],
  })
  // The round begun by the change before is still unanswered, so another change is refused.
  await expect(change(['a'], [])).rejects.toMatchObject({ code: 'jianmian_generation_in_progress' })
  meet.command('scene_response', { round: 1, messages: [line('hello', 1)] })

  meet.submit.mockResolvedValue({ ok: true, messageRound: 2, characterIds: ['c'] })
  await change(['c'], ['丙'])
  meet.command('scene_response', { round: 2, messages: [line('bye', 2)] })
  // Round 2 still belongs to those who leave, so the list stays as it was; the lines of round 3
  // bring in the new one.
  expect(meet.store.getState().characterIds).toEqual(['a', 'b'])
  meet.command('scene_response', { round: 3, messages: [line('hi', 3)] })
  expect(meet.store.getState()).toMatchObject({
    ...meet.rest,
    characterIds: ['c'],
    currentParticipantNames: ['丙'],
  })
})
