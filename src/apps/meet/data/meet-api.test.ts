/*
 * Checks MeetApi against a stubbed fetch: how requests are built, how missing fields are read, and
 * in what form refusals reach the caller.
 */
import { expect, test, vi } from 'vitest'
import { MeetApi } from './meet-api'

const fetched = vi.fn()
vi.stubGlobal('fetch', fetched)
/**
 * A new Response is made for every call, because the body of one can be read only once.
 */
const answer = (body: object, status = 200) =>
  fetched.mockImplementation(async () => new Response(JSON.stringify(body), { status }))
const api = new MeetApi('https://x/', () => 't')
const asked = () => fetched.mock.calls.at(-1)

test('asks for what was given, and reads what is missing as it is meant', async () => {
  answer({ messages: [], displayTitle: ' ' })
  // A limit of 0 and an empty cursor mean that neither was given, so the address carries no query.
  const page = await api.fetchMessages('a/b', { limit: 0, before: '' })
  expect(asked()?.[0]).toBe('https://x/v1/jianmian/sessions/a%2Fb/messages')
  expect(page).toMatchObject({ displayTitle: null, hasMoreOlder: false })
  // Names that the server left out stay absent, so they can be told from an empty list.
  expect(page).not.toHaveProperty('participantNames')
  answer({ freeRemaining: 0 })
  expect(await api.fetchSceneDescribeQuota()).toEqual({ freeLimit: 3, freeRemaining: 0, willCharge: true })
  answer({})
  expect(await api.updateActiveSessionBackground(null)).toBeNull()
  expect(asked()?.[1].body).toBe('{"backgroundUrl":""}')
})

test('refusals keep the code that the screens look for', async () => {
  const scene = { name: 'a', description: 'b' }
  answer({ error: 'scene_limit_reached', message: '满了' }, 409)
  await expect(api.createScene(scene)).rejects.toMatchObject({ code: 'scene_limit_reached', message: '满了' })
  // The same refusal takes two forms: voice calls put the code into the message, the describe call
  // into a code field.
  answer({ error: 'battery_insufficient', message: '没电' }, 402)
  await expect(api.generateVoiceTts('m')).rejects.toThrow('battery_insufficient')
  await expect(api.startSceneImageDescribe({ objectKey: 'k', requestId: 'r' })).rejects.toMatchObject({
    code: 'battery_insufficient',
    statusCode: 402,
  })
  // An answer that succeeds without a scene still counts as a failed update.
  answer({})
  await expect(api.updateScene('s', scene)).rejects.toThrow('scene_update_failed')
})
