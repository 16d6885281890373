import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import { resolveAppPage, type AppPage } from '@/shell/navigation/app-registry'
import type { RouteProps, WechatInnerRouteEntry } from '@/shell/navigation/route-entry'
import type { TransitionDirection } from '@/shell/navigation/route-stack'

export type InnerStack = readonly WechatInnerRouteEntry[]

export interface ChatInnerFrame {
  key: string
  kind: 'base' | 'inner'
  pageName: string
  component?: AppPage | null
  props?: RouteProps
}

/** No page of the stack has this key: theirs go on with a page name and a number. */
const BASE_FRAME: ChatInnerFrame = { key: 'wechat:base', kind: 'base', pageName: '' }
/** Comes up like a sheet of paper; all others slide. */
const LETTER_PAGE = 'RelationshipLetter'

export function innerFrames(
  stack: InnerStack,
  chatEntryIdOf: (entry: WechatInnerRouteEntry) => string,
): ChatInnerFrame[] {
  const frames = stack.map((entry): ChatInnerFrame => {
    const { innerKey, pageName, props } = entry
    return {
      key: innerKey,
      kind: 'inner',
      pageName,
      component: resolveAppPage(CHAT_APP_ID, pageName),
      props:
        pageName === 'ChatRoom'
          ? { ...props, entryHealthId: chatEntryIdOf(entry), stackEntryKey: innerKey }
          : props,
    }
  })
  return [BASE_FRAME, ...frames]
}

/** Pages that were put on the stack or taken off it move; a stack that was replaced just changes. */
export function innerTransition(before: InnerStack, now: InnerStack): TransitionDirection {
  if (now.length > before.length && startsWith(now, before)) {
    return now.at(-1)?.pageName === LETTER_PAGE ? 'sheet-forward' : 'slide-forward'
  }
  if (now.length < before.length && startsWith(before, now)) {
    return before.at(-1)?.pageName === LETTER_PAGE ? 'sheet-backward' : 'slide-backward'
  }
  return 'none'
}

function startsWith(stack: InnerStack, part: InnerStack): boolean {
  return part.every(({ innerKey }, index) => stack[index]?.innerKey === innerKey)
}
