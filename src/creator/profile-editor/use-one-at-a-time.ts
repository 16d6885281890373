import { readonly, ref } from 'vue'

/** Whatever is asked while something runs is dropped, and answered with undefined. */
export function useOneAtATime() {
  const isRunning = ref(false)

  async function run<T>(work: () => Promise<T>): Promise<T | undefined> {
    if (isRunning.value) return undefined
    isRunning.value = true
    try {
      return await work()
    } finally {
      isRunning.value = false
    }
  }

  return { isRunning: readonly(isRunning), run }
}
