/*
 * Runs the client against a replaced fetch, so the tests cover the path from a method through the
 * shared call layer to the value or error that comes back. Each test first sets the server's
 * answer with `answer`, then makes the calls that should meet it. An answer stays in force until
 * the next one is set, and some checks use that to see how different methods treat the same body.
 */
import { expect, test, vi } from 'vitest'
import { CharactersApi } from './characters-api'

const api = new CharactersApi('https://api.test', () => 'token')

/**
 * A string is sent as it stands, which allows a body that isn't JSON; anything else is turned into
 * JSON.
 */
function answer(body: unknown, status = 200, statusText = '') {
  const text = typeof body === 'string' ? body : JSON.stringify(body)
  // A new Response is built for each call because the body of a Response can be read only once.
  return vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => new Response(text, { status, statusText }))
}

// Three steps of the same fallback: the message, then the code, then the status text when the body
// holds neither.
test.each([
  ['a message before its code', { message: '名称太长', error: 'too_long' }, '名称太长'],
  ['a code alone', { error: 'too_long' }, 'too_long'],
  ['no JSON at all', '<html>', 'Bad Gateway'],
])('a refusal with %s', async (_name, body, text) => {
  answer(body, 502, 'Bad Gateway')
  await expect(api.getCharacter('a')).rejects.toThrow(text)
})

// One 404 meets three methods: two report its code although a message is there too, and the
// acknowledgement takes it as done.
test('some calls say the code first', async () => {
  answer({ message: '没有找到', error: 'job_missing' }, 404)
  await expect(api.getWriterPortraitJob('a')).rejects.toThrow('job_missing')
  await expect(api.fetchWriterPortraitPhoto('a')).rejects.toThrow('job_missing')
  await expect(api.ackWriterPortraitSeen('a')).resolves.toBeUndefined()
})

test('what a character deletes or copies is said in full', async () => {
  const fetched = answer({ character: { id: 'b' } })
  const bodyOf = (call: number) => JSON.parse(String(fetched.mock.calls[call]?.[1]?.body)) as unknown
  await api.deleteCharacter('a')
  await api.deleteCharacter('a', { keepHistory: true })
  await api.cloneTuijianCharacter('a')
  // Calls 0 and 1 are the deletions, call 2 the copy. The client's own body for the copy has no
  // clientEventId; it is added further down for a call marked `once`, and the deletions show none.
  expect([0, 1, 2].map(bodyOf)).toEqual([
    { keepWechatHistory: false, keepJianmianHistory: false },
    { keepWechatHistory: true, keepJianmianHistory: true },
    { cloneMemory: false, clientEventId: expect.any(String) },
  ])
})

test('photos keep the order of the server, without those that have no address', async () => {
  const photos = [
    { objectKey: 'b', url: '', sortOrder: 9 },
    { objectKey: 'a' },
    { objectKey: 'c', url: '/c', sortOrder: '1' },
  ]
  // Numbers sent as text aren't converted: photoMax '4' and sortOrder '1' both become 0. An empty
  // url stays, a missing one removes the photo.
  answer({ photoMax: '4', photos })
  expect(await api.listCharacterReferencePhotos('a')).toEqual({
    photoMax: 0,
    photos: [
      { objectKey: 'b', url: '', sortOrder: 9 },
      { objectKey: 'c', url: '/c', sortOrder: 0 },
    ],
  })
  // The same '4' is an error here, where the limit is all that was asked for.
  await expect(api.getReferencePhotoLimit()).rejects.toThrow('image_lens_settings_missing')
})

test('the next living tick is there, isn’t there, or failed', async () => {
  const tick = {
    nextTickAt: '2027-01-01T00:00:00Z',
    status: 'enabled',
    proactiveChannelPaused: false,
    proactiveBatteryPaused: false,
  }
  // A proactiveEnabled that isn't a boolean is left out, and the rest of the tick still counts.
  answer({ ...tick, proactiveEnabled: 'yes' })
  expect(await api.getLivingNextTick('a')).toEqual(tick)
  answer({ ...tick, nextTickAt: 'soon' })
  await expect(api.getLivingNextTick('a')).rejects.toThrow('invalid_living_next_tick_response')
  answer({ error: 'living_instance_not_found' }, 404)
  expect(await api.getLivingNextTick('a')).toBeNull()
  // A 404 with another code is a failure, not the absence of a tick.
  answer({ error: 'not_found' }, 404)
  await expect(api.getLivingNextTick('a')).rejects.toMatchObject({ statusCode: 404, code: 'not_found' })
  // The 404 above is still the answer, so a cancelled call has to be reported ahead of the
  // refusal.
  await expect(api.getLivingNextTick('a', AbortSignal.abort())).rejects.toMatchObject({ name: 'AbortError' })
})
