/*
 * Keeps three lists of reusable texts per user, for occupation, hobbies and personality, and
 * answers successful requests with that user's whole library. The lists live in one state slice
 * keyed by user id, and libraryOf adds an empty library at the first request. Adding works for all
 * three kinds, while changing a text is for personality entries only.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'

interface Entry {
  id: string
  text: string
}
type Library = Record<'occupation' | 'hobbies' | 'personality', Entry[]>

const PATH = '/v1/me/writer-customs'
/**
 * Maps the kind that a request names to the list that holds it; 'hobby' is stored under 'hobbies'.
 */
const LISTS = { occupation: 'occupation', hobby: 'hobbies', personality: 'personality' } as const
const MOST_ENTRIES = 20

/**
 * hasOwn looks at own keys only, so an inherited name such as 'toString' isn't taken for a kind.
 */
const isKind = (kind: string): kind is keyof typeof LISTS => Object.hasOwn(LISTS, kind)

function validText(kind: keyof typeof LISTS, given: unknown): string {
  const value = text(given)
  // Personality may be a longer passage of up to 300 characters. The other two allow 100 and no
  // '、', the mark that separates items in a Chinese list.
  const isFitting =
    kind === 'personality' ? value.length <= 300 : value.length <= 100 && !value.includes('、')
  if (!value || !isFitting) throw new ApiFailure(400, 'invalid_text')
  return value
}

/** What a user wrote for one character, to be offered for the next. */
export const writerCustoms: CreateDomain = ({ state }) => {
  const all = state.slice<Record<string, Library>>('writerCustoms', () => ({}))
  const libraryOf = (userId: string): Library =>
    (all[userId] ??= { occupation: [], hobbies: [], personality: [] })

  return {
    routes(app) {
      app.get(PATH, (context) => context.json({ library: libraryOf(context.get('session').userId) }))

      app.post(PATH, async (context) => {
        const body = await readJson(context)
        const kind = text(body.kind)
        const id = text(body.id)
        if (!isKind(kind) || !id) throw new ApiFailure(400, 'invalid_entry')
        const entry = { id, text: validText(kind, body.text) }
        const library = libraryOf(context.get('session').userId)
        const entries = library[LISTS[kind]]
        // The same entry again is a request that was repeated.
        if (!entries.some((each) => each.id === id || each.text === entry.text)) {
          entries.push(entry)
          // Drops the oldest entries from the front: with 21 there is 1 to remove. Below the limit
          // the count is negative, which splice treats as 0.
          entries.splice(0, entries.length - MOST_ENTRIES)
          state.changed()
        }
        return context.json({ library })
      })

      app.patch(`${PATH}/:id`, async (context) => {
        const library = libraryOf(context.get('session').userId)
        const entry = library.personality.find(({ id }) => id === context.req.param('id'))
        if (!entry) throw new ApiFailure(404, 'not_found')
        // validText throws before the assignment, so a refused text leaves the old one in place.
        entry.text = validText('personality', (await readJson(context)).text)
        state.changed()
        return context.json({ library })
      })

      app.delete(`${PATH}/:id`, (context) => {
        const library = libraryOf(context.get('session').userId)
        // The request carries an id but no kind, so the lists are searched for the one that holds
        // it.
        const entries = Object.values(library).find((list) =>
          list.some(({ id }) => id === context.req.param('id')),
        )
        if (!entries) throw new ApiFailure(404, 'not_found')
        entries.splice(
          entries.findIndex(({ id }) => id === context.req.param('id')),
          1,
        )
        state.changed()
        return context.json({ library })
      })
    },
  }
}
