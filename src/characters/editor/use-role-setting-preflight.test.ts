/*
 * Runs the check before saving against a small host whose draft really changes, so each answer of
 * the user can be followed into the profile. Runs are started without `await`, because their
 * promise settles only after a panel has been answered or cancelled. The word list is mocked,
 * which keeps the results independent of the real terms.
 */
import { expect, it, vi } from 'vitest'
import type { StructuredProfile } from '@/characters/data/character'
import { testField } from '@/characters/data/test-field'
import { useRoleSettingPreflight, type ProfilePlace } from './use-role-setting-preflight'

vi.mock('@/core/guard/sensitive-terms', () => ({ BLOCK_TERMS: ['坏词儿'], CRISIS_TERMS: [] }))

const CANCELLED = { ok: false, cancelled: true, stageIndex: null, fieldKey: null }

function setUp(profile: StructuredProfile, displayName = '阿岚') {
  const draft = { displayName, profile }
  // The submission is built from the draft at each call, so a later check sees what the flow has
  // applied in between.
  const host = {
    buildSubmission: vi.fn(() => ({ displayName: draft.displayName, structuredProfile: draft.profile })),
    getFields: () => [
      testField('gender'),
      testField('role_summary', { inputType: 'textarea' }),
      testField('catchphrase', { label: '口头禅' }),
    ],
    getDraft: () => draft,
    applyDraft: (name: string, next: StructuredProfile) =>
      void Object.assign(draft, { displayName: name, profile: next }),
    applyRoleSummary: (text: string) => void (draft.profile = { ...draft.profile, role_summary: text }),
    loadIdentityName: vi.fn(async () => '小林'),
    findMissing: vi.fn((): ProfilePlace | null => null),
  }
  return { draft, host, flow: useRoleSettingPreflight(host) }
}

it('asks once who "我" is, whoever waits for the answer', async () => {
  const { draft, host, flow } = setUp({ role_summary: '【工作】\n我开店\n\n【背景故事】\n我在海边长大' })
  const first = flow.runStagePreflight(1)
  // The second call asks for another stage but joins the open run and gets the very same promise.
  expect(flow.runStagePreflight(0)).toBe(first)
  await vi.waitFor(() => expect(flow.pronounOpen.value).toBe(true))
  expect(flow.pronounLeadText.value).toContain('“小林”')
  flow.onPronounReplace(flow.pronounSource.value.replace('我', '小林'))
  expect(await first).toEqual({ ok: true })
  // Only the background part was offered for replacement; the "我" under 【工作】 stays, and so does
  // the heading.
  expect(draft.profile.role_summary).toBe('【工作】\n我开店\n\n【背景故事】\n小林在海边长大')

  // A changed text is a new question. After "keep", the unchanged text passes the next run without
  // one.
  host.applyRoleSummary('我又改了')
  const kept = flow.runStagePreflight(1)
  await vi.waitFor(() => expect(flow.pronounOpen.value).toBe(true))
  flow.onPronounKeep()
  expect(await kept).toEqual({ ok: true })
  expect(await flow.runStagePreflight(1)).toEqual({ ok: true })
  // The name found in the first run is reused in the second.
  expect(host.loadIdentityName).toHaveBeenCalledOnce()
})

it('opens nothing after the host has gone, and checks nothing where nothing is to check', async () => {
  const { host, flow } = setUp({ role_summary: '我在海边长大' })
  expect(await flow.runStagePreflight(2)).toEqual({ ok: true })
  // Stage 2 has nothing to check, so not even a submission is built.
  expect(host.buildSubmission).not.toHaveBeenCalled()
  const running = flow.runStagePreflight(1)
  // Cancels while the identity name is still loading; its late arrival must not open the panel.
  flow.cancel()
  expect(await running).toEqual(CANCELLED)
  await Promise.resolve()
  expect(flow.pronounOpen.value).toBe(false)
})

it('names the parts with blocked words, and goes back to the first or cleans them', async () => {
  const { draft, host, flow } = setUp({ catchphrase: '坏词儿', gender: '女' }, '坏词儿')
  const back = flow.runStagePreflight(4)
  // Needs no waiting: without a pronoun question the word check runs synchronously within the
  // call.
  expect(flow.sensitiveAffectedLabels.value).toEqual(['角色档案', '详细设定'])
  flow.returnFromSensitive()
  expect(await back).toEqual({ ok: false, cancelled: false, stageIndex: 0, fieldKey: 'displayName' })

  // Cleaning will empty the name, which consists of the blocked word alone. The host then reports
  // it as missing, and the run ends there instead of passing.
  host.findMissing.mockReturnValue({ stageIndex: 0, fieldKey: 'displayName' })
  const cleaned = flow.runStagePreflight(4)
  flow.clearSensitive()
  expect(await cleaned).toMatchObject({ ok: false, cancelled: false, fieldKey: 'displayName' })
  expect(draft).toEqual({ displayName: '', profile: { catchphrase: '', gender: '女' } })

  // With the space inside, the word is still found but can't be cleaned away, so the panel stays
  // open with a hint until the run is cancelled.
  draft.profile = { catchphrase: '坏 词儿' }
  const stuck = flow.runStagePreflight(1)
  flow.clearSensitive()
  expect(flow.sensitiveHint.value).toBe('还有无法自动清理的内容，请返回修改')
  flow.cancel()
  expect(await stuck).toEqual(CANCELLED)
})
