// @vitest-environment node
import { expect, test } from 'vitest'
import { createFakeBackend } from './fake-backend'
import { media } from './media'

test('only pictures, sound and film are taken, and only their owner removes them', async () => {
  const server = createFakeBackend(media)
  const upload = (bytes: string) => {
    const body = new FormData()
    // Each upload claims to be a JPEG called `me.jpg`, so any difference in the answers comes from
    // the bytes. `latin1` keeps `\x89` as one byte, where UTF-8 would write two.
    body.append('file', new File([Buffer.from(bytes, 'latin1')], 'me.jpg', { type: 'image/jpeg' }))
    return server.fetch('/v1/media/upload', { method: 'POST', body })
  }
  const remove = (objectKey: string) =>
    server.fetch('/v1/media/object', { method: 'DELETE', body: JSON.stringify({ objectKey }) })

  // Plain text and SVG are refused by their content with 415; a file without bytes counts as
  // missing and gets 400.
  const refused = ['hello', '<svg onload="x()">', ''].map(async (bytes) => (await upload(bytes)).status)
  expect(await Promise.all(refused)).toEqual([415, 415, 400])
  const { objectKey, url } = (await (await upload('\x89PNG\r\n')).json()) as Record<
    'objectKey' | 'url',
    string
  >
  // The extension is `png` although the name said `jpg`.
  expect(objectKey).toMatch(/^corvane\/user\/[\w-]{36}\.png$/)
  expect((await server.fetch(new URL(url).pathname)).headers.get('x-content-type-options')).toBe('nosniff')

  // Another user's folder, a way out of the own one and a path outside the pattern: each gets 403,
  // before it matters whether such a file exists.
  const others = [objectKey.replace('/user/', '/other/'), 'corvane/user/../other/a.png', '../state.json']
  for (const key of others) expect((await remove(key)).status).toBe(403)
  // The elements are awaited from left to right, so the second removal finds the file gone.
  expect([(await remove(objectKey)).status, (await remove(objectKey)).status]).toEqual([204, 404])
  server.close()
})
