// @vitest-environment node
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createChatContext, type ChatContext } from '@/apps/chat/data/actions/context'
import {
  chooseHandwrittenLetterFork,
  editMessage,
  openHandwrittenLetter,
  submitRelationshipBondSwitch,
  submitRelationshipChangeInvite,
} from '@/apps/chat/data/actions/message-actions'
import { CHAT_APP_ID, initialChatState } from '@/apps/chat/data/chat-state'
import { createAppStore } from '@/core/app-store'
import { TestPhone } from './test-phone'

let phone: TestPhone
let chat: ChatContext

// Each test gets a newly signed-up phone with a page of its own, and a chat context whose store
// already names that phone's account. The tests can therefore call the app's own actions and read
// their effect in the store.
beforeEach(async () => {
  vi.spyOn(console, 'info').mockReturnValue(undefined)
  phone = await TestPhone.signUp()
  const { signal } = await phone.openPage()
  const state = { ...initialChatState(), conversationsVirtualAccountId: phone.account }
  chat = createChatContext(signal, createAppStore(CHAT_APP_ID, state), phone.api)
})
afterEach(() => phone.close())

const say = async (message: object) =>
  (await phone.call<{ messageId: string }>('POST /local/chat/say', message)).messageId
/**
 * Asks the phone anew on each call, which lets vi.waitFor poll it until a later change shows.
 */
const metadataOf = async (id: string | undefined) => (await phone.message(id))?.metadata

test('a letter is opened once and answered once', async () => {
  const letterReply = {
    options: [
      { key: 'yes', label: '好' },
      { key: 'no', label: '不' },
    ],
  }
  const letter = await say({ messageKind: 'handwritten_letter', metadata: { letterReply } })
  await openHandwrittenLetter(chat, phone.chatId, letter)
  const opened = (await metadataOf(letter))?.openedAt
  // The second opening has to succeed and yet leave openedAt as the first one set it.
  await openHandwrittenLetter(chat, phone.chatId, letter)
  expect((await metadataOf(letter))?.openedAt).toBe(opened)

  const choose = (key: string) => chooseHandwrittenLetterFork(chat, phone.chatId, letter, key)
  await choose('yes')
  await expect(choose('no')).rejects.toThrow('letter_reply_already_chosen')
  // Reads the page's store and not the server: the refused 'no' must not have replaced 'yes' there
  // either.
  expect(
    chat.store.getState().messages[phone.chatId]?.find(({ id }) => id === letter)?.metadata,
  ).toMatchObject({
    letterReply: { chosenOptionKey: 'yes' },
  })
})

test('words can be changed on either side, pictures cannot', async () => {
  const line = await say({ body: '晚安' })
  await editMessage(chat, phone.chatId, line, '早安')
  // Checks the store, so the test also covers the way of the edited words back to the page.
  expect(chat.store.getState().messages[phone.chatId]?.at(-1)?.body).toBe('早安')
  const picture = await say({ messageKind: 'image', body: '海' })
  // The new text is not blank, so the refusal comes from the kind: an image is neither 'text' nor
  // 'quote'.
  await expect(editMessage(chat, phone.chatId, picture, 'x')).rejects.toThrow('wechat_edit_kind_not_allowed')
})

test('a relationship changes once the character has agreed, the bond at once', async () => {
  const [friend] = (await phone.api.fetchFriendships(phone.userId, phone.account)).filter(
    ({ peerDisplayName }) => peerDisplayName === '林夏',
  )
  const npcCharacterId = friend?.peerCharacterId ?? ''
  const subject = { conversationLocalId: phone.chatId, npcCharacterId }
  // A function and not a value, so that each expectation fetches the profile as it is by then.
  const profile = () =>
    phone.call<{ cultivationType: string | null; structuredProfile: { relationship: string } }>(
      `GET /v1/characters/${npcCharacterId}`,
    )
  // The bond needs no agreement, so the profile is checked straight after the call, without
  // waiting. It also sets the starting point for the invitations below, with cultivationType at
  // null.
  await submitRelationshipBondSwitch(chat, { ...subject, bondEnabled: false })
  expect((await profile()).cultivationType).toBeNull()

  // Sends the same wish each time and waits until the character's answer appears in the
  // invitation's own metadata. The answer can come after the call has returned, hence the polling.
  const invite = async (answer: string) => {
    const wish = { ...subject, relationship: '恋人', bondEnabled: true }
    const { messageId } = await submitRelationshipChangeInvite(chat, wish)
    await vi.waitFor(async () => expect((await metadataOf(messageId))?.chosenOptionKey).toBe(answer))
  }
  // After hardly a word it is too soon for love; who asks again means it.
  await invite('keep')
  // A wish that was turned down must change neither part, although it asked for the bond as well.
  expect(await profile()).toMatchObject({
    cultivationType: null,
    structuredProfile: { relationship: '朋友' },
  })
  await invite('accept')
  expect(await profile()).toMatchObject({
    cultivationType: 'cultivate',
    structuredProfile: { relationship: '恋人' },
  })
  // Besides marking the invitation, the character's answer leaves a message of its own, which is
  // the last in the chat.
  expect((await phone.messages()).at(-1)?.messageKind).toBe('relationship_change_reply')
})

test('a line is spoken, and spoken again only with another voice', async () => {
  const line = await say({ body: '今天下雨了' })
  const { metadata } = await phone.api.generateVoiceTts(line, phone.account)
  const audio = await phone.fetch(String(metadata?.voiceUrl))
  expect(audio.headers.get('content-type')).toBe('audio/wav')
  // The lower bound tells real sound from an empty file or a bare WAV header, which the content
  // type alone would not.
  expect((await audio.arrayBuffer()).byteLength).toBeGreaterThan(10_000)
  // Nothing about the voice was changed since the line was spoken, so speaking it again is
  // refused.
  await expect(phone.api.regenerateVoiceTts(line, phone.account)).rejects.toMatchObject({
    code: 'wechat_voice_tts_settings_unchanged',
  })
})

test('a picture is taken again once the user has agreed', async () => {
  const picture = await say({
    messageKind: 'image',
    metadata: { imageGenerateStatus: 'completed', imageUrl: '/media/images/generate/sea.svg' },
  })
  const resend = (...consent: [boolean?, string?]) =>
    phone.api.resendNpcImage(picture, phone.account, ...consent)
  // Without consent the request fails with this code, and the next call sends the same code back
  // as the user's agreement.
  const refusal = { code: 'wechat_npc_image_resend_confirm_same' }
  await expect(resend()).rejects.toMatchObject(refusal)
  expect((await resend(true, refusal.code)).metadata?.imageResendStatus).toBe('processing')
  // The key has to be gone, not merely hold another value; its absence shows that the new picture
  // is finished.
  await vi.waitFor(async () => expect(await metadataOf(picture)).not.toHaveProperty('imageResendStatus'))
  const { imageUrl } = (await metadataOf(picture)) ?? {}
  expect((await phone.fetch(String(imageUrl))).headers.get('content-type')).toBe('image/svg+xml')

  const sender = (await phone.message(picture))?.senderCharacterId
  // With another lens set for the sender, the same request without consent is refused with a
  // different code from the first time.
  await phone.call(`PUT /v1/characters/${sender}/image-lens`, { lensId: 'film' })
  await expect(resend()).rejects.toMatchObject({ code: 'wechat_npc_image_resend_confirm_lens' })
})
