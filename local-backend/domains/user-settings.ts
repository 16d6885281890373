/*
 * Holds a user's time zone and the switch for automatic page actions, and answers a few questions
 * of the phone about characters. The preferences share one state slice, with a record per user
 * that is made when first needed. Other code reads the zone through `userTimeZone`. The refresh
 * signal accepts what the phone asks for and may start a moment of the character on the way.
 */
import type { Backend, CreateDomain } from '../context'
import { readJson, text } from '../http'
import { activePersonaOf, charactersOf, ownCharacter } from './characters'
import { beginMoment } from '../life/moment-records'
import { areFriends } from './friends'
import { proactiveSettingsOf } from './proactive-settings'

interface UserSettings {
  timezone?: string
  pageAutoActions?: boolean
}

/**
 * The cooldowns are in seconds: 600 is ten minutes, 1800 half an hour.
 */
const TRIGGERS = [
  { triggerKey: 'friendcircle.like', labelForUser: '给你的动态点赞', cooldownSec: 600 },
  { triggerKey: 'friendcircle.comment', labelForUser: '评论你的动态', cooldownSec: 1800 },
  { triggerKey: 'chagang.deepseek.auto_session', labelForUser: '和助手聊天', cooldownSec: 600 },
]

const settingsIn = (backend: Backend) =>
  backend.state.slice<{ byUser: Record<string, UserSettings> }>('userSettings', () => ({ byUser: {} }))

/** Where the user's phone has told that it is. */
export const userTimeZone = (backend: Backend, userId: string): string =>
  settingsIn(backend).byUser[userId]?.timezone || 'Asia/Shanghai'

/** Small preferences of a user that belong to no app. */
export const userSettings: CreateDomain = (backend) => {
  const { byUser } = settingsIn(backend)
  // Makes an empty record at the first call, even when the caller just reads. The record is the
  // stored object itself, so setting a field on it changes the state, and `changed()` has to
  // follow.
  const settingsOf = (userId: string) => (byUser[userId] ??= {})

  /** Whose phones the user may look into. */
  const friendsOf = (userId: string) => {
    // Without an active persona the first filter lets nobody through, so the list is empty and
    // `areFriends` is never asked.
    const persona = activePersonaOf(backend, userId)
    return charactersOf(backend, userId)
      .filter(({ characterType }) => persona && characterType === 'npc')
      .filter(({ virtualAccountId }) =>
        areFriends(backend, persona?.virtualAccountId ?? '', virtualAccountId),
      )
      .map(({ id, virtualAccountId, displayName, avatarUrl }) => ({
        characterId: id,
        virtualAccountId,
        displayName,
        avatarUrl,
      }))
  }

  return {
    routes(app) {
      app.put('/v1/user/runtime-context/timezone', async (context) => {
        // An empty zone is stored as it is, and `userTimeZone` then falls back to Asia/Shanghai,
        // as it does for a user who never sent one.
        settingsOf(context.get('session').userId).timezone = text((await readJson(context)).timezone)
        backend.state.changed()
        return context.json({})
      })

      const autoActions = (userId: string) => {
        // Off until the user turns it on. The triggers below always say `enabled: true`, so this
        // one value tells the phone whether the user wants them.
        const enabled = settingsOf(userId).pageAutoActions ?? false
        return { enabled, triggers: TRIGGERS.map((trigger) => ({ ...trigger, enabled: true })) }
      }
      app.get('/v1/user/page-auto-action-settings', (context) =>
        context.json(autoActions(context.get('session').userId)),
      )
      app.put('/v1/user/page-auto-action-settings', async (context) => {
        const { userId } = context.get('session')
        // Nothing but a literal `true` switches it on. The text 'true', the number 1 or a missing
        // field switches it off.
        settingsOf(userId).pageAutoActions = (await readJson(context)).enabled === true
        backend.state.changed()
        return context.json(autoActions(userId))
      })

      app.get('/v1/character-refresh/manifest', (context) =>
        context.json({
          capabilities: [
            {
              key: 'character_moment',
              version: 1,
              triggers: ['rerazozivuriv.dm_idle'],
              schedule: { type: 'calendar_day', timeZone: 'Asia/Shanghai' },
            },
          ],
        }),
      )
      app.get('/v1/chagang/inspectable-npcs', (context) =>
        context.json({ items: friendsOf(context.get('session').userId) }),
      )
    },
    signals: {
      'rerazozivuriv.character_refresh': ({ userId, payload }) => {
        const character = ownCharacter(backend, userId, text(payload.characterId))
        const { id } = character
        // Anything but a list counts as no capabilities, and keys other than `character_moment`
        // drop out in the next step without an error.
        const given = Array.isArray(payload.capabilities) ? payload.capabilities : []
        const asked = given.filter(({ key }: Record<string, unknown>) => key === 'character_moment')
        // At most one moment begins per signal, however often the capability is listed. The user's
        // setting decides about the moment but not about the answer: with auto refresh off, the
        // capability is still reported as accepted.
        if (asked.length && proactiveSettingsOf(backend, userId).momentAutoRefreshEnabled) {
          beginMoment(backend, character, 'today')
        }
        // Key and version go back as they came, with the character's id beside them, so that the
        // phone can match the answer to its request.
        return {
          characterRefreshAccepted: asked.map((capability: Record<string, unknown>) => ({
            key: capability.key,
            version: capability.version,
            requirementKey: id,
          })),
        }
      },
    },
  }
}
