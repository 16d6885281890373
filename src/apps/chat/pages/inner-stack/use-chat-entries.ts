/*
 * Gives each chat room on the inner stack an entry id and one start report, both kept under its
 * `innerKey`. A watcher on the stack reports the rooms it hasn't seen and then forgets the keys
 * that have gone. `chatEntryIdOf` is also handed out, and whoever asks first creates the id that
 * all later callers get.
 */
import { watch } from 'vue'
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import { createChatEntryId } from '@/apps/chat/diagnostics/chat-entry-watchdog'
import { clientEnvironmentSnapshot, trackJourneyEvent } from '@/platform/journey-events'
import { trimmedText } from '@/platform/read-values'
import type { WechatInnerRouteEntry } from '@/shell/navigation/route-entry'
import type { InnerStack } from './inner-frames'

/** Gives each opening of a chat an id for its reports, and reports the opening once. */
export function useChatEntries(stack: () => InnerStack) {
  const entryIds = new Map<string, string>()
  const reported = new Set<string>()

  function chatEntryIdOf({ innerKey, props }: WechatInnerRouteEntry): string {
    const id = entryIds.get(innerKey) ?? createChatEntryId(trimmedText(props?.conversationLocalId))
    entryIds.set(innerKey, id)
    return id
  }

  function reportOnce(entry: WechatInnerRouteEntry): void {
    const { innerKey, pageName, props } = entry
    // A room that stays on the stack comes by again with each change, for instance when a page
    // opens above it.
    if (reported.has(innerKey)) return
    reported.add(innerKey)
    trackJourneyEvent('chat.entry_started', {
      ...clientEnvironmentSnapshot(),
      entryId: chatEntryIdOf(entry),
      conversationLocalId: trimmedText(props?.conversationLocalId) || null,
      entrySource: props?.entrySource ?? null,
      routeKey: innerKey,
      appId: CHAT_APP_ID,
      pageName,
      stage: 'inner_stack',
    })
  }

  watch(
    stack,
    (entries) => {
      entries.filter(({ pageName }) => pageName === 'ChatRoom').forEach(reportOnce)
      const open = new Set(entries.map(({ innerKey }) => innerKey))
      // The keys are copied into an array first, so deleting doesn't disturb the loop. A key that
      // is in both collections comes up twice, and the second deletion does nothing.
      for (const key of [...entryIds.keys(), ...reported]) {
        if (open.has(key)) continue
        // A key that returned after this would count as a new opening, with a new id and a new
        // report.
        entryIds.delete(key)
        reported.delete(key)
      }
    },
    { immediate: true },
  )

  return { chatEntryIdOf }
}
