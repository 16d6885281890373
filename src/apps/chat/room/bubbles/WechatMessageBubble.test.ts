/*
 * Mounts the message bubble and checks what a reader sees and which events come out, for many
 * kinds of message and for pictures that fail. A helper fills in a plain message, and the tests
 * override what they need. The user record and the app version are mocked; the version sits in one
 * shared object, so a test that changes it must set it back for those after it.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import type { ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import { loadBubbleCard } from './use-bubble-card'
import WechatMessageBubble from './WechatMessageBubble.vue'

vi.mock('@/core/root/session-lifecycle', () => ({ useMe: () => ({ user: { value: null } }) }))
/**
 * Vitest moves vi.mock above the imports, so the object that its factory uses must be made by
 * vi.hoisted to exist by then.
 */
const version = vi.hoisted(() => ({ value: null as boolean | null }))
vi.mock('@/platform/native-app-info', () => ({ nativeAppVersionMeetsMinimum: version }))

beforeAll(loadBubbleCard)

/**
 * The side goes both into the message and into blockSide, so the two agree unless fields says
 * otherwise.
 */
function draw(messageKind: string, fields: Partial<ChatBubbleMessage> = {}, side: 'user' | 'npc' = 'npc') {
  const msg = { id: 'm', body: '', messageKind, metadata: null, side, senderCharacterId: 'ann', ...fields }
  return mount(WechatMessageBubble, {
    props: { msg: msg as ChatBubbleMessage, blockSide: side, requestVoiceTts: async () => '' },
  })
}
/**
 * The amount is in hundredths: 1234 reads as 12.34 in the pending transfer below.
 */
const money = (metadata: object) => ({
  metadata: { walletAmount: 1234, walletStatus: 'pending', ...metadata },
})

// The rows fix the edge cases: text with mentions keeps its asterisks, an amount of 'x' reads
// 0.00, a duration given as the string '7' counts, and a dish quantity of 2.5 reads ×2 while 1
// shows no number.
test.each([
  ['text', { body: '**好**的' }, 'npc', '好的'],
  [
    'text',
    { body: '**喂** @A B在吗', metadata: { mentions: [{ displayName: 'A' }, { displayName: 'A B' }] } },
    'npc',
    '**喂** @A B在吗',
  ],
  ['quote', { body: '是的', metadata: { quotedPreview: '真的吗' } }, 'npc', '真的吗是的'],
  ['red_packet', { isRevoked: true, ...money({}) }, 'npc', '消息已撤回'],
  ['red_packet', money({}), 'npc', '恭喜发财，大吉大利红包'],
  ['red_packet', money({ walletStatus: 'received' }), 'user', '恭喜发财，大吉大利已被接收红包'],
  ['transfer', money({}), 'user', '12.34 Orvil你发起了一笔转账转账'],
  ['transfer', money({ walletAmount: 'x', walletStatus: 'refunded' }), 'npc', '0.00 Orvil已退还转账'],
  ['sticker', { body: '抱抱' }, 'npc', '抱抱'],
  ['voice', { body: '字'.repeat(100) }, 'npc', `27"${'字'.repeat(100)}`],
  ['voice', { metadata: { displayDuration: '7' } }, 'user', '7"'],
  [
    'tarvo_progress_card',
    {
      metadata: {
        shopName: '面馆',
        dishes: [
          { title: '面', quantity: 2.5 },
          { title: '蛋', quantity: 1 },
        ],
        amountCents: 1250,
        progressLabel: '已送达',
      },
    },
    'npc',
    'Tarvo外卖面馆面×2、蛋12.5Orvil已送达',
  ],
] as const)('%s %j of %s reads %s', (kind, fields, side, text) => {
  expect(
    draw(kind, fields as Partial<ChatBubbleMessage>, side)
      .text()
      .replaceAll('\n', ''),
  ).toBe(text)
})

test('a recalled red packet has nothing of a red packet, and mentions stand out', () => {
  expect(
    draw('red_packet', { isRevoked: true, ...money({}) })
      .classes()
      .join(),
  ).not.toContain('wallet')
  const mentioned = draw('text', { body: '@所有人 早', metadata: { mentionScope: 'all' } })
  expect(mentioned.get('.wmb-mention').text()).toBe('@所有人')
})

test('an order opens only by a proper id, and an old phone app shows its text', async () => {
  const order = (orderId: string) => ({ body: '订单', metadata: { cardText: '骑手已取餐', orderId } })
  const good = 'AAAAAAAA-bbbb-4ccc-8ddd-eeeeeeeeeeee'
  // The second id differs in the digit that opens its third group, 6 for 4, and a click must then
  // send no event.
  for (const id of [good, good.replace('4ccc', '6ccc')]) {
    const card = draw('tarvo_progress_card', order(id))
    await card.get('button').trigger('click')
    expect(card.emitted('progressOpen')).toEqual(id === good ? [[{ orderId: good }]] : undefined)
  }
  version.value = false
  expect(draw('tarvo_progress_card', order(good)).text()).toBe('订单')
  // Back to null, the value under which the orders above were drawn as cards.
  version.value = null
})

test('a voice without a recording is silent on the own side only', () => {
  expect(draw('voice', {}, 'user').get('button').attributes('disabled')).toBeDefined()
  expect(draw('voice', {}, 'npc').get('button').attributes('disabled')).toBeUndefined()
})

test('a picture that does not load can be loaded again', async () => {
  const bubble = draw('image', { metadata: { imageUrl: '/a.svg', imageGenerateStatus: 'completed' } })
  await bubble.get('img').trigger('error')
  expect(bubble.text()).toBe('图片加载失败，点击重试')
  await bubble.get('button').trigger('click')
  const image = bubble.get('img')
  // A loaded picture would have these values; they are set by hand because the load event is fired
  // by the test itself.
  Object.defineProperties(image.element, {
    complete: { value: true },
    naturalWidth: { value: 750 },
    naturalHeight: { value: 1000 },
  })
  await image.trigger('load')
  expect(bubble.emitted('npcImageLoaded')).toEqual([[{ messageId: 'm' }]])
  await bubble.get('button').trigger('click')
  expect(bubble.emitted('imagePreview')).toEqual([[{ src: '/a.svg', messageId: 'm' }]])

  // The failure belongs to the old address: a message with '/b.svg' must show its picture without
  // a click.
  await image.trigger('error')
  const metadata = { imageUrl: '/b.svg', imageGenerateStatus: 'completed' }
  await bubble.setProps({ msg: { ...bubble.props('msg'), metadata } })
  expect(bubble.get('img').attributes('src')).toBe('/b.svg')
})
