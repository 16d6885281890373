/*
 * Checks that stored widget settings are read into something that can be shown, and that a change
 * builds the right patch. A patch has the same shape as the extras it was built from, so several
 * tests feed one back in as the next stored state. That shows whether a second change keeps what
 * the first one wrote.
 */
import { expect, test } from 'vitest'
import { defaultAnniversaryWidgets, normalizeAnniversaryCard } from './anniversary-card'
import {
  buildAnniversaryExtrasPatch,
  buildCharacterCardExtrasPatch,
  readAnniversaryWidgetSettings,
  readCharacterCardWidgetSettings,
} from './widget-settings'

/**
 * The position is out of bounds on purpose: 120 is too far, and Number('far') is NaN.
 */
const photo = {
  backgroundImageUrl: 'sea.jpg',
  backgroundObjectKey: 'k',
  textTone: 'light' as const,
  backgroundPosition: { x: 120, y: Number('far') },
}

test('a card as it was stored becomes one that can be shown', () => {
  // The blank title is replaced by one made from the keyword, which is trimmed and cut to twelve
  // characters first. The date doesn't come through for this type.
  const stored = {
    id: ' k ',
    type: 'keyword_count',
    title: ' ',
    keyword: ' 0123456789abcdef ',
    date: '2024-6-5',
  }
  expect(normalizeAnniversaryCard(stored)).toEqual({
    id: 'k',
    source: 'user',
    type: 'keyword_count',
    enabled: true,
    title: '说过“0123456789ab”',
    keyword: '0123456789ab',
    peerCharacterId: null,
  })
  // A blank id or an unknown type can't be mended, so the whole card is refused.
  expect(normalizeAnniversaryCard({ ...stored, id: ' ' })).toBeNull()
  expect(normalizeAnniversaryCard({ ...stored, type: 'other' })).toBeNull()
})

// A blank address counts as no picture. A stored tone wins in both directions, even where there is
// no picture.
test.each([
  [{}, 'light'],
  [{ backgroundImageUrl: ' ' }, 'light'],
  [{ backgroundImageUrl: 'a' }, 'dark'],
  [{ backgroundImageUrl: 'a', textTone: 'light' }, 'light'],
  [{ textTone: 'dark' }, 'dark'],
])('words over %o are %s', (appearance, tone) => {
  const extras = { widgets: { characterCard: { appearance } } }
  expect(readCharacterCardWidgetSettings(extras).backgroundTextTone).toBe(tone)
})

test('a change sends every widget, with only its own part changed', () => {
  const extras = {
    widgets: { anniversary: { metricKeyword: 'x' }, characterCard: { selectedCharacterId: 'a' } },
  }
  const cards = defaultAnniversaryWidgets()
  // Sending cards removes metricKeyword from the entry, while the other widget goes along
  // untouched.
  expect(buildAnniversaryExtrasPatch(extras, { cards, peerCharacterId: 'p' })).toEqual({
    widgets: { anniversary: { cards, peerCharacterId: 'p' }, characterCard: { selectedCharacterId: 'a' } },
  })
  // Null takes the key out of the entry; it isn't stored as null.
  expect(buildCharacterCardExtrasPatch(extras, { selectedCharacterId: null }).widgets.characterCard).toEqual(
    {},
  )
  // The builders work on a copy, so the extras handed in still hold the old choice.
  expect(extras.widgets.characterCard).toEqual({ selectedCharacterId: 'a' })
})

test('tone and place belong to a photo', () => {
  const place = { backgroundPosition: { x: 33.6, y: -3.4 }, backgroundTextTone: 'dark' as const }
  // With no picture stored, neither tone nor place leaves a trace in the entry.
  expect(buildCharacterCardExtrasPatch(null, place)).toEqual({ widgets: { characterCard: {} } })
  const first = buildCharacterCardExtrasPatch(null, { backgroundImage: photo })
  // 120 is held at 100, and NaN becomes the middle, 50.
  expect(readCharacterCardWidgetSettings(first)).toMatchObject({ backgroundPosition: { x: 100, y: 50 } })
  // The picture comes from the first patch, and only tone and place are new: 33.6 is rounded to 34
  // and -3.4 is raised to 0.
  const placed = buildCharacterCardExtrasPatch(first, place)
  expect(readCharacterCardWidgetSettings(placed)).toMatchObject({
    backgroundImageUrl: 'sea.jpg',
    backgroundTextTone: 'dark',
    backgroundPosition: { x: 34, y: 0 },
  })
  // Tone and place are part of the appearance, so they go with the picture.
  expect(buildCharacterCardExtrasPatch(placed, { backgroundImage: null }).widgets.characterCard).toEqual({})
})

test('a start date set by hand is kept for its friendship, beside the others', () => {
  const set = (extras: object, peerCharacterId: string) =>
    buildAnniversaryExtrasPatch(extras, {
      startDateOverride: {
        peerCharacterId,
        date: '2024-01-01',
        used: 1,
        friendshipId: 'f',
        updatedAt: 'now',
      },
    })
  // The patch for 'a' serves as the stored state for 'b', so both dates are there only if the
  // second change keeps the first.
  const { startDateOverrides, cards } = readAnniversaryWidgetSettings(set(set({}, 'a'), 'b'))
  expect(Object.keys(startDateOverrides)).toEqual(['a', 'b'])
  // No cards were ever stored in these extras, so reading gives the default ones.
  expect(cards).toEqual(defaultAnniversaryWidgets())
})
