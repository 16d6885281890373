/*
 * Checks the order and the timing of the notification queue on fake timers. Each test gets its own
 * queue inside an effect scope, because the queue clears its timers when its scope ends.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useNotificationQueue } from './notification-queue'

const news = (title: string, source = 'feedback', params: object = {}) => ({
  notificationId: title,
  source,
  title,
  body: '',
  imageUrl: null,
  action: { params },
})

let queue: ReturnType<typeof useNotificationQueue>
const shown = () => queue.current.value?.title ?? null

beforeEach(() => {
  vi.useFakeTimers()
  const scope = effectScope()
  queue = scope.run(useNotificationQueue)!
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => {
    scope.stop()
    vi.useRealTimers()
  }
})

test('one after the other, each for 4.5 s; of many only the last three wait', () => {
  // a is shown at once. Of the five that follow, b and c are pushed out, and d, e and f wait.
  for (const title of ['a', 'b', 'c', 'd', 'e', 'f']) queue.arrive(news(title))
  const seen = [shown()]
  for (const ms of [4499, 1, 350, 4500, 350]) {
    vi.advanceTimersByTime(ms)
    seen.push(shown())
  }
  expect(seen).toEqual(['a', 'a', null, 'd', null, 'e'])
})

test('news that come in the gap go first, and those that wait follow them', () => {
  queue.arrive(news('a'))
  queue.arrive(news('b'))
  queue.hide()
  queue.arrive(news('late'))
  // late is shown at 0 ms, within the gap. When the gap ends at 350 ms, b must stay in the queue;
  // it follows at 4500 + 350 = 4850 ms.
  vi.advanceTimersByTime(350)
  expect(shown()).toBe('late')
  vi.advanceTimersByTime(4500)
  expect(shown()).toBe('b')
})

test.each<[[string, object], [string, object], boolean]>([
  [['wechat', { conversationId: 'dm' }], ['character_moment', { conversationId: 'dm' }], true],
  [['character_moment', { characterId: 'linxia' }], ['character_moment', { characterId: 'linxia' }], true],
  [['character_moment', { characterId: 'linxia' }], ['character_moment', { characterId: 'mia' }], false],
  [['friendcircle', { characterId: 'linxia' }], ['friendcircle', { characterId: 'linxia' }], false],
  [['wechat', { conversationId: '' }], ['wechat', { conversationId: '' }], false],
])('%j, then %j: the later takes the place of the former: %s', (first, second, replaces) => {
  queue.arrive(news('first', ...first))
  vi.advanceTimersByTime(4000)
  queue.arrive(news('second', ...second))
  expect(shown()).toBe(replaces ? 'second' : 'first')
  // At 8000 ms both cases show the second: as a replacement its time started anew at 4000 and
  // lasts until 8500, as a waiting one it came up at 4850.
  vi.advanceTimersByTime(4000)
  expect(shown()).toBe('second')
})
