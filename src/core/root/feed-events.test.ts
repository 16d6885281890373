/*
 * Sends engagement commands to the handler under fake timers and measures how far the version
 * counter rises in a given time. The timers live in the module, so each step builds on what the
 * earlier ones left running.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { friendcircleEvents, handleFriendcircleCommand } from './feed-events'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const { engagementVersion, engagementKind } = friendcircleEvents
const happen = (payload: object) =>
  handleFriendcircleCommand({
    type: 'cmd.frontend',
    appId: 'vidavodidoraredezid',
    commandType: 'friendcircle.engagement_updated',
    payload: { postId: 'p', languageGateRefreshAfterMs: 100, ...payload },
  })

/** How often the feed is told to read the post again in the given time. */
function refreshesIn(ms: number): number {
  const before = engagementVersion.value
  // The rise made at once by the command is already in the starting value, so only timers are
  // counted.
  vi.advanceTimersByTime(ms)
  return engagementVersion.value - before
}

test('a post is read again three times, counted from the last comment; what follows a like runs out', () => {
  happen({ inserted: 1 })
  // The first timer waits 100 + 250 = 350 ms.
  expect([refreshesIn(349), refreshesIn(1), engagementKind.value]).toEqual([0, 1, 'comment'])
  happen({ inserted: 1 })
  // The second comment cancels the two timers left from the first. Its own fire at 350 and 10,100
  // ms, then at 30,100.
  expect([refreshesIn(10_100), refreshesIn(60_000)]).toEqual([2, 1])

  happen({ liked: 1 })
  happen({ liked: 1 })
  // Neither like cancels the other: two timers fire at 350 ms, and two more for each of the later
  // offsets.
  expect([refreshesIn(350), refreshesIn(60_000)]).toEqual([2, 4])
  happen({ liked: 1, languageGateRefreshAfterMs: 0 })
  expect(refreshesIn(60_000)).toBe(0)
})
