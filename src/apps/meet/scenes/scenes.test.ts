/*
 * Checks the rules around places: signs, drag targets and edge scrolling, drafts, the library
 * limit, and the choice of people to invite. Most cases call plain functions with small numbers.
 * The draft test also looks into localStorage itself, so the environment has to offer one.
 */
import { expect, test } from 'vitest'
import { buildInviteRows, canSubmitInvite, toggleInviteSelection } from '../invite/invite-rows'
import { dragAutoScrollStep, reorderDropIndex } from './drag-rules'
import {
  clipCodePoints,
  readSceneEditorDraft,
  saveSceneEditorDraft,
  sceneEditorDraftKey,
} from './scene-editor-draft'
import { sceneIconKey } from './scene-icon'
import { isSceneLibraryFull } from './scene-library'

test.each([
  ['海边的咖啡馆', '', 'coffee'],
  ['角落', '下雨的时候', 'cloud-rain'],
  [' ', undefined, 'map-pin'],
])('%s, %s has the sign %s', (name, description, key) => expect(sceneIconKey(name, description)).toBe(key))

test('a dragged row finds its place, and the list follows at its edges', () => {
  const rows = [0, 100, 200].map((top) => ({ top, bottom: top + 100 }))
  // The middles are 50, 150 and 250, and the dragged row's own 50 doesn't count: 10 is above both
  // others, 151 has passed one, 999 has passed both.
  expect([10, 151, 999].map((y) => reorderDropIndex(rows, y, 0))).toEqual([0, 1, 2])
  expect(reorderDropIndex([], 10, 0)).toBeNull()
  const view = { viewportTop: 0, viewportBottom: 600, canScrollUp: true, canScrollDown: true }
  // The edges are 64 px deep and a step is at most 18: -5 is beyond the edge and capped, 10 is 54
  // px deep and 18 × 54 / 64 rounds to 15, 300 is in neither edge, and 599 is 63 px deep, which
  // rounds to 18.
  expect([-5, 10, 300, 599].map((pointerY) => dragAutoScrollStep({ ...view, pointerY }))).toEqual([
    -18, -15, 0, 18,
  ])
  expect(dragAutoScrollStep({ ...view, canScrollUp: false, pointerY: 10 })).toBe(0)
})

test('what was typed for a place is kept for its persona until nothing is left of it', () => {
  const owner = ['u', 'p', null] as [string, string, null]
  expect(saveSceneEditorDraft(owner, '天台', '')).toBe(true)
  expect(readSceneEditorDraft(...owner)).toMatchObject({ name: '天台', description: '' })
  expect(readSceneEditorDraft('u', 'other', null)).toBeNull()
  // A blank name without a description removes the entry instead of storing it.
  saveSceneEditorDraft(owner, ' ', '')
  expect(localStorage.getItem(sceneEditorDraftKey(...owner))).toBeNull()
  expect(clipCodePoints('🌧'.repeat(41), 40)).toBe('🌧'.repeat(40))
})

test('a library without a limit is never full', () => {
  expect([isSceneLibraryFull(50, 50), isSceneLibraryFull(50, 0), isSceneLibraryFull(NaN, 5)]).toEqual([
    true,
    false,
    false,
  ])
})

test('somebody always stays in the meeting', () => {
  const friend = (characterId: string, name: string) => ({ characterId, name, avatarUrl: null })
  const onStage = { onStageIds: ['a', 'x'], onStageNames: ['甲', ''] }
  const rows = buildInviteRows({
    ...onStage,
    friends: [friend('b', '乙'), friend('a', ''), friend('b', '乙')],
  })
  // a is on stage and also a friend but appears once, x has an empty name and gets 未知, and the
  // second b is dropped.
  expect(rows.map(({ name }) => name)).toEqual(['甲', '未知', '乙'])
  expect(toggleInviteSelection(['a'], 'a')).toEqual({ selectedIds: ['a'], blockedLastRemaining: true })
  expect(canSubmitInvite(['a', 'b'], ['b', 'a'])).toBe(false)
  expect(canSubmitInvite(['a'], ['b'])).toBe(true)
})
