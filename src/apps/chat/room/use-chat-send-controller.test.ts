/*
 * Drives the send controller of a chat room through a fake store and a fake clock, and checks what
 * the user would see: bubbles, field text, notices and panels, along with the calls that reach the
 * store. A test opens a room, writes or taps, and then awaits settled so that timers and promises
 * can finish. The assertions on shown() read pairs of a bubble's text and its status or error
 * text. fakeWechat, the toast and the crisis gate are module-wide, so a test that changes their
 * behaviour for good has to set it back.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import * as crisisGate from '@/account/data/crisis-gate'
import { setAuthSession } from '@/platform/auth-session-state'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import { globalToast } from '@/ui/toast/global-toast'
import { normalizeChatMessage } from '../data/rules/chat-message'
import { DIRECT, fakeWechat, GROUP, openTestRoom } from './sending/test-room'

vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => fakeWechat }))

const CRISIS = '我想自杀'
const sticker = {
  stickerId: 's1',
  sticker: { title: '抱抱', semanticText: '抱抱你', imageUrl: '/s1.png' },
}
/**
 * Moves the fake clock by 500 ms and lets promise callbacks run in between. With timers faked,
 * awaiting an ordinary timeout would hang, because nothing else moves the clock.
 */
const settled = () => vi.advanceTimersByTimeAsync(500)

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  // Whatever a room keeps in localStorage would otherwise turn up in the next test's room.
  localStorage.clear()
  setAuthSession({ userId: 'u', accessToken: 'key' })
  const me = { id: 'u', activeMaskCharacterId: 'c-me', activeMaskVirtualAccountId: 'me' }
  applyMeFromLoginResponse({ user: me }, 'u')
  // A new Response is built for each call because a response body can be read only once.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({}))
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => vi.useRealTimers()
})

test('a text stands in the chat at once, once and trimmed, and what is typed next stays', async () => {
  const chat = openTestRoom()
  chat.write('   ')
  expect(chat.inputText.value).toBe('   ')
  chat.write(' 在吗 ')
  // write has already sent the text, as the tests without onSend show. This is a second send of
  // the same text, and both together must give one bubble and one store call.
  chat.onSend()
  expect(chat.shown()).toEqual([['在吗', 'pending']])
  // The user types on while ' 在吗 ' is still under way. The sent part is then taken off the front
  // of the field, which leaves '想'.
  chat.inputText.value = ' 在吗 想'
  await settled()
  expect(chat.inputText.value).toBe('想')
  const { tempId } = chat.room.temps.value[0]!
  expect(fakeWechat.sendTextMessage.mock.calls).toEqual([
    [DIRECT, '在吗', chat.room.directContext.value, tempId, expect.objectContaining({ holdUntilAck: true })],
  ])
  expect(chat.armReplyCatchUp).toHaveBeenCalledExactlyOnceWith(DIRECT)
})

test('a quoted message and the people of a group travel with the text, also with a half-written one', async () => {
  // The first room is left with only a mention in its field. The second room for the same
  // conversation must bring back the text and also whom it mentions.
  const before = openTestRoom(GROUP)
  before.insertGroupMention({ kind: 'person', characterId: 'c-ann', displayName: '安' })
  before.leave()
  const chat = openTestRoom(GROUP)
  // The quote target holds just an id and a preview, so the quoted sender 'c-ann' in the bubble's
  // metadata has to come from this message in the list.
  chat.room.messages.value = [
    normalizeChatMessage({ id: 'm1', conversationLocalId: GROUP, senderCharacterId: 'c-ann' }),
  ]
  chat.room.quoteTarget.value = { id: 'm1', preview: '晚上吃什么' }
  chat.write(`${chat.inputText.value}火锅`)
  await settled()
  expect(chat.room.temps.value[0]).toMatchObject({
    body: '@安 火锅',
    messageKind: 'quote',
    metadata: { quotedMessageId: 'm1', quotedSenderCharacterId: 'c-ann', mentionScope: 'people' },
  })
  expect(fakeWechat.sendQuoteMessage.mock.calls[0]?.[3]).toMatchObject({
    isGroup: true,
    mentionedCharacterIds: ['c-ann'],
  })
  expect(chat.room.quoteTarget.value).toBeNull()
})

test('what the server has taken counts as sent, also when it can not be read back', async () => {
  // The sends themselves succeed and only the reading back fails, so the bubbles must stay pending
  // and not turn into failed ones.
  fakeWechat.confirmSentMessage.mockRejectedValue(new Error('http_503'))
  const chat = openTestRoom()
  chat.write('一')
  chat.onSendSticker(sticker, null)
  await settled()
  chat.room.quoteTarget.value = { id: 'm', preview: '' }
  chat.write('二')
  chat.fakeImageCaption.value = '海'
  chat.submitFakeImage()
  await settled()
  expect(chat.shown()).toEqual([
    ['一', 'pending'],
    ['抱抱你', 'pending'],
    ['二', 'pending'],
    ['海', 'pending'],
  ])
  // One call for each of the four kinds of send: text, sticker, quote and described photo.
  expect(chat.armReplyCatchUp).toHaveBeenCalledTimes(4)
  // mockRejectedValue would stay in force, so the shared fake is set to answer null for the tests
  // that follow.
  fakeWechat.confirmSentMessage.mockResolvedValue(null)
})

test('a retry sends under the same id, however often it is tapped', async () => {
  // Only the first send is rejected; the retry meets the fake's usual answer.
  fakeWechat.sendTextMessage.mockRejectedValueOnce(new Error('signal_submit_timeout'))
  const chat = openTestRoom()
  chat.write('在吗')
  await settled()
  expect(chat.shown()).toEqual([['在吗', '还没送到']])
  const { tempId } = chat.room.temps.value[0]!
  chat.onRetry(tempId)
  // The second tap comes while the first retry is still running and must not send. Two calls
  // remain, the failed one and a single retry, both with the same id as their fourth argument.
  chat.onRetry(tempId)
  await settled()
  expect(fakeWechat.sendTextMessage.mock.calls.map((call) => call[3])).toEqual([tempId, tempId])
  expect(chat.shown()).toEqual([['在吗', 'pending']])
})

test('a retry that may not go out says why, or waits for the second thought', async () => {
  const chat = openTestRoom()
  // The bubbles are put into the list by hand as failed ones, each with another obstacle: a
  // forbidden word, a cry for help, and a sticker whose metadata has an id but no picture.
  const failed = { status: 'failed', errorText: 'x', createdAt: '', messageKind: 'text' } as const
  const nobody = { senderCharacterId: null, senderDisplayName: null, senderAvatarUrl: null }
  chat.room.temps.value = [
    { ...failed, ...nobody, tempId: 'word', body: '约炮' },
    { ...failed, ...nobody, tempId: 'cry', body: CRISIS },
    {
      ...failed,
      ...nobody,
      tempId: 'bare',
      body: '抱抱',
      messageKind: 'sticker',
      metadata: { stickerId: 's' },
    },
  ]
  // 'word' and 'bare' stay and show their reason. 'cry' leaves the list, because it now waits at
  // the crisis gate.
  for (const id of ['word', 'cry', 'bare']) chat.onRetry(id)
  await settled()
  expect(chat.shown()).toEqual([
    ['约炮', '内容包含敏感词，请修改后再发送'],
    ['抱抱', '表情发送失败'],
  ])
  expect(fakeWechat.sendTextMessage).not.toHaveBeenCalled()

  letOut()
  // Saying the same text again after the release brings back the waiting bubble under its old id
  // 'cry'. A new bubble or a second store call would mean that the text went out twice.
  chat.write(CRISIS)
  await settled()
  expect(chat.room.temps.value.at(-1)).toMatchObject({ tempId: 'cry', status: 'pending' })
  expect([fakeWechat.sendTextMessage.mock.calls.length, chat.inputText.value]).toEqual([1, ''])
})

test('a cry for help waits in the field and goes out once, to the chat in which it is said again', async () => {
  const first = openTestRoom()
  first.write(CRISIS)
  await settled()
  expect([first.shown(), first.inputText.value]).toEqual([[], CRISIS])
  // A prepared text passes the same gate, and false tells the caller that nothing was sent.
  expect(first.sendPreparedText(CRISIS)).toBe(false)
  first.leave()
  // The release happens while no room is open for the first conversation. It sends nothing by
  // itself; the text goes out when it is written again, and then to bob's chat.
  letOut()
  const second = openTestRoom('dm:me:bob')
  second.write(CRISIS)
  await settled()
  expect(second.shown()).toEqual([[CRISIS, 'pending']])
  expect(fakeWechat.sendTextMessage.mock.calls.map(([conversation]) => conversation)).toEqual(['dm:me:bob'])
})

test('a cry for help with words that may not go out is refused for those once it was let out', async () => {
  const chat = openTestRoom()
  const text = `${CRISIS}，约炮`
  chat.write(text)
  // The first write stops at the crisis gate. Once that is released, the same text gets as far as
  // the word check, which refuses it with a notice and leaves the field as it was.
  letOut()
  chat.write(text)
  expect([chat.inputText.value, chat.sensitiveInputNotice.value]).toEqual([
    text,
    '内容包含敏感词，请修改后再发送',
  ])
  // The second write must not open the crisis dialog again or leave a text waiting there.
  expect(crisisGate.useCrisisGateState()).toMatchObject({ modalOpen: false, pending: null })
})

test('the description of a photo waits in its chat until it is sent or given up', async () => {
  const chat = openTestRoom()
  await chat.openFakeImageSheet()
  chat.fakeImageCaption.value = '海边的猫'
  chat.leave()
  const again = openTestRoom()
  await again.openFakeImageSheet()
  expect(again.fakeImageCaption.value).toBe('海边的猫')
  // Leaving the room kept the description, but closing the sheet gives it up, so the next room
  // starts with an empty one.
  again.closeFakeImageSheet()
  expect(openTestRoom().fakeImageCaption.value).toBe('')
})

test('a prepared text leaves alone what the user writes', async () => {
  const chat = openTestRoom()
  chat.inputText.value = '我在想'
  expect(chat.sendPreparedText('发个朋友圈')).toBe(true)
  // The same text in the same moment is turned down, so a double tap gives one bubble.
  expect(chat.sendPreparedText('发个朋友圈')).toBe(false)
  await settled()
  expect([chat.inputText.value, chat.shown()]).toEqual(['我在想', [['发个朋友圈', 'pending']]])
})

test('one line tells of the own block, each refusal of the other side stands for itself', async () => {
  // Replaces the whole block list with one entry. The direction decides the kind of failure: 'me'
  // blocking 'ann' gives 'unblock', 'ann' blocking 'me' gives 'rejected'.
  const blocks = (blockerVirtualAccountId: string, blockedVirtualAccountId: string) =>
    fakeWechat.blockListForVirtualAccount.mockResolvedValue([
      { blockerVirtualAccountId, blockedVirtualAccountId },
    ])
  const refused = async (text: string) => {
    fakeWechat.sendTextMessage.mockRejectedValueOnce(new Error('wechat_dm_blocked'))
    chat.write(text)
    await settled()
  }
  const kinds = () => chat.room.temps.value.map(({ body, dmBlockFailureKind }) => [body, dmBlockFailureKind])
  const chat = openTestRoom()
  blocks('me', 'ann')
  await refused('一')
  // A text refused because of the own block returns to the field. The next refusal takes the place
  // of the first bubble, so one 'unblock' line is left.
  expect(chat.inputText.value).toBe('一')
  await refused('二')
  expect(kinds()).toEqual([['二', 'unblock']])
  // Dropping the bubbles leaves the text that was given back in the field.
  chat.dropDmBlockedTemps()
  expect([chat.shown(), chat.inputText.value]).toEqual([[], '二'])
  blocks('ann', 'me')
  await refused('三')
  await refused('四')
  expect(kinds()).toEqual([
    ['三', 'rejected'],
    ['四', 'rejected'],
  ])
  // A retry that has just been tapped must not keep its bubble in the list after the drop.
  chat.onRetry(chat.room.temps.value[0]!.tempId)
  chat.dropDmBlockedTemps()
  expect(chat.shown()).toEqual([])
})

test('a pat is a line until it is stored; one that fails is only told', async () => {
  const chat = openTestRoom()
  const pat = (senderCharacterId: string) => {
    chat.onAvatarDblClick(new MouseEvent('dblclick'), 'b', senderCharacterId, 'npc')
    // The clock moves synchronously, so no promise callback runs before the caller looks at the
    // list. That is how the line of a pat can be seen while it is still pending.
    vi.advanceTimersByTime(700)
  }
  // 'c-me' is the user's own active character, and a pat on oneself does nothing.
  pat('c-me')
  expect(chat.shown()).toEqual([])
  pat('stranger')
  // No name is known for this id, so its first six letters are shown.
  expect(chat.shown()).toEqual([['你拍了拍strang', 'pending']])
  await settled()
  fakeWechat.sendPat.mockRejectedValueOnce(new Error('wechat_peer_not_friend'))
  pat('c-ann')
  await vi.advanceTimersByTimeAsync(10)
  expect([chat.shown(), globalToast.message]).toEqual([[], '无法发送：对方不是你的聊天好友'])
})

test('panels open one after the other, and the newest wish wins', async () => {
  const chat = openTestRoom()
  const open = () => [chat.plusPanelOpen.value, chat.stickerPanelOpen.value]
  let closed = () => undefined as void
  // Each wait stores its own resolver in closed, so the test decides when the old panel has
  // finished closing.
  chat.waitAccessoryClosed.mockImplementation(
    () => new Promise((resolve) => (closed = () => resolve(undefined))),
  )
  chat.onPlusClick()
  await settled()
  chat.onStickerClick()
  await settled()
  // The plus panel is already closed and the sticker panel still waits for the clip, so neither is
  // open.
  expect(open()).toEqual([false, false])
  closed()
  await settled()
  expect(open()).toEqual([false, true])

  chat.onPlusClick()
  await settled()
  // The wish for the plus panel is withdrawn while it waits. When the clip closes afterwards,
  // nothing may open.
  chat.closeComposerAccessory()
  closed()
  await settled()
  expect(open()).toEqual([false, false])
  // Here no panel has to close first, and the withdrawal comes in the same tick as the click.
  chat.onPlusClick()
  chat.closeComposerAccessory()
  await settled()
  expect(open()).toEqual([false, false])
})

test('another chat begins with an empty composer', async () => {
  const chat = openTestRoom()
  chat.write('在吗')
  // The chat changes while the text is still under way, so neither its bubble nor the sending flag
  // may carry over.
  chat.room.conversationId.value = 'dm:me:bob'
  await settled()
  expect([chat.inputText.value, chat.shown(), chat.isSendingText.value]).toEqual(['', [], false])
})

/**
 * Takes the crisis gate through its steps in order: the dialog is closed, the contact page counts
 * as visited, and then the gate is released. After that the same text can pass once it is written
 * again.
 */
function letOut(): void {
  crisisGate.closeCrisisModal()
  crisisGate.markCrisisContactPageVisited()
  crisisGate.releaseCrisisGate()
}
