// @vitest-environment node
import { rmSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { createFakeBackend } from './fake-backend'
import { imageSummaries } from './image-summaries'
import { fileOf, media, storeMedia } from './media'

/**
 * Just enough of a picture for its size to be read; the expected wording below depends on it being
 * clearly wider than tall.
 */
const PNG = Buffer.from('89504e470d0a1a0a0000000d494844520000032000000258', 'hex')

test('pictures are put into words once, and again only after a failure', async () => {
  // Only setTimeout is faked, so dates stay real while the job's waits can be skipped.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const server = createFakeBackend(media, imageSummaries)
  const key = storeMedia(server.backend, server.userId, Buffer.concat([PNG, Buffer.alloc(8)]))
  const path = '/v1/media/image-summary-jobs'
  const ask = async (objectKey: string, requestId = 'r') => {
    const body = JSON.stringify({ objectKeys: [objectKey], requestId })
    const response = await server.fetch(path, { method: 'POST', body })
    return (await response.json()) as Record<string, unknown>
  }
  const look = async (id: unknown) => (await server.fetch(`${path}/${String(id)}`)).json()

  const { id, status } = await ask(key)
  // The second call repeats the request id and must get the same job, not a new one.
  expect([status, (await ask(key)).id]).toEqual(['pending', id])
  // One picture takes 700 + 1300 + 250 = 2250 ms, so 5000 covers both waits.
  await vi.advanceTimersByTimeAsync(5000)
  expect(await look(id)).toMatchObject({ status: 'succeeded', text: '一张横着拍的照片', attemptCount: 1 })

  const lost = await ask(key, 'another')
  // The file vanishes after the job was accepted, so the failure shows up when the job finishes.
  rmSync(fileOf(server.backend, key))
  await vi.advanceTimersByTimeAsync(5000)
  expect(await look(lost.id)).toMatchObject({ status: 'failed', errorCode: 'image_unreadable' })
  const other = storeMedia(server.backend, server.userId, PNG)
  // After a failure the same request id keeps its job but counts a second attempt, here with
  // another picture.
  expect(await ask(other, 'another')).toMatchObject({ id: lost.id, status: 'pending', attemptCount: 2 })
  expect(await ask('corvane/somebody/a.png', 'x')).toMatchObject({ error: 'object_key_not_owned' })
  server.close()
  vi.useRealTimers()
})
