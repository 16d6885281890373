import { onBeforeUnmount, ref, type Ref } from 'vue'

/** The posts near the visible area, by id; only their comments are loaded. */
export function useNearPosts(scroller: Readonly<Ref<HTMLElement | null>>) {
  const nearIds = ref(new Set<string>())
  let observer: IntersectionObserver | null = null
  onBeforeUnmount(() => observer?.disconnect())

  /** After each change of the list. */
  function observe(): void {
    const root = scroller.value
    if (!root) return
    observer ??= new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) {
          if (isIntersecting) nearIds.value.add((target as HTMLElement).dataset.postId ?? '')
        }
      },
      { root, rootMargin: '600px 0px', threshold: 0.01 },
    )
    for (const post of root.querySelectorAll('[data-post-id]')) observer.observe(post)
  }
  return { nearIds, observe }
}
