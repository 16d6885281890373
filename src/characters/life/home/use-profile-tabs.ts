import { computed, nextTick, reactive, readonly, ref, watch } from 'vue'
import { hasProfileTab, PROFILE_TABS, resolveProfileTab, type ProfileTab } from './profile-tabs'

export interface ProfileTabsOptions {
  asked: () => string
  hasBond: () => boolean
  characterId: () => string
  scrollElement: () => HTMLElement | null | undefined
  /** The page may be built anew when the user comes back to it. */
  remember: (tab: ProfileTab) => void
}

/** Each tab is made when it is first chosen, and keeps its place in the page from then on. */
export function useProfileTabs({ asked, hasBond, characterId, scrollElement, remember }: ProfileTabsOptions) {
  const current = ref<ProfileTab>(resolveProfileTab(asked(), false))
  const opened = reactive(new Set<ProfileTab>([current.value]))
  const places = new Map<ProfileTab, number>()

  const tabs = computed(() =>
    (Object.keys(PROFILE_TABS) as ProfileTab[]).filter((tab) => hasProfileTab(tab, hasBond())),
  )

  function show(tab: ProfileTab): void {
    current.value = tab
    opened.add(tab)
  }

  async function select(wanted: string): Promise<void> {
    const tab = resolveProfileTab(wanted, hasBond())
    if (tab === current.value) return
    places.set(current.value, scrollElement()?.scrollTop ?? 0)
    show(tab)
    remember(tab)
    const place = places.get(tab)
    if (place === undefined) return
    await nextTick()
    const element = scrollElement()
    if (element && current.value === tab) element.scrollTop = place
  }

  watch(asked, (tab) => void select(tab))
  watch(characterId, () => {
    places.clear()
    for (const tab of opened) if (tab !== current.value) opened.delete(tab)
  })

  return {
    tabs,
    current: readonly(current),
    isOpened: (tab: ProfileTab) => opened.has(tab),
    select,
    /** Once it is known which tabs there are. */
    settle: () => show(resolveProfileTab(asked() === 'bond' ? 'bond' : current.value, hasBond())),
  }
}
