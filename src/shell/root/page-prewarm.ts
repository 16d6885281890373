import { runWhenIdle } from '@/platform/when-idle'

type Loader = () => Promise<unknown>

/** What an app needs next, fetched at an idle moment, once a user. */
export function createPrewarmer(loaders: Record<string, Loader>, whenIdle = runWhenIdle) {
  let userId = ''
  const started = new Set<string>()
  return {
    resetForUser(id: string | null | undefined): void {
      const next = id?.trim() ?? ''
      if (next === userId) return
      userId = next
      started.clear()
    },
    prewarm(key: string | null | undefined): void {
      const load = key ? loaders[key] : undefined
      if (!key || !load || started.has(key)) return
      const forUser = userId
      started.add(key)
      whenIdle(() => {
        if (userId !== forUser) return
        load().catch(() => {
          // Not done: the next visit tries again.
          if (userId === forUser) started.delete(key)
        })
      })
    },
  }
}
