// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { batteryAssetsOf } from '../battery/assets'
import { openDirectConversation } from '../chat/delivery'
import { addCharacter } from './characters'
import { coupleSelfie } from './couple-selfie'
import { createFakeBackend } from './fake-backend'
import { media, storeMedia } from './media'

let server: ReturnType<typeof createFakeBackend>
let shot: Record<string, unknown>

// The fake clock comes first, because jobs compare Date.now() with their readyAt. Advancing the
// timers moves that clock too, and so decides when a job may end.
beforeEach(() => {
  vi.useFakeTimers()
  server = createFakeBackend(media, coupleSelfie)
  const { backend, userId: ownerUserId } = server
  const person = (characterType: 'persona' | 'npc', displayName: string) =>
    addCharacter(backend, { characterType, ownerUserId, displayName })
  const [mask, peer] = [person('persona', '小满'), person('npc', '周屿')]
  // A shot that begin accepts as it stands: both characters belong to the user, and the
  // conversation between them is already open. Tests change single fields of it.
  shot = {
    sceneObjectKey: newScene(),
    maskCharacterId: mask.id,
    peerCharacterId: peer.id,
    conversationLocalId: openDirectConversation(backend, mask.virtualAccountId, peer.virtualAccountId)
      .conversationLocalId,
    poseLabel: '牵手',
  }
})
afterEach(() => {
  server.close()
  vi.useRealTimers()
})

/**
 * The tests count on a new key from each call, though the bytes are the same: a repeated key would
 * bring back the earlier job. The default user is read at call time, after beforeEach has set the
 * server.
 */
const newScene = (userId = server.userId) =>
  storeMedia(server.backend, userId, Buffer.from('\x89PNG', 'latin1'))
const batteries = () => batteryAssetsOf(server.backend, server.userId).asset.availableCoinBalance
async function begin(change: object = {}) {
  const answer = await server.fetch('/v1/couple-selfie/jobs', {
    method: 'POST',
    body: JSON.stringify({ ...shot, ...change }),
  })
  return { status: answer.status, ...((await answer.json()) as { jobId: string; error: string }) }
}

test('one scene gives one photo and costs once; a failure gives the batteries back', async () => {
  const before = batteries()
  const { jobId } = await begin()
  // The second call finds the job by its scene and spends nothing, so the balance is down by 4 and
  // not by 8.
  expect((await begin()).jobId).toBe(jobId)
  expect(batteries()).toBe(before - 4)
  // The list holds succeeded photos only, and this one is still being made.
  expect(await server.get('/v1/couple-selfie/jobs')).toMatchObject({ items: [] })

  // Exactly the making time: a job is ready at readyAt itself, not just after it.
  vi.advanceTimersByTime(12_000)
  const job = await server.get(`/v1/couple-selfie/jobs/${jobId}`)
  expect(job).toMatchObject({ status: 'succeeded' })
  const photo = await server.fetch(new URL(String(job.imageUrl)).pathname)
  expect(photo.headers.get('content-type')).toContain('svg')

  // Put straight into the state slice; the next job takes this fate and removes it.
  const control = { nextFates: { [server.userId]: { outcome: 'failed', errorCode: 'model_busy' } } }
  Object.assign(
    server.backend.state.slice('coupleSelfie', () => ({})),
    control,
  )
  const sceneObjectKey = newScene()
  const failed = await begin({ sceneObjectKey })
  vi.advanceTimersByTime(12_000)
  expect(await server.get(`/v1/couple-selfie/jobs/${failed.jobId}`)).toMatchObject({
    status: 'failed',
    error: 'model_busy',
  })
  // Two payments of 4 and one refund of 4. The refund is made when the job is read, so the request
  // above has to come before this check.
  expect(batteries()).toBe(before - 4)
  // A failed job does not hold its scene, so the same picture starts a new one.
  expect((await begin({ sceneObjectKey })).jobId).not.toBe(failed.jobId)
})

test('works only with what is the user’s own, and only for who can pay', async () => {
  const { backend } = server
  const stranger = addCharacter(backend, { characterType: 'npc', ownerUserId: 'other', displayName: '别人' })
  const refusals = [
    begin({ sceneObjectKey: newScene('other') }),
    begin({ peerCharacterId: stranger.id }),
    begin({ conversationLocalId: 'dm:a:b' }),
  ]
  // In order: somebody else's picture, somebody else's character, an unknown conversation.
  expect((await Promise.all(refusals)).map(({ status }) => status)).toEqual([403, 404, 404])
  expect((await server.fetch('/v1/couple-selfie/jobs/unknown')).status).toBe(404)

  // One less than the price of 4.
  batteryAssetsOf(backend, server.userId).asset.availableCoinBalance = 3
  expect(await begin()).toMatchObject({ status: 402, error: 'battery_insufficient' })
})

test('pages go on strictly after the last photo', async () => {
  // The clock moves only after even counts, so photos 1 and 2 share a time, as do 3 and 4, and
  // their order rests on the id.
  for (let count = 0; count < 23; count++) {
    await begin({ sceneObjectKey: newScene() })
    vi.advanceTimersByTime(count % 2 ? 0 : 1000)
  }
  vi.advanceTimersByTime(12_000)
  const first = await server.get('/v1/couple-selfie/jobs')
  const { nextCreatedAt: createdAt, nextId: id } = first as Record<string, string>
  const rest = await server.get(
    `/v1/couple-selfie/jobs?${new URLSearchParams({ createdAt: createdAt!, id: id! })}`,
  )
  const ids = [first, rest].map(({ items }) => (items as { jobId: string }[]).map(({ jobId }) => jobId))
  // Newest first, the first page holds photos 22 to 3 and the second 2 to 0; 23 different ids show
  // that none is lost or repeated.
  expect(ids.map(({ length }) => length)).toEqual([20, 3])
  expect(new Set(ids.flat()).size).toBe(23)
  expect(rest).toMatchObject({ nextCreatedAt: '', nextId: '' })
})
