/*
 * Drives the drafts store through real refs and localStorage: a text typed at one place has to be
 * found there again, by the same user only. Users change through setAuthSession, so each test
 * starts with emptied storage and anna signed in. The watchers run synchronously, which lets the
 * assertions follow the assignments without waiting for a tick.
 */
import { effectScope, ref } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import { setAuthSession } from '@/platform/auth-session-state'
import { draftOf, formDraftOf, saveDraft, useDraft } from './drafts'

beforeEach(() => {
  localStorage.clear()
  setAuthSession({ userId: 'anna', accessToken: 'key' })
})

test('a half-written text waits at its place, and for the one who wrote it', () => {
  const place = ref('chat:1')
  const text = ref('')
  useDraft(text, () => place.value)
  text.value = '我在想'
  // The field takes what chat:2 holds, here nothing, and this emptying must not be saved as the
  // new text of chat:1.
  place.value = 'chat:2'
  expect([text.value, draftOf('chat:1')]).toEqual(['', '我在想'])
  text.value = '那边'

  setAuthSession({ userId: 'bob', accessToken: 'key' })
  expect(draftOf('chat:1')).toBe('')
  setAuthSession({ userId: 'anna', accessToken: 'key' })
  const again = ref('')
  useDraft(again, () => 'chat:1')
  expect(again.value).toBe('我在想')
  again.value = ''
  expect([draftOf('chat:1'), draftOf('chat:2')]).toEqual(['', '那边'])
})

test('a text that is sent after its page has closed doesn’t come back', () => {
  const text = ref('')
  const page = effectScope()
  page.run(() => useDraft(text, () => 'feedback'))
  text.value = '谢谢'
  // Ends the watcher on the place but not the one on the text, which runs in a detached scope, so
  // the clearing below still reaches the store.
  page.stop()
  text.value = ''
  expect(draftOf('feedback')).toBe('')
  setAuthSession({ userId: 'bob', accessToken: 'key' })
  // The field was set up under anna, so what it receives now must not become a draft of bob's.
  text.value = '谢谢'
  expect(draftOf('feedback')).toBe('')
})

test.each([
  ['{"name":"小满"}', { name: '小满' }],
  ['{"name', {}],
  ['[1]', {}],
])('a form kept as %s', (kept, fields) => {
  saveDraft('form', kept)
  expect(formDraftOf('form')).toEqual(fields)
})
