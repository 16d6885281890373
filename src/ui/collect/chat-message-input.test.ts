/*
 * Checks how chat messages and photo jobs become notebook entries, and which of them are refused
 * with what text. The helper collect() completes a plain message, normalizes it and returns either
 * the entry or the error text, so a table row states only what differs from that message. Entries
 * are matched in part: a row names the fields that matter to it, and others may be present.
 */
import { expect, test, vi } from 'vitest'
import { normalizeChatMessage } from '@/apps/chat/data/rules/chat-message'
import { canCollectChatMessage, chatMessageCollectInput } from './chat-message-input'
import { relatedCharacterRef, splitBodyAndTranslation } from './collect-rules'
import { photoJobCollectInput } from './photo-job-input'

// Fixes this server's origin, port included, so that a photo address under it can be told from a
// foreign one.
vi.mock('@/platform/api-origin', () => ({ apiOrigin: () => 'http://api.test:5173' }))

/**
 * Ids of characters and orders have to look like UUIDs: 'friend' and '12' are turned down further
 * below.
 */
const ME = '0b5f2c1e-1111-4222-8333-444455556666'
const FRIEND = '1b5f2c1e-1111-4222-8333-444455556666'
/**
 * The user id 'u' also stands in the object keys, and decides whether a photo counts as the user's
 * own.
 */
const viewer = { userId: 'u', viewerCharacterId: ME, viewerDisplayName: '小满' }
/**
 * The space checks the decoding: '%20' in a photo's address has to come back as this key.
 */
const KEY = 'corvane/u/a b.png'

function collect(given: object) {
  // The time has six decimals to show the cut to milliseconds: .123456Z becomes .123Z.
  const message = { id: 'm', side: 'npc', body: '晚安', createdAt: '2026-03-05T12:00:00.123456Z', ...given }
  const result = chatMessageCollectInput(normalizeChatMessage(message), viewer)
  return result.ok ? result.input : result.error
}
const UNAVAILABLE = '这条消息暂时不能收藏'
/**
 * The duration is text in seconds, and '2.5' becomes 2500 ms.
 */
const voice = { messageKind: 'voice', metadata: { voiceObjectKey: KEY, displayDuration: '2.5' } }
const photo = (imageUrl: string, more: object = {}) => ({
  messageKind: 'image',
  body: '海',
  metadata: { imageUrl, ...more },
})
/**
 * The body is there in each case, so a letter with empty metadata shows that the body alone isn't
 * enough.
 */
const letter = (metadata: object) => ({ messageKind: 'handwritten_letter', body: '拆开看看', metadata })
/**
 * A translation can be asked for and hasn't come yet, which holds the message back.
 */
const pending = { canRequestZhTranslation: true, zhTranslationStatus: 'pending' }

// Wallet amounts are in hundredths and may be numbers or text: 5210 reads 52.10 and '1200' reads
// 12.00. The user's own photo keeps its body as text, while a character's generated photo gets an
// empty one.
test.each([
  ['a text', {}, { bodyText: '晚安', occurredAt: '2026-03-05T12:00:00.123Z', sourceRef: 'm' }],
  ['its shown text', { displayTextStatus: 'succeeded', displayText: '好梦' }, { bodyText: '好梦' }],
  [
    'a text with its translation',
    { body: 'hi', zhTranslation: '嗨' },
    { bodyText: 'hi', zhTranslation: '嗨' },
  ],
  [
    'an answer',
    { messageKind: 'quote', metadata: { quotedPreview: '睡了吗' } },
    { bodyText: '晚安\n引用：睡了吗' },
  ],
  ['a voice', voice, { bodyText: '晚安', media: [{ kind: 'audio', objectKey: KEY, durationMs: 2500 }] }],
  ['a voice that is only translated', { ...voice, body: '', zhTranslation: '晚安' }, { bodyText: '晚安' }],
  [
    'a voice memo',
    { ...voice, messageKind: 'voice_memo' },
    { sourceKind: 'voice_memo', title: '语音留言', sourceAppId: 'rerazozivuriv' },
  ],
  [
    'an own photo',
    photo('https://cdn.test/corvane/u/a%20b.png'),
    { bodyText: '海', media: [{ kind: 'image', objectKey: KEY }] },
  ],
  [
    'an own photo of this server',
    photo('http://api.test:5173/media/corvane/u/a.png'),
    { media: [{ kind: 'image', objectKey: 'corvane/u/a.png' }] },
  ],
  [
    "a character's photo",
    photo('https://cdn.test/images/generate/a.png?v=1', { imageGenerateStatus: 'completed' }),
    { bodyText: '', media: [{ kind: 'image', objectKey: 'images/generate/a.png' }] },
  ],
  [
    'a letter',
    letter({ recipientName: '小满', paperBody: '见字如面', senderName: '林夏' }),
    { title: '手写信', bodyText: '致 小满\n见字如面\n林夏' },
  ],
  [
    'a red packet',
    {
      messageKind: 'red_packet',
      senderCharacterId: FRIEND,
      metadata: { walletAmount: 5210, walletText: '买糖', walletStatus: 'received' },
    },
    { title: '红包', bodyText: '红包 52.10 Orvil\n买糖\n已领取' },
  ],
  [
    'an own transfer',
    {
      messageKind: 'transfer',
      senderCharacterId: ME,
      metadata: { walletAmount: '1200', walletStatus: 'pending' },
    },
    { title: '转账', bodyText: '转账 12.00 Orvil\n你发起了一笔转账', relatedCharacterName: '小满' },
  ],
])('%s becomes an entry', (_what, given, entry) => {
  expect(collect(given)).toMatchObject(entry)
})

// 'constructor' is a name that plain objects inherit, so a bare lookup would find something for
// it. '%2e%2e' decodes to '..', which would lead from the folder of 'u' into that of 'x'. The
// translation in the first row doesn't help, because its blank body belongs to a text and not to a
// voice.
test.each([
  ['one without words', { body: ' ', zhTranslation: '有' }, UNAVAILABLE],
  ['one on its way', { id: 'temp:1' }, UNAVAILABLE],
  ['one that was taken back', { isRevoked: true }, UNAVAILABLE],
  ['a sticker', { messageKind: 'sticker' }, UNAVAILABLE],
  ['a kind named like a method', { messageKind: 'constructor' }, UNAVAILABLE],
  ['one that is being translated', pending, UNAVAILABLE],
  ['one that is held back', { requiresLanguageGate: true, displayTextStatus: 'pending' }, UNAVAILABLE],
  ['an unwritten letter', letter({}), UNAVAILABLE],
  ["somebody else's photo", photo('https://cdn.test/corvane/x/a.png'), '这张图暂时不能收藏'],
  ['a photo from up the path', photo('https://cdn.test/corvane/u/%2e%2e%2fx/a.png'), '这张图暂时不能收藏'],
  [
    'a photo of another port',
    photo('https://cdn.test:81/images/generate/a.png', { imageGenerateStatus: 'completed' }),
    '这张图暂时不能收藏',
  ],
  ['one that is too long', { body: '长'.repeat(4001) }, '正文过长'],
])('%s is refused', (_what, given, error) => {
  // Refusals come back as plain text, so the exact words are compared.
  expect(collect(given)).toBe(error)
})

test('what says nothing more is left out', () => {
  // A translation that equals the body adds nothing and is dropped.
  expect(collect({ zhTranslation: '晚安' })).not.toHaveProperty('zhTranslation')
  // Somebody else's recording stays theirs.
  expect(collect({ ...voice, metadata: { voiceUrl: '/x.mp3' } })).not.toHaveProperty('media')
})

test('the longest text passes', () => {
  // 4000 characters pass and 4001 are refused above; an object means success, since a refusal
  // would be a string.
  expect(collect({ body: '长'.repeat(4000) })).toBeTypeOf('object')
})

test('an order card needs its order', () => {
  const card = (orderId: string) =>
    normalizeChatMessage({ id: 'm', side: 'npc', messageKind: 'tarvo_progress_card', metadata: { orderId } })
  // The card has no body, yet it can be collected as soon as its order id has the right form.
  expect([FRIEND, '12'].map((id) => canCollectChatMessage(card(id), viewer))).toEqual([true, false])
})

test('only real names of real characters are noted', () => {
  // '对方' (the other one) and '我' (me) are no names, and 129 characters are too many.
  const names = ['林夏', '对方', '我', 'x'.repeat(129)]
  expect(names.filter((name) => relatedCharacterRef(FRIEND, name))).toEqual(['林夏'])
  // A usable name doesn't make up for an id of the wrong form.
  expect(relatedCharacterRef('friend', '林夏')).toBeNull()
  // Without a body, the trimmed translation takes its place.
  expect(splitBodyAndTranslation(undefined, ' 译文 ')).toEqual({ bodyText: '译文' })
})

test('a picture of two is collected by its own key', () => {
  const job = { jobId: ' j ', userId: 'u', imageUrl: KEY, peerCharacterId: FRIEND, peerName: '林夏' }
  expect(photoJobCollectInput(job)).toMatchObject({
    ok: true,
    input: { sourceRef: 'j', relatedCharacterId: FRIEND },
  })
  // The key lies under 'u', so a job of user 'x' can't collect it.
  expect(photoJobCollectInput({ ...job, userId: 'x' })).toMatchObject({ ok: false })
})
