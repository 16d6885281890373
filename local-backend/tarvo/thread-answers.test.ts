/*
 * Checks which line a cook or rider picks for a message, depending on the order's stage and on
 * what was said before. Each row overrides parts of one base order and matches the answer against
 * a pattern.
 */
import { expect, test } from 'vitest'
import type { Backend } from '../context'
import { AT_DOOR } from '../people/tarvo-talk'
import type { StoredOrder, ThreadLine, ThreadRole } from './records'
import { answerInThread } from './thread-answers'

/**
 * Each slice call gives fresh initial state, so rows can't affect one another.
 */
const backend = { state: { slice: (_: string, initial: () => unknown) => initial() } } as unknown as Backend
const line = (sender: ThreadLine['sender'], body: string) => ({ sender, body }) as ThreadLine

test.each<[ThreadRole, Partial<StoredOrder>, string[], string, RegExp]>([
  ['rider', { status: 'accepted' }, [], '你到哪了？', /店里/],
  ['rider', { status: 'delivering' }, [], '还要多久', /还有 7 分钟/],
  ['rider', { status: 'completed', receivedAt: null }, [], '到哪了', /楼下/],
  ['rider', { status: 'completed', receivedAt: null }, [AT_DOOR], '放门口吧', /放好啦/],
  ['rider', { status: 'delivering' }, ['叫我阿风就行'], '你叫什么名字', /^阿风/],
  ['merchant', { status: 'accepted' }, [], '少放点辣', /辣度记下了/],
  ['merchant', { status: 'delivering' }, [], '少放点辣', /交给阿风了/],
])('the %s of an order that is %o, having said %j, answers "%s"', (role, more, said, asked, answer) => {
  // Ordered one minute ago with eight to go, so the delivering rider should say 7 minutes; `more`
  // comes last to override the base.
  const order = {
    shopId: 'huaishu-noodles',
    createdAt: new Date(Date.now() - 60_000).toISOString(),
    etaMinutes: 8,
    riderName: '阿风',
    items: [{ title: '葱油拌面' }],
    threads: { [role]: said.map((body) => line(role, body)) },
    ...more,
  } as StoredOrder
  expect(answerInThread(backend, order, role, asked)).toMatch(answer)
})
