/*
 * Checks the voice hook with a real bubble list and with mocks for upload, binding, playback and
 * sending. The tests follow a recording from its bubble through upload and binding to the end of
 * playback, and then the side ways: another chat, a failed first send and a failed binding.
 */
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { trackJourneyEvent } from '@/platform/journey-events'
import { uploadVoiceFile } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import { fakeWechat, openTestRoom } from './test-room'
import type { Delivered } from './use-delivery'
import type { MessageSends } from './use-message-sends'
import { useTempBubbles } from './use-temp-bubbles'
import { useVoiceMessage } from './use-voice-message'

/**
 * vi.mock calls are moved above the imports, so what their factories use has to be hoisted as
 * well.
 */
const bindUserVoiceAttachment = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-wechat', () => ({ useWechat: () => ({ ...fakeWechat, bindUserVoiceAttachment }) }))
vi.mock('@/ui/media/upload-image', () => ({ uploadVoiceFile: vi.fn() }))
vi.mock('@/ui/media/upload-media', () => ({ deleteUploadedMedia: vi.fn(async () => undefined) }))
vi.mock('@/platform/journey-events', () => ({ trackJourneyEvent: vi.fn() }))
const player = vi.hoisted(() => ({ whenWechatVoicePlaybackEnds: vi.fn(), releaseLocalVoiceUrl: vi.fn() }))
vi.mock('../bubbles/voice-playback', () => player)

const spoken = { transcript: '我到了', durationMs: 2600, audioBlob: new Blob(['sound']) }
/**
 * One timer turn lets the promise steps queued by then run before the checks.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  // Clearing forgets the calls but keeps implementations. The defaults below therefore also undo
  // what an earlier test has set, such as a rejecting binding.
  vi.clearAllMocks()
  vi.mocked(uploadVoiceFile).mockResolvedValue({ objectKey: 'k', url: '/k.m4a' })
  bindUserVoiceAttachment.mockResolvedValue({})
})

function speakIn() {
  const { room } = openTestRoom()
  const sendVoice = vi.fn(async (): Promise<Delivered> => ({ messageId: 'm1' }))
  // onScopeDispose in the hook needs an active scope, which a component would otherwise provide.
  // The gate passed in here runs the send at once and answers 'sent'.
  const scope = effectScope()
  const voice = scope.run(() =>
    useVoiceMessage(
      room,
      useTempBubbles(room.temps),
      { sendVoice } as unknown as MessageSends,
      (_text, send) => (send(), 'sent'),
    ),
  )!
  return { room, voice, sendVoice }
}

test('the bubble speaks at once and stays for as long as it is played', async () => {
  const { room, voice } = speakIn()
  voice.sendSpokenMessage(spoken)
  // The 2600 ms are rounded to 3 whole seconds for the bubble, while the binding below gets the
  // exact 2.6.
  expect(room.temps.value[0]).toMatchObject({ body: '我到了', metadata: { displayDuration: 3 } })
  await settled()
  expect(room.temps.value[0]?.metadata).toMatchObject({ localVoicePreview: true })
  expect(bindUserVoiceAttachment).toHaveBeenCalledWith('m1', {
    objectKey: 'k',
    voiceUrl: '/k.m4a',
    duration: 2.6,
  })
  // The bubble is still in the list, so its preview isn't an orphan and keeps its URL.
  voice.releaseOrphanedPreviews()
  expect(player.releaseLocalVoiceUrl).not.toHaveBeenCalled()
  // The end of playback is played by hand: the callback is the second argument of the mocked
  // function. Calling it removes the bubble and releases the URL once.
  const [, onEnd] = player.whenWechatVoicePlaybackEnds.mock.calls[0]!
  onEnd()
  expect([room.temps.value.length, player.releaseLocalVoiceUrl.mock.calls.length]).toEqual([0, 1])
})

test('words spoken in another chat go there and show nothing here', async () => {
  const { room, voice, sendVoice } = speakIn()
  // The room shows another conversation, so no bubble is added, yet the words are sent with their
  // 3 seconds and no context.
  voice.sendSpokenMessage(spoken, { conversationId: 'dm:me:bob' })
  await settled()
  expect(sendVoice).toHaveBeenCalledWith(
    expect.objectContaining({ conversationId: 'dm:me:bob' }),
    3,
    undefined,
  )
  expect(room.temps.value).toEqual([])
})

test('a second try takes the recording along', async () => {
  const { room, voice, sendVoice } = speakIn()
  // A null delivery stands for a failed send. The recording is then neither uploaded nor
  // forgotten.
  sendVoice.mockResolvedValueOnce(null)
  voice.sendSpokenMessage(spoken)
  await settled()
  expect(uploadVoiceFile).not.toHaveBeenCalled()
  const { tempId, body } = room.temps.value[0]!
  // The same tempId is what leads the second try to the recording kept from the first.
  voice.resendVoice({ conversationId: room.conversationId.value, tempId, body }, 3)
  await settled()
  expect(bindUserVoiceAttachment).toHaveBeenCalledWith('m1', expect.objectContaining({ objectKey: 'k' }))
})

test('a recording that can not be attached is taken back, and the message stays', async () => {
  // The upload succeeds and the binding fails, so an object key exists and has to be cleaned up.
  bindUserVoiceAttachment.mockRejectedValue(new Error('x'))
  const { room, voice } = speakIn()
  voice.sendSpokenMessage(spoken)
  await settled()
  expect(deleteUploadedMedia).toHaveBeenCalledWith('k')
  expect(trackJourneyEvent).toHaveBeenLastCalledWith(
    'wechat.voice_attachment_upload_failed',
    expect.objectContaining({ phase: 'bind', errorCode: 'voice_attachment_bind_failed' }),
  )
  // Without a binding the end of playback isn't awaited, so the bubble stays with its local sound.
  expect(room.temps.value[0]).toMatchObject({ status: 'pending', metadata: { localVoicePreview: true } })
})
