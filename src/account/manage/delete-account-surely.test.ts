/*
 * Feeds prepared answers to account deletions to check which failures count as done.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createAccountDeletion } from './delete-account-surely'

afterEach(() => void vi.unstubAllGlobals())

/** The server's answers in order; 0 is one that gets lost. */
function answer(...statuses: number[]): void {
  // Each request takes the next status; an empty list throws just as a 0 does.
  vi.stubGlobal('fetch', async () => {
    const status = statuses.shift()
    if (!status) throw new TypeError('Failed to fetch')
    return Response.json({}, { status })
  })
}

it('a deletion whose answer was lost is done once the session has ended', async () => {
  // One function serves the first four attempts, because it remembers the doubt that a lost answer
  // leaves.
  const deleteAccount = createAccountDeletion()
  answer(401, 401)
  await expect(deleteAccount('token'), 'ended elsewhere').rejects.toThrow('HTTP 401')
  answer(0, 200)
  await expect(deleteAccount('token'), 'never arrived').rejects.toThrow()
  answer(0, 0)
  await expect(deleteAccount('token'), 'nobody knows').rejects.toThrow()
  // The same answers as in the first attempt, but now a deletion is in doubt, so the ended session
  // settles it.
  answer(401, 401)
  await deleteAccount('token')

  answer(0, 401)
  await createAccountDeletion()('token')
})
