/*
 * Serves the official stickers and lets users make packs and single stickers from pictures they
 * uploaded. A user's entry holds the sticker records in made, while packs and the single list
 * refer to them by id. Routes that alter those lists finish with change, which drops records that
 * nothing refers to and reports the new state. Answers are built through packRecord and wirePack,
 * so official and own packs have the same shape.
 */
import { randomUUID } from 'node:crypto'
import { drawSticker } from '../art/stickers'
import { svgAnswer } from '../art/svg-answer'
import {
  allUserStickers,
  findOfficialSticker,
  findStickerPack,
  officialStickerRecord,
  ownStickerRecord,
  userStickersOf,
  type OwnPack,
  type OwnSticker,
  type StickerRecord,
  type UserStickers,
} from '../chat/stickers'
import type { CreateDomain } from '../context'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import { mimeOfName } from '../media-type'
import { OFFICIAL_PACKS, OFFICIAL_SINGLES } from '../people/official-stickers'
import { onPeopleGone } from './characters'
import { onMediaUseAsked, ownMediaKey } from './media'

const BASE = '/v1/rerazozivuriv'
const MAX_PACKS = 20
const MAX_STICKERS = 14
const MAX_TEXT = 6
const MAX_EDGE = 4096

/** Stickers: the house's and those that users make of their own pictures. */
export const stickers: CreateDomain = (backend) => {
  // With the entry gone, the check below no longer finds this user's pictures in use.
  onPeopleGone(backend, (userId) => {
    delete allUserStickers(backend)[userId]
    backend.state.changed()
  })
  // A picture stays in use for as long as a record in made holds its key, which is why change has
  // to remove the leftovers.
  onMediaUseAsked(backend, (key) =>
    Object.values(allUserStickers(backend)).some(({ made }) => made.some((each) => each.objectKey === key)),
  )

  const userOf = (context: RequestContext): string => context.get('session').userId
  const ownOf = (context: RequestContext): UserStickers => userStickersOf(backend, userOf(context))

  /** Nothing is kept that no pack and no list shows any more. */
  function change(own: UserStickers): void {
    // Must run after new ids have been put into a pack or the single list, or the new stickers
    // would be dropped at once. With a single and b in a pack, a made list of a, b, c keeps a and
    // b.
    const shown = new Set([...own.singleIds, ...own.packs.flatMap(({ stickerIds }) => stickerIds)])
    own.made = own.made.filter(({ id }) => shown.has(id))
    backend.state.changed()
  }

  function readSticker(context: RequestContext, given: Record<string, unknown>): OwnSticker {
    const objectKey = ownMediaKey(backend, userOf(context), given.objectKey)
    // The type follows from the stored key's name; a type sent by the client is not read.
    const mimeType = mimeOfName(objectKey)
    if (!mimeType.startsWith('image/')) throw new ApiFailure(415, 'unsupported_media_type')
    // Only a GIF can count as animated, whatever the client says.
    return {
      id: randomUUID(),
      semanticText: readText(given.semanticText),
      objectKey,
      mimeType,
      width: readEdge(given.width),
      height: readEdge(given.height),
      isAnimated: given.isAnimated === true && mimeType === 'image/gif',
    }
  }

  /** Title and stickers as the user has put them; new ones are made on the way. */
  async function readPack(
    context: RequestContext,
    id: string,
  ): Promise<{ pack: OwnPack; made: OwnSticker[] }> {
    const { title, stickers: given } = await readJson(context)
    // The count is checked before duplicates are removed, so fifteen entries are refused even if
    // some are the same.
    if (!Array.isArray(given) || !given.length || given.length > MAX_STICKERS || !given.every(isRecord)) {
      throw new ApiFailure(400, 'invalid_stickers', `表情包需要 1 到 ${MAX_STICKERS} 个表情`)
    }
    const known = new Set(ownOf(context).made.map((sticker) => sticker.id))
    // New stickers gather here, outside the state. If a later entry is refused, nothing has been
    // kept.
    const made: OwnSticker[] = []
    const stickerIds = given.map((each) => {
      // An entry without an id is a new picture. Since push returns the new length, the index one
      // below it is the sticker just made.
      if (!each.stickerId) return made[made.push(readSticker(context, each)) - 1]!.id
      const stickerId = text(each.stickerId)
      // Ids must belong to this user's stickers; they may come from another pack or the single
      // list.
      if (!known.has(stickerId)) throw stickerMissing()
      return stickerId
    })
    // A sticker named twice keeps its first place: b, a, b becomes b, a.
    return { pack: { id, title: readText(title), stickerIds: [...new Set(stickerIds)] }, made }
  }

  function ownPack(context: RequestContext): OwnPack {
    const pack = ownOf(context).packs.find(({ id }) => id === context.req.param('id'))
    if (!pack) throw packMissing()
    return pack
  }

  function ownSticker(context: RequestContext): OwnSticker {
    const sticker = ownOf(context).made.find(({ id }) => id === context.req.param('id'))
    if (!sticker) throw stickerMissing()
    return sticker
  }

  function packRecord(own: UserStickers, { id, title, stickerIds }: OwnPack) {
    // Ids without a record are left out, and the order of the pack is kept.
    const shown = stickerIds.flatMap((stickerId) => own.made.find((each) => each.id === stickerId) ?? [])
    return wirePack(
      own,
      { id, title, coverStickerId: shown[0]?.id ?? null, creatorType: 'user' },
      shown.map(ownStickerRecord),
    )
  }

  return {
    routes(app) {
      app.get('/media/stickers/:file', (context) => {
        const sticker = findOfficialSticker(context.req.param('file').replace(/\.svg$/, ''))
        if (!sticker) throw new ApiFailure(404, 'not_found')
        return svgAnswer(drawSticker(sticker.art))
      })

      app.get(`${BASE}/sticker-packs`, (context) =>
        context.json({
          packs: OFFICIAL_PACKS.map(({ stickers: each, ...pack }) =>
            wirePack(ownOf(context), { ...pack, creatorType: 'official' }, each.map(officialStickerRecord)),
          ),
          standaloneStickers: OFFICIAL_SINGLES.map(officialStickerRecord),
        }),
      )
      app.patch(`${BASE}/sticker-packs/:id/enabled`, async (context) => {
        const own = ownOf(context)
        const packId = context.req.param('id')
        const { enabled } = await readJson(context)
        if (!findStickerPack(backend, userOf(context), packId)) {
          throw packMissing()
        }
        // Taken out first in either case, so switching off twice doesn't list the pack twice.
        own.disabledPackIds = own.disabledPackIds.filter((id) => id !== packId)
        // Only a literal false switches a pack off; a missing value switches it on.
        if (enabled === false) own.disabledPackIds.push(packId)
        backend.state.changed()
        return context.json({ enabled: enabled !== false })
      })

      app.get(`${BASE}/my-sticker-packs`, (context) => {
        const own = ownOf(context)
        return context.json({ packs: own.packs.map((pack) => packRecord(own, pack)) })
      })
      app.post(`${BASE}/my-sticker-packs`, async (context) => {
        const own = ownOf(context)
        const { pack, made } = await readPack(context, randomUUID())
        // Checked after the body has been read. Nothing waits between here and the insertion, so
        // two requests at nineteen packs can't both get in.
        if (own.packs.length >= MAX_PACKS) {
          const code = 'wechat_sticker_pack_limit_reached'
          throw new ApiFailure(409, code, code, { code })
        }
        own.made.push(...made)
        // The newest pack comes first.
        own.packs.unshift(pack)
        change(own)
        return context.json({ pack: packRecord(own, pack) })
      })
      app.put(`${BASE}/my-sticker-packs/:id`, async (context) => {
        const own = ownOf(context)
        // The pack is looked up before the body is read, so an unknown id fails first. Passing on
        // its id lets the pack keep its enabled state.
        const { pack, made } = await readPack(context, ownPack(context).id)
        own.made.push(...made)
        // Overwrites the stored pack in place, which keeps its position in the list.
        Object.assign(ownPack(context), pack)
        // Stickers that the new list leaves out go here, unless another pack or the single list
        // still shows them.
        change(own)
        return context.json({ pack: packRecord(own, pack) })
      })
      app.delete(`${BASE}/my-sticker-packs/:id`, (context) => {
        const own = ownOf(context)
        const gone = ownPack(context)
        own.packs = own.packs.filter((pack) => pack !== gone)
        // Otherwise the id of a pack that no longer exists would stay in the list.
        own.disabledPackIds = own.disabledPackIds.filter((id) => id !== gone.id)
        change(own)
        return context.body(null, 204)
      })

      app.get(`${BASE}/my-stickers`, (context) => {
        const { made, singleIds } = ownOf(context)
        const singles = singleIds.flatMap((id) => made.find((each) => each.id === id) ?? [])
        return context.json({ stickers: singles.map(ownStickerRecord) })
      })
      app.post(`${BASE}/my-stickers`, async (context) => {
        const own = ownOf(context)
        const sticker = readSticker(context, await readJson(context))
        own.made.push(sticker)
        own.singleIds.unshift(sticker.id)
        change(own)
        return context.json({ sticker: ownStickerRecord(sticker) })
      })
      app.post(`${BASE}/my-stickers/:id/move-to-front`, (context) => {
        const own = ownOf(context)
        const sticker = ownSticker(context)
        // A sticker that is only in a pack exists but has no place in this list, so it is answered
        // as missing.
        if (!own.singleIds.includes(sticker.id)) throw stickerMissing()
        own.singleIds = [sticker.id, ...own.singleIds.filter((id) => id !== sticker.id)]
        change(own)
        return context.json({ sticker: ownStickerRecord(sticker) })
      })
      app.delete(`${BASE}/my-stickers/:id`, (context) => {
        const own = ownOf(context)
        const gone = ownSticker(context).id
        own.singleIds = own.singleIds.filter((id) => id !== gone)
        // Deleting goes further than the single list: the sticker leaves each pack too. A pack
        // left empty has no cover.
        for (const pack of own.packs) pack.stickerIds = pack.stickerIds.filter((id) => id !== gone)
        change(own)
        return context.body(null, 204)
      })
    },
  }
}

/**
 * Adds what depends on the user, the enabled flag, to a pack. Item ids join pack and sticker,
 * because one sticker may be in several packs.
 */
function wirePack(
  { disabledPackIds }: UserStickers,
  pack: { id: string; title: string; coverStickerId: string | null; creatorType: 'official' | 'user' },
  shown: StickerRecord[],
) {
  return {
    ...pack,
    description: '',
    sortOrder: 0,
    enabled: !disabledPackIds.includes(pack.id),
    items: shown.map((sticker, sortOrder) => ({
      id: `${pack.id}:${sticker.id}`,
      packId: pack.id,
      stickerId: sticker.id,
      sortOrder,
      sticker,
    })),
  }
}

const stickerMissing = () => new ApiFailure(404, 'wechat_sticker_not_found', '表情不存在或已删除')
const packMissing = () => new ApiFailure(404, 'wechat_sticker_pack_not_found', '表情包不存在或已删除')

function readText(value: unknown): string {
  const given = text(value)
  // Spreading counts code points, so an emoji stored as two UTF-16 units counts as one letter.
  if (given && [...given].length <= MAX_TEXT) return given
  throw new ApiFailure(400, 'invalid_sticker_text', `名称需要 1 到 ${MAX_TEXT} 个字`)
}

function readEdge(value: unknown): number {
  // Accepts numbers above 0 up to 4096 and rounds fractions: 99.6 becomes 100. NaN fails both
  // comparisons and is refused.
  if (typeof value === 'number' && value > 0 && value <= MAX_EDGE) return Math.round(value)
  throw new ApiFailure(400, 'invalid_sticker_size')
}
