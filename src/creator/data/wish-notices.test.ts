/*
 * Checks how the wish notices follow the server, with a stubbed fetch in its place. The notices
 * live in module state, so they are emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  addWishReadyNotification,
  clearWishReadyNotifications,
  loadWishReadyNotifications,
  markWishReadyNotificationRead,
  wishReadyNotices,
} from './wish-notices'

const server = vi.fn<typeof fetch>()
const notice = (id: string, draftId: string, readAt = '') => ({
  id,
  readAt,
  category: 'tuijian_wish_ready',
  action: { target: 'tuijian_wish_records', params: { draftId } },
})
const drafts = () => wishReadyNotices.value.map(({ draftId }) => draftId)

beforeEach(() => {
  clearWishReadyNotifications()
  vi.stubGlobal('fetch', server.mockReset())
})

test('the server tells what is unread, unless something has come meanwhile', async () => {
  const items = [notice('n1', 'd1'), notice('n2', 'd2', '2026-05-01'), notice('n3', '')]
  // Makes a new Response for each call, because a body can be read only once and this test loads
  // twice.
  server.mockImplementation(async () => Response.json({ items }))
  await loadWishReadyNotifications()
  expect(drafts()).toEqual(['d1'])

  const late = loadWishReadyNotifications()
  // Comes before the answer and replaces the list, so the late load drops its result; otherwise d4
  // would be lost.
  addWishReadyNotification('n4', 'd4')
  await late
  expect(drafts()).toEqual(['d1', 'd4'])
})

// A 404 means the notification is gone, so its notice may go too; after a 500 it stays.
test.each([
  [200, []],
  [404, []],
  [500, ['d1']],
])('after the answer %i to its reading these drafts are still marked: %j', async (status, left) => {
  addWishReadyNotification('n1', 'd1')
  server.mockResolvedValue(Response.json({}, { status }))
  await markWishReadyNotificationRead(' d1 ')
  expect(drafts()).toEqual(left)
})
