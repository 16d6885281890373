/*
 * Keeps a list of short memories for each character in one state slice and lets the owner list,
 * add, edit, restore and delete them over HTTP. Facts told in chat also become memories after a
 * delay, unless a similar one is already there. Requests reach a list through the session's user
 * and the character in the path, so a point is only looked for among that character's own. Text is
 * compared by shared pairs of letters before it is stored, and adding, editing or deleting also
 * pushes a hint to the user's devices.
 */
import { randomUUID } from 'node:crypto'
import { onTold } from '../chat/small-commands'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { factsIn } from '../people/facts'
import { charactersOf, findCharacter, onPeopleGone, ownCharacter } from './characters'
import { proactiveSettingOf, proactiveSettingsOf } from './proactive-settings'

export interface MemoryRecord {
  id: string
  contentZh: string
  importance: number
  tag?: string
  createdAt: string
  updatedAt: string
  /**
   * Absent on an active memory. Forgetting sets it and leaves the record in the list, so restoring
   * only has to delete it.
   */
  forgottenAt?: string
}

const MAX_LENGTH = 300
const PAGE_MAX = 50
/** What was told in a chat is kept some minutes later. */
const KEEPS_AFTER_MS = 180_000
/** Above this share of common pairs of letters two memories say the same. */
const SIMILAR = 0.6

const memoriesIn = (backend: Backend) =>
  backend.state.slice<Record<string, MemoryRecord[]>>('memories', () => ({}))

/**
 * Stores the empty list on first use, so whatever a caller pushes into or splices from the result
 * changes the state itself.
 */
const pointsOf = (backend: Backend, characterId: string) => (memoriesIn(backend)[characterId] ??= [])

export function memoriesOf(backend: Backend, userId: string): MemoryRecord[] {
  return charactersOf(backend, userId).flatMap(({ id }) => pointsOf(backend, id))
}

/** The user's other devices keep copies; they are told what is gone and when to look again. */
function announce(backend: Backend, userId: string, removedIds: string[] = []): void {
  backend.state.changed()
  backend.hub.push(userId, { type: 'sync.hint', removedIds })
}

export function copyMemories(backend: Backend, fromId: string, toId: string): void {
  // Replaces any list the target had. Each copy gets a fresh id, because points are found by id,
  // but keeps its times and its forgotten mark.
  memoriesIn(backend)[toId] = pointsOf(backend, fromId).map((point) => ({ ...point, id: randomUUID() }))
  backend.state.changed()
}

/**
 * The times come from toISOString, so comparing them as text also orders them by time. Equal
 * importance falls back to the newest first.
 */
const ORDERS: Record<string, (a: MemoryRecord, b: MemoryRecord) => number> = {
  created: (a, b) => b.createdAt.localeCompare(a.createdAt),
  updated: (a, b) => b.updatedAt.localeCompare(a.updatedAt),
  importance: (a, b) => b.importance - a.importance || b.createdAt.localeCompare(a.createdAt),
}

/**
 * Punctuation and spaces are dropped first, so they never make two texts differ. The last letter
 * stands alone: "abc" gives ab, bc and c, and even a single letter yields one entry.
 */
function pairsIn(content: string): Set<string> {
  const letters = [...content.replace(/[\p{P}\p{Z}]/gu, '')]
  return new Set(letters.map((letter, at) => letter + (letters[at + 1] ?? '')))
}

/**
 * Divides the common pairs by the smaller set, so a short text contained in a long one still
 * scores high. "abcd" and "abc" share ab and bc out of three, about 0.67, which is above the
 * limit. The floor of 1 avoids dividing by zero when a text holds only punctuation.
 */
function similarity(a: string, b: string): number {
  const [one, other] = [pairsIn(a), pairsIn(b)]
  const common = [...one].filter((pair) => other.has(pair)).length
  return common / Math.max(1, Math.min(one.size, other.size))
}

function readMemory(body: Record<string, unknown>): Pick<MemoryRecord, 'contentZh' | 'importance' | 'tag'> {
  const contentZh = text(body.contentZh)
  const importance = Number(body.importance)
  if (!contentZh) throw new ApiFailure(400, 'content_required', '记忆内容不能为空')
  if (contentZh.length > MAX_LENGTH) throw new ApiFailure(400, 'content_too_long', '记忆内容请在 300 字以内')
  // Written as a negated range so that NaN, which a missing importance becomes, is refused too.
  if (!(importance >= 0 && importance <= 1)) throw new ApiFailure(400, 'invalid_importance')
  // The tag key is left out when empty, so an edit without a tag keeps the old one when the result
  // is assigned over the point.
  return { contentZh, importance, ...(text(body.tag) && { tag: text(body.tag) }) }
}

/** What characters remember. */
export const memories: CreateDomain = (backend) => {
  onPeopleGone(backend, () => {
    for (const id of Object.keys(memoriesIn(backend))) {
      if (!findCharacter(backend, id)) delete memoriesIn(backend)[id]
    }
  })
  onTold(backend, ({ text: said, character }) => {
    const fact = factsIn([said])[0]
    // The user's general setting and the one for this character must both allow it. They are read
    // when the words are said, not when the delay ends.
    const isOn = [proactiveSettingsOf(backend, character.ownerUserId), proactiveSettingOf(backend, character)]
    if (!fact || !isOn.every(({ autoMemoryEnabled }) => autoMemoryEnabled)) return
    const contentZh = fact.kind === 'name' ? `对方叫${fact.value}` : `对方说过：${said.trim().slice(0, 80)}`
    backend.later(KEEPS_AFTER_MS, () => {
      // The list is fetched after the delay, so memories added in the meantime count as well.
      // Forgotten ones are compared too, which keeps a forgotten fact from being learned again.
      const points = pointsOf(backend, character.id)
      if (points.some((point) => similarity(point.contentZh, contentZh) > SIMILAR)) return
      const now = new Date().toISOString()
      points.push({ id: randomUUID(), contentZh, importance: 0.5, createdAt: now, updatedAt: now })
      announce(backend, character.ownerUserId)
    })
  })
  const pointsFor = (context: RequestContext) => {
    const { id } = ownCharacter(backend, context.get('session').userId, context.req.param('id') ?? '')
    return pointsOf(backend, id)
  }
  // Finds forgotten points as well as active ones, which restoring depends on.
  const pointFor = (context: RequestContext) => {
    const found = pointsFor(context).find(({ id }) => id === context.req.param('point'))
    if (!found) throw new ApiFailure(404, 'memory_point_not_found', '记忆不存在')
    return found
  }
  const pageOf = (context: RequestContext, points: MemoryRecord[]) => {
    const { limit, offset, sort = '' } = context.req.query()
    const from = Math.max(0, Number(offset) || 0)
    // A limit of 0 or no number becomes 5, -3 becomes 1 and 200 becomes 50. Sorting makes a new
    // array, so the stored order stays as it was.
    const size = Math.min(PAGE_MAX, Math.max(1, Number(limit) || 5))
    return points.toSorted(ORDERS[sort] ?? ORDERS.created).slice(from, from + size)
  }
  const refuseSimilar = (points: MemoryRecord[], contentZh: string, own?: MemoryRecord) => {
    // An edited point is left out by identity, since it would otherwise match its own old text.
    // Forgotten points do not block a new one.
    const similarItems = points.filter(
      (point) => point !== own && !point.forgottenAt && similarity(point.contentZh, contentZh) > SIMILAR,
    )
    if (similarItems.length) {
      throw new ApiFailure(409, 'similar_memory_found', '已经有相似的记忆', { similarItems })
    }
  }

  return {
    routes(app) {
      const base = '/v1/memory/characters/:id/points'
      app.get(base, (context) => {
        const points = pointsFor(context)
        const active = points.filter(({ forgottenAt }) => !forgottenAt)
        return context.json({
          items: pageOf(context, active),
          activeTotal: active.length,
          forgottenTotal: points.length - active.length,
        })
      })
      app.get(`${base}/forgotten`, (context) => {
        const forgotten = pointsFor(context).filter(({ forgottenAt }) => forgottenAt)
        return context.json({ items: pageOf(context, forgotten), total: forgotten.length })
      })
      app.post(base, async (context) => {
        // The body is awaited before the list is fetched, so nothing can come between the
        // similarity check and the push.
        const body = await readJson(context)
        const points = pointsFor(context)
        const given = readMemory(body)
        if (body.force !== true) refuseSimilar(points, given.contentZh)
        const now = new Date().toISOString()
        const point = { id: randomUUID(), ...given, createdAt: now, updatedAt: now }
        points.push(point)
        announce(backend, context.get('session').userId)
        return context.json(point)
      })
      app.get(`${base}/:point`, (context) => context.json(pointFor(context)))
      app.patch(`${base}/:point`, async (context) => {
        const body = await readJson(context)
        const point = pointFor(context)
        const given = readMemory(body)
        // An edit that changes only the importance or tag skips the check, so a point once saved
        // by force can still be adjusted.
        if (body.force !== true && given.contentZh !== point.contentZh) {
          refuseSimilar(pointsFor(context), given.contentZh, point)
        }
        Object.assign(point, given, { updatedAt: new Date().toISOString() })
        announce(backend, context.get('session').userId)
        return context.json(point)
      })
      app.post(`${base}/:point/restore`, (context) => {
        const point = pointFor(context)
        delete point.forgottenAt
        backend.state.changed()
        return context.json(point)
      })
      app.delete(`${base}/:point`, (context) => {
        const points = pointsFor(context)
        // An unknown id throws inside pointFor before splice runs, so indexOf never hands it -1,
        // which would remove the last memory.
        const [gone] = points.splice(points.indexOf(pointFor(context)), 1)
        announce(backend, context.get('session').userId, gone && [gone.id])
        return context.body(null, 204)
      })
    },
    control(app) {
      /** Characters forget what they were told: `{userId, pointId}`. */
      app.post('/memories/forget', async (context) => {
        const { userId, pointId } = await readJson(context)
        const point = charactersOf(backend, text(userId))
          .flatMap(({ id }) => pointsOf(backend, id))
          .find(({ id }) => id === pointId)
        if (!point) throw new ApiFailure(404, 'memory_point_not_found')
        point.forgottenAt = new Date().toISOString()
        backend.state.changed()
        return context.json(point)
      })
    },
  }
}
