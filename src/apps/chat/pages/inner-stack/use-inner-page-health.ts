/*
 * Runs one health monitor for each inner page other than a chat room, from shortly after it joins
 * the stack until it leaves. Root elements come in through `setRoot`, while a watcher on the stack
 * drops what has gone and starts what is missing. Both maps use `innerKey`: a root may be there
 * before its monitor, but a monitor always has a root.
 */
import { onBeforeUnmount, shallowRef, watch, type ShallowRef } from 'vue'
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import { createPageHealthMonitor, type PageHealthMonitor } from '@/shell/navigation/page-health-monitor'
import type { InnerStack } from './inner-frames'

/** Watches that each page above the conversation list shows something. A chat room watches itself. */
export function useInnerPageHealth(stack: () => InnerStack) {
  const roots = new Map<string, ShallowRef<HTMLElement | null>>()
  const monitors = new Map<string, PageHealthMonitor>()
  let startTimer: ReturnType<typeof setTimeout> | undefined

  // The first caller creates the ref and later ones get the same, so an element and its monitor
  // meet whichever comes first.
  function rootOf(key: string): ShallowRef<HTMLElement | null> {
    const root = roots.get(key) ?? shallowRef(null)
    roots.set(key, root)
    return root
  }

  function drop(key: string): void {
    monitors.get(key)?.stop()
    monitors.delete(key)
    roots.delete(key)
  }

  function startMissing(): void {
    for (const { innerKey, pageName, props } of stack()) {
      if (pageName === 'ChatRoom' || monitors.has(innerKey)) continue
      const monitor = createPageHealthMonitor({
        rootRef: rootOf(innerKey),
        context: {
          pageId: `${CHAT_APP_ID}:${pageName}`,
          appId: CHAT_APP_ID,
          pageName,
          routeKey: innerKey,
          kind: 'wechat-inner',
          props,
        },
      })
      monitors.set(innerKey, monitor)
      monitor.markMounted()
    }
  }

  // The keys are joined into one text so that a new array with the same pages, or a mere change of
  // props, doesn't set this off.
  watch(
    () =>
      stack()
        .map(({ innerKey }) => innerKey)
        .join(),
    () => {
      // Quick changes in a row leave a single timer. `startMissing` reads the stack when it fires,
      // so it sees the latest pages.
      clearTimeout(startTimer)
      const open = new Set(stack().map(({ innerKey }) => innerKey))
      // Going through the roots is enough, because each monitor's key is among them.
      for (const key of [...roots.keys()].filter((each) => !open.has(each))) drop(key)
      // The new page has its element by then.
      startTimer = setTimeout(startMissing, 0)
    },
    { immediate: true },
  )

  onBeforeUnmount(() => {
    clearTimeout(startTimer)
    for (const key of roots.keys()) drop(key)
  })

  return {
    setRoot(key: string, element: unknown): void {
      // Vue passes null when an element goes away. If the key has been dropped by then, the check
      // below keeps `rootOf` from creating its entry again.
      if (element instanceof HTMLElement) rootOf(key).value = element
      else if (roots.has(key)) rootOf(key).value = null
    },
  }
}
