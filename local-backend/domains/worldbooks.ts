/*
 * Serves a user's story worlds and the settings written for each, all kept in one slice of the
 * backend state. Looking up a world goes through worldbooksOf, which gives a user a starter world
 * the first time and then filters by owner, so the id of somebody else's world is answered with
 * the same 404 as an unknown one. Entries name their world but no owner, so access to an entry is
 * decided through its world. Each route that writes calls backend.state.changed() once the records
 * are altered.
 */
import { randomUUID } from 'node:crypto'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { charactersOf, onPeopleGone } from './characters'

/**
 * Routes send this record as it is stored, so a field added here also shows up in the answers to
 * the client.
 */
interface WorldbookRecord {
  id: string
  ownerUserId: string
  name: string
  description: string
  createdAt: string
}

interface EntryRecord {
  id: string
  worldbookId: string
  title: string
  content: string
  enabled: boolean
  createdAt: string
}

interface Worlds {
  worldbooks: WorldbookRecord[]
  /** In order of creation: the first entry of a world carries its description. */
  entries: EntryRecord[]
  /** Users who were given their first world; it doesn't come back after they delete it. */
  welcomed: string[]
}

const FIRST_WORLD = {
  name: '日常世界',
  description: '和现实相近的当代城市。有早高峰和便利店，也有海边的末班车，故事从普通的一天开始。',
}
const MAX_LENGTH = 2000

const worldsIn = (backend: Backend): Worlds =>
  backend.state.slice<Worlds>('worlds', () => ({ worldbooks: [], entries: [], welcomed: [] }))

function worldbooksOf(backend: Backend, userId: string): WorldbookRecord[] {
  const { worldbooks, entries, welcomed } = worldsIn(backend)
  // The first lookup for a user writes state, even when it comes from a GET. Pushing onto the
  // destructured arrays reaches the slice because they are the very arrays that it holds.
  if (!welcomed.includes(userId)) {
    welcomed.push(userId)
    const world = newWorldbook(userId, FIRST_WORLD)
    worldbooks.push(world)
    entries.push(newEntry(world.id, { title: world.name, content: world.description, enabled: true }))
    backend.state.changed()
  }
  return worldbooks.filter(({ ownerUserId }) => ownerUserId === userId)
}

/**
 * Hands out the stored record itself, which is why PATCH can alter a world with Object.assign and
 * needn't put it back.
 */
export function ownWorldbook(backend: Backend, userId: string, id: string): WorldbookRecord {
  const found = worldbooksOf(backend, userId).find((world) => world.id === id)
  if (!found) throw new ApiFailure(404, 'worldbook_not_found', '世界不存在')
  return found
}

function newWorldbook(
  ownerUserId: string,
  given: Pick<WorldbookRecord, 'name' | 'description'>,
): WorldbookRecord {
  return { id: randomUUID(), ownerUserId, ...given, createdAt: new Date().toISOString() }
}

function newEntry(
  worldbookId: string,
  given: Pick<EntryRecord, 'title' | 'content' | 'enabled'>,
): EntryRecord {
  return { id: randomUUID(), worldbookId, ...given, createdAt: new Date().toISOString() }
}

/** The given fields of a body; text that is too long or a missing name is refused. */
function readTexts<Name extends string>(
  body: Record<string, unknown>,
  names: { title: Name; long: Name },
): Partial<Record<Name, string>> {
  const { title, long } = names
  const fields: Partial<Record<Name, string>> = {}
  // An absent key stays out of the result, so the Object.assign of a PATCH leaves that field
  // alone: { description: 'x' } changes the description and keeps the name.
  if (title in body) fields[title] = text(body[title])
  // A value that isn't a string, such as null, empties the long text and isn't refused.
  if (long in body) fields[long] = typeof body[long] === 'string' ? body[long] : ''
  // The title is undefined when its key was absent, which passes here; only a title that came out
  // empty is refused. For worlds the code is then name_required, for entries title_required.
  if (fields[title] === '') throw new ApiFailure(400, `${title}_required`, '名称不能为空')
  // The length is taken without surrounding spaces, though the text is stored with them: 2000
  // characters and a line break at the end pass, 2001 letters don't.
  if ((fields[long] ?? '').trim().length > MAX_LENGTH) {
    throw new ApiFailure(400, `${long}_too_long`, '内容请在 2000 字以内。')
  }
  return fields
}

/** The worlds in which personas live, and the settings that belong to each. */
export const worldbooks: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => {
    const worlds = worldsIn(backend)
    // The ids are gathered before anything is removed, because entries can be matched to the user
    // only through the worlds they belong to.
    const gone = worldbooksOf(backend, userId).map(({ id }) => id)
    worlds.worldbooks = worlds.worldbooks.filter(({ id }) => !gone.includes(id))
    worlds.entries = worlds.entries.filter(({ worldbookId }) => !gone.includes(worldbookId))
  })
  const worldOf = (context: RequestContext, id: string) =>
    ownWorldbook(backend, context.get('session').userId, id)
  const entryOf = (context: RequestContext) => {
    const found = worldsIn(backend).entries.find(({ id }) => id === context.req.param('id'))
    if (!found) throw new ApiFailure(404, 'worldbook_entry_not_found', '设定不存在')
    // Called for its check alone: it throws a 404 when the entry's world isn't one of this user's.
    worldOf(context, found.worldbookId)
    return found
  }
  const WORLD_TEXTS = { title: 'name', long: 'description' } as const
  const ENTRY_TEXTS = { title: 'title', long: 'content' } as const

  return {
    routes(app) {
      app.get('/v1/worldbooks', (context) =>
        context.json({ items: worldbooksOf(backend, context.get('session').userId) }),
      )
      app.post('/v1/worldbooks', async (context) => {
        // The empty name lies beneath the body, so a request without a name counts as one with an
        // empty name and is refused. PATCH passes the bare body, where a missing name means no
        // change.
        const { name, description = '' } = readTexts({ name: '', ...(await readJson(context)) }, WORLD_TEXTS)
        const world = newWorldbook(context.get('session').userId, { name: name ?? '', description })
        worldsIn(backend).worldbooks.push(world)
        backend.state.changed()
        return context.json(world)
      })
      app.get('/v1/worldbooks/:id', (context) => context.json(worldOf(context, context.req.param('id'))))
      app.patch('/v1/worldbooks/:id', async (context) => {
        const world = worldOf(context, context.req.param('id'))
        // readTexts throws before Object.assign runs, so a refused request leaves the world wholly
        // unchanged.
        Object.assign(world, readTexts(await readJson(context), WORLD_TEXTS))
        backend.state.changed()
        return context.json(world)
      })
      app.delete('/v1/worldbooks/:id', (context) => {
        const { id } = worldOf(context, context.req.param('id'))
        const worlds = worldsIn(backend)
        // filter makes new arrays, so they must be assigned through the slice object; assigning to
        // a destructured variable would leave the stored lists as they were.
        worlds.worldbooks = worlds.worldbooks.filter((world) => world.id !== id)
        worlds.entries = worlds.entries.filter(({ worldbookId }) => worldbookId !== id)
        // Characters outlive their world. Their link is cleared so that none of this user's
        // characters points to a world that no longer exists.
        for (const character of charactersOf(backend, context.get('session').userId)) {
          if (character.worldbookId === id) character.worldbookId = null
        }
        backend.state.changed()
        return context.body(null, 204)
      })

      app.get('/v1/worldbook/entries', (context) => {
        const { id } = worldOf(context, text(context.req.query('worldbookId')))
        return context.json({
          items: worldsIn(backend).entries.filter(({ worldbookId }) => worldbookId === id),
        })
      })
      app.post('/v1/worldbook/entries', async (context) => {
        const body = await readJson(context)
        // The world is checked before the texts, so a bad title sent for an unknown world gives
        // the 404 and not the 400.
        const { id } = worldOf(context, text(body.worldbookId))
        const { title, content = '' } = readTexts({ title: '', ...body }, ENTRY_TEXTS)
        // An entry is on unless the body says exactly false; leaving the field out, or sending
        // null, gives true.
        const entry = newEntry(id, { title: title ?? '', content, enabled: body.enabled !== false })
        worldsIn(backend).entries.push(entry)
        backend.state.changed()
        return context.json(entry)
      })
      app.get('/v1/worldbook/entries/:id', (context) => context.json(entryOf(context)))
      app.patch('/v1/worldbook/entries/:id', async (context) => {
        const entry = entryOf(context)
        const body = await readJson(context)
        Object.assign(entry, readTexts(body, ENTRY_TEXTS))
        // Here only a real boolean counts, so a PATCH that leaves enabled out, or sends null,
        // keeps the present setting.
        if (typeof body.enabled === 'boolean') entry.enabled = body.enabled
        backend.state.changed()
        return context.json(entry)
      })
      app.delete('/v1/worldbook/entries/:id', (context) => {
        const { id } = entryOf(context)
        const worlds = worldsIn(backend)
        worlds.entries = worlds.entries.filter((entry) => entry.id !== id)
        backend.state.changed()
        return context.body(null, 204)
      })
    },
  }
}
