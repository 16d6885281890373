// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wavFile } from '../art/wav'
import { batteryAssetsOf } from '../battery/assets'
import { voicesIn } from '../voices/records'
import { createFakeBackend } from './fake-backend'
import { ttsVoices } from './tts-voices'

type Answer = { status: number; body: Record<string, unknown> & { item: Record<string, unknown> } }

const DRAFTS = '/v1/tts/voices/my/clone-material-drafts'
let server: ReturnType<typeof createFakeBackend>

beforeEach(() => {
  // The fake clock has to be in place before the backend is created, so that its timers run on the
  // test's time.
  vi.useFakeTimers()
  server = createFakeBackend(ttsVoices)
})
afterEach(() => {
  server.close()
  vi.useRealTimers()
})

async function post(path: string, body: object): Promise<Answer> {
  // A form has to go out as it is: JSON.stringify would make "{}" of it and lose the file.
  const isForm = body instanceof FormData
  const answer = await server.fetch(path, { method: 'POST', body: isForm ? body : JSON.stringify(body) })
  return { status: answer.status, body: await answer.json() }
}

/**
 * Uploads a silent recording, so its length is what the tests vary.
 */
async function upload(seconds: number): Promise<Answer> {
  const form = new FormData()
  form.append('file', new File([wavFile(seconds, 8000, () => 0)], 'a.wav'))
  return post('/v1/media/clone-material-upload', form)
}

test('a voice costs one card when it is kept, and only once', async () => {
  const { objectKey } = (await upload(11)).body
  const made = await post(`${DRAFTS}/from-object`, { objectKey })
  const confirm = () => post(`${DRAFTS}/${String(made.body.item.draftId)}/confirm`, { displayTitle: '我' })
  const cards = () => batteryAssetsOf(server.backend, server.userId).asset.voiceCardBalance
  // The array is evaluated from left to right, so the balance is read after the attempt. The draft
  // isn't ready yet: the answer is 409 and the card is still there.
  expect([(await confirm()).status, cards()]).toEqual([409, 1])
  vi.advanceTimersByTime(5000)
  const kept = await confirm()
  expect([kept.body.item.displayTitle, cards()]).toEqual(['我', 0])
  // Confirming again returns the same voice and leaves the balance at 0.
  expect([(await confirm()).body, cards()]).toEqual([kept.body, 0])
  expect((await server.get('/v1/tts/voices/my')).items).toMatchObject([{ voiceId: kept.body.item.voiceId }])
  // Without a card the refusal comes as soon as a draft is asked for, not at its confirmation.
  expect((await post(`${DRAFTS}/from-object`, { objectKey })).body.error).toBe('voice_card_insufficient')
})

test('short samples and what belongs to others are refused', async () => {
  // Nine seconds are too few, while the eleven of the test above are accepted.
  const { objectKey } = (await upload(9)).body
  expect((await post('/v1/media/clone-material-prepare', { objectKey })).body.error).toBe(
    'voice_audio_too_short',
  )
  // Changing the owner part of the path makes a key that belongs to somebody else. It is tried
  // both as a plain key and inside a media address.
  const theirs = String(objectKey).replace('/user/', '/other/')
  expect((await post(`${DRAFTS}/from-object`, { objectKey: theirs })).status).toBe(403)
  const url = encodeURIComponent(`https://media.test/${theirs}`)
  expect((await server.fetch(`/v1/tts/voices/preview-audio?url=${url}`)).status).toBe(403)

  const voice = {
    ownerUserId: 'other',
    displayTitle: 'a',
    ttsLanguage: 'Chinese',
    ttsSpeed: 1,
    previewText: '',
  }
  // Written straight into the records, since the signed-in user couldn't make a voice for another
  // owner.
  voicesIn(server.backend).own.v = { ...voice, voiceId: 'v' }
  const patch = await server.fetch('/v1/tts/voices/my/v', { method: 'PATCH', body: '{"displayTitle":"b"}' })
  // Another user's voice is answered like one that doesn't exist, unlike the 403 for foreign media
  // above.
  expect(patch.status).toBe(404)
})
