import { shallowRef } from 'vue'
import { trimmedText } from '@/platform/read-values'
import { counterOf, isPlainObject } from './route-entry'
import type { RouteProps, WechatInnerRouteEntry } from './route-entry'

/** The chat app's open pages above its conversation list. Replaced as a whole on every change. */
export const chatPageStack = shallowRef<readonly WechatInnerRouteEntry[]>([])

let innerCounter = 0

export function newChatInnerKey(pageName: string): string {
  innerCounter += 1
  return `wechat:${pageName}:${innerCounter}`
}

export function createChatInnerEntry(pageName: string, props?: RouteProps): WechatInnerRouteEntry {
  const entry: WechatInnerRouteEntry = { innerKey: newChatInnerKey(pageName), pageName }
  if (props) entry.props = props
  return entry
}

export function snapshotChatPageStack(): WechatInnerRouteEntry[] {
  return chatPageStack.value.map((entry) =>
    entry.props ? { ...entry, props: { ...entry.props } } : { ...entry },
  )
}

export function clearChatPageStack(): void {
  chatPageStack.value = []
}

/** Takes up what a history entry has kept. Pages that it names again keep their keys, and so stay mounted. */
export function restoreChatPageStack(saved: unknown): void {
  const items = Array.isArray(saved) ? saved.filter(isPlainObject) : []
  for (const { innerKey } of items) innerCounter = Math.max(innerCounter, counterOf(innerKey))
  chatPageStack.value = items.flatMap(({ innerKey, pageName, props }) => {
    if (typeof pageName !== 'string') return []
    const entry: WechatInnerRouteEntry = {
      innerKey: typeof innerKey === 'string' && innerKey ? innerKey : newChatInnerKey(pageName),
      pageName,
    }
    if (isPlainObject(props)) entry.props = props
    return [entry]
  })
}

/** The conversation that the top page shows; empty when the top page is no chat room. */
export function activeChatConversationId(
  stack: readonly WechatInnerRouteEntry[],
  fallback: () => unknown,
): string {
  const top = stack.at(-1)
  if (top?.pageName !== 'ChatRoom') return ''
  return trimmedText(top.props?.conversationLocalId) || trimmedText(fallback())
}
