/*
 * Lists the storytellers whose threads can be opened, as fixed data.
 */
import type { YouthSandboxStoryteller } from './sandbox-types'

/**
 * The id ties a storyteller to its stories' contactId and to the lastHeard entry. Without a
 * greeting, the thread opens with the default one.
 */
export const YOUTH_SANDBOX_STORYTELLERS: readonly YouthSandboxStoryteller[] = [
  {
    id: 'inspire',
    name: '励志小屋',
    preview: '慢一点也没关系，走着就好。',
    glyph: '励',
    tone: 'var(--cw-tone-peach)',
    greeting: '来啦，炉子刚生好。今天想听哪一则？',
  },
  {
    id: 'conduct',
    name: '处世茶馆',
    preview: '一壶热茶，几件小事。',
    glyph: '处',
    tone: 'var(--cw-tone-sage)',
    greeting: '请坐，茶还烫。想听哪一件小事？',
  },
  {
    id: 'character',
    name: '品格笔记',
    preview: '没人看见的时候，也算数。',
    glyph: '品',
    tone: 'var(--cw-tone-sky)',
    greeting: '笔记翻开了，挑一页，我念给你听。',
  },
]
