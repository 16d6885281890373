/*
 * Sells finished text for the blank parts of a character's description. A signal composes the
 * blocks at once, charges the batteries and stores a record that becomes ready later; the client
 * then asks for it by id until the blocks appear. No timer is involved, as readiness is worked out
 * from the clock at each request. The records sit in the backend's saved state and go when their
 * owner goes.
 */
import { randomUUID } from 'node:crypto'
import { spendBatteries } from '../battery/assets'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, isRecord, text } from '../http'
import { writeDetail } from '../people/detail-writing'
import { onPeopleGone } from './characters'

interface CompletionRecord {
  publicId: string
  ownerUserId: string
  blocks: { key: string; title: string; content: string }[]
  /** Milliseconds since 1970. */
  readyAt: number
}

/**
 * Both the quote and the charge use this number, so the price shown is the price taken.
 */
const PRICE = 3
const WRITING_MS = 7000

const completionsIn = (backend: Backend) =>
  backend.state.slice('detailCompletions', () => ({ completions: [] as CompletionRecord[] })).completions

/** Writes what is still missing of a character's long description. */
export const detailCompletions: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => {
    const all = completionsIn(backend)
    // Replaced in place, because the array belongs to the saved state; a new array in a local
    // variable would leave the old records there.
    all.splice(0, all.length, ...all.filter(({ ownerUserId }) => ownerUserId !== userId))
  })

  return {
    routes(app) {
      app.get('/v1/tuijian/writer-detail-completion/quote', (context) =>
        context.json({ amount: PRICE, free: false }),
      )
      app.get('/v1/tuijian/writer-detail-completions/:id', (context) => {
        const { userId } = context.get('session')
        const id = context.req.param('id')
        // The owner must match too, so another user's id gets the same 404 as an unknown one.
        const found = completionsIn(backend).find(
          (each) => each.publicId === id && each.ownerUserId === userId,
        )
        if (!found) throw new ApiFailure(404, 'completion_not_found')
        const isReady = Date.now() >= found.readyAt
        return context.json({
          completion: {
            publicId: id,
            status: isReady ? 'generated' : 'processing',
            blocks: isReady ? found.blocks : [],
          },
        })
      })
    },
    signals: {
      'tuijian.writer_detail_completion_request': ({ userId, payload }) => {
        // With a request at 1,000,000 the blocks show from 1,007,000 on; with the instant setting
        // they are ready at the first look, since equal times count as ready.
        const completion: CompletionRecord = {
          publicId: randomUUID(),
          ownerUserId: userId,
          blocks: blocksFor(payload),
          readyAt: Date.now() + (backend.settings.instant ? 0 : WRITING_MS),
        }
        // Charged before storing, so a payment that throws leaves no completion behind.
        spendBatteries(backend, userId, PRICE, '补全角色设定')
        completionsIn(backend).push(completion)
        backend.state.changed()
        return { completionId: completion.publicId }
      },
    },
  }
}

/**
 * The payload is unchecked input: a profile that isn't a record counts as empty, and entries that
 * aren't records are dropped.
 */
function blocksFor({ profile, filled, blanks }: Record<string, unknown>): CompletionRecord['blocks'] {
  const given = isRecord(profile) ? profile : {}
  const recordsIn = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : [])
  const written = recordsIn(filled).map(({ key }) => key)
  const known = {
    name: text(given.name),
    gender: text(given.gender),
    age: text(given.age),
    personality: text(given.personality),
    occupation: text(given.occupation),
    hobbies: text(given.hobbies),
  }
  // A blank whose key is already among the filled ones, or for which no text comes back, adds
  // nothing to the result.
  return recordsIn(blanks).flatMap(({ key, title, maxLength }) => {
    const content = written.includes(key) ? null : writeDetail(text(key), known)
    return content
      ? [{ key: text(key), title: text(title), content: content.slice(0, Number(maxLength)) }]
      : []
  })
}
