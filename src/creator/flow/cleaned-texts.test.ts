/*
 * Checks that a blocked word disappears from the name, the setting blocks and the summary, while
 * the two settings stay separate.
 */
import { expect, it, vi } from 'vitest'
import { takeOutBlockedWords } from './cleaned-texts'
import type { CreateFlowState } from './create-flow-state'

// Vitest hoists this above the imports, so the guard sees just this one term.
vi.mock('@/core/guard/sensitive-terms', () => ({ BLOCK_TERMS: ['坏词儿'], CRISIS_TERMS: [] }))

it('takes words out and leaves every setting a setting of its own', () => {
  const block = (definitionKey: string, content: string, order: number) => ({
    id: definitionKey,
    definitionKey,
    title: '',
    content,
    order,
  })
  const rp = {
    template: null,
    displayName: '林坏词儿夏',
    profile: {
      role_summary: '【经历和故事】\n在海边坏词儿长大\n\n【外貌描述】\n短发',
      writer_detailed_setting_blocks: [
        block('personal_experience', '在海边坏词儿长大', 10),
        block('appearance_description', '短发', 20),
      ],
    },
  } as unknown as CreateFlowState
  expect(takeOutBlockedWords(rp)).toBe(false)
  expect(rp.displayName).toBe('林夏')
  expect(rp.profile.writer_detailed_setting_blocks).toMatchObject([
    { content: '在海边长大' },
    { content: '短发' },
  ])
  // The summary must keep both headings and the blank line between them.
  expect(rp.profile.role_summary).toBe('【经历和故事】\n在海边长大\n\n【外貌描述】\n短发')
})
