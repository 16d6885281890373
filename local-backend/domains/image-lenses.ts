/*
 * Manages the lenses that decide the style and the price of characters' photos. Official lenses
 * come from a fixed list; users add a few of their own, which live in the imageLenses state next
 * to each character's selection. The routes list, create, edit, delete and select lenses, while
 * lensEffectFor and lensCostFor answer from the same state what a character's next photo looks
 * like and costs. The first official lens is the default throughout.
 */
import { randomUUID } from 'node:crypto'
import { drawThroughLens, LENS_EFFECTS, portraitOf, type LensEffect } from '../art/lenses'
import { svgAnswer } from '../art/svg-answer'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { LENS_TRAITS, OFFICIAL_LENSES } from '../people/lenses'
import { onPeopleGone, ownCharacter } from './characters'
import { mediaUrl, onMediaUseAsked, ownMediaKey } from './media'

export interface UserLensRecord {
  id: string
  ownerUserId: string
  /**
   * Sent by the client, so that a repeated creation request finds the lens it already made.
   */
  clientRequestId: string
  displayName: string
  description: string
  kind: 'photo' | 'prompt'
  /**
   * Set for 'photo' lenses; null for 'prompt' lenses, which need promptText instead.
   */
  objectKey: string | null
  promptText: string
  trait: string
  /**
   * Copied from the trait whenever that is set, so the two must change together; traitOf returns
   * them as a pair.
   */
  batteryAmount: number
}

interface Lenses {
  own: UserLensRecord[]
  /** By character; whoever has none uses the first official lens. */
  selected: Record<string, string>
}

const LENS_MAX = 3
/**
 * How long the answer to a creation is held back, in milliseconds.
 */
const MAKING_MS = 4000
const SAMPLE_FACE = portraitOf('齐肩棕发')

const lensesIn = (backend: Backend): Lenses =>
  backend.state.slice<Lenses>('imageLenses', () => ({ own: [], selected: {} }))

const userLensesOf = (backend: Backend, userId: string) =>
  lensesIn(backend).own.filter(({ ownerUserId }) => ownerUserId === userId)

/**
 * A path with a leading slash replaces the request's path and query and keeps its scheme and host,
 * so clients get image addresses on the host they called.
 */
const absolute = (context: RequestContext, path: string) => new URL(path, context.req.url).href

export function officialLenses(context: RequestContext) {
  // The flag for position 0 has to agree with the OFFICIAL_LENSES[0] fallbacks below.
  return OFFICIAL_LENSES.map((lens, at) => ({
    ...lens,
    sampleImageUrl: absolute(context, `/media/lenses/${lens.id}.svg`),
    isDefault: at === 0,
  }))
}

export function userLenses(backend: Backend, context: RequestContext) {
  return userLensesOf(backend, context.get('session').userId).map((lens) => toWire(context, lens))
}

/** What a lens does to pictures; each of the users' own has taken one of the official styles. */
export function lensEffect(lensId: string): LensEffect {
  const official = LENS_EFFECTS.find((effect) => effect === lensId)
  // A user's lens is never given the first effect, so it always changes the picture's style from
  // that one.
  const [, ...styles] = LENS_EFFECTS
  // The first six characters of the id are read as a hex number and reduced to an index, so a lens
  // keeps its style without storing it. '00000a' is 10, which with four styles would pick index 2.
  // An id that doesn't start with a hex digit gives NaN, finds nothing and ends at 'film'.
  return official ?? styles[parseInt(lensId.slice(0, 6), 16) % styles.length] ?? 'film'
}

/** How the character's next photo will look. */
export function lensEffectFor(backend: Backend, characterId: string): LensEffect {
  return lensEffect(lensesIn(backend).selected[characterId] ?? OFFICIAL_LENSES[0]?.id ?? 'natural')
}

/** What a photo through the character's lens costs. */
export function lensCostFor(backend: Backend, characterId: string): number {
  const { selected, own } = lensesIn(backend)
  const known = [...OFFICIAL_LENSES, ...own]
  // A missing selection, or one that matches no lens, costs as much as the first official lens.
  return (known.find(({ id }) => id === selected[characterId]) ?? OFFICIAL_LENSES[0])?.batteryAmount ?? 0
}

/**
 * The owner, the request id and the object key stay on the server. A prompt is shown by its first
 * 60 characters at most, and 'photo' lenses have no promptPreview field at all.
 */
function toWire(context: RequestContext, lens: UserLensRecord) {
  const { id, displayName, description, kind, objectKey, promptText, trait, batteryAmount } = lens
  return {
    id,
    displayName,
    description,
    kind,
    trait,
    batteryAmount,
    sampleImageUrl: objectKey ? absolute(context, mediaUrl(objectKey)) : '',
    ...(kind === 'prompt' && { promptPreview: promptText.slice(0, 60) }),
  }
}

function traitOf(value: unknown) {
  // An empty value means 'portrait'; an unknown one is refused. The result uses the record's own
  // field names, so it can be spread into a new lens or assigned over an old one.
  const trait = LENS_TRAITS.find(({ id }) => id === (text(value) || 'portrait'))
  if (!trait) throw new ApiFailure(400, 'invalid_image_lens_trait')
  return { trait: trait.id, batteryAmount: trait.batteryAmount }
}

function readNewLens(backend: Backend, ownerUserId: string, body: Record<string, unknown>): UserLensRecord {
  // Anything other than 'prompt' is taken as 'photo', which then needs an object key that
  // ownMediaKey accepts.
  const kind = body.kind === 'prompt' ? 'prompt' : 'photo'
  const promptText = text(body.promptText)
  if (kind === 'prompt' && !promptText) throw new ApiFailure(400, 'prompt_text_required')
  return {
    id: randomUUID(),
    ownerUserId,
    clientRequestId: text(body.clientRequestId),
    displayName: text(body.displayName),
    description: text(body.description),
    kind,
    promptText,
    objectKey: kind === 'photo' ? ownMediaKey(backend, ownerUserId, body.objectKey) : null,
    ...traitOf(body.trait),
  }
}

/** The styles in which characters' photos are taken. */
export const imageLenses: CreateDomain = (backend) => {
  // Reports pictures that user lenses are based on as being in use.
  onMediaUseAsked(backend, (key) => lensesIn(backend).own.some(({ objectKey }) => objectKey === key))
  onPeopleGone(backend, (userId) => {
    const lenses = lensesIn(backend)
    lenses.own = lenses.own.filter(({ ownerUserId }) => ownerUserId !== userId)
  })
  const settingsOf = (context: RequestContext, characterId: string) => {
    const selected = lensesIn(backend).selected[characterId] ?? null
    const lenses = officialLenses(context)
    const own = userLenses(backend, context)
    // The selection is one id, but clients read it from two fields. It appears in the one whose
    // list contains it and the other is null; both are null when nothing is selected.
    const among = (all: { id: string }[]) => (all.some(({ id }) => id === selected) ? selected : null)
    return {
      lenses,
      selectedLensId: among(lenses),
      userLenses: own,
      selectedUserLensId: among(own),
      userLensMax: LENS_MAX,
      userLensBatteryAmount: traitOf('').batteryAmount,
      userLensTraits: LENS_TRAITS,
    }
  }
  const characterOf = (context: RequestContext) =>
    ownCharacter(backend, context.get('session').userId, context.req.param('id') ?? '')
  // Another user's lens answers like one that doesn't exist.
  const ownLens = (context: RequestContext) => {
    const own = userLensesOf(backend, context.get('session').userId)
    const lens = own.find(({ id }) => id === context.req.param('id'))
    if (!lens) throw new ApiFailure(404, 'user_image_lens_not_found')
    return lens
  }

  return {
    routes(app) {
      app.get('/media/lenses/:file', (context) => {
        const lens = OFFICIAL_LENSES.find(({ id }) => `${id}.svg` === context.req.param('file'))
        if (!lens) throw new ApiFailure(404, 'not_found')
        return svgAnswer(drawThroughLens(SAMPLE_FACE, lens.id))
      })
      app.get('/v1/characters/:id/image-lens', (context) =>
        context.json(settingsOf(context, characterOf(context).id)),
      )
      app.put('/v1/characters/:id/image-lens', async (context) => {
        const { id, ownerUserId } = characterOf(context)
        const lensId = text((await readJson(context)).lensId)
        // Just the owner's lenses are offered for selection, next to the official ones. An empty
        // lensId skips the check and removes the selection, which brings back the default.
        const known = [...OFFICIAL_LENSES, ...userLensesOf(backend, ownerUserId)]
        if (lensId && !known.some((lens) => lens.id === lensId))
          throw new ApiFailure(400, 'invalid_image_lens')
        if (lensId) lensesIn(backend).selected[id] = lensId
        else delete lensesIn(backend).selected[id]
        backend.state.changed()
        return context.json(settingsOf(context, id))
      })

      app.get('/v1/user-image-lenses', (context) =>
        context.json({ lenses: userLenses(backend, context), lensMax: LENS_MAX }),
      )
      app.post('/v1/user-image-lenses', async (context) => {
        const { userId } = context.get('session')
        const wanted = readNewLens(backend, userId, await readJson(context))
        const own = userLensesOf(backend, userId)
        // A request without an id never matches, not even an earlier one without an id, so each
        // such request makes a new lens.
        let lens = own.find(
          ({ clientRequestId }) => clientRequestId && clientRequestId === wanted.clientRequestId,
        )
        if (!lens) {
          // Reached for new lenses only: a repeated request still gets its lens when the user
          // already has three.
          if (own.length >= LENS_MAX) throw new ApiFailure(409, 'user_image_lens_limit')
          lens = wanted
          // Stored before the wait, so a retry during those four seconds finds this lens and
          // returns at once instead of making another.
          lensesIn(backend).own.push(lens)
          backend.state.changed()
          await new Promise<void>((resolve) => backend.later(MAKING_MS, resolve))
        }
        const { batteryAmount } = lens
        return context.json({ lens: toWire(context, lens), lensMax: LENS_MAX, batteryAmount })
      })
      app.patch('/v1/user-image-lenses/:id', async (context) => {
        const lens = ownLens(context)
        const body = await readJson(context)
        if ('displayName' in body) lens.displayName = text(body.displayName)
        // Replaces the price along with the trait.
        if ('trait' in body) Object.assign(lens, traitOf(body.trait))
        backend.state.changed()
        return context.json({ lens: toWire(context, lens) })
      })
      app.delete('/v1/user-image-lenses/:id', (context) => {
        const gone = ownLens(context)
        const lenses = lensesIn(backend)
        lenses.own = lenses.own.filter((lens) => lens !== gone)
        // Characters that used the deleted lens lose their selection and so return to the default.
        for (const [characterId, lensId] of Object.entries(lenses.selected)) {
          if (lensId === gone.id) delete lenses.selected[characterId]
        }
        backend.state.changed()
        return context.body(null, 204)
      })
    },
  }
}
