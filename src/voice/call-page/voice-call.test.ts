/*
 * Plays whole calls against a faked phone, gateway and chat, and checks the page's state together
 * with the signals that reach the server. Time is faked as well: a test opens a page, moves the
 * clock with `pass`, feeds in what the phone or the stream would say, and counts the calls made on
 * the mocks. The open page is shared in `page`, so that the cleanup after each test can close it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { codedError } from '@/core/gateway/coded-error'
import {
  clearRingingCall,
  getRingingCall,
  handleIncomingRing,
  setIncomingCallStatusSource,
} from '../data/incoming-ring'

/**
 * Vitest lifts the mocks above the imports, so what their factories use has to be made in a
 * hoisted block too.
 */
const fake = await vi.hoisted(async () => (await import('./call-harness')).createCallHarness())
vi.mock('@/platform/bridge', () => fake.phone.bridge)
vi.mock('@/core/gateway/stream-mux', () => ({ getGatewayStreamClient: () => fake.streams }))
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => fake.chat }))
vi.mock('@/core/root/use-characters-rest', () => ({
  useCharactersRest: () => ({ getCharacter: async () => fake.peer }),
}))
// Only the mask is replaced; everything else in the module stays real.
vi.mock('@/core/session/acting-identity', async (original) => ({
  ...(await original<object>()),
  useEffectiveMask: () => ({ characterId: { value: 'i' }, virtualAccountId: { value: 'me' } }),
}))
vi.mock('@/shell/navigation/use-shell-navigation', () => ({
  useShellNavigation: () => ({ currentRoute: { value: { pageName: 'Layout' } }, goBack: fake.goBack }),
}))
vi.mock('@/ui/chat/use-voice-setup', () => ({ useVoiceSetup: () => fake.askForVoice }))
vi.mock('@/store/data/client-dialogs', () => ({ getClientDialog: async () => null }))

const { chat, phone, hear, hearTurn } = fake
/**
 * The async form also lets promises settle, so pass(0) is enough to let an answered request take
 * effect without moving the clock.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
/**
 * Stands for a server or phone that hangs: it neither answers nor fails.
 */
const never = () => new Promise<never>(() => undefined)

let page: Awaited<ReturnType<typeof fake.open>>
beforeEach(() => {
  vi.useFakeTimers()
  // Vitest runs the function that beforeEach returns after the test, as its cleanup.
  return async () => {
    page.close()
    // Endings and time limits set off by closing run out on the faked clock, before the real one
    // returns and the next test counts its calls.
    await pass(20_000)
    vi.clearAllMocks()
    phone.reset()
    // One of the cases below takes the voice away, and the character is shared by all tests.
    fake.peer.ttsVoiceId = 'voice'
    vi.useRealTimers()
  }
})

async function openLive(given?: Parameters<typeof fake.open>[0]) {
  page = await fake.open(given)
  // Covers the three seconds of ringing, after which the call connects.
  await pass(3000)
  expect(page.state.phase).toBe('live')
  return page
}

/**
 * Picks the id, the reason and the sixth argument of each end signal; undefined there means that
 * the call didn't say whether it was accepted.
 */
const endSignal = () =>
  chat.endVoiceCall.mock.calls.map(([, id, reason, , , accepted]) => [id, reason, accepted])

test('a call rings for three seconds, connects, and ends as one in which something was said', async () => {
  page = await fake.open()
  await pass(2900)
  // At 2.9 seconds nothing may have been connected yet; the next 100 ms complete the three.
  expect([page.state.phase, chat.connectVoiceCall.mock.calls.length]).toEqual(['ringing', 0])
  await pass(100)
  expect(page.state.phase).toBe('live')
  hear({ type: 'playback_end' })
  phone.emit('playbackEnded', { generationId: 'proactive:hello', outcome: 'completed' })
  hearTurn('1', '今天好累')
  // Turn "1" is announced a second time, yet the expected list holds its text once.
  hear({ type: 'awaiting_reply', turnId: '1', userText: '今天好累' })
  await pass(0)
  expect(chat.submitVoiceCallUtterance.mock.calls.map(([, , text]) => text)).toEqual(['今天好累'])
  page.hangUp()
  await pass(3000)
  expect(endSignal()).toEqual([['call', 'completed', undefined]])
  expect(fake.goBack).toHaveBeenCalledTimes(1)
})

test.each([
  {
    name: 'a connect that hangs ends the call after five seconds, as one that was never answered',
    // Hangs instead of failing, so the time limit ends the call and no second connect is expected.
    arrange: () => chat.connectVoiceCall.mockImplementationOnce(never),
    error: '接通超时',
    ended: [['call', 'cancelled', false]],
    connects: 1,
  },
  {
    name: 'a connect that fails is tried once more',
    // Only the first connect is refused; the second gets the harness's usual answer, and no end
    // may be signalled.
    arrange: () => chat.connectVoiceCall.mockRejectedValueOnce(new Error('busy')),
    error: '',
    ended: [],
    connects: 2,
  },
  {
    name: 'a character without a voice is not called',
    // The end signal is still expected, because the server has already begun the call by the time
    // the lack of a voice stops it.
    arrange: () => (fake.peer.ttsVoiceId = null),
    error: '对方未配置声音，无法播报',
    ended: [['call', 'cancelled', undefined]],
    connects: 0,
  },
  {
    name: 'a call that is held elsewhere is left alone',
    // The error names the other call. The empty list of end signals shows that this other call
    // isn't hung up by mistake.
    arrange: () =>
      chat.startVoiceCall.mockRejectedValueOnce(
        Object.assign(codedError('voice_call_already_active'), {
          voiceCallId: 'other',
          conversationLocalId: 'dm:me:zoe',
        }),
      ),
    error: '你已有进行中的通话，请先挂断后再拨',
    ended: [],
    connects: 0,
  },
])('$name', async ({ arrange, error, ended, connects }) => {
  arrange()
  page = await fake.open()
  // Three seconds of ringing and five for the connect make 8.0, and the last 0.1 lets the ending
  // take effect.
  await pass(8100)
  expect(page.state.errorText).toBe(error)
  expect(endSignal()).toEqual(ended)
  expect(chat.connectVoiceCall).toHaveBeenCalledTimes(connects)
})

test('a call that the server begins after the page has gone is ended', async () => {
  // Held back by hand, so that the server's answer can come after the page was closed.
  let acknowledge!: (ack: object) => void
  chat.startVoiceCall.mockImplementationOnce(() => new Promise((resolve) => (acknowledge = resolve)))
  page = await fake.open()
  page.close()
  acknowledge({ voiceCallId: 'late' })
  await pass(0)
  // The id is known only from the late answer; if it were dropped, the call would stay open on the
  // server.
  expect(endSignal()).toEqual([['late', 'cancelled', undefined]])
})

test('a page that the history brings back calls nobody', async () => {
  await openLive()
  page.close()
  await pass(0)
  // The first call's signals are wiped, so the counts below belong to the page that came back.
  vi.clearAllMocks()
  page = await fake.open({}, { inHistory: true })
  await pass(8000)
  // No new call is started, and the page goes back once by itself.
  expect([chat.startVoiceCall.mock.calls.length, fake.goBack.mock.calls.length]).toEqual([0, 1])
})

test('an accepted call connects at once; one that no longer rings closes without a word', async () => {
  page = await fake.open({ incoming: true, voiceCallId: 'in' })
  expect([page.state.phase, chat.connectVoiceCall.mock.calls.length]).toEqual(['ringing', 0])
  page.accept()
  // Far less than the three seconds of ringing, which an accepted call doesn't go through. It
  // isn't started either, as the server already has it.
  await pass(100)
  expect([page.state.phase, chat.startVoiceCall.mock.calls.length]).toEqual(['live', 0])
  page.close()
  await pass(0)
  vi.clearAllMocks()

  // The status says at the very opening that the ring is over, so no end is signalled and the page
  // just closes.
  chat.fetchVoiceCallIncomingStatus.mockResolvedValueOnce({ ringing: false })
  page = await fake.open({ incoming: true, voiceCallId: 'gone' })
  await pass(0)
  expect([page.state.phase, endSignal(), fake.goBack.mock.calls.length]).toEqual(['ended', [], 1])
})

test('a ringing page that was loaded anew closes when the character gives up', async () => {
  // First says that the call rings and is switched over later, so the page has to ask repeatedly
  // to notice.
  const fetchIncomingStatus = vi.fn(async () => ({ ringing: true }))
  setIncomingCallStatusSource({ fetchIncomingStatus, endRejected: async () => undefined })
  page = await fake.open({ incoming: true, voiceCallId: 'in' })
  await pass(4000)
  expect(page.state.phase).toBe('ringing')
  fetchIncomingStatus.mockResolvedValue({ ringing: false })
  await pass(2000)
  // The frozen dock still shows an incoming call, although the state has already moved to ended.
  expect([page.state.phase, page.frozenDock.value?.isIncoming, endSignal()]).toEqual(['ended', true, []])
  expect(fake.goBack).toHaveBeenCalledTimes(1)
})

test('who is muted is not answered', async () => {
  const { state } = await openLive()
  phone.emit('playbackEnded', { generationId: 'proactive:hello', outcome: 'completed' })
  void page.toggleMicrophone()
  await pass(0)
  hear({ type: 'asr_suspend_ack' })
  // This turn still arrives after the muting was acknowledged, as words already under way can.
  hearTurn('1', '不是对你说的')
  await pass(0)
  expect([state.micOn, chat.submitVoiceCallUtterance.mock.calls.length]).toEqual([false, 0])
  // Not submitting the text isn't enough: the reply to turn "1" is also interrupted, under its
  // generation id "reactive:1".
  expect(fake.streams.sendControl).toHaveBeenCalledWith(1, {
    type: 'interrupt',
    reason: 'mic_muted',
    generationId: 'reactive:1',
  })
})

test('what went wrong with a turn is shown until the next one', async () => {
  const { state } = await openLive()
  phone.emit('playbackEnded', { generationId: 'proactive:hello', outcome: 'completed' })
  // Only the first turn is blocked; the second gets the usual answer and must wipe the message.
  chat.submitVoiceCallUtterance.mockResolvedValueOnce({ sensitiveBlocked: true })
  hearTurn('1', '说不得的话')
  await pass(0)
  expect(state.errorText).toBe('内容包含敏感词，角色听到了但无法回答')
  hearTurn('2', '换一句')
  await pass(0)
  expect([state.errorText, chat.submitVoiceCallUtterance.mock.calls.length]).toEqual(['', 2])
})

test('minutes are paid one by one; a failed one again, and none for quiet company', async () => {
  // The first payment of minute 1 is lost, so the same minute is expected twice below.
  chat.submitVoiceCallKeepaliveMinute.mockRejectedValueOnce(new Error('lost'))
  const { call } = await openLive()
  const minutes = () => chat.submitVoiceCallKeepaliveMinute.mock.calls.map(([, , minute]) => minute)
  // One full minute and 1.5 seconds more for the repeated payment.
  await pass(61_500)
  expect(minutes()).toEqual([1, 1])

  void call.together.enter()
  await pass(0)
  expect(call.state.togetherOn).toBe(true)
  await pass(600_000)
  // The call's clock runs on in quiet company: 61.5 and 600 seconds make 661.5, shown as 11:01.
  // The paid minutes stand still meanwhile.
  expect([minutes(), call.clock.shown.duration]).toEqual([[1, 1], '11:01'])
  const beats = chat.submitVoiceCallTogetherAudioBeat.mock.calls.map(([, , minute]) => minute)
  // Ten minutes hold the odd ones 1 to 9. Even the last, with its longest delay of 25 seconds,
  // falls well inside them.
  expect(beats).toEqual([1, 3, 5, 7, 9])

  const leaving = call.together.exit('slide')
  await pass(100)
  // Sent while the exit is still under way, and the exit is awaited only afterwards, because it
  // includes the recovery of the sound.
  phone.emit('voiceJson', { type: 'pcm_uplink_ack' })
  await leaving
  expect([call.state.togetherOn, call.state.mediaNeedsEnsure]).toEqual([false, false])
  await pass(60_000)
  // The count goes on with 2: the ten quiet minutes neither cost anything nor leave a gap in the
  // numbers.
  expect(minutes()).toEqual([1, 1, 2])

  chat.submitVoiceCallKeepaliveMinute.mockResolvedValueOnce({ billingHalt: true })
  await pass(60_000)
  // Taken right after the halt; half a minute later the clock must show the same, and the
  // microphone must have stayed off despite the tap.
  const { duration } = call.clock.shown
  await page.toggleMicrophone()
  await pass(30_000)
  expect([call.state.micOn, call.clock.shown.duration]).toEqual([false, duration])
})

test('a silence is broken after a minute; with the microphone off it ends the call after two', async () => {
  const { call } = await openLive()
  hear({ type: 'state', state: 'listening' })
  // Somewhat over a minute of silence, after which the character is asked to speak once.
  await pass(66_000)
  expect(chat.endorseVoiceCall).toHaveBeenCalledTimes(1)
  // From here 110 seconds must leave the call alive and 120 must end it. The count of 1 at the end
  // shows that the character wasn't asked again.
  call.state.micOn = false
  await pass(110_000)
  expect(call.state.phase).toBe('live')
  await pass(10_000)
  expect([call.state.phase, chat.endorseVoiceCall.mock.calls.length]).toEqual(['ended', 1])
})

test('while the sound is broken no silence is counted', async () => {
  const { state } = await openLive()
  Object.assign(state, { mediaNeedsEnsure: true, micOn: false })
  // Three minutes, longer than the two that end a call with the microphone off in the test above.
  await pass(180_000)
  state.mediaNeedsEnsure = false
  // Another minute after the repair is survived too, so the broken time isn't added to the silence
  // afterwards.
  await pass(60_000)
  expect(state.phase).toBe('live')
})

test('a call that only plays in the foreground survives a lost network, but not the way out of the app', async () => {
  const { state } = await openLive()
  window.dispatchEvent(new Event('offline'))
  // Checked without letting time pass, so the state must be right as soon as the event was
  // handled. The same holds for pagehide below.
  expect(state.phase).toBe('live')
  window.dispatchEvent(new Event('pagehide'))
  expect(state.phase).toBe('ended')
})

test('a phone that answers nothing more keeps neither the server nor the user waiting', async () => {
  // Both sounds hang on the phone, at the points where the ringing stops and where the call ends.
  Object.assign(phone.answers, { stopRingback: never, playCallSfx: never })
  page = await fake.open()
  await pass(1000)
  page.hangUp()
  await pass(4000)
  // Within four seconds the server is told once and the page goes back once, although neither
  // answer came.
  expect([endSignal().length, fake.goBack.mock.calls.length]).toEqual([1, 1])
  delete phone.answers.stopRingback
  delete phone.answers.playCallSfx
})

test('a call that never began leaves another, which rings meanwhile, alone', async () => {
  // The start is refused, so this page has no call id when it is closed.
  chat.startVoiceCall.mockRejectedValueOnce(new Error('busy'))
  page = await fake.open()
  handleIncomingRing({ voiceCallId: 'other', conversationLocalId: 'dm:zoe:me', peerCharacterId: 'zoe' })
  page.close()
  expect(getRingingCall()?.voiceCallId).toBe('other')
  // The ringing call lives outside the page and would otherwise still ring in the next test.
  clearRingingCall('other')
})

test('the talk time ends the call, but not the quiet company, which only the user leaves', async () => {
  // Three seconds of ringing and sixty of talk, counted from before the page opens.
  const durationDeadlineAt = new Date(Date.now() + 63_000).toISOString()
  chat.connectVoiceCall.mockResolvedValueOnce({ durationDeadlineAt })
  const { call } = await openLive()
  void call.together.enter()
  await pass(0)
  // An ending for the talk time is asked for outright and must be refused during quiet company.
  await call.ending.hangUp('completed', 'duration_deadline')
  // Runs well past the deadline of 63 seconds, so a timer left from the talk would show itself
  // here.
  await pass(90_000)
  expect([call.state.phase, call.state.mediaNeedsEnsure]).toEqual(['live', true])
  page.hangUp()
  expect(call.state.phase).toBe('ended')
})
