/*
 * Mounts the composable in an empty host, because its watcher belongs to a component's setup, and
 * moves the real page stack under it. history.back is stubbed, so leaving is only counted.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { navigate } from '@/shell/navigation/page-operations'
import { CHAT_APP_ID } from '@/shell/navigation/route-entry'
import { useLeaveWhenDone } from './use-leave-when-done'

test('a page that was done below another one closes when the user comes back to it', async () => {
  const back = vi.spyOn(history, 'back').mockReturnValue()
  navigate(CHAT_APP_ID, 'CreateStickerPack')
  let page!: ReturnType<typeof useLeaveWhenDone>
  const host = mount({ setup: () => void (page = useLeaveWhenDone()), render: () => null })
  // Taken while the page is on top; after the next navigate it would remember the chat room.
  const leave = page.rememberPage()
  navigate(CHAT_APP_ID, 'ChatRoom')
  leave()
  await nextTick()
  expect(back).not.toHaveBeenCalled()
  // Taking the top entry off stands for the user's return.
  chatPageStack.value = chatPageStack.value.slice(0, -1)
  await nextTick()
  expect(back).toHaveBeenCalledOnce()
  host.unmount()
})
