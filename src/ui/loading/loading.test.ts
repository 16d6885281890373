/*
 * Checks how `useLoad` and `usePages` treat answers that come late, fail or overlap. `asked` plays
 * the server: it records each request and leaves it pending until the test settles it by its index
 * in `calls`, so answers can arrive in any order. `flushPromises` then lets the result reach the
 * page before it is read.
 */
import { mount, flushPromises } from '@vue/test-utils'
import { effectScope, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import CwLoad from './CwLoad.vue'
import { useLoad, type Load } from './use-load'
import { usePages, type Page } from './use-pages'

/** Answers in the order and at the time that the test wants. */
function asked<A extends unknown[], T>() {
  const calls: { args: A; answer: (value: T) => void; fail: (error: Error) => void }[] = []
  const read = (...args: A) => new Promise<T>((answer, fail) => void calls.push({ args, answer, fail }))
  return { calls, read }
}

test('only the latest answer counts, and none after the page is gone or about somebody else', async () => {
  const { calls, read } = asked<[AbortSignal], string>()
  const who = ref('a')
  const scope = effectScope()
  const page = scope.run(() => useLoad(read, { of: () => who.value }))!

  void page.load()
  // `useLoad` has already sent `calls[0]` by itself, so this is the second request, and it
  // overtakes the first.
  calls[1]!.answer('second')
  calls[0]!.answer('first')
  await flushPromises()
  expect([page.data.value, page.isLoading.value]).toEqual(['second', false])

  void page.load()
  who.value = 'b'
  await nextTick()
  // The new subject emptied the page, aborted `calls[2]` and sent `calls[3]`.
  expect([page.data.value, page.isLoaded.value, calls[2]!.args[0].aborted]).toEqual([undefined, false, true])
  calls[2]!.answer('still of a')
  await flushPromises()
  expect(page.data.value).toBeUndefined()

  scope.stop()
  calls[3]!.answer('too late')
  await flushPromises()
  expect(page.data.value).toBeUndefined()
})

test('a failed page says so, tries again by itself with the line, and keeps what it has when a refresh fails', async () => {
  const { calls, read } = asked<[], string[]>()
  let page!: Load<string[]>
  const view = mount({
    components: { CwLoad },
    setup: () => ({ page: (page = useLoad(read)) }),
    template: `<CwLoad :from="page" empty-text="还没有好友" v-slot="{ data }">{{ data.join() }}</CwLoad>`,
  })
  expect(view.text()).toBe('加载中…')

  calls[0]!.fail(new Error('GET /v1/friends failed: 500 {"message":"出错"}'))
  await flushPromises()
  expect(view.text()).toBe('加载失败，请重试重试')

  window.dispatchEvent(new Event('online'))
  // `load` calls `read` before it first waits, so the request is there as soon as the event is
  // dispatched.
  calls[1]!.answer(['小满'])
  await flushPromises()
  expect(view.text()).toBe('小满')

  void page.load()
  calls[2]!.fail(new Error('Failed to fetch'))
  await flushPromises()
  // Sentence, button and kept list in one text: the failed refresh didn't remove `小满`.
  expect(view.text()).toBe('加载失败，请重试重试小满')

  await view.get('button').trigger('click')
  calls[3]!.answer([])
  await flushPromises()
  expect(view.text()).toBe('还没有好友')
})

test('what is known shows at once, but isn’t loaded', async () => {
  const { calls, read } = asked<[], string>()
  const page = effectScope().run(() => useLoad(read, { known: () => 'from last time' }))!
  expect([page.data.value, page.isLoaded.value]).toEqual(['from last time', false])
  calls[0]!.fail(new Error())
  await flushPromises()
  expect([page.data.value, page.isLoaded.value]).toEqual(['from last time', false])
})

test('pages follow each other without doubles, and a refresh keeps those below', async () => {
  const { calls, read } = asked<[string | null, AbortSignal], Page<number, string>>()
  const list = effectScope().run(() => usePages(read, (item) => item))!
  const answer = async (items: number[], next: string | null) => {
    calls[calls.length - 1]!.answer({ items, next })
    await flushPromises()
  }
  await answer([9, 8], 'a')
  void list.loadMore()
  void list.loadMore()
  // The second call found the first still running and asked for nothing.
  expect(calls.length).toBe(2)
  await answer([8, 7, 6], 'b')
  expect(list.data.value).toEqual([9, 8, 7, 6])

  void list.load()
  await answer([10, 8], 'x')
  // 8 is where the new page meets the old list, so 7 and 6 stay below it, and the next cursor
  // remains `b`, not `x`.
  expect([list.data.value, list.hasMore.value]).toEqual([[10, 8, 7, 6], true])

  void list.loadMore()
  expect(calls[3]!.args[0]).toBe('b')
  calls[3]!.fail(new Error('timeout'))
  await flushPromises()
  expect([list.moreErrorText.value, list.data.value?.length]).toEqual(['处理时间过长，请重试', 4])

  // So much is new that the two don't meet: what lies between would be missing.
  void list.load()
  await answer([30, 29], 'y')
  expect(list.data.value).toEqual([30, 29])
  void list.loadMore()
  // Nothing new and the same cursor as was asked for: this is taken as the end, else `loadMore`
  // could go on for ever.
  await answer([29], 'y')
  expect(list.hasMore.value).toBe(false)
})
