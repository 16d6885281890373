/*
 * Checks which animation `innerTransition` picks for a stack before and after a change.
 */
import { expect, test } from 'vitest'
import { innerTransition } from './inner-frames'

/**
 * 'ChatInfo.2' is the whole key and 'ChatInfo' the page name, so two openings of the same page
 * differ only by their number.
 */
const stack = (...keys: string[]) => keys.map((innerKey) => ({ innerKey, pageName: innerKey.split('.')[0]! }))

// Length alone doesn't decide. Going from two pages to 'ChatRoom.3' shortens the stack, but the
// old one doesn't begin with that key, so nothing slides.
test.each([
  ['a page is opened', [], ['ChatRoom.1'], 'slide-forward'],
  ['the same page is opened again', ['ChatInfo.1'], ['ChatInfo.1', 'ChatInfo.2'], 'slide-forward'],
  ['a letter is opened', ['ChatRoom.1'], ['ChatRoom.1', 'RelationshipLetter.2'], 'sheet-forward'],
  ['a letter is closed', ['ChatRoom.1', 'RelationshipLetter.2'], ['ChatRoom.1'], 'sheet-backward'],
  ['several pages are left at once', ['ChatRoom.1', 'ChatInfo.2', 'Search.3'], [], 'slide-backward'],
  ['the top page is replaced', ['ChatInfo.1', 'Search.2'], ['ChatInfo.1', 'ChatRoom.3'], 'none'],
  ['all pages give way to one', ['ChatInfo.1', 'Search.2'], ['ChatRoom.3'], 'none'],
  ['only props change', ['ChatRoom.1'], ['ChatRoom.1'], 'none'],
])('when %s', (_name, before, now, expected) => {
  expect(innerTransition(stack(...before), stack(...now))).toBe(expected)
})
