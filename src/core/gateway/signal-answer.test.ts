/*
 * Feeds ack frames to `buildAckFromMessage` and compares the whole result, so that a field which
 * should have been dropped fails the case when it appears.
 */
import { expect, test } from 'vitest'
import { buildAckFromMessage } from './signal-answer'

/**
 * The capitals in the fourth group show that ids are matched in either case.
 */
const uuid = (digit: number) => `${String(digit).repeat(8)}-aaaa-4aaa-8AAA-aaaaaaaaaaaa`

// The rows sit at the edges of the rules: four valid order ids lose the whole field, while one bad
// id among three is merely left out. The translation is one character over its limit, and a null
// version must not pass as 0.
test.each([
  [
    { factId: ' f ', messageId: ' m ', roundId: ' ', unknown: 1 },
    { factId: ' f ', messageId: 'm' },
  ],
  [
    { deduped: 'true', cached: true, replyPending: false },
    { cached: true, replyPending: false },
  ],
  [
    { roundIndex: 1.5, messageRound: -1, prepaidThroughMinute: -1, togetherAudioNMinutes: 0 },
    { messageRound: -1 },
  ],
  [{ orderIds: [1, 2, 3, 4].map(uuid) }, {}],
  [{ orderIds: [uuid(1), ` ${uuid(2)} `, 'other'] }, { orderIds: [uuid(1), uuid(2)] }],
  [{ togetherAudioVolume: 1.7, togetherAudioAction: 'stop' }, { togetherAudioVolume: 1 }],
  [{ letterTranslation: 'x'.repeat(16_001), narrationUrl: 'ftp://a', systemMessage: [] }, {}],
  [{ suggestions: ['a', ' ', 3], characterIds: [] }, { suggestions: ['a'] }],
  [
    {
      characterRefreshAccepted: [
        { key: 'k', version: '3', requirementKey: 'r' },
        { key: 'k', version: null, requirementKey: 'r' },
      ],
    },
    { characterRefreshAccepted: [{ key: 'k', version: 3, requirementKey: 'r' }] },
  ],
])('%j becomes %j', (frame, ack) => {
  expect(buildAckFromMessage({ type: 'ack', id: '1', ...frame })).toEqual({ ok: true, ...ack })
})
