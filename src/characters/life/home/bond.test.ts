/*
 * Checks the figures behind the bond display, and then the bar itself as it is mounted. The pure
 * functions get plain numbers. The tests that remember progress write to storage and read it back
 * under the character 'npc', and the last one puts the earlier progress there before mounting, so
 * the bar has something to start from.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import BondXpBar from './BondXpBar.vue'
import { bondGlyphIcon, bondStageClips } from './bond-glyphs'
import { bondXpPercent, bondXpTarget, bondXpTransition, readBondXp, storeBondXp } from './bond-xp'

// Only the session's user is replaced. Without one there would be no storage key, and nothing
// would be remembered.
vi.mock('@/core/session/access', async (original) => ({
  ...(await original<object>()),
  getSessionUserId: () => 'user',
}))

// A maximum of 0 falls back to 999, so 1200 fills the last stage too. An experience of -5 counts
// as 0 and leaves even the first stage empty.
test.each([
  [150, 999, [100, 25, 0]],
  [300, 999, [100, 100, 0]],
  [1200, 0, [100, 100, 100]],
  [-5, 999, [0, 0, 0]],
])('an experience of %i fills the stages', (experience, maxExperience, clips) => {
  // The starts are out of order on purpose, while the expected fills follow the sorted ones.
  const stages = [300, 0, 100].map((minExperience) => ({ stageKey: 's', displayName: 's', minExperience }))
  expect(bondStageClips({ stages, experience, maxExperience })).toEqual(clips)
})

test('an icon that isn’t one gives way to that of the bond’s kind', () => {
  const icon = (iconKey: string, attributeKey = 'rivalry') => bondGlyphIcon({ iconKey, attributeKey })
  // 'Heart' isn't a valid name because of its capital, so rivalry's sword takes over; 'luck' has
  // no icon of its own.
  expect([icon('heart'), icon('Heart'), icon('Heart', 'luck')]).toEqual(['heart', 'sword', 'sparkle'])
})

test('the bar moves only forwards', () => {
  // The span is the same throughout, so only level and gain decide.
  const at = (level: number, gained: number) => ({ level, gained, span: 100 })
  expect(bondXpTransition(null, at(3, 80))).toBe('snap')
  expect(bondXpTransition(at(3, 50), at(3, 80))).toBe('fill')
  expect(bondXpTransition(at(3, 50), at(4, 20))).toBe('level-up')
  expect(bondXpTransition(at(5, 0), at(4, 90))).toBe('snap')
  // At 90 in a level that starts at 50 the bar is full while no next level is known; with the next
  // one at 150 it is 40 of 100.
  const top = { level: 9, experience: 90, currentLevelMinExperience: 50, nextLevelMinExperience: null }
  expect(bondXpPercent(bondXpTarget(top))).toBe(100)
  expect(bondXpPercent(bondXpTarget({ ...top, nextLevelMinExperience: 150 }))).toBe(40)
})

test('what was seen is remembered, nonsense isn’t', () => {
  storeBondXp('npc', { level: 2, gained: 5, span: null })
  expect(readBondXp('npc')).toEqual({ level: 2, gained: 5, span: null })
  // Each of these breaks one bound: level below 1, level above 10000, negative gain, span below 1.
  // Storing doesn't refuse them, reading does.
  for (const wrong of [
    { level: 0, gained: 0, span: 1 },
    { level: 10_001, gained: 0, span: 1 },
    { level: 1, gained: -1, span: 1 },
    { level: 1, gained: 1, span: 0 },
  ]) {
    storeBondXp('npc', wrong)
    expect(readBondXp('npc')).toBeNull()
  }
})

test('the bar fills from what was seen last, once that has been painted', async () => {
  vi.useFakeTimers()
  storeBondXp('npc', { level: 3, gained: 50, span: 100 })
  const figures = { level: 3, experience: 80, currentLevelMinExperience: 0, nextLevelMinExperience: 100 }
  const bar = mount(BondXpBar, { props: { characterId: 'npc', ...figures } })
  const shown: unknown[] = []
  // Each step lasts about one frame. The bar waits for two frames before it moves, so the first
  // two readings still show the 50 seen earlier and the third shows the goal.
  for (let frame = 0; frame < 3; frame++) {
    shown.push(bar.attributes('aria-valuenow'))
    await vi.advanceTimersByTimeAsync(16)
  }
  expect(shown).toEqual(['50', '50', '80'])
  // New figures for the same character end the running fill at once and show 90 without a
  // movement.
  await bar.setProps({ experience: 90 })
  expect([bar.attributes('aria-valuenow'), bar.classes('is-filling')]).toEqual(['90', false])
  vi.useRealTimers()
})
