/*
 * Checks which menu entries a message gets, from its own fields and from what the room knows. Each
 * row is compared as the labels joined by blanks, so the order of the entries counts as well as
 * their presence. The last test covers the search for the character's closing message.
 */
import { expect, test } from 'vitest'
import { normalizeChatMessage } from '../../data/rules/chat-message'
import { fakeMessage } from '../../data/fake-chat'
import { capabilitiesOfMessage, lastNpcMessageId, messageActionMenuItems } from './message-capabilities'

/**
 * The room's knowledge is keyed to ids: a row turns a state on by naming its message 'last',
 * 'recalled', 'resending', 'translated' or 'nice...'. The default id 'm' matches none of them.
 */
const around = {
  isReadOnly: false,
  myCharacterId: 'me',
  regenerableId: 'last',
  isRecalled: (id: string) => id === 'recalled',
  isResending: (id: string) => id === 'resending',
  isTranslated: (id: string) => id === 'translated',
  canCollect: (message: { id: string }) => message.id.startsWith('nice'),
}
const mine = { side: 'user', senderCharacterId: 'me' }
const photo = { messageKind: 'image', canResendNpcImage: true }
const call = { side: 'system', messageKind: 'system' }
const callTip = (tipPhase: string) => ({ ...call, metadata: { kind: 'wechat.voice_call_tip', tipPhase } })

/**
 * Rows without a `side` rely on `normalizeChatMessage` to make them the character's; otherwise
 * translation and reading anew would not be offered.
 */
function menu(message: object, more: Partial<typeof around> = {}): string {
  const capabilities = capabilitiesOfMessage(normalizeChatMessage({ id: 'm', body: '在吗', ...message }), {
    ...around,
    ...more,
  })
  return messageActionMenuItems(capabilities)
    .map(({ label }) => label)
    .join(' ')
}

// The photo that is being taken anew could be collected by its id 'nice', and `isResending` denies
// it. Its metadata alone holds collecting back.
test.each([
  ['the own text', mine, '复制 引用 编辑 撤回 删除'],
  ["another persona's text", { ...mine, senderCharacterId: 'x' }, '复制 引用 编辑 删除'],
  ['the latest reply', { id: 'last' }, '重新生成 复制 引用 编辑 删除'],
  ['a foreign text', { canRequestZhTranslation: true }, '翻译 复制 引用 编辑 删除'],
  ['a translated text', { id: 'translated', zhTranslation: '好' }, '取消翻译 复制 引用 编辑 删除'],
  ["a character's voice", { messageKind: 'voice' }, '重新朗读 复制 引用 删除'],
  ['the own sticker', { ...mine, messageKind: 'sticker' }, '撤回 删除'],
  ['a photo', photo, '重新发送照片 删除'],
  ['a photo on its way', { ...photo, id: 'resending' }, '删除'],
  [
    'the latest reply, a finished photo',
    { id: 'last', messageKind: 'image', metadata: { imageGenerateStatus: 'completed', imageUrl: '/a' } },
    '删除',
  ],
  ['a recalled text', { ...mine, id: 'recalled' }, '删除'],
  ['a voice memo', { messageKind: 'voice_memo' }, '删除'],
  ['a voice memo that can be kept', { id: 'nice', messageKind: 'voice_memo' }, '收藏 删除'],
  [
    'a photo that is being taken anew',
    { id: 'nice', messageKind: 'image', metadata: { imageResendStatus: 'processing' } },
    '删除',
  ],
  ['a call that rings', callTip('ringing'), ''],
  ['a call that is over', callTip('ended'), '删除'],
])('%s offers what fits it', (_what, message, labels) => {
  expect(menu(message)).toBe(labels)
})

// Copying and collecting change nothing in the chat, so they survive. The third message would
// offer regenerating and translating if the chat could be changed, and the memo has nothing left
// at all.
test('a chat that is only read lets one copy', () => {
  const readOnly = { isReadOnly: true }
  expect(menu(mine, readOnly)).toBe('复制')
  expect(menu({ ...mine, id: 'nice' }, readOnly)).toBe('复制 收藏')
  expect(menu({ id: 'last', canRequestZhTranslation: true }, readOnly)).toBe('复制')
  expect(menu({ messageKind: 'voice_memo' }, readOnly)).toBe('')
})

test('the latest reply is what the character said last, whatever happened since', () => {
  const reply = fakeMessage(1)
  // Both came later than the reply, but the call's tip and the pat count as events and are passed
  // over.
  const since = [fakeMessage(2, callTip('ended')), fakeMessage(3, { messageKind: 'pat_dm' })]
  expect(lastNpcMessageId([reply, ...since])).toBe('m1')
  // The user's own text does count as content, so the conversation no longer ends with the
  // character.
  expect(lastNpcMessageId([reply, fakeMessage(2, mine)])).toBeNull()
})
