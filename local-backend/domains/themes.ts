/*
 * Serves the slots a theme can set and lets a user list, make, edit, clone and delete presets.
 * Listing, reading and cloning go through presetsFor, while editing and deleting look in the
 * caller's own collection with ownIn. Writing handlers alter the collection first and then answer
 * through change, which marks the state as changed. Two hooks, set when the domain is created,
 * answer whether a media key is in use and drop the collection of a user who is gone.
 */
import { randomUUID } from 'node:crypto'
import type { CreateDomain } from '../context'
import { readJson, text } from '../http'
import { affected, missing, ownIn, readName, readValues, userOf } from '../themes/requests'
import { THEME_SLOTS } from '../themes/slots'
import { collectionOf, presetsFor, themesIn } from '../themes/theme-state'
import { onPeopleGone } from './characters'
import { onMediaUseAsked } from './media'
import { forgetPreset, presetIdsOf } from './shell'

const PRESETS = '/v1/themes/presets'

/** What a theme can set, and the themes there are. */
export const themes: CreateDomain = (backend) => {
  const change = <T>(answer: T): T => {
    backend.state.changed()
    return answer
  }
  // Searches the themes as one JSON text, so a key counts as used wherever it occurs, also inside
  // a longer value: "image:bag.png" keeps "bag.png" in use.
  onMediaUseAsked(backend, (key) => JSON.stringify(themesIn(backend)).includes(key))
  onPeopleGone(backend, (userId) => {
    delete themesIn(backend).collections[userId]
  })

  return {
    routes(app) {
      app.get('/v1/themes/slots', (context) => context.json({ items: THEME_SLOTS }))

      app.get(PRESETS, (context) => context.json({ items: presetsFor(backend, userOf(context)) }))
      app.post(PRESETS, async (context) => {
        const { displayName, values } = await readJson(context)
        const preset = {
          id: randomUUID(),
          source: 'user' as const,
          displayName: readName(displayName),
          description: null,
          values: readValues(values),
        }
        collectionOf(backend, userOf(context)).presets.push(preset)
        return context.json(change(preset))
      })
      app.get(`${PRESETS}/:id`, (context) => {
        const preset = presetsFor(backend, userOf(context)).find(({ id }) => id === context.req.param('id'))
        if (!preset) throw missing()
        return context.json(preset)
      })
      app.patch(`${PRESETS}/:id`, async (context) => {
        const preset = ownIn(collectionOf(backend, userOf(context)).presets, context.req.param('id'))
        const { displayName, description, values } = await readJson(context)
        if (displayName !== undefined) preset.displayName = readName(displayName)
        if (description !== undefined) preset.description = text(description) || null
        // The values are replaced as a whole, not merged: a slot left out of the new set is gone
        // from the preset. Leaving out the field itself keeps the old ones.
        if (values !== undefined) preset.values = readValues(values)
        return context.json(change(preset))
      })
      app.delete(`${PRESETS}/:id`, (context) => {
        const collection = collectionOf(backend, userOf(context))
        const { id } = ownIn(collection.presets, context.req.param('id'))
        collection.presets = collection.presets.filter((preset) => preset.id !== id)
        // Characters can still refer to the deleted id, so the shell has to let go of it too.
        forgetPreset(backend, id)
        return context.body(change(null), 204)
      })
      app.get(`${PRESETS}/:id/impact`, (context) =>
        context.json(
          affected(backend, userOf(context), (characterId) =>
            presetIdsOf(backend, characterId).includes(context.req.param('id')),
          ),
        ),
      )
      app.post(`${PRESETS}/:id/clone`, async (context) => {
        const source = presetsFor(backend, userOf(context)).find(({ id }) => id === context.req.param('id'))
        if (!source) throw missing()
        const displayName = readName((await readJson(context)).displayName)
        // The deep clone keeps the copy from sharing its values with the source. The fields after
        // the spread replace the source's id, origin and name; its description is carried over.
        const copy = { ...structuredClone(source), id: randomUUID(), source: 'user' as const, displayName }
        collectionOf(backend, userOf(context)).presets.push(copy)
        return context.json(change(copy))
      })
    },
  }
}
