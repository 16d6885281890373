/*
 * Checks the order in which a chat's visible state is turned into an error code, and the counts
 * drawn from incomplete messages.
 */
import { expect, it } from 'vitest'
import { resolveChatErrorCode } from './chat-entry-state'
import type { ChatVisibleState } from './chat-entry-state'
import { summarizeRawMessages } from './raw-message-summary'

/**
 * This base passes every earlier rule and ends at the last one, 2103; the cases change only what
 * they need.
 */
const loading: ChatVisibleState = {
  hasChatError: false,
  hasConversation: true,
  hasMask: true,
  rawMessageCount: 0,
  messageBlockCount: 0,
  loadingVisible: true,
}

// Some cases meet two rules at once to fix their order: without conversation and account the
// answer is 2101, and a missing account (2104) wins over three messages without blocks.
it.each<[string, Partial<ChatVisibleState>, number | null]>([
  ['an error on the screen', { hasChatError: true, hasConversation: false }, null],
  ['no conversation', { hasConversation: false, hasMask: false }, 2101],
  ['no account', { hasMask: false, rawMessageCount: 3 }, 2104],
  ['messages without blocks', { rawMessageCount: 12, initialLoaded: true }, 2105],
  ['an empty conversation', { initialLoaded: true }, null],
  ['endless loading', {}, 2103],
  ['blocks on the screen', { rawMessageCount: 2, messageBlockCount: 1 }, null],
])('tells what blocks a chat with %s', (_, change, code) => {
  expect(resolveChatErrorCode({ ...loading, ...change })).toBe(code)
})

it('counts what messages lack without telling what they say', () => {
  // The first image counts as having a source through its body alone; the second has a blank body
  // and an empty address, and is the one counted.
  const summary = summarizeRawMessages([
    { id: '1', messageKind: 'image', body: 'a cat on a roof', metadata: [] as never },
    { id: '2', messageKind: 'image', body: ' ', metadata: { imageUrl: '' } },
    { id: ' ', messageKind: 'voice', metadata: { audioUrl: '/a.mp3' } },
    { id: '4', messageKind: 'red_packet' },
    { id: '5', messageKind: 'text', body: ' ', createdAt: '2026-01-01' },
    {},
  ])
  expect(summary).toMatchObject({
    rawMessageKinds: { image: 2, voice: 1, red_packet: 1, text: 1, missing: 1 },
    unknownMessageKindCount: 1,
    missingMessageIdCount: 2,
    missingMessageKindCount: 1,
    emptyBodyTextCount: 1,
    imageWithoutUrlCount: 1,
    voiceWithoutUrlCount: 0,
  })
  expect(summary.rawMessageSample).toHaveLength(5)
  expect(JSON.stringify(summary)).not.toContain('cat')
})
