import { readonly, ref, type Ref } from 'vue'

export interface LatestRequest {
  isRunning: Readonly<Ref<boolean>>
  /** What is still on its way no longer counts. */
  cancel(): void
  /** Runs in place of whatever runs; `isCurrent` tells whether the answer still counts. */
  run(work: (isCurrent: () => boolean) => Promise<void>): Promise<void>
}

/** One kind of request, of which only the latest counts. */
export function useLatestRequest(): LatestRequest {
  const isRunning = ref(false)
  let latest = 0
  return {
    isRunning: readonly(isRunning),
    cancel() {
      latest += 1
      isRunning.value = false
    },
    async run(work) {
      const own = ++latest
      const isCurrent = () => own === latest
      isRunning.value = true
      try {
        await work(isCurrent)
      } finally {
        if (isCurrent()) isRunning.value = false
      }
    },
  }
}
