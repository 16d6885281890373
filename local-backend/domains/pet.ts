/*
 * Lets a companion speak short batches of lines to a user, separately for every mask, which is the
 * character the user acts as. HTTP routes find the mask in a query parameter, while signals find
 * it through the account in their envelope. A tap leads to a delayed batch that is stored and
 * pushed through the hub, and the routes later read the same stored lines. Bindings choose who
 * speaks, and reading a message changes its stored line in place.
 */
import { randomUUID } from 'node:crypto'
import type { CreateDomain } from '../context'
import { ApiFailure, text, type RequestContext } from '../http'
import { PET_LINES } from '../people/pet-lines'
import { charactersOf, findCharacter, onPeopleGone, ownCharacter } from './characters'

interface Line {
  messageId: string
  petCharacterId: string
  batchId: string
  displayOrder: number
  text: string
  status: 'unread' | 'read'
  createdAt: string
  readAt: string | null
}

interface Pets {
  /** Each by the identity that has the pet. */
  bindings: Record<string, string>
  lines: Record<string, Line[]>
}

const APP = 'corvanepet'
const KEPT = 50

/** The small companion on the screen's edge: a friend whom the user chose, or whoever feels like talking. */
export const pet: CreateDomain = (backend) => {
  const state = backend.state.slice<Pets>('pets', () => ({ bindings: {}, lines: {} }))
  // Sweeps both maps for masks that no longer exist. A binding whose pet is gone may stay, because
  // speakerOf then finds no match and falls back.
  onPeopleGone(backend, () => {
    for (const byMask of [state.bindings, state.lines]) {
      for (const mask of Object.keys(byMask)) if (!findCharacter(backend, mask)) delete byMask[mask]
    }
  })

  // A missing parameter becomes an empty id, so ownCharacter decides on it like on any other id.
  const maskOf = (context: RequestContext): string =>
    ownCharacter(backend, context.get('session').userId, context.req.query('maskCharacterId') ?? '').id
  // Returns the bound friend if it is still among the user's npc characters, otherwise the first
  // npc, or undefined when there is none. The mask itself is left out, so nobody talks to
  // themselves.
  const speakerOf = (userId: string, mask: string) => {
    const friends = charactersOf(backend, userId).filter(
      ({ characterType, id }) => characterType === 'npc' && id !== mask,
    )
    return friends.find(({ id }) => id === state.bindings[mask]) ?? friends[0]
  }
  const linesOf = (mask: string) => (state.lines[mask] ??= [])

  /** Signals name who acts, in their envelope. */
  const actingMask = (userId: string, envelope: Record<string, unknown>): string => {
    // Lowercased before the comparison, so the envelope may write the account in capitals.
    const account = text(envelope.virtualAccountId).toLowerCase()
    const acting = charactersOf(backend, userId).find(({ virtualAccountId }) => virtualAccountId === account)
    if (!acting) throw new ApiFailure(400, 'no_active_mask')
    return acting.id
  }

  // Does nothing when there is no npc to speak. The speaker is looked up when this runs, so a
  // binding made between the tap and the batch already counts.
  function speak(userId: string, mask: string): void {
    const speaker = speakerOf(userId, mask)
    if (!speaker) return
    const batch = PET_LINES[linesOf(mask).length % PET_LINES.length] ?? []
    const batchId = randomUUID()
    const messages = batch.map((line, displayOrder): Line => ({
      messageId: randomUUID(),
      petCharacterId: speaker.id,
      batchId,
      displayOrder,
      text: line,
      status: 'unread',
      createdAt: new Date().toISOString(),
      readAt: null,
    }))
    // Drops the oldest lines beyond KEPT: 49 stored and 3 new make 52, so the first 2 go. This
    // puts a new array in place, so an array taken from linesOf earlier is stale afterwards.
    state.lines[mask] = [...linesOf(mask), ...messages].slice(-KEPT)
    backend.state.changed()
    backend.hub.command(userId, {
      appId: APP,
      commandType: 'pet.batch_appended',
      payload: { maskCharacterId: mask, petCharacterId: speaker.id, batchId, messages },
    })
  }

  return {
    routes(app) {
      app.get(`/v1/${APP}/speaker`, (context) => {
        const mask = maskOf(context)
        const speaker = speakerOf(context.get('session').userId, mask)
        if (!speaker) return context.json({ petCharacterId: null })
        const { id: petCharacterId, displayName, avatarUrl } = speaker
        // Compares with the speaker actually chosen, so a binding to somebody gone is reported as
        // a monologue by the fallback friend.
        const source = state.bindings[mask] === petCharacterId ? 'binding' : 'monologue'
        return context.json({ petCharacterId, displayName, avatarUrl, source })
      })
      app.get(`/v1/${APP}/messages`, (context) =>
        context.json({ items: linesOf(maskOf(context)).slice(-(Number(context.req.query('limit')) || 5)) }),
      )
      app.get(`/v1/${APP}/unread-count`, (context) =>
        // Only what the app still shows can be read there.
        context.json({
          unread: linesOf(maskOf(context))
            .slice(-5)
            .filter(({ status }) => status === 'unread').length,
        }),
      )
    },
    signals: {
      'pet.tap': ({ userId, envelope }) => {
        // Resolved before the delay, so an unknown account fails the signal itself and not the
        // timer.
        const mask = actingMask(userId, envelope)
        backend.later(1600, () => speak(userId, mask))
        return {}
      },
      'pet.bind': ({ userId, envelope, payload }) => {
        const { id } = ownCharacter(backend, userId, text(payload.petCharacterId))
        state.bindings[actingMask(userId, envelope)] = id
        backend.state.changed()
        return {}
      },
      'pet.unbind': ({ userId, envelope }) => {
        delete state.bindings[actingMask(userId, envelope)]
        backend.state.changed()
        return {}
      },
      'pet.message_read': ({ userId, envelope, payload }) => {
        const line = linesOf(actingMask(userId, envelope)).find(
          ({ messageId }) => messageId === payload.messageId,
        )
        // An unknown message id is passed over without an error, and a repeated signal renews
        // readAt.
        if (line) Object.assign(line, { status: 'read', readAt: new Date().toISOString() })
        backend.state.changed()
        return {}
      },
    },
  }
}
