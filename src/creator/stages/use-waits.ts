import { onScopeDispose } from 'vue'

/** Pauses that end early when they are released, and with the component at the latest. */
export function useWaits() {
  const pending = new Set<() => void>()

  const wait = (ms: number): Promise<void> =>
    new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer)
        pending.delete(end)
        resolve()
      }
      const timer = setTimeout(end, ms)
      pending.add(end)
    })
  const release = (): void => [...pending].forEach((end) => end())

  onScopeDispose(release)
  return { wait, release }
}
