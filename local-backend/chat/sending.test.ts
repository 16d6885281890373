// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  handleWalletMessage,
  recallMessage,
  sendStickerMessage,
  sendTextMessage,
  sendWalletMessage,
} from '@/apps/chat/data/actions/sending'
import { TestPhone } from './test-phone'

/**
 * Replaced before each test and closed after it, so no test builds on the phone of another.
 */
let phone: TestPhone

beforeEach(async () => {
  vi.spyOn(console, 'info').mockReturnValue(undefined)
  phone = await TestPhone.signUp()
})
afterEach(() => phone.close())

/**
 * Matches the whole body, so each test uses words of its own to count copies.
 */
const stored = async (body: string) => (await phone.messages()).filter((message) => message.body === body)
/**
 * In hundredths: a transfer of 19.99 lowers it by 1999.
 */
const balance = async () =>
  (await phone.call<{ account: { balance: number } }>('GET /v1/wechat-wallet/account')).account.balance

test('a message whose answer is lost with the line arrives once', async () => {
  const page = await phone.openPage()
  // The order matters here: the signal is slowed by 80 ms, and the line is cut after 40, while its
  // answer is still outstanding.
  await phone.call('POST /local/fault', {
    path: 'rerazozivuriv.message',
    method: 'SIGNAL',
    mode: 'slow',
    ms: 80,
  })
  const sent = sendTextMessage(page, phone.chatId, '在吗', null, 'event')
  await new Promise((resolve) => setTimeout(resolve, 40))
  await phone.call('POST /local/drop')
  // The promise has to resolve in spite of the cut, under the event id that the message was first
  // sent with.
  expect(await sent).toMatchObject({ clientEventId: 'event', messageId: expect.any(String) })
  expect(await stored('在吗')).toHaveLength(1)
})

test('what was answered survives a server that dies at that moment, and a repeat changes nothing', async () => {
  const page = await phone.openPage()
  await new Promise((resolve) => setTimeout(resolve, 100))
  const ack = await sendTextMessage(page, phone.chatId, '还在吗', null, 'event')
  // Comes directly after the acknowledgement, so a message that was acknowledged before it was
  // kept would be lost here.
  await phone.crashServer()
  const reloaded = await phone.openPage()
  // Same event id from a fresh page: the server must know it again and return the first message's
  // id instead of storing another.
  const repeated = await sendTextMessage(reloaded, phone.chatId, '还在吗', null, 'event')
  expect(repeated).toMatchObject({ messageId: ack.messageId, deduped: true })
  expect(await stored('还在吗')).toHaveLength(1)
})

// Both pages use the same event id at the same time, so neither can rely on the other having
// finished.
test('two tabs that retry the same message send it once', async () => {
  const tabs = await Promise.all([phone.openPage(), phone.openPage()])
  await Promise.all(tabs.map((tab) => sendTextMessage(tab, phone.chatId, '一次就好', null, 'event')))
  expect(await stored('一次就好')).toHaveLength(1)
})

test('money is taken once, never beyond the balance, and the card comes first', async () => {
  const page = await phone.openPage()
  const give = (amount: number, id: string) =>
    sendWalletMessage(page, phone.chatId, 'transfer', amount, '午饭', null, id)
  // Before a card is opened the transfer must fail with this code.
  await expect(give(1, 'early')).rejects.toMatchObject({ code: 'wechat_wallet_card_not_opened' })
  await phone.call('POST /v1/wechat-wallet/open-card')
  // Opened twice on purpose: the balance below shows that the opening money comes once.
  await phone.call('POST /v1/wechat-wallet/open-card')
  expect(await balance()).toBe(52_100)

  const tab = await phone.openPage()
  // Two pages send the same event id. Were it taken as two transfers, 3998 would be gone instead
  // of 1999.
  await Promise.all([
    give(19.99, 'lunch'),
    sendWalletMessage(tab, phone.chatId, 'transfer', 19.99, '午饭', null, 'lunch'),
  ])
  expect(await balance()).toBe(52_100 - 1999)
  // 50,101 is left, enough for one transfer of 40,000 but not for two. The ids differ, so it is
  // the balance that stops the second.
  const results = await Promise.allSettled([give(400, 'a'), give(400, 'b')])
  // Sorted, because either of the two may win.
  expect(results.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected'])
  expect(await balance()).toBe(52_100 - 1999 - 40_000)
})

test('a gift is received once and an expired one goes back', async () => {
  const page = await phone.openPage()
  await phone.call('POST /v1/wechat-wallet/open-card')
  const gift = () => phone.call<{ messageId: string }>('POST /local/wallet/give', { amount: 8.88 })
  const receive = (messageId: string) =>
    handleWalletMessage(page, phone.chatId, 'red_packet', 'receive', messageId)

  const { messageId } = await gift()
  await receive(messageId)
  // The repeat resolves without an error but must not add another 888.
  await receive(messageId)
  expect(await balance()).toBe(52_100 + 888)
  expect((await phone.message(messageId))?.metadata).toMatchObject({
    walletAmount: 888,
    walletStatus: 'received',
  })

  const late = await gift()
  // Expired before it is received, so the attempt is refused and the balance stays where the first
  // gift left it.
  await phone.call('POST /local/wallet/expire')
  await expect(receive(late.messageId)).rejects.toMatchObject({ code: 'wechat_wallet_envelope_expired' })
  expect(await balance()).toBe(52_100 + 888)
})

test('a sticker brings its facts, and only own words can be taken back', async () => {
  const page = await phone.openPage()
  const { messageId } = await sendStickerMessage(page, phone.chatId, 'bun-hi', 'bun')
  // Found by the text that the server gave it, as the call names just the sticker and its pack.
  const [sticker] = await stored('你好呀')
  expect(sticker).toMatchObject({ id: messageId, metadata: { stickerPackTitle: '小面包', width: 240 } })
  const kinds = async () => (await phone.messages()).map(({ side, messageKind }) => `${side} ${messageKind}`)
  // The character's sticker comes by timer some time after the call has returned, hence the
  // polling.
  await expect.poll(kinds).toContain('npc sticker')
  const { messageId: theirs } = await phone.call<{ messageId: string }>('POST /local/chat/say', {
    body: '嗯',
  })
  // This message is the character's, so the user may not recall it.
  await expect(recallMessage(page, phone.chatId, theirs)).rejects.toMatchObject({
    code: 'wechat_recall_forbidden',
  })
  await recallMessage(page, phone.chatId, String(messageId))
  // A recall replaces the body, so the message is now found under the notice, with its old id.
  expect((await stored('消息已撤回'))[0]).toMatchObject({ id: messageId, isRevoked: true })
})
