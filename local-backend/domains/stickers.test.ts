// @vitest-environment node
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createFakeBackend } from './fake-backend'
import { media, storeMedia } from './media'
import { stickers } from './stickers'

/**
 * These six signature bytes are enough to be stored as a GIF, which the isAnimated check below
 * depends on.
 */
const GIF = new TextEncoder().encode('GIF89a')

let server: ReturnType<typeof createFakeBackend>
// Each test starts with a backend of its own, so packs made in one don't count towards the limit
// in another.
beforeEach(() => void (server = createFakeBackend(media, stickers)))
afterEach(() => server.close())

interface Answer {
  status: number
  error?: string
  pack: { id: string; items: { stickerId: string; sticker: { imageUrl: string } }[] }
  packs: { id: string; enabled: boolean; items: { stickerId: string }[] }[]
}

/**
 * Takes "METHOD path". An answer without JSON, such as a 204, becomes an empty object, and the
 * status is written last so that no field of the body replaces it.
 */
async function call(route: string, body?: object): Promise<Answer> {
  const [method, path] = route.split(' ')
  const response = await server.fetch(`/v1/${path}`, { method, body: body && JSON.stringify(body) })
  return { ...(await response.json().catch(() => ({}))), status: response.status }
}

/**
 * The imageUrl given here must not come back: the answer is expected to build its address from
 * objectKey.
 */
const picture = (userId = server.userId) => ({
  semanticText: '早呀',
  objectKey: storeMedia(server.backend, userId, GIF),
  imageUrl: 'https://elsewhere.example/a.gif',
  width: 200,
  height: 100,
  isAnimated: true,
})
const PACKS = 'rerazozivuriv/my-sticker-packs'

test('own stickers show only uploaded pictures, which stay for as long as they are used', async () => {
  const first = picture()
  const { pack } = await call(`POST ${PACKS}`, { title: '我的', stickers: [first, picture()] })
  expect(pack.items[0]?.sticker).toMatchObject({ imageUrl: `/media/${first.objectKey}`, isAnimated: true })
  // The pack still shows this picture, so deleting it is refused.
  expect(await call('DELETE media/object', first)).toMatchObject({ status: 409 })
  // A picture that was stored for another user can't go into one's own pack.
  const foreign = { title: '我的', stickers: [picture('somebody')] }
  expect(await call(`POST ${PACKS}`, foreign)).toMatchObject({ status: 403 })

  // Sending only ids keeps the existing stickers and sets their order, here b before a.
  const [a, b] = pack.items.map(({ stickerId }) => ({ stickerId }))
  await call(`PUT ${PACKS}/${pack.id}`, { title: '新名字', stickers: [b, a] })
  await call(`DELETE rerazozivuriv/my-stickers/${a?.stickerId}`)
  await call(`PATCH rerazozivuriv/sticker-packs/${pack.id}/enabled`, { enabled: false })
  const { packs } = await call(`GET ${PACKS}`)
  // Sticker a has left the pack too, so only b remains.
  expect(packs).toMatchObject([{ title: '新名字', enabled: false, items: [b] }])
  // Nothing shows sticker a now, so its record is gone and its picture may be deleted.
  expect(await call('DELETE media/object', first)).toMatchObject({ status: 204 })
})

test('there are at most twenty packs of one to fourteen stickers', async () => {
  const stickersOf = (count: number) => ({
    title: '我的',
    stickers: Array.from({ length: count }, () => picture()),
  })
  // One below and one above the allowed range.
  expect([
    await call(`POST ${PACKS}`, stickersOf(0)),
    await call(`POST ${PACKS}`, stickersOf(15)),
  ]).toMatchObject([{ status: 400 }, { status: 400 }])
  // Fills the limit exactly; the next pack is the twenty-first.
  for (let made = 0; made < 20; made++) await call(`POST ${PACKS}`, stickersOf(1))
  expect(await call(`POST ${PACKS}`, stickersOf(1))).toMatchObject({
    status: 409,
    error: 'wechat_sticker_pack_limit_reached',
  })
})
