/*
 * Serves the places where a persona can meet characters: listing, adding, changing, sorting and
 * removing them, and describing one from a picture. The route handlers share a few helpers that
 * find the persona's own list, check the input and work out the free quota. A description is
 * answered in two steps, first with a request id and some seconds later by a command through the
 * hub, which carries the same id.
 */
import { randomUUID } from 'node:crypto'
import { MEETING_PLACES } from '../art/meeting/places'
import { svgAnswer } from '../art/svg-answer'
import type { Backend, Domain } from '../context'
import { releaseBatteries, spendBatteries } from '../battery/assets'
import { mediaUrl, ownMediaKey } from '../domains/media'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { PLACES, SEEN_IN_PICTURES } from '../people/meetings'
import { meetIn, viewerOf, type Place } from './records'
import { takeFailure } from './writing'

const MOST_PLACES = 50
const FREE_DESCRIPTIONS = 3
const LOOKING_MS = 3500
const SCENES = '/v1/jianmian/scenes'

/**
 * Hands out the stored list itself, creating it on first use, so the routes change it in place and
 * then report the change.
 */
export function placesOf(backend: Backend, viewerId: string): Place[] {
  return (meetIn(backend).places[viewerId] ??= [])
}

const toWire = (place: Place) => ({
  ...place,
  imageUrl: place.imageObjectKey && mediaUrl(place.imageObjectKey),
})

/** Returns what `releaseBatteries` takes back when nothing came of it. */
export function payBattery(backend: Backend, userId: string): string {
  return spendBatteries(backend, userId, 1, '见面', new ApiFailure(402, 'battery_insufficient'))
}

/** The places that each persona keeps, and the words for a picture of one. */
export function placeRoutes(backend: Backend): NonNullable<Domain['routes']> {
  const own = (context: RequestContext): Place[] => {
    const { userId } = context.get('session')
    return placesOf(backend, viewerOf(backend, userId, context.req.header('x-virtual-account-id')).id)
  }
  // Searches the current persona's list alone, so an id from another list is a 404 like an unknown
  // one.
  const find = (context: RequestContext): Place => {
    const place = own(context).find(({ sceneId }) => sceneId === context.req.param('id'))
    if (!place) throw new ApiFailure(404, 'scene_not_found')
    return place
  }
  const readPlace = async (context: RequestContext): Promise<Partial<Place>> => {
    const body = await readJson(context)
    // Spreading splits by code point, so the cut at 40 can't leave half of an emoji.
    const name = [...text(body.name)].slice(0, 40).join('')
    const description = [...text(body.description)].slice(0, 200).join('')
    if (!name || !description) throw new ApiFailure(400, 'scene_text_required', '地点名称和描述都要填写')
    const { imageObjectKey: key } = body
    // A missing key is left out of the result, so a patch keeps the current picture, while null
    // takes the picture away.
    if (key === undefined) return { name, description }
    const imageObjectKey = key === null ? null : ownMediaKey(backend, context.get('session').userId, key)
    return { name, description, imageObjectKey }
  }
  const quotaOf = (userId: string) => {
    // After 2 descriptions one free one remains; after 3 none does, and the next costs a battery.
    const freeRemaining = Math.max(0, FREE_DESCRIPTIONS - (meetIn(backend).described[userId] ?? 0))
    return { freeLimit: FREE_DESCRIPTIONS, freeRemaining, willCharge: freeRemaining === 0 }
  }

  return (app) => {
    app.get(SCENES, (context) => {
      const places = own(context)
      // Zero, a missing value or something that isn't a number falls back to 20.
      const limit = Number(context.req.query('limit')) || 20
      const offset = Number(context.req.query('offset')) || 0
      const items = places.slice(offset, offset + limit).map(toWire)
      const hasMore = offset + limit < places.length
      return context.json({ items, total: places.length, limit, offset, hasMore, maxPerMask: MOST_PLACES })
    })
    app.post(SCENES, async (context) => {
      const places = own(context)
      if (places.length >= MOST_PLACES) throw new ApiFailure(409, 'scene_limit_reached')
      const read = await readPlace(context)
      const place: Place = { sceneId: randomUUID(), name: '', description: '', imageObjectKey: null, ...read }
      places.unshift(place)
      backend.state.changed()
      return context.json({ scene: toWire(place) })
    })
    // Has to be registered before the patch route with `:id`, which would otherwise take "reorder"
    // for an id.
    app.patch(`${SCENES}/reorder`, async (context) => {
      const places = own(context)
      const order = [(await readJson(context)).sceneIds].flat().map(text)
      // Listed places get their index, unlisted ones the end: with 3 ids, index 0 gives 4 % 4 = 0,
      // and a missing one gives 3 % 4 = 3. The sort is stable, so unlisted places keep their order
      // among themselves.
      const place = ({ sceneId }: Place) => (order.indexOf(sceneId) + order.length + 1) % (order.length + 1)
      places.sort((a, b) => place(a) - place(b))
      backend.state.changed()
      return context.json({ ok: true })
    })
    app.get(`${SCENES}/describe-from-image/quota`, (context) =>
      context.json(quotaOf(context.get('session').userId)),
    )
    app.post(`${SCENES}/describe-from-image`, async (context) => {
      const { userId } = context.get('session')
      const body = await readJson(context)
      const key = ownMediaKey(backend, userId, body.objectKey)
      const requestId = text(body.requestId) || randomUUID()
      // Read before the count goes up, or the third description, still free, would be charged.
      const charged = quotaOf(userId).willCharge
      const paid = charged ? payBattery(backend, userId) : null
      const { described } = meetIn(backend)
      // Counted at once and not when the answer comes, so requests made in the meantime see the
      // smaller quota.
      described[userId] = (described[userId] ?? 0) + 1
      backend.state.changed()
      const answer = (payload: Record<string, unknown>) =>
        backend.hub.command(userId, {
          appId: 'jianmian',
          commandType: 'jianmian.scene_image_describe',
          payload: { requestId, ...payload },
        })
      backend.later(LOOKING_MS, () => {
        if (takeFailure(userId, 'description')) {
          // A failure gives back what the request took: the battery if one was paid, otherwise the
          // free description.
          if (paid) releaseBatteries(backend, userId, paid)
          else described[userId]! -= 1
          backend.state.changed()
          answer({ status: 'failed', error: 'scene_image_unreadable', batteryCompensated: paid !== null })
          return
        }
        const description = SEEN_IN_PICTURES[key.charCodeAt(key.length - 6) % SEEN_IN_PICTURES.length]
        // The quota is worked out afresh here, as other requests may have used some of it during
        // the wait.
        answer({ status: 'completed', description, charged, ...quotaOf(userId) })
      })
      return context.json({ requestId })
    })
    app.patch(`${SCENES}/:id`, async (context) => {
      // The input is read and checked in full before anything is assigned, so a refused patch
      // leaves the place untouched.
      const place = Object.assign(find(context), await readPlace(context))
      backend.state.changed()
      return context.json({ scene: toWire(place) })
    })
    app.delete(`${SCENES}/:id`, (context) => {
      const places = own(context)
      // `find` throws for an unknown id before `splice` runs; an index of -1 would remove the last
      // place.
      places.splice(places.indexOf(find(context)), 1)
      backend.state.changed()
      return context.json({ ok: true })
    })
    app.get('/media/meet/:file', (context) => {
      // A name that isn't digits and `.svg` becomes index -1, which finds nothing and ends in the
      // 404.
      const place = PLACES[Number(/^(\d+)\.svg$/.exec(context.req.param('file'))?.[1] ?? -1)]
      if (!place) throw new ApiFailure(404, 'not_found')
      return svgAnswer(MEETING_PLACES[place.art]())
    })
  }
}
