/*
 * Checks how bond answers are read and what is sent to get them. The first two tests call the
 * normalizers directly; the other two go through one shared api whose fetch is replaced, so
 * nothing leaves the test. What the server would say is set with answerWith before the calls that
 * depend on it.
 */
import { expect, test, vi } from 'vitest'
import { normalizeBondChange } from './bond-change'
import { normalizeBondLevelPlate } from './bond-plate'
import { bondErrorText } from './bond-texts'
import { RelationshipProgressionApi } from './relationship-progression-api'

const api = new RelationshipProgressionApi('http://phone.test', () => 'token')

/**
 * Each call gets a Response of its own, since a body can be read only once. Using it again within
 * a test swaps the answer for the calls that follow.
 */
function answerWith(body: object, init?: ResponseInit) {
  return vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json(body, init))
}

const cap = { background: '#3c2a24', color: '#ffe566', glow: '#fff6b0' }
const plate = {
  maxLevel: '40',
  cap,
  bands: [
    { min: '1', fill: '#ddd8d2' },
    { min: 3, fill: '#fee500' },
  ],
}
/**
 * The colour is in capitals already, so a band made here equals its own normalized form.
 */
const band = (min: number) => ({ min, fill: '#FEE500' })

test('a palette is taken whole or not at all', () => {
  expect(normalizeBondLevelPlate(plate)).toEqual({
    maxLevel: 40,
    cap: { background: '#3C2A24', color: '#FFE566', glow: '#FFF6B0' },
    bands: [{ min: 1, fill: '#DDD8D2' }, band(3)],
  })
  // Each part is laid over the valid palette. The bands have to start at level 1, rise without
  // repeats and stay below the top level, here 40. The seventeen bands would fit under 40, so it
  // is their number that is refused.
  const broken = [
    { bands: [band(2)] },
    { bands: [band(1), band(3), band(3)] },
    { bands: [band(1), band(40)] },
    { bands: Array.from({ length: 17 }, (_, index) => band(index + 1)) },
    { bands: [band(1), null] },
    { bands: [{ min: 1, fill: '#fff' }] },
    { maxLevel: 61 },
    { maxLevel: 1 },
    { cap: { ...cap, glow: undefined } },
  ]
  for (const part of broken) expect(normalizeBondLevelPlate({ ...plate, ...part })).toBeNull()
})

test('a change without a gain is none, and odd numbers drop out of the others', () => {
  // None of these counts as a gain, and the only attribute moves by 0, so nothing is left to
  // report.
  for (const bondDelta of ['0', 2.5, null]) {
    expect(
      normalizeBondChange({ id: 'c', bondDelta, attributes: [{ attributeKey: 'romance', delta: 0 }] }),
    ).toBe(null)
  }
  // Text around a number is trimmed and a loss counts as a change too. The level from '3' to 3
  // doesn't rise, and 'soon' is no time, so both become null while the change itself stays.
  const change = { id: 'c', bondDelta: ' 4 ', attributes: [{ attributeKey: 'rivalry', delta: -2 }] }
  expect(normalizeBondChange({ ...change, level: { from: '3', to: 3 }, occurredAt: 'soon' })).toMatchObject({
    bondDelta: 4,
    attributes: [{ attributeKey: 'rivalry', displayName: 'rivalry', delta: -2 }],
    level: null,
    occurredAt: null,
  })
  // Levels start at 1, so a rise from 0 is dropped although it goes up.
  expect(normalizeBondChange({ ...change, level: { from: 0, to: 2 } })?.level).toBeNull()
  expect(normalizeBondChange({ ...change, level: { from: '1', to: 2 } })?.level).toEqual({ from: 1, to: 2 })
})

test('an answer without a known status is a failure, also when the server calls it fine', async () => {
  // Both of these answers arrive as a success. The first fails for its unknown status; the second
  // is accepted for its known one, in spite of the error beside it.
  answerWith({ status: 'pending' })
  await expect(api.fetchNpcBond('n')).rejects.toThrow('relationship_progression_error')
  answerWith({ status: 'disabled', error: 'odd' })
  expect(await api.fetchNpcBond('n')).toMatchObject({ status: 'disabled', bond: null, attributes: [] })
  answerWith({ error: 'acting_forbidden', message: '不行' }, { status: 403 })
  const refused = await api.fetchNpcBond('n').catch(bondErrorText)
  expect(refused).toBe('当前身份无法查看羁绊')
  expect(bondErrorText(new TypeError('Failed to fetch'))).toBe('同步羁绊失败')
})

test('levels are asked once for each character and never for more than the server answers', async () => {
  const fetched = answerWith({
    items: [{ npcCharacterId: 'a', level: '2', color: '#fee500' }, { level: 3 }, 'x'],
  })
  // A function, so that it looks at the latest request each time it is called.
  const asked = () => JSON.parse(String(fetched.mock.lastCall?.[1]?.body)).npcCharacterIds
  expect(await api.fetchNpcLevels([' a', '', 'a', 'b'])).toEqual({
    plate: null,
    items: [{ npcCharacterId: 'a', level: 2, color: '#FEE500' }],
  })
  // The ids are trimmed before they are compared, which makes ' a' and 'a' one character.
  expect(asked()).toEqual(['a', 'b'])
  await api.fetchNpcLevels(Array.from({ length: 250 }, (_, index) => `n${index}`))
  expect(asked()).toHaveLength(200)
  // Forgets the earlier calls but keeps the replaced answer, so the last check speaks only of the
  // call with blank ids.
  fetched.mockClear()
  expect(await api.fetchNpcLevels([' ', ''])).toEqual({ plate: null, items: [] })
  expect(fetched).not.toHaveBeenCalled()
})
