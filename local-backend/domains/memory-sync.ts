/*
 * Serves the memories of all the user's characters as one feed, ordered by update time and then by
 * id, that a device reads in pages. Each answer names its newest and oldest place, which the
 * device can send back as the bounds of its next request.
 */
import type { CreateDomain } from '../context'
import { memoriesOf, type MemoryRecord } from './memories'

interface Place {
  at: string
  id: string
}

const PAGE_MAX = 100

/**
 * Pads milliseconds to six digits, ".123Z" to ".123000Z". Places are compared as text, so both
 * sides need the same form.
 */
const placeOf = ({ updatedAt, id }: MemoryRecord): Place => ({ at: updatedAt.replace(/Z$/, '000Z'), id })
const compare = (a: Place, b: Place): number =>
  a.at === b.at ? (a.id < b.id ? -1 : 1) : a.at < b.at ? -1 : 1

/** The changes of what characters remember, for copies on the user's devices. Newest first. */
export const memorySync: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/sync/memory/changes', (context) => {
      const query = context.req.query()
      const limit = Math.min(PAGE_MAX, Number(query.limit) || PAGE_MAX)
      const named = (at: string | undefined, id: string | undefined): Place | null =>
        at ? { at, id: id ?? '' } : null
      const above = named(
        query.after ?? query.since ?? query.floor,
        query.afterId ?? query.sinceId ?? query.floorId,
      )
      const below = named(query.before, query.beforeId)

      const rising = memoriesOf(backend, context.get('session').userId)
        .map((memory) => ({ memory, place: placeOf(memory) }))
        .filter(({ place }) => (!above || compare(place, above) > 0) && (!below || compare(place, below) < 0))
        .toSorted((a, b) => compare(a.place, b.place))
      // Going forward takes the items nearest the cursor, so none are skipped; otherwise the
      // latest ones are taken. Either way a page runs from oldest to newest.
      const page = query.after ? rising.slice(0, limit) : rising.slice(-limit)
      return context.json({
        items: page.map(({ memory, place }) => ({ ...memory, syncAt: place.at })),
        newest: page.at(-1)?.place ?? null,
        oldest: page[0]?.place ?? null,
      })
    })
  },
})
