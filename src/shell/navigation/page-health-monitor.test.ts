/*
 * Runs the page health monitor on fake timers and compares the names and checkpoint times of its
 * reports with the expected ones. A page is a section that gets its button after a chosen delay,
 * so the delay alone decides whether it counts as blank. The last test checks the visibility rules
 * by themselves.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { trackJourneyEvent } from '@/platform/journey-events'
import { createPageHealthMonitor } from './page-health-monitor'
import { firstVisibleContentSelector } from './page-probes'

vi.mock('@/platform/journey-events', () => ({
  trackJourneyEvent: vi.fn(),
  clientEnvironmentSnapshot: () => ({}),
}))

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** The test document draws nothing, so each element says how large it is. */
function element(tag: string, height: number, style = ''): HTMLElement {
  const made = document.createElement(tag)
  made.setAttribute('style', style)
  made.getBoundingClientRect = () => new DOMRect(0, 0, 40, height)
  return made
}

const sent = () =>
  vi
    .mocked(trackJourneyEvent)
    .mock.calls.map(([name, fields]) => [name, (fields as Record<string, unknown>).checkpointMs])

function open(contentAt: number, suppressLifecycleEvents = false) {
  // Drops the reports of earlier rows, which the shared mock would still hold.
  vi.mocked(trackJourneyEvent).mockClear()
  const root = element('section', 800)
  document.body.replaceChildren(root)
  setTimeout(() => root.append(element('button', 44)), contentAt)
  const monitor = createPageHealthMonitor({ rootRef: ref(root), context: {}, suppressLifecycleEvents })
  monitor.markMounted()
  return monitor
}

// Content at 2000 ms misses the check at 1500, so the page is reported blank, and the check at
// 3500 finds it recovered. Content at 60,000 ms lies beyond the 20 simulated seconds, so no
// recovery follows.
it.each([
  [0, false, [['page.health_opened'], ['page.health_mounted'], ['page.health_first_content', 1500]]],
  [
    2000,
    false,
    [
      ['page.health_opened'],
      ['page.health_mounted'],
      ['page.blank_suspected', 1500],
      ['page.blank_recovered', 3500],
    ],
  ],
  [60_000, false, [['page.health_opened'], ['page.health_mounted'], ['page.blank_suspected', 1500]]],
  [0, true, []],
  [
    2000,
    true,
    [
      ['page.blank_suspected', 1500],
      ['page.blank_recovered', 3500],
    ],
  ],
])('reports a page with content after %i ms (quietly: %s)', async (contentAt, quietly, expected) => {
  open(contentAt, quietly)
  await vi.advanceTimersByTimeAsync(20_000)
  // Rows without a time become a name and undefined, the shape that `sent` gives; arrays of
  // unequal length would not match.
  expect(sent()).toEqual(expected.map(([name, at]) => [name, at]))
})

it('says nothing more of a page that has gone', async () => {
  // The first reports are still waiting for an idle moment when the monitor stops, so even they
  // are dropped.
  open(0).stop()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(sent()).toEqual([])
})

it('sees only what the reader could see', () => {
  const root = element('section', 800)
  root.append(
    element('button', 7),
    element('img', 40, 'opacity: 0.01'),
    element('a', 40, 'visibility: hidden'),
    element('svg', 8, 'opacity: 0.02'),
  )
  document.body.replaceChildren(root)
  // The button is too low, the image too faint and the link hidden, which leaves the svg. The
  // empty parts of the selector list must be skipped.
  expect(firstVisibleContentSelector(root, ' , button, img,a,,svg')).toBe('svg')
  expect(firstVisibleContentSelector(root, 'canvas')).toBeNull()
})
