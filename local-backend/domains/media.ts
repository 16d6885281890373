/*
 * Stores uploaded and drawn files under the state directory and serves them by key. A key has the
 * form `corvane/<user>/<uuid>.<extension>`, so its owner can be read from the key itself and no
 * index is kept. Other domains store with `storeMedia`, check a key from a request with
 * `ownMediaKey`, and answer through `onMediaUseAsked` whether they still need one. Removal depends
 * on those answers, so a domain that keeps keys has to register there.
 */
import { randomUUID } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { createBackendEvent } from '../backend-event'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { mediaTypeOf, mimeOfName } from '../media-type'
import { onPeopleGone } from './characters'

const MAX_BYTES = 30 * 1024 * 1024
/**
 * Neither part before the extension may hold a dot or a slash, so `..` doesn't match. The first
 * group is the owner, which `ownMediaKey` compares.
 */
const KEY = /^corvane\/([\w-]+)\/[\w-]+\.\w+$/

/** Every domain that keeps object keys says whether it still needs this one. */
const mediaUse = createBackendEvent<[key: string], boolean>()
export const onMediaUseAsked = mediaUse.on

/**
 * Joins without checking, so a key that comes from a request must have matched `KEY` first.
 */
export const fileOf = (backend: Backend, key: string) => path.join(backend.settings.stateDir, 'media', key)

export const mediaUrl = (key: string): string => `/media/${key}`

export function storeMedia(backend: Backend, userId: string, bytes: Uint8Array): string {
  // The extension follows from the bytes, and `readMedia` later derives the content type from it.
  // The random id gives every call a key of its own, even for equal bytes.
  const key = `corvane/${userId}/${randomUUID()}.${mediaTypeOf(bytes).extension}`
  fs.mkdirSync(path.dirname(fileOf(backend, key)), { recursive: true })
  fs.writeFileSync(fileOf(backend, key), bytes)
  return key
}

/** The key of an object that this user has uploaded; anything else is refused. */
export function ownMediaKey(backend: Backend, userId: string, value: unknown): string {
  const key = text(value)
  // A key that doesn't match gives undefined, which is no user's id, so malformed and foreign keys
  // get the same 403. The file is looked for only afterwards.
  if (KEY.exec(key)?.[1] !== userId) throw new ApiFailure(403, 'object_key_not_owned')
  if (!fs.existsSync(fileOf(backend, key))) throw new ApiFailure(404, 'object_not_found')
  return key
}

/** For apps that send a picture's address: only the user's own uploads have one. */
export function ownMediaUrl(backend: Backend, userId: string, value: unknown): string {
  const url = text(value)
  return mediaUrl(ownMediaKey(backend, userId, url.slice(url.indexOf('/media/') + '/media/'.length)))
}

export function readMedia(backend: Backend, key: string): Response {
  if (!KEY.test(key) || !fs.existsSync(fileOf(backend, key))) throw new ApiFailure(404, 'not_found')
  // Caching for a year is possible because a key is never written twice. `nosniff` holds the
  // browser to the type given here, and the policy keeps a file opened as a page from loading
  // anything.
  return new Response(fs.readFileSync(fileOf(backend, key)), {
    headers: {
      'content-type': mimeOfName(key),
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'",
      'cache-control': 'private, max-age=31536000, immutable',
    },
  })
}

/** Files that users upload. */
export const media: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => {
    // `force` covers users who never uploaded and so have no folder.
    fs.rmSync(fileOf(backend, `corvane/${userId}`), { recursive: true, force: true })
  })
  return {
    routes(app) {
      app.post('/v1/media/upload', async (context) => {
        // Turns a large upload away before its body is read. Without the header the number is NaN
        // and the comparison false, so the file's own size is checked again below.
        if (Number(context.req.header('content-length')) > MAX_BYTES)
          throw new ApiFailure(413, 'file_too_large')
        // A body that isn't a form becomes null and ends as `file_required` instead of a server
        // error.
        const form = await context.req.formData().catch(() => null)
        const file = form?.get('file')
        if (!(file instanceof File) || !file.size) throw new ApiFailure(400, 'file_required')
        if (file.size > MAX_BYTES) throw new ApiFailure(413, 'file_too_large')
        const bytes = new Uint8Array(await file.arrayBuffer())
        // Whatever its name says: a text isn't a picture, and a drawing may hold scripts.
        const { extension } = mediaTypeOf(bytes)
        // This refusal is for uploads alone; `storeMedia` has none, so the server's own drawings
        // can be SVG.
        if (extension === 'svg' || extension === 'bin') throw new ApiFailure(415, 'unsupported_media_type')
        const objectKey = storeMedia(backend, context.get('session').userId, bytes)
        return context.json({ objectKey, url: new URL(mediaUrl(objectKey), context.req.url).href })
      })
      app.delete('/v1/media/object', async (context) => {
        const key = ownMediaKey(backend, context.get('session').userId, (await readJson(context)).objectKey)
        // One listener that answers true is enough to keep the file. Ownership was checked before,
        // so another user learns nothing about its use.
        if (mediaUse.emit(backend, key).includes(true)) throw new ApiFailure(409, 'object_in_use')
        fs.rmSync(fileOf(backend, key))
        return context.body(null, 204)
      })
      app.get('/media/corvane/:userId/:file', (context) => {
        const { userId, file } = context.req.param()
        return readMedia(backend, `corvane/${userId}/${file}`)
      })
    },
  }
}
