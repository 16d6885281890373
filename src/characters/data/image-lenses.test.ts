/*
 * Checks two readers of lens answers side by side: the strict one throws as soon as one entry is
 * wrong, while the lenient one behind the portrait page drops bad entries and keeps the rest.
 * Three builders produce a valid answer by default, and each case overrides just the fields that
 * it is about, so a refusal can be put down to that one change.
 */
import { expect, test } from 'vitest'
import { readImageLensSettings } from './image-lenses'
import { readWriterPortraitLenses } from './writer-portraits'

const official = (id: string, given: object = {}) => ({
  id,
  displayName: '自然光',
  description: '窗边',
  sampleImageUrl: 'https://cdn.test/a.png',
  batteryAmount: 4,
  isDefault: false,
  ...given,
})
const own = (given: object = {}) => ({
  id: 'own',
  kind: 'photo',
  sampleImageUrl: 'https://cdn.test/b.png',
  batteryAmount: 2,
  ...given,
})
const settings = (given: object = {}) => ({
  lenses: [official('a', { isDefault: true }), official('b')],
  userLenses: [own()],
  userLensMax: 3,
  userLensBatteryAmount: 4,
  ...given,
})

test('an answer in order', () => {
  // The padded ' b ' is trimmed before the lookup. 'gone' names no lens and becomes null, so it
  // doesn't clash with the other selection.
  const read = readImageLensSettings(settings({ selectedLensId: ' b ', selectedUserLensId: 'gone' }))
  expect(read).toMatchObject({ selectedLensId: 'b', selectedUserLensId: null, userLensTraits: [] })
  expect(read.userLenses).toMatchObject([{ trait: 'portrait', isDefault: false }])
  // An empty official list is accepted although it holds no default lens.
  expect(readImageLensSettings(settings({ lenses: [] })).lenses).toEqual([])
  // A lens made from words may lack a picture; the table below shows that one made from a photo
  // may not.
  expect(
    readImageLensSettings(settings({ userLenses: [own({ kind: 'prompt', sampleImageUrl: '' })] })).userLenses,
  ).toHaveLength(1)
})

test.each([
  ['two defaults', { lenses: [official('a', { isDefault: true }), official('b', { isDefault: true })] }],
  ['one id twice', { lenses: [official('a', { isDefault: true }), official('a')] }],
  ['both selections', { selectedLensId: 'a', selectedUserLensId: 'own' }],
  ['a price as text', { lenses: [official('a', { isDefault: true, batteryAmount: '4' })] }],
  [
    'an open picture address',
    { lenses: [official('a', { isDefault: true, sampleImageUrl: 'http://cdn.test/a' })] },
  ],
  ['a photo lens without its photo', { userLenses: [own({ sampleImageUrl: '' })] }],
  ['an unknown trait', { userLenses: [own({ trait: 'night' })] }],
  ['no list', { userLenses: undefined }],
])('%s spoils the whole answer', (_name, given) => {
  // Every check throws the same message, so a row proves a refusal but not which check refused.
  expect(() => readImageLensSettings(settings(given))).toThrow('invalid_image_lens_response')
})

test('the portrait page leaves out only what is malformed', () => {
  const read = readWriterPortraitLenses({
    lenses: [official('a', { batteryAmount: '4' }), official('', {})],
    userLenses: [own(), own({ trait: 'night' })],
    traits: [{ id: 'portrait', label: '人像', batteryAmount: 4 }, { id: 'night' }],
  })
  // Here the text '4' is converted to a number, while the entry with an empty id is dropped.
  expect(read.lenses).toMatchObject([{ id: 'a', batteryAmount: 4 }])
  expect(read.userLenses).toHaveLength(1)
  expect(read.traits).toEqual([])
})
