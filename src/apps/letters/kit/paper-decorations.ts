/*
 * Lists the motifs that a sheet of paper can carry, as SVG paths in one common square. An entry
 * for no motif comes first, and the stamps are added at the end with only their key, label and
 * path.
 */
import { LETTER_STAMPS } from '@/ui/letters/letter-stamps'

export interface PaperDecoration {
  key: string
  label: string
  /** One line in a square of 48; nothing for none. */
  path: string
}

/**
 * A lookup by key takes the first match, so a stamp that shared a key with an entry above it would
 * not be found.
 */
export const LETTER_PAPER_DECORATIONS: readonly PaperDecoration[] = [
  { key: 'none', label: '无', path: '' },
  {
    key: 'feather',
    label: '羽毛',
    path: 'M7 42C15 32 22 25 32 17M12 35C10 22 20 8 41 6c1 19-11 30-26 29M20 26l1-9M27 20l9 0M17 30l11 0',
  },
  {
    key: 'leaf',
    label: '枝叶',
    path: 'M24 44C23 31 24 18 27 5M25 18c-9 0-13-4-14-11 8 0 13 4 14 11M24 29c8 0 13-5 14-12-8 0-13 4-14 12M24 38c-9 1-14-3-16-10 9-1 14 3 16 10',
  },
  {
    key: 'moon',
    label: '弯月',
    path: 'M29 6a18 18 0 1 0 13 26A16 16 0 0 1 29 6M38 10v8M34 14h8',
  },
  {
    key: 'stars',
    label: '星芒',
    path: 'M20 8c1 11 4 14 14 16-10 2-13 5-14 16-1-11-4-14-14-16 10-2 13-5 14-16M37 7c0 5 2 7 6 8-4 1-6 3-6 8 0-5-2-7-6-8 4-1 6-3 6-8M38 35v8M34 39h8',
  },
  {
    key: 'flower',
    label: '花朵',
    path: 'M24 19a8 8 0 1 1 5 3 8 8 0 1 1-2 7 8 8 0 1 1-7 0 8 8 0 1 1-1-7 8 8 0 1 1 5-3M20 24a4 4 0 1 0 8 0 4 4 0 1 0-8 0',
  },
  ...LETTER_STAMPS.map(({ key, label, path }) => ({ key, label, path })),
]
