/*
 * Tests the message browser from its query windows and merging up to its list, month, drag and row
 * helpers. The composables run inside one shared effect scope and talk to a mocked useWechat,
 * whose two functions get their answers test by test. Real time is used except in the drag test,
 * which steps through the timers itself.
 */
import { effectScope } from 'vue'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { shiftMonthKey } from '@/core/calendar-month'
import type { ChatMessage } from '../../data/rules/chat-message'
import { browseSections, isOlderCursor, mergeBrowseItems } from './browse-items'
import { tradeRow, voiceSubtitle } from './browse-texts'
import { dayWindow, monthDayQueryWindows } from './query-windows'
import { useBrowseList } from './use-browse-list'
import { useBrowseMonths } from './use-browse-months'
import { useMonthDrag } from './use-month-drag'

/**
 * Vitest lifts vi.mock above the imports, so the object its factory returns has to be hoisted with
 * it.
 */
const wechat = vi.hoisted(() => ({ browseMessages: vi.fn(), browseMessageDays: vi.fn() }))
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => wechat }))

/**
 * The composables register clean-up with onScopeDispose, which needs an active scope; stopping
 * this one at the end runs it.
 */
const scope = effectScope()
const message = (id: string, createdAt?: string, more: Partial<ChatMessage> = {}) =>
  ({ id, createdAt, messageOrder: '1', ...more }) as ChatMessage

// Restored even if the drag test fails midway, because later tests must not inherit its frozen
// clock.
afterEach(() => void vi.useRealTimers())
afterAll(() => scope.stop())

test('a month is asked for in pieces of one offset from UTC', () => {
  const start = new Date(2026, 2, 1).getTime()
  // The change lies 12,345 ms after a six-hour probe, so the probes alone can't hit it. The search
  // between two probes has to find the exact millisecond, or the two windows would meet at the
  // wrong time.
  const change = start + 27 * 86_400_000 + 12_345
  const windows = monthDayQueryWindows('2026-03', (time) => (time < change ? 60 : 120))
  expect(windows).toEqual([
    { from: new Date(start).toISOString(), to: new Date(change).toISOString(), utcOffsetMinutes: 60 },
    {
      from: new Date(change).toISOString(),
      to: new Date(2026, 3, 1).toISOString(),
      utcOffsetMinutes: 120,
    },
  ])
  // With a constant offset nothing splits the month, so one window covers it.
  expect(monthDayQueryWindows('2026-04', () => 480)).toHaveLength(1)
  expect(() => monthDayQueryWindows('2026-13')).toThrow('invalid_browse_month')
  expect(() => dayWindow('2026-02-30')).toThrow('invalid_browse_day')
})

test('messages are listed once, newest first, and one without a time comes last', () => {
  // The text 'soon' sorts above the digits of real times and so leads the merged list;
  // browseSections is what moves it to the end. Messages b and c share a time, so their order
  // decides, and it must compare as numbers: as texts, '9' would come before '10'.
  const merged = mergeBrowseItems(
    [message('a', '2026-03-05T10:00:00.000001Z'), message('lost', 'soon')],
    [
      message('b', '2026-02-05T10:00:00.000000Z', { messageOrder: '10' }),
      message('c', '2026-02-05T10:00:00.000000Z', { messageOrder: '9' }),
      message('a', '2026-03-05T10:00:00.000001Z', { body: 'newer copy' }),
    ],
  )
  const sections = browseSections(merged).map(({ month, items }) => [month, ...items.map(({ id }) => id)])
  expect(sections).toEqual([
    ['2026-03', 'a'],
    ['2026-02', 'b', 'c'],
    ['', 'lost'],
  ])
  expect(merged.find(({ id }) => id === 'a')?.body).toBe('newer copy')
})

test('a page that leads nowhere stops the list instead of repeating it', async () => {
  const cursor = { createdAt: '2026-02-05T10:00:00.000000Z', messageOrder: '10' }
  // At an equal time the lower message order is the older position, so this cursor does lead
  // further back.
  expect(isOlderCursor({ ...cursor, messageOrder: '9' }, cursor)).toBe(true)
  // The first page may bring any cursor, as there is none to compare it with. When loadMore sends
  // that cursor and gets the same one back, the page is refused.
  wechat.browseMessages.mockResolvedValue({ items: [message('a', cursor.createdAt)], nextCursor: cursor })
  const list = scope.run(() => useBrowseList('dm', 'image'))!
  await vi.waitFor(() => expect(list.hasMore.value).toBe(true))
  await list.loadMore()
  // The first page stays listed beside the failure flag.
  expect([list.hasMoreFailed.value, list.sections.value.length]).toEqual([true, 1])
  expect(wechat.browseMessages.mock.lastCall?.[1]).toMatchObject({ beforeMessageOrder: '10', limit: 30 })
})

test('a month that could not be read keeps its days until another try succeeds', async () => {
  const { months, ensureMonth, loadMonth } = scope.run(() => useBrowseMonths('dm'))!
  // The days arrive out of order on purpose: the state must hold them ascending.
  wechat.browseMessageDays.mockResolvedValueOnce({ days: ['2026-02-09', '2026-02-03'] })
  ensureMonth('2026-02')
  await vi.waitFor(() => expect(months.get('2026-02')?.loading).toBe(false))
  wechat.browseMessageDays.mockRejectedValueOnce(new Error('offline'))
  // Called directly because ensureMonth returns at once for a month it already knows.
  await loadMonth('2026-02')
  expect(months.get('2026-02')).toEqual({
    days: ['2026-02-03', '2026-02-09'],
    loading: false,
    error: '这个月读取失败',
  })
})

test('a calendar pulled by a third of its height turns to the next month', () => {
  vi.useFakeTimers()
  let month = '2026-03'
  const drag = scope.run(() =>
    useMonthDrag({
      // With a stage of 300 px, a pull has to reach 100 px to turn the month. There is no newer
      // month, so an upward pull has nothing to show.
      canDrag: () => true,
      stageHeight: () => 300,
      older: () => shiftMonthKey(month, -1),
      newer: () => null,
      ensure: () => undefined,
      show: (next) => (month = next),
    }),
  )!
  const at = (clientY: number) => ({ touches: [{ clientY }] }) as unknown as TouchEvent
  const pull = (px: number) => {
    drag.on.touchstart(at(0))
    drag.on.touchmove(at(px))
    // Read before touchend, since the end of the gesture clears the incoming month.
    const seen = drag.incoming.value
    drag.on.touchend()
    // No transition event comes in this test, so the 240 ms fallback has to finish the settling;
    // until then a new touch would be ignored.
    vi.advanceTimersByTime(240)
    return [seen, month]
  }
  // 7 px stay within the dead zone; 8 and 99 px show February but fall back; -150 px find no newer
  // month; 100 px turn to February.
  expect([pull(7), pull(8), pull(99), pull(-150), pull(100)]).toEqual([
    [null, '2026-03'],
    ['2026-02', '2026-03'],
    ['2026-02', '2026-03'],
    [null, '2026-03'],
    ['2026-02', '2026-02'],
  ])
  // A negative deltaY pulls downwards, towards the older month. The release follows 80 ms after
  // the last wheel event, and the settling takes 240 ms more.
  drag.on.wheel({ deltaY: -200 } as WheelEvent)
  vi.advanceTimersByTime(80 + 240)
  expect([month, drag.offset.value]).toEqual(['2026-01', 0])
})

test('rows say how long a voice is and where money went', () => {
  const voice = (displayDuration: unknown, messageKind = 'voice') =>
    voiceSubtitle(message('v', '', { messageKind, metadata: { displayDuration } }))
  // 0 counts as no duration, so the message kind picks the words, as it does for undefined.
  expect([voice(0.4), voice(75), voice(0), voice(undefined, 'voice_memo')]).toEqual([
    '1秒',
    '60秒',
    '语音消息',
    '留了一段声音',
  ])
  // Sender and viewer are the same character, so the status is worded from the sender's side.
  const trade = (messageKind: string, walletStatus: string) =>
    tradeRow(message('t', '', { messageKind, senderCharacterId: 'me', metadata: { walletStatus } }), 'me')
  expect(trade('red_packet', 'received')).toMatchObject({ statusText: '已被接收', tier: 'muted', note: '' })
  expect(trade('transfer', 'expired_refunded')).toMatchObject({
    statusText: '已超时退还',
    icon: 'transfer_refunded',
  })
})
