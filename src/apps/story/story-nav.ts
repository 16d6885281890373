import { inject, onBeforeUnmount, provide, shallowReactive } from 'vue'

/** What a page puts into the app's own bar; null leaves it as it is. */
interface StoryNav {
  overrideNavTitle: string | null
  overrideBack: (() => void) | null
  overrideRightIcon: string | null
  overrideRightClick: (() => void) | null
}

const KEY = 'story-nav'
const NOTHING: StoryNav = {
  overrideNavTitle: null,
  overrideBack: null,
  overrideRightIcon: null,
  overrideRightClick: null,
}

export function provideStoryNav(): Readonly<StoryNav> {
  const nav = shallowReactive({ ...NOTHING })
  provide(KEY, nav)
  return nav
}

/** Sets all of it anew; it is gone with the page. */
export function useStoryNav(): (changes: Partial<StoryNav>) => void {
  const nav = inject(KEY, shallowReactive({ ...NOTHING }))
  onBeforeUnmount(() => Object.assign(nav, NOTHING))
  return (changes) => Object.assign(nav, NOTHING, changes)
}
