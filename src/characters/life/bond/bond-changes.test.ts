/*
 * Checks the card texts, the input for the collection, and the interplay of loading and
 * translating bond changes. The first two tests call plain functions on normalized samples. The
 * last one runs both composables in a scope of its own and answers the translation requests by
 * hand, so that it can change the character in the middle of one.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { normalizeBondChange } from '../data/bond-change'
import {
  bondChangeDeltas,
  bondChangeVoice,
  buildBondChangeVoiceCollectInput,
  formatBondDelta,
} from './bond-change-view'
import { useBondChanges } from './use-bond-changes'
import { useChangeTranslations } from './use-change-translations'

/**
 * `vi.mock` is lifted above the imports, so what its factories use has to be hoisted as well.
 */
const api = vi.hoisted(() => ({ fetchNpcBondChanges: vi.fn(), translateNpcBondChangeVoice: vi.fn() }))
const me = vi.hoisted(() => ({ value: { autoTranslate: true } }))
vi.mock('@/core/root/use-relationship-progression-api', () => ({ useRelationshipProgressionApi: () => api }))
vi.mock('@/platform/me-record', () => ({ meUser: me }))

/**
 * A complete change that single tests override; the `!` holds because the samples are expected to
 * pass the normalizer.
 */
const change = (more: object = {}) =>
  normalizeBondChange({ id: 'c', bondDelta: 3, canRequestZhTranslation: true, changeVoice: 'Hi', ...more })!

test('a change as its card tells it', () => {
  const attributes = [{ attributeKey: 'romance', displayName: '心动', delta: 2 }]
  const deltas = bondChangeDeltas(change({ bondDelta: -3, attributes }))
  expect(deltas.map(({ name, delta }) => name + formatBondDelta(delta))).toEqual(['羁绊-3', '心动+2'])
  // The last sample is a pair of quotes around nothing, which has to end as an empty text.
  const voices = ['“好想你”', '「在吗」', '嗯', ' "" '].map((changeVoice) =>
    bondChangeVoice(change({ changeVoice }), false),
  )
  expect(voices).toEqual(['“好想你”', '“在吗”', '“嗯”', ''])
})

test('a thought goes into the notebook unless it is too long', () => {
  const build = (more: object) => buildBondChangeVoiceCollectInput(change(more), {})
  expect(build({ changeVoice: '', zhTranslation: '嗨' })).toMatchObject({
    ok: true,
    input: { bodyText: '嗨' },
  })
  // The body is the short default 'Hi' here, so it is the translation of 4001 characters that goes
  // over the limit.
  expect(build({ zhTranslation: '长'.repeat(4001) })).toEqual({ ok: false, error: '正文过长' })
  expect(build({ changeVoice: '' }).ok).toBe(false)
})

test('thoughts are translated one after another; those of another character are dropped', async () => {
  const id = ref('one')
  // Each request puts its answer here and waits until the test calls it.
  const pending: (() => void)[] = []
  api.fetchNpcBondChanges.mockImplementation(async (npc: string) => ({
    status: 'ready',
    items: ['a', 'b'].map((each) => change({ id: npc + each })),
    nextCursor: null,
  }))
  api.translateNpcBondChangeVoice.mockImplementation(
    () => new Promise((resolve) => pending.push(() => resolve({ zhTranslation: '嗨' }))),
  )
  const scope = effectScope()
  const { changes, shown } = scope.run(() => {
    const changes = useBondChanges(() => id.value)
    return { changes, ...useChangeTranslations(() => id.value, changes) }
  })!
  // Two changes are loaded, yet only one request is out: the second waits for the first answer.
  await vi.waitFor(() => expect(pending).toHaveLength(1))
  pending[0]!()
  await vi.waitFor(() => expect(pending).toHaveLength(2))
  // The request for `oneb` is still open when the character changes.
  id.value = 'two'
  await vi.waitFor(() => expect(pending).toHaveLength(3))
  // The late answer for `oneb` must neither show anything nor start another request; the fourth
  // one comes from `twoa` being answered.
  pending[1]!()
  pending[2]!()
  await vi.waitFor(() => expect(pending).toHaveLength(4))
  pending[3]!()
  // Neither `onea` nor `oneb` may be in here, although `onea` was translated before the change.
  await vi.waitFor(() => expect([...shown]).toEqual(['twoa', 'twob']))
  expect(changes.items.value.every(({ zhTranslation }) => zhTranslation === '嗨')).toBe(true)
  scope.stop()
})
