/*
 * Checks the data side of letters without a server: which answers are accepted, how copies of a
 * letter merge, how lists are joined, and what happens when loads overtake each other. Each test
 * gets a new store and new revisions through context, and the api's methods are replaced where a
 * test needs answers. Several tests hold a request open or step a revision halfway, because the
 * order of events is what they are about.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createAppStore } from '@/core/app-store'
import { LetterApi } from './letter-api'
import { isCountRows, isLetterPage, isSavedSurface, isSurfacePage } from './letter-contracts'
import { LetterEntities } from './letter-entities'
import { LetterMailboxPager } from './letter-mailbox-pager'
import type { Letter, LetterListQuery } from './letter-records'
import { LETTER_INITIAL_STATE } from './letters-state'
import { createMailboxActions } from './mailbox-actions'
import { createReadingActions } from './reading-actions'
import { createRevision } from './revision'

/**
 * The hour gives the order in time: 9 becomes 2026-12-01T09:00:00Z. It is padded to two digits so
 * that the timestamp stays valid.
 */
const letter = (letterPublicId: string, hour = 1, more: Partial<Letter> = {}): Letter => ({
  letterPublicId,
  createdAt: `2026-12-01T${String(hour).padStart(2, '0')}:00:00Z`,
  mailboxKey: 'normal',
  direction: 'npc_to_mask',
  ...more,
})

let context: Parameters<typeof createReadingActions>[0]
const state = () => context.store.getState()
// Built anew each time, since versions, revisions and letters would otherwise carry over from one
// test to the next.
beforeEach(() => {
  const store = createAppStore('corvaneletter', LETTER_INITIAL_STATE)
  context = {
    store,
    api: new LetterApi('', () => null),
    entities: new LetterEntities(store),
    scope: createRevision(),
    changes: createRevision(),
  }
})

const row = (mailboxKey: string, direction: string) => ({ mailboxKey, direction, count: 1, unreadCount: 0 })
/**
 * Four mailboxes in two directions make the eight rows that a full answer needs.
 */
const rows = ['normal', 'time_capsule', 'festival', 'bond'].flatMap((key) => [
  row(key, 'npc_to_mask'),
  row(key, 'mask_to_npc'),
])
const appearance = { version: 1 }

// The checks run while the table is built; the test itself only compares. The second argument of
// the page checks is the cursor that was asked with, so 'a' answered by 'a' would go round in
// circles. The doubled row replaces the dropped first one, which keeps the number at eight:
// counting alone wouldn't notice it.
test.each([
  ['a last page may be empty', isLetterPage({ letters: [], nextCursor: null }, null), true],
  ['an empty page that goes on', isLetterPage({ letters: [], nextCursor: 'b' }, 'a'), false],
  ['the same place again', isLetterPage({ letters: [letter('1')], nextCursor: 'a' }, 'a'), false],
  ['too many', isLetterPage({ letters: Array(51).fill(letter('1')), nextCursor: null }, null), false],
  ['eight rows', isCountRows(rows), true],
  ['a row is missing', isCountRows(rows.slice(1)), false],
  ['a row is there twice', isCountRows([...rows.slice(1), rows[1]]), false],
  ['half a letter', isCountRows([{ ...rows[0], count: 0.5 }, ...rows.slice(1)]), false],
  ['stock without revision', isSurfacePage([{ key: 'normal_blue' }], null), true],
  ['a design without revision', isSurfacePage([{ key: 'design_a', appearance }], null), false],
  ['an own one of another version', isSurfacePage([{ key: 'a', custom: true, revision: 1 }], null), false],
  [
    'saved under another key',
    isSavedSurface({ key: 'b', custom: true, revision: 1, appearance }, 'a'),
    false,
  ],
])('what the server may answer: %s', (_, isAccepted, expected) => expect(isAccepted).toBe(expected))

test('letters are asked for in the name of whoever acts, also before the server knows of the switch', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(Response.json({ papers: [] }))
  await new LetterApi(
    '',
    () => 'token',
    () => 'zoe',
  ).get('/papers')
  // The second argument of the first fetch call holds the request's options, where the acting
  // character must appear as a header.
  const { headers } = fetched.mock.calls[0]![1]!
  expect(new Headers(headers).get('x-acting-character-id')).toBe('zoe')
  fetched.mockRestore()
})

test('the newest copy of a letter wins, and its text stays while nothing closes it', () => {
  const { entities } = context
  // Taken before the claim and therefore older, although its letter arrives later. That merge must
  // change nothing, not even add the missing senderName.
  const early = entities.nextVersion()
  entities.merge([letter('a', 1, { sealed: false, paperBody: '你好', signature: '夏' })], entities.claim('a'))
  entities.merge([letter('a', 1, { sealed: true, senderName: 'old' })], early)
  expect(state().entities.a).toMatchObject({ sealed: false, paperBody: '你好' })
  expect(state().entities.a!.senderName).toBeUndefined()
  // This copy is newer but has no text. As it isn't sealed, the known text stays, and collectedAt
  // alone makes the letter count as collected.
  entities.merge([letter('a', 1, { sealed: false, collectedAt: '2026-12-01' })], entities.nextVersion())
  expect(state().entities.a).toMatchObject({ paperBody: '你好', collected: true })
  // A newer sealed copy without a text takes the text away.
  entities.merge([letter('a', 1, { sealed: true })], entities.nextVersion())
  expect(state().entities.a).not.toHaveProperty('paperBody')

  // The version is older than the patch that follows. The patched senderName therefore holds
  // against 'x', while the text, which the patch didn't touch, still comes in.
  const detail = entities.nextVersion()
  entities.patch('a', { senderName: '林夏' })
  entities.merge([letter('a', 1, { sealed: true, paperBody: '迟到的正文', senderName: 'x' })], detail)
  expect(state().entities.a).toMatchObject({ senderName: '林夏', paperBody: '迟到的正文' })
})

test('the inbox joins three lists by time and waits for the one that may hold newer letters', async () => {
  const capsule = { mailboxKey: 'time_capsule', direction: 'mask_to_npc' } as const
  // Letter c was written at 01:00 but is delivered at 12:00, which makes it the newest of all. Its
  // list has a second page, and the legacy list is empty.
  const pages: Record<string, Letter[][]> = {
    letters: [[letter('n9', 9), letter('n3', 3)]],
    due: [[letter('c', 1, { ...capsule, deliverAt: '2026-12-01T12:00:00Z' })], [letter('late', 2, capsule)]],
    legacy: [[]],
  }
  const nameOf = ({ deliverDue, legacyAge }: LetterListQuery) =>
    deliverDue ? 'due' : legacyAge ? 'legacy' : 'letters'
  const pager = new LetterMailboxPager('received', 'all', async (query, cursor) => {
    const list = pages[nameOf(query)]!
    // The first call has no cursor, and Number(null) is 0, the first page. After page 0 of two the
    // next cursor is '1', after the last one it is null.
    const at = Number(cursor)
    return { letters: list[at] ?? [], nextCursor: at + 1 < list.length ? String(at + 1) : null }
  })
  const idsOf = (letters: Letter[]) => letters.map(({ letterPublicId }) => letterPublicId)
  // A caller who is out of date gets nothing, and nothing is lost by it: the next call still
  // begins with c.
  expect(await pager.next(() => false)).toEqual([])
  // Only c comes out. The second page of its list could hold something newer than n9 of 09:00, so
  // n9 has to wait until that page is there.
  expect(idsOf(await pager.next(() => true))).toEqual(['c'])
  expect(pager.hasMore).toBe(true)
  // Now the order is settled: 09:00, 03:00, and 02:00 for the late one, which has no deliverAt and
  // goes by createdAt.
  expect(idsOf(await pager.next(() => true))).toEqual(['n9', 'n3', 'late'])
  expect(pager.hasMore).toBe(false)
})

test('a refresh for one mailbox drops what another was still loading', async () => {
  const waiting: Record<string, () => void> = {}
  vi.spyOn(context.api, 'fetchCounts').mockResolvedValue([])
  vi.spyOn(context.api, 'fetchLetters').mockImplementation(async ({ mailboxKey = 'all', direction }) => {
    // Requests for all mailboxes hang until the test resolves them; those for a single mailbox
    // answer at once.
    if (mailboxKey === 'all') await new Promise<void>((resolve) => (waiting[direction ?? ''] = resolve))
    return { letters: [letter(`${mailboxKey} ${direction}`)], nextCursor: null }
  })
  const { actions } = createMailboxActions(context)
  const former = actions.refreshLetters()
  // The same mailbox again joins the running refresh, down to the same promise.
  expect(actions.refreshLetters()).toBe(former)
  await actions.refreshLetters({ mailboxKey: 'bond' })
  // The refresh that was overtaken is still waiting, but it no longer keeps the indicator on.
  expect(state().mailboxRefreshing).toBe(false)
  for (const resolve of Object.values(waiting)) resolve()
  expect(state().mailboxes.received).toMatchObject({ ids: ['bond npc_to_mask'], stale: false })
})

test('a letter that can no longer be read says so to whoever reads it', async () => {
  vi.spyOn(context.api, 'fetchLetter').mockRejectedValue(new Error('letter_missing'))
  const { actions } = createReadingActions(context)
  // The failure goes two ways: to the caller as a rejection, and into the state for the screen.
  await expect(actions.readLetter('a')).rejects.toThrow('letter_missing')
  expect(state()).toMatchObject({ readingId: 'a', readingLoading: false, readingError: 'letter_missing' })
  // Releasing another letter must not close the one being read.
  actions.releaseLetter('b')
  expect(state().readingId).toBe('a')
  actions.releaseLetter('a')
  expect(state()).toMatchObject({ readingId: null, readingError: null })
})

test('letters that came while the thread was loading are asked for at once', async () => {
  const fetchThread = vi
    .spyOn(context.api, 'fetchThread')
    .mockResolvedValue({ letters: [letter('a')], rootLetterPublicId: 'a' })
  const { actions } = createReadingActions(context)
  const loading = actions.loadThread('a')
  // Steps the revision while the thread is on its way, so the finished load has to report itself
  // as stale.
  context.changes.begin()
  const stop = context.store.subscribe(({ threadLoading, threadStale }) => {
    if (threadLoading || !threadStale) return
    // Unsubscribed before asking again, because the second load updates the store as well and
    // would call this listener anew.
    stop()
    void actions.loadThread('a')
  })
  await loading
  // There is a second fetch only if the first request was forgotten before the store reported the
  // end; otherwise the listener would have joined it.
  expect(fetchThread).toHaveBeenCalledTimes(2)
})
