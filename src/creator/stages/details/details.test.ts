/*
 * Tests how the blocks, the profile and the cards stay in step, and how completion results are
 * merged and applied. Most tests mount a tiny app around the real flow values and
 * useDetailedBlocks, then edit on one side and read on the other; the merge is tested on plain
 * data. Changes that come from the profile need a nextTick before the blocks show them, while
 * edits through patchBlock are read at once.
 */
import { createApp, defineComponent, h, nextTick, reactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { createFlowValues } from '../../flow/flow-values'
import { createFlowViews } from '../../flow/flow-views'
import type { CreateFlowState } from '../../flow/create-flow-state'
import type { DetailedSettingBlock } from '../../data/detailed-blocks'
import { resolveDetailedSettingCatalog } from '../../data/detailed-setting-catalog'
import { applyCompletionResult } from './completion/apply-completion'
import { buildCompletionSnapshot } from './completion/completion-snapshot'
import { detailCards } from './detail-cards'
import { mergeCompletionBlocks } from './merge-completion-blocks'
import { useDetailedBlocks, type DetailedBlocks } from './use-detailed-blocks'

/**
 * Hoisted because the mock's factory runs before the constants of this module are set.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))

const field = (key: string, inputType = 'textarea') => ({
  key,
  label: key,
  inputType,
  required: false,
  options: [],
  placeholder: null,
  helpText: null,
  ui: { writerStage: 1 },
})

/**
 * The blocks need a component's setup to live in, so a tiny app is mounted; setup runs during
 * mount, and detailed is set when this returns. The caller has to unmount.
 */
function open(profile: object) {
  const values = createFlowValues()
  const views = createFlowViews(values)
  values.template.value = {
    key: 't',
    fields: ['role_summary', 'catchphrase', 'speaking_style'].map((key) => field(key)),
  } as never
  values.profile.value = { ...profile }
  // reactive unwraps the refs, so rp.profile reads and follows values.profile.value.
  const rp = reactive({ ...values, ...views, loading: false }) as unknown as CreateFlowState
  let detailed!: DetailedBlocks
  const app = createApp(
    defineComponent(() => {
      detailed = useDetailedBlocks(rp, { strictTemplateConfig: false, isBlockOpen: () => false })
      return () => h('i')
    }),
  )
  app.mount(document.createElement('div'))
  return { rp, detailed, app }
}
const contentOf = ({ blocks }: DetailedBlocks, key: string) =>
  blocks.value.find(({ definitionKey }) => definitionKey === key)?.content
const experience = 'writer-fixed-block:personal_experience'

beforeEach(() => toast.mockClear())

it('shows a plain long text as one block and writes it anew with the first edit only', () => {
  const { rp, detailed, app } = open({ role_summary: '在海边长大' })
  expect(rp.profile.role_summary).toBe('在海边长大')
  // The three blocks are experience, appearance and speaking style. The untitled text lands in the
  // first, and the profile keeps it as it was until an edit writes it with its heading.
  expect(detailed.blocks.value.map(({ content }) => content)).toEqual(['在海边长大', '', ''])
  detailed.patchBlock(experience, { content: '在山里长大' })
  expect(rp.profile.role_summary).toBe('【经历和故事】\n在山里长大')
  app.unmount()
})

it('refuses what makes a full text longer, and takes what makes it shorter', () => {
  // The text starts above the 10,000 characters allowed, so the direction of an edit decides:
  // 10,051 is one more than 10,050 and is refused, while 9980 is less and is taken.
  const { detailed, app } = open({ role_summary: '长'.repeat(10_050) })
  expect(detailed.patchBlock(experience, { content: '长'.repeat(10_051) })).toBe(false)
  expect(toast).toHaveBeenLastCalledWith('设定已满')
  expect(detailed.patchBlock(experience, { content: '长'.repeat(9980) })).toBe(true)
  // Another block is refused with a different message, although its five characters bring the bare
  // contents to just 9985.
  expect(detailed.patchBlock('writer-fixed-block:appearance_description', { content: '高个子的人' })).toBe(
    false,
  )
  expect(toast).toHaveBeenLastCalledWith('详细设定已满')
  app.unmount()
})

it('takes blocks that change elsewhere', async () => {
  const { rp, detailed, app } = open({ role_summary: '旧' })
  rp.setField('writer_detailed_setting_blocks', [{ definitionKey: 'work', content: '开店' }])
  await nextTick()
  expect(contentOf(detailed, 'work')).toBe('开店')
  // With an empty list of blocks the long text is read again, so '新' comes back as the experience
  // block.
  rp.patchProfile({ writer_detailed_setting_blocks: [], role_summary: '新' })
  await nextTick()
  expect(contentOf(detailed, 'personal_experience')).toBe('新')
  app.unmount()
})

it('lists the field in place of an empty block for how somebody speaks', () => {
  const { rp, detailed, app } = open({ catchphrase: '慢慢来' })
  // Cuts an id down to its last part, so block:writer-fixed-block:personal_experience reads
  // personal_experience. A speaking block and a speaking field look alike that way, which is why
  // the kind is checked separately.
  const ids = () => detailCards(rp, detailed.blocks.value, false).map(({ id }) => id.split(':').at(-1))
  expect(ids()).toEqual(['personal_experience', 'appearance_description', 'speaking_style', 'catchphrase'])
  expect(detailCards(rp, detailed.blocks.value, false)[2]?.kind).toBe('field')
  // Once the block has text it takes the place back from the field, and the emptied catchphrase
  // loses its card.
  detailed.patchBlock('writer-fixed-block:speaking_style', { content: '慢' })
  rp.setField('catchphrase', '')
  expect(ids()).toEqual(['personal_experience', 'appearance_description', 'speaking_style'])
  expect(detailCards(rp, detailed.blocks.value, false)[2]?.kind).toBe('block')
  app.unmount()
})

it('matches what was written by key, by title and by the user’s own titles', () => {
  const catalog = resolveDetailedSettingCatalog(null)
  const own = { id: 'own', definitionKey: 'custom', title: '小癖好', content: '旧', order: 5 }
  const work = { id: 'w', definitionKey: 'work', title: '工作', content: '旧', order: 6 }
  const blocks: DetailedSettingBlock[] = [own, work]
  // '一' finds the work block by its key and '三' the user's own block by its title. '二' is missing
  // from the expected result, as work keeps '一', which came first. The unknown title of 30
  // characters becomes an addition cut to 20, the catchphrase goes to the fields, and the blank
  // content is dropped.
  const items = [
    { key: 'work', content: '一' },
    { key: 'x', title: '她的工作', content: '二' },
    { key: 'custom', title: '小癖好', content: '三' },
    { key: 'y', title: '题'.repeat(30), content: '四' },
    { key: 'catchphrase', content: '五' },
    { key: 'z', content: ' ' },
  ]
  expect(mergeCompletionBlocks(blocks, items, catalog, false, '她')).toEqual({
    blocks: [
      { ...own, content: '三' },
      { ...work, content: '一' },
    ],
    additions: [{ title: '题'.repeat(20), content: '四' }],
    fields: [{ key: 'catchphrase', content: '五' }],
    changed: true,
  })
  // A reroll empties the blocks that got no answer: the user's own one keeps its place but loses
  // '旧'.
  const rerolled = mergeCompletionBlocks(blocks, items.slice(0, 1), catalog, true)
  expect(rerolled.blocks.map(({ content }) => content)).toEqual(['', '一'])
})

it('tells what is written and takes over the rest', () => {
  const { rp, detailed, app } = open({ role_summary: '旧', catchphrase: '嗯' })
  const snapshot = buildCompletionSnapshot(rp, detailed, false)
  // The appearance and speaking blocks exist but are empty, so they aren't told as filled.
  expect(snapshot.filled.map(({ key }) => key)).toEqual(['personal_experience', 'catchphrase'])
  // Twelve catalog entries that aren't custom, and the catchphrase because the template has a
  // field for it.
  expect(snapshot.blanks).toHaveLength(13)
  // The catchphrase is a field and not a block, so one filled block is counted.
  expect(snapshot.limits).toMatchObject({ pageUsed: 2, filledBlockCount: 1, summaryMax: 10_000 })

  expect(applyCompletionResult(rp, detailed, [{ key: 'secret', content: '怕黑' }], false)).toBe('applied')
  expect([contentOf(detailed, 'secret'), contentOf(detailed, 'personal_experience')]).toEqual(['怕黑', '旧'])
  // The same answer applied twice changes nothing the second time, and the outcome says so.
  expect(applyCompletionResult(rp, detailed, [{ key: 'secret', content: '怕黑' }], false)).toBe('unchanged')
  expect(applyCompletionResult(rp, detailed, [{ key: 'work', content: '开店' }], true)).toBe('applied')
  // The reroll brought nothing but work, so the catchphrase and the other blocks are emptied and
  // the long text holds that one heading.
  expect(rp.profile).toMatchObject({ catchphrase: '', role_summary: '【工作】\n开店' })
  // Stands in for text written after the request: what isNewer accepts survives even a reroll, so
  // '教书' doesn't replace '开店'.
  const isNewer = (_key: string, text: string) => text.includes('开店')
  const written = [{ key: 'work', content: '教书' }]
  expect(applyCompletionResult(rp, detailed, written, true, isNewer)).toBe('unchanged')
  expect(contentOf(detailed, 'work')).toBe('开店')
  // A text of 2501 characters is too long for this block, and the answer is rejected instead of
  // being cut short.
  const tooLong = [{ key: 'work', content: '长'.repeat(2501) }]
  expect(applyCompletionResult(rp, detailed, tooLong, true)).toBe('rejected')
  app.unmount()
})
