/*
 * Checks how stored and unconfirmed messages become the blocks of bubbles on screen, and how block
 * ids survive a regrouping. Small builders supply messages and temporary bubbles with defaults,
 * `group` runs the real grouping for one fixed user, and `drawn` boils the result down to ids, so
 * that one string shows order, borders and membership at once. What the ids don't tell, such as
 * side, name or time, is matched on the blocks themselves.
 */
import { expect, test } from 'vitest'
import type { BubbleCharacter, ChatBubbleBlock } from './bubble-blocks'
import { normalizeChatMessage } from './chat-message'
import { groupMessagesIntoBubbles } from './group-messages'
import { stabiliseBubbleBlockIds } from './stabilise-bubble-blocks'
import type { TempBubble } from './temp-bubble'

/**
 * `minute` has to stay below 60, since it is pasted into a fixed hour. `more` is spread last and
 * may override the defaults.
 */
const message = (id: string, sender: string, minute: number, more = {}) =>
  normalizeChatMessage({
    id,
    senderCharacterId: sender,
    createdAt: `2026-05-01T10:${String(minute).padStart(2, '0')}:00.000000Z`,
    ...more,
  })
const temp = (tempId: string, more: Partial<TempBubble> = {}): TempBubble => ({
  tempId,
  body: '在路上',
  createdAt: '2026-05-01T10:30:00.000Z',
  senderCharacterId: 'me',
  senderDisplayName: '我',
  senderAvatarUrl: null,
  status: 'pending',
  errorText: '',
  ...more,
})
/**
 * The display time is cut out of the text, so `2026-05-01T10:01:00` reads `10:01` in whatever time
 * zone the test runs.
 */
const group = (
  messages: Parameters<typeof groupMessagesIntoBubbles>[0],
  {
    temps = [] as TempBubble[],
    revoked = [] as string[],
    characters = {} as Record<string, BubbleCharacter>,
  } = {},
) =>
  groupMessagesIntoBubbles(
    messages,
    temps,
    new Set(revoked),
    new Map(Object.entries(characters)),
    'me',
    (createdAt) => createdAt?.slice(11, 16) ?? '',
  )
/** `blk:a[a b]` for a block with two bubbles. */
const drawn = (blocks: ChatBubbleBlock[]) =>
  blocks.map(({ id, messages }) => `${id}[${messages.map((bubble) => bubble.id).join(' ')}]`)

test('a run goes on while each message follows the last within five minutes', () => {
  // The gaps are 4, 4 and 6 minutes. `m8` still joins although it is 8 minutes after `m0`, because
  // the distance to the previous message is what counts.
  const run = [0, 4, 8, 14].map((minute) => message(`m${minute}`, 'ann', minute))
  expect(drawn(group(run))).toEqual(['blk:m0[m0 m4 m8]', 'blk:m14[m14]'])
})

test('another sender, a pat or a recall parts a run; requests to the server leave no trace', () => {
  // `ask` is gone before runs are formed, so `a` and `b` still join. `pat` closes the run, so `c`
  // opens a new one despite the same sender and minute. `e` names no sender and counts as the
  // user's, whatever its own side says.
  const blocks = group([
    message('a', 'ann', 1),
    message('ask', 'me', 1, { messageKind: 'reply_trigger' }),
    message('b', 'ann', 1),
    message('pat', 'ann', 2, { messageKind: 'pat_dm' }),
    message('c', 'ann', 2),
    message('d', 'me', 2),
    message('e', '', 2, { side: 'npc' }),
  ])
  expect(drawn(blocks)).toEqual(['blk:a[a b]', 'sys:pat[pat]', 'blk:c[c]', 'blk:d[d e]'])
  expect(blocks.map(({ side }) => side)).toEqual(['npc', 'system', 'npc', 'user'])
})

test('each call shows once, where it began, as it ended', () => {
  const tip = (id: string, minute: number, tipPhase: string, voiceCallId: string) =>
    message(id, 'ann', minute, {
      side: 'system',
      messageKind: 'system',
      senderDisplayName: null,
      metadata: {
        kind: 'wechat.voice_call_tip',
        tipPhase,
        voiceCallId,
        initiatorIsUser: 'f',
        initiatorCharacterId: 'ann',
      },
    })
  const blocks = group([
    message('a', 'ann', 0, { senderDisplayName: '安', senderAvatarUrl: '/ann.png' }),
    tip('ringing', 1, 'ringing', 'one'),
    tip('second', 2, 'ringing', 'two'),
    tip('ended', 3, 'ended', 'one'),
  ])
  // Call `one` keeps the place of its ringing tip, ahead of `two`, but the bubble in it is the
  // later `ended` tip.
  expect(drawn(blocks)).toEqual(['blk:a[a]', 'vct:one[ended]', 'vct:two[second]'])
  // The tips carry no display name; the name and picture come from the ordinary message `a` of the
  // same sender.
  expect(blocks[1]).toMatchObject({ side: 'npc', displayName: '安', avatarUrl: '/ann.png' })
  expect(blocks[1]?.messages[0]).toMatchObject({ displayTime: '10:01', senderCharacterId: 'ann' })
})

test('an unconfirmed message stands alone until its stored copy arrives', () => {
  const stored = message('m', 'me', 30, { clientMessageId: 't1' })
  const failed = temp('t2', { status: 'failed', errorText: '没送到', sendErrorCode: 'wechat_dm_blocked' })
  const pat = temp('t3', { side: 'system', status: 'failed' })
  // `t1` equals the stored message's `clientMessageId` and disappears. `t2` has the sender and
  // minute of `m`, yet gets a block of its own.
  const blocks = group([stored], { temps: [temp('t1'), failed, pat] })
  expect(drawn(blocks)).toEqual(['blk:m[m]', 'tmp:t2[temp:t2]', 'tmp:t3[temp:t3]'])
  expect(blocks[1]?.messages[0]).toMatchObject({ isTempFailed: true, sendErrorCode: 'wechat_dm_blocked' })
  expect(blocks[2]).toMatchObject({ side: 'system', displayName: null })
  // Unlike `t2`, a pat with the status `failed` isn't marked as failed.
  expect(blocks[2]?.messages[0]).toMatchObject({ messageKind: 'pat_dm', isTempFailed: false })
})

test('a recording goes on playing from this device when its message arrives', () => {
  const temps = [temp('t', { metadata: { localVoicePreview: true, voiceUrl: 'blob:1' } })]
  const stored = (metadata: object) => [message('m', 'me', 1, { clientMessageId: 't', metadata })]
  const [playing] = group(stored({ displayDuration: 3 }), { temps })
  // The stored copy has no `voiceUrl` yet, so block and bubble keep their temporary ids and the
  // metadata of both copies is joined: the duration from the stored one, the sound from the
  // device.
  expect(playing).toMatchObject({ id: 'tmp:t' })
  expect(playing?.messages[0]).toMatchObject({
    id: 'temp:t',
    metadata: { displayDuration: 3, voiceUrl: 'blob:1' },
  })
  // With a `voiceUrl` of its own the stored copy takes over, under its own ids.
  expect(drawn(group(stored({ voiceUrl: '/v.m4a' }), { temps }))).toEqual(['blk:m[m]'])
})

test('the room knows names best, a message its picture, and the user is shown as set', () => {
  const sent = { senderDisplayName: 'old', senderAvatarUrl: '/old.png' }
  const [ann, me] = group([message('a', 'ann', 1, sent), message('b', 'me', 1, sent)], {
    characters: {
      ann: { displayName: ' Ann ', avatarUrl: '/ann.png' },
      me: { displayName: '', avatarUrl: null },
    },
  })
  // The room's name is trimmed and beats the message's `old`, while the message's picture beats
  // the room's.
  expect(ann).toMatchObject({ displayName: 'Ann', avatarUrl: '/old.png' })
  // For the user even an empty name and a missing picture win over what the message says.
  expect(me).toMatchObject({ displayName: '', avatarUrl: null })
})

test('a recall under way shows at once', () => {
  expect(group([message('a', 'me', 1)], { revoked: ['a'] })[0]?.messages[0]?.isRevoked).toBe(true)
})

test('a run keeps its id when older messages join it, and gives it to one run only', () => {
  const [a, b, c] = [message('a', 'ann', 1), message('b', 'ann', 2), message('c', 'ann', 3)]
  const shown = group([b, c])
  // Grouping alone would call the run `blk:a`, after its new first message; comparing with the
  // blocks shown before brings `blk:b` back.
  const grown = stabiliseBubbleBlockIds(shown, group([a, b, c]))
  expect(drawn(grown)).toEqual(['blk:b[a b c]'])
  const parted = group([a, b, message('x', 'me', 2), c])
  // Both halves hold messages of the former `blk:b`. The first one takes the id and `c` keeps its
  // fresh one, so that no id occurs twice.
  expect(drawn(stabiliseBubbleBlockIds(grown, parted))).toEqual(['blk:b[a b]', 'blk:x[x]', 'blk:c[c]'])
})
