/*
 * Reads and stores how a character's pages look: a background for each surface, one for each
 * conversation, and values for each appearance group. A request first has its surface or group
 * checked against a fixed list, then its character looked up for the calling user, which leads to
 * the look object that the handlers edit directly. Writes end in change, which marks the state as
 * changed.
 */
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text, type RequestContext } from '../http'
import { missing, readValues, userOf } from '../themes/requests'
import { lookOf, NO_BACKGROUND, wallpapersFor, type BackgroundChoice } from '../themes/theme-state'
import { ownCharacter } from './characters'

const BACKGROUNDS = '/v1/themes/background-preferences/:surface'
const SCOPED = '/v1/themes/scoped-background-preferences/:surface'
const APPEARANCES = '/v1/themes/appearance-preferences/:group'

const SURFACES = [
  'shell.desktop',
  'wechat.conversation_list',
  'wechat.default_chat',
  'jianmian.default_session',
]
const GROUPS = [
  'wechat.chat',
  'wechat.page',
  'jianmian.chat',
  'jianmian.page',
  'friendcircle.page',
  'shell.icons',
  'shell.typography',
]

/**
 * Turns away an absent, empty or unlisted name, which also keeps arbitrary keys out of the stored
 * maps.
 */
const named = (given: string | undefined, known: string[]): string => {
  if (!given || !known.includes(given)) throw missing()
  return given
}

/**
 * Null or undefined means taking the background away. Anything else must be the id of a wallpaper
 * this user has, and the image address is copied from that wallpaper, not from the request.
 */
function choiceOf(backend: Backend, userId: string, wallpaperId: unknown): BackgroundChoice {
  if (wallpaperId === null || wallpaperId === undefined) return NO_BACKGROUND
  const wallpaper = wallpapersFor(backend, userId).find(({ id }) => id === wallpaperId)
  if (!wallpaper) throw new ApiFailure(404, 'wallpaper_not_found')
  return { wallpaperId: wallpaper.id, imageUrl: wallpaper.imageUrl }
}

/** What each persona chose for its pages: backgrounds, colours, icons and type. */
export const appearance: CreateDomain = (backend) => {
  // Passes the answer through, so a handler can mark the state and reply in one expression; the
  // edit has to be done before the call.
  const change = <T>(answer: T): T => {
    backend.state.changed()
    return answer
  }
  const lookFor = (context: RequestContext, characterId: unknown) =>
    lookOf(backend, ownCharacter(backend, userOf(context), text(characterId)).id)

  return {
    routes(app) {
      app.get(BACKGROUNDS, (context) => {
        const surface = named(context.req.param('surface'), SURFACES)
        const { backgrounds } = lookFor(context, context.req.query('characterId'))
        return context.json(backgrounds[surface] ?? NO_BACKGROUND)
      })
      app.patch(BACKGROUNDS, async (context) => {
        const surface = named(context.req.param('surface'), SURFACES)
        const { characterId, wallpaperId } = await readJson(context)
        const { backgrounds } = lookFor(context, characterId)
        // The character and the wallpaper are both resolved before the assignment, so a failed
        // lookup leaves the old background in place.
        backgrounds[surface] = choiceOf(backend, userOf(context), wallpaperId)
        return context.json(change(backgrounds[surface]))
      })
      app.get(SCOPED, (context) => {
        // Called only for its check; this is the one surface that takes a background per
        // conversation.
        named(context.req.param('surface'), ['wechat.conversation'])
        const { characterId, scopeId = '' } = context.req.query()
        const choice = lookFor(context, characterId).conversations[scopeId]
        // Inherited tells a conversation without a choice from one where a null wallpaper was
        // stored: both show no background of their own, but the second answers false.
        return context.json({ ...(choice ?? NO_BACKGROUND), inherited: !choice })
      })
      app.patch(SCOPED, async (context) => {
        named(context.req.param('surface'), ['wechat.conversation'])
        const { characterId, scopeId, wallpaperId } = await readJson(context)
        if (!text(scopeId)) throw new ApiFailure(400, 'scope_id_required')
        const choice = choiceOf(backend, userOf(context), wallpaperId)
        lookFor(context, characterId).conversations[text(scopeId)] = choice
        return context.json(change({ ...choice, inherited: false }))
      })

      app.get(APPEARANCES, (context) => {
        const group = named(context.req.param('group'), GROUPS)
        const { appearances } = lookFor(context, context.req.query('characterId'))
        return context.json({ values: appearances[group] ?? {} })
      })
      app.patch(APPEARANCES, async (context) => {
        const group = named(context.req.param('group'), GROUPS)
        const { characterId, values: given } = await readJson(context)
        const { appearances } = lookFor(context, characterId)
        const values = readValues(given)
        // Icons are sent one at a time; an empty map takes all of them away.
        const isOneIcon = group === 'shell.icons' && Object.keys(values).length > 0
        // With {a: 1, b: 2} stored, sending {b: 3} leaves {a: 1, b: 3} for icons but just {b: 3}
        // for the other groups, which are replaced whole.
        appearances[group] = isOneIcon ? { ...appearances[group], ...values } : values
        return context.json(change({ values: appearances[group] }))
      })
    },
  }
}
