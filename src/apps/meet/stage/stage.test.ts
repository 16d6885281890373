/*
 * Checks the pure helpers of the stage on small inputs: splitting asides, moving the window,
 * spotting a replaced list and offering the voice button. Nothing is mounted, so scrolling itself
 * isn't covered.
 */
import { expect, test } from 'vitest'
import { row } from '../data/fake-meet'
import { splitAsideSegments } from './aside-segments'
import { canShowMeetVoiceButton } from './line-state'
import { advanceStageWindow, clampStageWindow, isStageWindowReplaced, pinStageWindow } from './stage-window'

// A star marks an aside in the expected parts. In the second case the brackets differ in width, so
// the aside runs on to the end.
test.each([
  ['走吧（笑）(wave)好', ['走吧', '*（笑）', '*(wave)', '好']],
  ['（他说:) 好', ['*（他说:) 好']],
  ['', ['']],
])('%s is said and done', (text, parts) =>
  expect(splitAsideSegments(text).map((part) => (part.kind === 'aside' ? '*' : '') + part.text)).toEqual(
    parts,
  ),
)

test('the document holds the newest rows and moves on in steps', () => {
  // From 0 the 601 rows don't fit under the cap, so the last 500 begin at 101.
  expect(pinStageWindow({ startIndex: 0, windowSize: 500 }, 601)).toEqual({
    startIndex: 101,
    windowSize: 500,
  })
  // The window reached to 155 and is cut to the 101 rows from 50 to the end.
  expect(pinStageWindow({ startIndex: 50, windowSize: 105 }, 151)).toEqual({
    startIndex: 50,
    windowSize: 101,
  })
  expect(clampStageWindow({ startIndex: 90, windowSize: 50 }, 20)).toEqual({ startIndex: 0, windowSize: 20 })
  const window = { startIndex: 0, windowSize: 100, messageCount: 150 }
  expect(advanceStageWindow(window)).toEqual({ startIndex: 50, windowSize: 100 })
  expect(advanceStageWindow({ ...window, messageCount: 100 })).toBeNull()
})

test('another session is told by its rows; a line not yet confirmed tells nothing', () => {
  expect(isStageWindowReplaced([row('a', 1)], [row('b', 1)])).toBe(true)
  expect(isStageWindowReplaced([row('a', -1)], [row('b', 1)])).toBe(false)
  // One shared key is enough to count as the same list.
  expect(isStageWindowReplaced([row('a', 1)], [row('a', 1), row('b', 1)])).toBe(false)
})

test('a record offers only the voices that it has', () => {
  const record = { sessionAllowsSynth: false, showsTyping: false }
  expect(canShowMeetVoiceButton(row('a', 1), record)).toBe(false)
  expect(canShowMeetVoiceButton(row('a', 1, { voiceUrl: 'v' }), record)).toBe(true)
  // A stored voice alone isn't enough for the button.
  expect(canShowMeetVoiceButton(row('n', 1, { voiceUrl: 'v' }), record)).toBe(false)
})
