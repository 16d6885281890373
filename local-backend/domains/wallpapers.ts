/*
 * Serves the built-in wallpapers as drawn SVGs and lets users list, add, rename and delete their
 * own. A user's pictures sit in a collection, while the choices that refer to them by id sit in
 * the look of every character. Deleting therefore has to touch both places, and the impact route
 * looks through the same choices beforehand. Handlers edit the state in place and then answer
 * through `change`, which reports the edit.
 */
import { randomUUID } from 'node:crypto'
import { svgAnswer } from '../art/svg-answer'
import { drawWallpaper, WALLPAPER_ART } from '../art/wallpapers'
import type { Backend, CreateDomain } from '../context'
import { readJson } from '../http'
import { affected, missing, ownIn, readName, userOf } from '../themes/requests'
import { collectionOf, lookOf, wallpapersFor } from '../themes/theme-state'
import { charactersOf } from './characters'
import { mediaUrl, ownMediaKey } from './media'

const WALLPAPERS = '/v1/themes/wallpapers'

/**
 * Flattens both maps of a character's look into one list of choices and stops at the first that
 * carries the id. These are the same two maps that `forgetWallpaper` clears, so the two must stay
 * in step.
 */
const shows = (backend: Backend, characterId: string, wallpaperId: string | undefined): boolean => {
  const { backgrounds, conversations } = lookOf(backend, characterId)
  return [backgrounds, conversations]
    .flatMap((choices) => Object.values(choices))
    .some((choice) => choice.wallpaperId === wallpaperId)
}

/** Whoever used it goes on without a wallpaper. */
function forgetWallpaper(backend: Backend, userId: string, wallpaperId: string): void {
  for (const { id } of charactersOf(backend, userId)) {
    const { backgrounds, conversations } = lookOf(backend, id)
    for (const choices of [backgrounds, conversations]) {
      // `Object.entries` takes a snapshot, so deleting from the live map inside the loop skips
      // nothing. With a on w1 and b on w2, forgetting w1 leaves just b.
      for (const [key, choice] of Object.entries(choices)) {
        if (choice.wallpaperId === wallpaperId) delete choices[key]
      }
    }
  }
}

/** The house's pictures and the user's own. */
export const wallpapers: CreateDomain = (backend) => {
  // Call it after the edit is done: it reports the change to the state and passes the answer
  // through.
  const change = <T>(answer: T): T => {
    backend.state.changed()
    return answer
  }
  return {
    routes(app) {
      app.get('/media/wallpapers/:file', (context) => {
        const key = context.req.param('file').replace(/\.svg$/, '')
        // The own-property check keeps inherited names such as "constructor" from being taken for
        // a picture.
        const art = Object.hasOwn(WALLPAPER_ART, key) ? WALLPAPER_ART[key] : undefined
        if (!art) throw missing()
        return svgAnswer(drawWallpaper(art))
      })

      app.get(WALLPAPERS, (context) => context.json({ items: wallpapersFor(backend, userOf(context)) }))
      app.post(WALLPAPERS, async (context) => {
        const body = await readJson(context)
        const objectKey = ownMediaKey(backend, userOf(context), body.objectKey)
        // The media URL is resolved against the current request, so a relative path is stored as
        // an absolute address with the host the client used.
        const wallpaper = {
          id: randomUUID(),
          source: 'user' as const,
          displayName: readName(body.displayName),
          imageUrl: new URL(mediaUrl(objectKey), context.req.url).href,
          objectKey,
          createdAt: new Date().toISOString(),
        }
        collectionOf(backend, userOf(context)).wallpapers.push(wallpaper)
        return context.json(change(wallpaper))
      })
      app.patch(`${WALLPAPERS}/:id`, async (context) => {
        const wallpaper = ownIn(collectionOf(backend, userOf(context)).wallpapers, context.req.param('id'))
        // The body is read and the name checked before the assignment, so a failure leaves the old
        // name in place.
        wallpaper.displayName = readName((await readJson(context)).displayName)
        return context.json(change(wallpaper))
      })
      app.delete(`${WALLPAPERS}/:id`, (context) => {
        const collection = collectionOf(backend, userOf(context))
        const { id } = ownIn(collection.wallpapers, context.req.param('id'))
        // This replaces the array on the collection, so code must hold on to the collection and
        // not to an earlier `wallpapers` array.
        collection.wallpapers = collection.wallpapers.filter((wallpaper) => wallpaper.id !== id)
        // Runs before `change`, so one report covers both the removed picture and the cleared
        // choices.
        forgetWallpaper(backend, userOf(context), id)
        return context.body(change(null), 204)
      })
      app.get(`${WALLPAPERS}/:id/impact`, (context) =>
        context.json(
          affected(backend, userOf(context), (characterId) =>
            shows(backend, characterId, context.req.param('id')),
          ),
        ),
      )
    },
  }
}
