/*
 * Runs `useEventMemory` against a faked `fetch` and follows its switches through the first read, a
 * save that the server answers differently, and a save that it refuses.
 */
import { effectScope, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { setAuthSession } from '@/platform/auth-session-state'
import { useEventMemory } from './use-event-memory'

vi.mock('@/shell/navigation/use-is-top-page', () => ({ useIsTopPage: () => ref(true) }))
vi.mock('@/ui/toast/global-toast')

test('the server has the last word on every source, and a refusal puts the switch back', async () => {
  setAuthSession({ userId: 'u', accessToken: 'key' })
  const answer = (dm: boolean, group: boolean) =>
    Response.json({
      enabled: true,
      sources: [
        { sourceKey: 'dm', displayName: '单聊', enabled: dm },
        { sourceKey: 'group', displayName: '群聊', enabled: group },
      ],
    })
  const server = vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(answer(true, true))
  const page = effectScope().run(useEventMemory)!
  const states = () => page.settings.value?.sources.map(({ enabled }) => enabled)
  await vi.waitFor(() => expect(states()).toEqual([true, true]))

  // Only 'dm' is switched off, but the answer has both sources off, and the page must take over
  // the whole answer.
  server.mockResolvedValueOnce(answer(false, false))
  await page.setSourceEnabled('dm', false)
  expect(states()).toEqual([false, false])

  server.mockResolvedValueOnce(new Response('', { status: 503, statusText: 'Unavailable' }))
  // Not awaited, so that the next line sees the switch already on while the refusal is still to
  // come.
  const saving = page.setSourceEnabled('dm', true)
  expect(states()).toEqual([true, false])
  await page.setEnabled(false)
  await saving
  // Three calls are the read and the two saves: `setEnabled` during a running save sends nothing.
  // The refused switch is back at false.
  expect([states(), server.mock.calls.length]).toEqual([[false, false], 3])
  expect(showCwGlobalToast).toHaveBeenLastCalledWith('操作失败，请重试')
})
