/*
 * Keeps an ordered list of media keys for every character and lets the owner read or replace it.
 * The exported helpers change the same lists for other domains, and each of them reports the
 * change itself. Links are built when a list is answered, so the state holds keys alone. The media
 * domain can ask whether a key is still in use here.
 */
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, type RequestContext } from '../http'
import { findCharacter, onPeopleGone, ownCharacter } from './characters'
import { mediaUrl, onMediaUseAsked, ownMediaKey } from './media'

const PHOTO_MAX = 4

const photosIn = (backend: Backend) =>
  backend.state.slice<Record<string, string[]>>('referencePhotos', () => ({}))

/**
 * Somebody without photos gets a new empty array that is not stored, so adding to the result would
 * be lost.
 */
export const referencePhotosOf = (backend: Backend, characterId: string): string[] =>
  photosIn(backend)[characterId] ?? []

export function copyReferencePhotos(backend: Backend, fromId: string, toId: string): void {
  // Copies the array, so that the two characters never share one list.
  photosIn(backend)[toId] = [...referencePhotosOf(backend, fromId)]
  backend.state.changed()
}

/** The first photo of somebody new. */
export function giveReferencePhoto(backend: Backend, characterId: string, objectKey: string): void {
  photosIn(backend)[characterId] = [objectKey]
  backend.state.changed()
}

/**
 * Removes the first photo and moves the rest up: [a, b] becomes [b]. An empty list stays empty.
 */
export function withdrawReferencePhoto(backend: Backend, characterId: string): void {
  photosIn(backend)[characterId] = referencePhotosOf(backend, characterId).slice(1)
  backend.state.changed()
}

/** What characters look like, photo by photo. */
export const referencePhotos: CreateDomain = (backend) => {
  onMediaUseAsked(backend, (key) => Object.values(photosIn(backend)).some((keys) => keys.includes(key)))
  onPeopleGone(backend, () => {
    for (const id of Object.keys(photosIn(backend))) {
      if (!findCharacter(backend, id)) delete photosIn(backend)[id]
    }
  })
  const opened = (context: RequestContext) =>
    ownCharacter(backend, context.get('session').userId, context.req.param('id') ?? '')
  const listOf = (context: RequestContext, characterId: string) => ({
    photoMax: PHOTO_MAX,
    photos: referencePhotosOf(backend, characterId).map((objectKey, sortOrder) => ({
      objectKey,
      url: new URL(mediaUrl(objectKey), context.req.url).href,
      sortOrder,
    })),
  })

  return {
    routes(app) {
      app.get('/v1/reference-photo-limit', (context) => context.json({ photoMax: PHOTO_MAX }))
      app.get('/v1/characters/:id/reference-photos', (context) =>
        context.json(listOf(context, opened(context).id)),
      )
      // Replaces the whole list in the order given, and an empty array removes the photos. Storing
      // comes after all checks, so a refused request leaves the old list.
      app.put('/v1/characters/:id/reference-photos', async (context) => {
        const { id, ownerUserId } = opened(context)
        const { objectKeys } = await readJson(context)
        if (!Array.isArray(objectKeys)) throw new ApiFailure(400, 'invalid_object_keys')
        if (objectKeys.length > PHOTO_MAX) throw new ApiFailure(400, 'reference_photo_max')
        const keys = objectKeys.map((key) => ownMediaKey(backend, ownerUserId, key))
        // Compares the keys that ownMediaKey returned, not the raw input, since those are what
        // gets stored.
        if (new Set(keys).size !== keys.length) throw new ApiFailure(400, 'duplicate_reference_photo')
        photosIn(backend)[id] = keys
        backend.state.changed()
        return context.json(listOf(context, id))
      })
    },
  }
}
