/*
 * Adds two POST routes below `base` that put a user's uploads into words, one for a recording and
 * one for pictures. Both pass the keys they are given through `ownMediaKey` with the session's
 * user before the media is used.
 */
import fs from 'node:fs'
import type { Hono } from 'hono'
import type { Backend } from '../context'
import { describePicture } from '../domains/image-summaries'
import { fileOf, ownMediaKey } from '../domains/media'
import { guessWords } from '../domains/speech'
import { ApiFailure, readJson, type RequestEnv } from '../http'

const MAX_PICTURES = 9

/** What the reader of a notebook is told of recordings and photos. */
export function mediaWordRoutes(app: Hono<RequestEnv>, backend: Backend, base: string): void {
  app.post(`${base}/media/transcribe`, async (context) => {
    const { objectKey } = await readJson(context)
    const key = ownMediaKey(backend, context.get('session').userId, objectKey)
    return context.json({ transcript: guessWords(fs.readFileSync(fileOf(backend, key))) })
  })
  app.post(`${base}/media/describe`, async (context) => {
    const { objectKeys } = await readJson(context)
    if (!Array.isArray(objectKeys) || objectKeys.length > MAX_PICTURES) {
      throw new ApiFailure(400, 'invalid_object_keys')
    }
    const { userId } = context.get('session')
    // A picture without a description is left out, so the answer can be shorter than the request;
    // each description carries its key so that the client can match them.
    const descriptions = objectKeys.flatMap((each: unknown) => {
      const objectKey = ownMediaKey(backend, userId, each)
      const description = describePicture(backend, objectKey)
      return description ? [{ objectKey, description }] : []
    })
    return context.json({ descriptions })
  })
}
