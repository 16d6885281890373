/*
 * Runs the assembled actions against a fake meeting whose submits, server calls and incoming
 * commands are steered by each test. Several tests start an action without awaiting it, change
 * something while it is under way, and then check which side won. Fake timers stand in for real
 * waiting, so polls and timeouts pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeMeet, line, row } from './fake-meet'
import { readSessionSummary } from './meet-records'
import { awaitSceneImageDescribe } from './scene-describe-waiters'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const unfinished = readSessionSummary({ sessionId: 'old', characterIds: ['a'] })

test('an unfinished meeting is offered when another cannot begin', async () => {
  const meet = fakeMeet()
  // The code is added to a plain error, and the same object must come back from createSession,
  // hence toBe.
  const refusal = Object.assign(new Error('refused'), { code: 'active_session_exists' })
  meet.submit.mockRejectedValue(refusal)
  meet.calls.fetchActiveSession.mockResolvedValue(unfinished)
  await expect(meet.actions.createSession({ kind: 'friend', characterId: 'a' })).rejects.toBe(refusal)
  // This refusal is not shown as an error: lastError stays null and the unfinished meeting is
  // offered instead.
  expect(meet.store.getState()).toMatchObject({ orphanSession: unfinished, lastError: null, loading: false })
  // The orphan's characterIds include 'a', which is enough for orphanSession to become null.
  meet.actions.syncOpenSessionAfterCharacterDelete('a')
  expect(meet.store.getState()).toMatchObject({ orphanSession: null, status: 'ended' })
})

test('a meeting stands before its place has a name; one that nobody waits for any more ends unseen', async () => {
  const meet = fakeMeet()
  const target = { kind: 'friend', characterId: 'a' } as const
  const begin = () => meet.actions.createSession(target, { sceneId: 'p' })
  meet.submit.mockResolvedValue({ ok: true, sessionId: 'new' })
  // The place name is in the page and not in the answer to the submit, so it can reach the store
  // only through a later load.
  meet.setPage({ messages: [], sceneNameSnapshot: '海边' })
  await begin()
  meet.command('scene_response', { sessionId: 'new', round: 0, messages: [line('a', 0)] })
  // Advancing by nothing still lets waiting promises run, so the load can finish before the check.
  await vi.advanceTimersByTimeAsync(0)
  expect(meet.store.getState()).toMatchObject({ sessionId: 'new', currentSceneNameSnapshot: '海边' })
  expect(meet.ids()).toEqual(['a'])

  // Puts the store back to choosing, with a meeting about to be created, while 'new' is still the
  // session in it.
  meet.store.update({ status: 'candidates', pendingCreate: { target, entry: 'app' } })
  meet.submit.mockResolvedValue({ ok: true, sessionId: 'late' })
  const beginning = begin()
  // Called before the submit has been answered, so the answer with 'late' finds nobody waiting.
  meet.actions.clearPendingCreate()
  await beginning
  // The unwanted meeting is ended on the server by a signal of its own, and the store keeps 'new'.
  expect(meet.submit.mock.lastCall?.slice(1, 3)).toEqual(['jianmian.session_end', { sessionId: 'late' }])
  expect(meet.store.getState()).toMatchObject({ sessionId: 'new', status: 'candidates', loading: false })
})

test('a line being deleted stays away, and returns when it cannot be deleted', async () => {
  const meet = fakeMeet()
  meet.store.update({ messages: [row('a', 1), row('b', 2)] })
  meet.submit.mockRejectedValueOnce(new Error('no'))
  // Not awaited, so that the update below arrives while the deletion is still open.
  const deleting = meet.actions.deleteMessage('a')
  // An update of the same line must not bring it back during the deletion.
  meet.command('message_updated', { message: line('a', 1) })
  expect(meet.ids()).toEqual(['b'])
  await expect(deleting).rejects.toThrow('no')
  // After the refusal the line returns to its old place, before 'b'.
  expect(meet.ids()).toEqual(['a', 'b'])
})

test('a record that is overtaken by another shows nothing of itself', async () => {
  const meet = fakeMeet()
  meet.setPage({ messages: [line('a', 1)], displayTitle: ' 雨夜 ' })
  const first = meet.actions.loadHistorySession('one')
  // Both loads begin before either page arrives. The first resolves without throwing, although it
  // has written nothing of its page. Both get the same page, so it is the sessionId that shows
  // which one won.
  await Promise.all([first, meet.actions.loadHistorySession('two')])
  expect(meet.store.getState()).toMatchObject({
    sessionId: 'two',
    status: 'ended',
    currentDisplayTitle: '雨夜',
    messages: [{ revealed: true }],
  })
})

test('older lines come in front, silent, unless the window has moved meanwhile', async () => {
  const meet = fakeMeet()
  const messagePage = { ...meet.store.getState().messagePage, hasMoreOlder: true }
  meet.store.update({ messages: [row('b', 2)], messagePage })
  meet.setPage({ messages: [line('a', 1)], hasMoreOlder: true })
  expect(await meet.actions.loadOlderMessages()).toEqual({ prepended: 1 })
  // An older line that is loaded later counts as handled, so it is not spoken automatically.
  expect(meet.store.getState()).toMatchObject({
    autoVoiceHandledMessageIds: { a: true },
    messagePage: { oldestCursor: 'a', loadingOlder: false },
  })
  const loading = meet.actions.loadOlderMessages()
  const page = meet.store.getState().messagePage
  // Moves the cursor while the page is on its way, so the page no longer joins on to the window.
  meet.store.update({ messagePage: { ...page, oldestCursor: 'z' } })
  expect(await loading).toEqual({ prepended: 0 })
  // The flag must drop even when the page is thrown away, or no older lines could be asked for
  // afterwards.
  expect(meet.store.getState().messagePage.loadingOlder).toBe(false)
})

test('suggestions: one request at a time, and its failure is told apart from others', async () => {
  const meet = fakeMeet()
  const event = (ticketId: string) => ({ npcStimulusType: 'jianmian.inspiration', ticketId })
  meet.submit.mockResolvedValue({ ok: true, pending: true, factId: 'f' })
  const first = meet.actions.requestInspiration()
  // The first submit is still open, so this answer is made on the client and submit stays at one
  // call.
  expect(await meet.actions.requestInspiration()).toEqual({ ok: true, pending: true })
  expect(meet.submit).toHaveBeenCalledTimes(1)
  // Comes during the submit and is stashed. As no accepted event has named the ticket, the request
  // goes on generating until the one below does.
  meet.emit('evt.ticket.error', event('t'))
  await first
  const status = () => meet.store.getState().inspiration.status
  expect(status()).toBe('generating')
  meet.emit('evt.ticket.accepted', event('t'))
  expect(status()).toBe('failed')

  await meet.actions.requestInspiration()
  // Once the blank is dropped, two lines are left instead of three, so the command is ignored.
  meet.command('inspiration_suggestions', { lines: ['a', ' ', 'b'], round: 0 })
  expect(status()).toBe('generating')
  // Here three remain after the blank is dropped, and 'b ' is trimmed to 'b'.
  meet.command('inspiration_suggestions', { lines: ['a', ' ', 'b ', 'c'], round: 0 })
  expect(meet.store.getState().inspiration).toMatchObject({ status: 'ready', lines: ['a', 'b', 'c'] })
  // Changing the session alone is enough to reset the suggestions.
  meet.store.update({ sessionId: 'next' })
  expect(status()).toBe('idle')
})

test('a picture is described once, by whichever way the words come', async () => {
  const meet = fakeMeet()
  const first = awaitSceneImageDescribe('r')
  // A second wait for the same request id takes the place of the first, which rejects.
  const second = awaitSceneImageDescribe('r')
  await expect(first).rejects.toThrow('scene_image_describe_superseded')
  meet.command('scene_image_describe', { requestId: 'r', status: 'completed', description: ' 窗边 ' })
  expect(await second).toMatchObject({ description: '窗边', freeLimit: 3, willCharge: true })
  const late = awaitSceneImageDescribe('r', 10)
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it happens.
  const failed = expect(late).rejects.toThrow('scene_image_describe_timeout')
  await vi.advanceTimersByTimeAsync(10)
  await failed
})

test('a translation that is on its way is waited for', async () => {
  const meet = fakeMeet()
  meet.store.update({ messages: [row('a', 1)] })
  const api = { requestChineseCompanion: vi.fn(), getChineseCompanionStatus: vi.fn() }
  Object.assign(meet.calls, api)
  api.requestChineseCompanion.mockResolvedValue({ status: 'pending' })
  // The first poll fails and is passed over; the second comes after one pause of 1500 ms and
  // succeeds.
  api.getChineseCompanionStatus.mockRejectedValueOnce(new Error('network'))
  api.getChineseCompanionStatus.mockResolvedValue({ status: 'ready', zhTranslation: '你好' })
  const asking = meet.actions.requestChineseCompanion('a')
  await vi.advanceTimersByTimeAsync(1500)
  expect(await asking).toBe('ready')
  expect(meet.store.getState().messages[0].zhTranslation).toBe('你好')
  // 'idle' is not 'pending', so nothing is polled and the status goes straight into the error.
  api.requestChineseCompanion.mockResolvedValue({ status: 'idle' })
  await expect(meet.actions.requestChineseCompanion('a')).rejects.toThrow('chinese_companion_idle')
})
