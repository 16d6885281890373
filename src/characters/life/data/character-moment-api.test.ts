/*
 * Covers how incomplete server data becomes full moment values, how refusals become errors, and
 * when the client sends no request at all. `fetch` is replaced by a spy, so the answers are made
 * up on the spot.
 */
import { expect, test, vi } from 'vitest'
import { CharacterMomentApi } from './character-moment-api'
import { normalizeCharacterMoment, normalizeMomentRecord } from './moment-records'

const api = new CharacterMomentApi('http://phone.test', () => 'token')

function answerWith(body: string, init: ResponseInit = {}) {
  // Builds a new Response for each call, because a body can be read only once.
  return vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(body, init))
}

test('what the server leaves out or gets wrong reads as nothing yet', () => {
  // The same 'blocked' is kept for audio but becomes 'idle' for a text. The trimmed 'r1' also
  // reaches the photo and the audio, which name no record themselves.
  const moment = normalizeCharacterMoment({
    currentRecordId: ' r1 ',
    displayName: '林夏',
    todayOutfit: 7,
    innerVoiceZh: { status: 'blocked', text: '好' },
    innerVoiceAudio: { status: ' blocked ', durationMs: 1234.9 },
  })
  expect(moment).toMatchObject({
    currentRecordId: 'r1',
    displayName: '林夏',
    todayOutfit: '',
    canRequestInnerVoiceZh: false,
    innerVoiceZh: { status: 'idle', text: '好' },
    momentPhoto: { recordId: 'r1', status: 'idle', imageUrl: '', objectKey: '', errorCode: '' },
    innerVoiceAudio: { recordId: 'r1', status: 'blocked', durationMs: 1234 },
  })
  // Infinity is a number and survives truncation, so it needs the finite check; 'abc' already
  // fails the type check.
  for (const durationMs of [-5, 'abc', 0, Infinity]) {
    expect(normalizeCharacterMoment({ innerVoiceAudio: { durationMs } }).innerVoiceAudio.durationMs).toBe(0)
  }
  expect(normalizeCharacterMoment('broken').momentPhoto.recordId).toBe('')

  // Names with underscores are read where the camel-case ones hold no text.
  const old = { recordId: 'r0', today_outfit: '毛衣', current_thought: '看书', createdAt: 'then' }
  expect(normalizeMomentRecord(old)).toMatchObject({
    todayOutfit: '毛衣',
    currentThought: '看书',
    createdAt: 'then',
    innerVoiceAudio: { recordId: 'r0' },
  })
  expect(normalizeMomentRecord({})).toMatchObject({ todayOutfit: null, currentThought: null })
})

// The body 'busy' isn't JSON, so the status alone has to supply code and message. In the second
// row the code is trimmed, while the message keeps the spaces of the raw error.
test.each([
  ['busy', { status: 500, statusText: 'Server Error' }, 'http_500', 'Server Error'],
  ['{"error":" no_reference "}', { status: 400 }, 'no_reference', ' no_reference '],
  ['{"error":"no_reference","message":"没有照片"}', { status: 409 }, 'no_reference', '没有照片'],
  ['{}', { status: 404 }, 'http_404', 'http_404'],
])('a refusal %j tells its code and message', async (body, init, code, message) => {
  answerWith(body, init)
  const expected = { name: 'CharacterMomentApiError', statusCode: init.status, code, message }
  await expect(api.requestPhoto('c', 'r')).rejects.toMatchObject(expected)
})

test('nobody to ask about means no request', async () => {
  const fetched = answerWith('{}')
  expect(await api.fetchUnreadSummary([])).toEqual([])
  expect(await api.fetchAutoRefreshPrefs([])).toEqual([])
  // An answer of `{}` would give empty lists as well, so this check is what proves that no request
  // went out.
  expect(fetched).not.toHaveBeenCalled()
})
