/*
 * Checks, on small hand-made windows, how meeting rows are ordered, built from command lines,
 * confirmed, put back and merged with a page. Rows are mostly compared by their ids in order, so a
 * failure shows which one is out of place. The merge cases share one window of a, b and c and
 * differ only in the page and its options.
 */
import { expect, test } from 'vitest'
import { line, row } from './fake-meet'
import {
  buildMeetCommandRow,
  confirmOptimisticMeetRow,
  optimisticMeetUserRow,
  restoreDeletedMeetRow,
  sortMeetRows,
} from './meet-rows'
import { mergeMeetWindow } from './merge-meet-window'

const idsOf = (rows: { messageId: string }[]) => rows.map(({ messageId }) => messageId)

test('within a round the user speaks first, the others in their order', () => {
  // Round 1 puts b first. In round 2 the side counts before displayOrder, so u leads in spite of
  // its 9, and n precedes c, whose displayOrder is 1.
  const rows = [row('c', 2, { displayOrder: 1 }), row('n', 2), row('u', 2, { displayOrder: 9 }), row('b', 1)]
  expect(idsOf(sortMeetRows(rows))).toEqual(['b', 'u', 'n', 'c'])
})

test('a line of a command keeps what the command leaves out', () => {
  const existing = row('c', 4, { zhTranslation: '你好', voiceUrl: 'v', canRequestZhTranslation: true })
  const place = { sessionId: 's1', round: 4, index: 2, batchIdx: 1 }
  expect(buildMeetCommandRow(line('c', 4), { ...place, existing })).toMatchObject({
    zhTranslation: '你好',
    voiceUrl: 'v',
    canRequestZhTranslation: true,
  })
  // An empty id is made up from session, round and index, and the missing round comes from the
  // place. A null voice clears the held 'v', where undefined would have kept it. Index 2 isn't the
  // command's first line, so the row starts hidden.
  const bare = buildMeetCommandRow(
    { ...line('', 4), round: undefined, voiceUrl: null },
    { ...place, existing },
  )
  expect(bare).toMatchObject({ messageId: 'fc-s1-4-2', round: 4, voiceUrl: null, revealed: false })
})

test('a confirmed line takes its place, and its copy from a command goes', () => {
  const own = optimisticMeetUserRow('hi', 'e')
  const window = [row('a', 1), row('u1', 2), row('c', 2), own]
  const placed = confirmOptimisticMeetRow(window, 'opt:e', 'u1', 2)
  expect(idsOf(placed)).toEqual(['a', 'u1', 'c'])
  expect(placed[1].renderKey).toBe('opt:e')
  // Without a round the line stays at -1 and so goes behind the server's rows.
  expect(idsOf(confirmOptimisticMeetRow(window, 'opt:e', 'u9'))).toEqual(['a', 'u1', 'c', 'u9'])
  // Loaded anew meanwhile, the window has only the server's copy.
  expect(idsOf(confirmOptimisticMeetRow(window.slice(0, 3), 'opt:e', 'u1', 2))).toEqual(['a', 'u1', 'c'])
})

test('a line that could not be deleted returns between its neighbours', () => {
  const before = [row('a', 1), row('b', 2), row('c', 3)]
  expect(idsOf(restoreDeletedMeetRow([before[0], before[2], row('d', 4)], before, 'b'))).toEqual([
    'a',
    'b',
    'c',
    'd',
  ])
  // With c gone too, the nearest earlier neighbour decides: a is at 0, so b goes in at 1.
  expect(idsOf(restoreDeletedMeetRow([before[0]], before, 'b'))).toEqual(['a', 'b'])
})

test.each<[string, string, Parameters<typeof mergeMeetWindow>[2], string, boolean]>([
  ['joins the older rows', 'b c d', { contiguousThroughMessageId: 'c' }, 'a b c d', false],
  ['lies beyond a gap', 'd e', {}, 'd e', true],
  ['lacks what was deleted on the server', 'a c', {}, 'a c', false],
  ['is older than a line that has just come', 'a b', { protectLocalOnlyRows: true }, 'a b c', false],
  ['is older than what came meanwhile', 'a b', { preserveLocalIds: new Set(['c']) }, 'a b c', false],
  ['is empty', '', {}, 'a b c', false],
])('a page that %s', (_case, page, options, shown, windowReset) => {
  const roundOf = (id: string) => 'abcde'.indexOf(id)
  const window = ['a', 'b', 'c'].map((id) => row(id, roundOf(id)))
  // Splitting '' gives one empty string, which must go for the page to be empty.
  const lines = page.split(' ').filter(Boolean)
  const merged = mergeMeetWindow(
    window,
    lines.map((id) => line(id, roundOf(id))),
    options,
  )
  expect([idsOf(merged.messages).join(' '), merged.windowReset]).toEqual([shown, windowReset])
})

test('a page with nothing new changes nothing, and new lines wait behind hidden ones', () => {
  const window = [row('a', 1), row('b', 2, { revealed: false })]
  expect(mergeMeetWindow(window, [line('a', 1), line('b', 2)]).messages).toBe(window)
  // The hidden b in round 2 is the limit: n in round 0 may show at once, c in round 3 must wait.
  const { messages } = mergeMeetWindow(window, [line('n', 0), line('a', 1), line('b', 2), line('c', 3)])
  expect(messages.map(({ revealed }) => revealed)).toEqual([true, true, false, false])
})
