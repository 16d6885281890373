import { onScopeDispose, shallowRef, watch, type Ref } from 'vue'

/** Without a scroll for so long, the pages have come to rest. */
const REST_MS = 140

/** New pages come in only while nobody moves the album: it would leap from under the finger. */
export function useRestingPages<Page>(fresh: Readonly<Ref<readonly Page[]>>) {
  const pages = shallowRef(fresh.value)
  let isHeld = false
  let restsAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function apply(): void {
    clearTimeout(timer)
    const left = restsAt - Date.now()
    if (isHeld) return
    if (left > 0) timer = setTimeout(apply, left)
    else pages.value = fresh.value
  }
  function glide(): void {
    restsAt = Date.now() + REST_MS
  }
  watch(fresh, apply)
  onScopeDispose(() => clearTimeout(timer))

  return {
    pages,
    /** For whoever is about to turn to what has just come. */
    apply,
    hold(): void {
      isHeld = true
    },
    letGo({ touches }: TouchEvent): void {
      if (touches.length) return
      isHeld = false
      glide()
      apply()
    },
    glide,
    /** Of the track; only what a finger or a wheel has set going goes on. */
    onScroll(): void {
      if (isHeld || Date.now() < restsAt) glide()
    },
  }
}
