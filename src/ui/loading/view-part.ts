import { h, shallowRef, type Component } from 'vue'
import { optionalPart, type PartLoader } from './optional-part'
import PartWaiting from './PartWaiting.vue'

/** An optional part that fills a tab or a page: while it is on its way, its place says so. */
export function viewPart<T extends Component>(loader: PartLoader<T>): T {
  const retry = shallowRef<(() => void) | null>(null)
  const tryNow = () => {
    const run = retry.value
    retry.value = null
    run?.()
  }
  return optionalPart(loader, {
    loadingComponent: () => h(PartWaiting, { hasFailed: retry.value !== null, onRetry: tryNow }),
    onFailure: (next) => (retry.value = next),
  })
}
