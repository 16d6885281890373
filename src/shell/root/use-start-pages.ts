import { computed, onScopeDispose, readonly, ref, shallowRef, watch, type Ref } from 'vue'
import { runWhenIdle } from '@/platform/when-idle'
import type { RouteEntry } from '@/shell/navigation/route-entry'

/** As long as the first page may take to fetch and draw what it shows. */
const FIRST_PAGE_MS = 1000

/**
 * The start belongs to the page that it leads to. The one below it, which nobody sees yet, and all that may
 * come up over the page are built when it stands, or as soon as the user goes somewhere.
 */
export function useStartPages(
  isPhoneShown: Readonly<Ref<boolean>>,
  routeStack: Readonly<Ref<readonly RouteEntry[]>>,
) {
  const stackAtStart = shallowRef<readonly RouteEntry[]>()
  const isStartOver = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  const endStart = () => runWhenIdle(() => (isStartOver.value = true))
  watch(
    isPhoneShown,
    (isShown) => {
      clearTimeout(timer)
      isStartOver.value = false
      if (!isShown) return
      stackAtStart.value = routeStack.value
      timer = setTimeout(endStart, FIRST_PAGE_MS)
    },
    { immediate: true, flush: 'sync' },
  )
  onScopeDispose(() => clearTimeout(timer))
  return {
    isStartOver: readonly(isStartOver),
    shownStack: computed(() => {
      const stack = routeStack.value
      return isStartOver.value || stack !== stackAtStart.value ? stack : stack.slice(-1)
    }),
  }
}
