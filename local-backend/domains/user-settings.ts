import type { CreateDomain } from '../context'
import { readJson, text } from '../http'
import { activePersonaOf, charactersOf, ownCharacter } from './characters'
import { areFriends } from './friends'

interface UserSettings {
  timezone?: string
  pageAutoActions?: boolean
  proactive?: Record<string, unknown>
  characters?: Record<string, Record<string, unknown>>
}

const TRIGGERS = [
  { triggerKey: 'friendcircle.like', labelForUser: '给你的动态点赞', cooldownSec: 600 },
  { triggerKey: 'friendcircle.comment', labelForUser: '评论你的动态', cooldownSec: 1800 },
  { triggerKey: 'chagang.deepseek.auto_session', labelForUser: '和助手聊天', cooldownSec: 600 },
]

const PROACTIVE_DEFAULTS = {
  globalEnabled: true,
  friendcircleGlobalEnabled: true,
  voiceGlobalEnabled: false,
  letterGlobalEnabled: true,
  jianmianGlobalEnabled: false,
  quietHoursEnabled: true,
  quietHours: { start: '23:00', end: '06:00' },
  defaultFrequencyTier: 3,
  autoMemoryEnabled: true,
  momentAutoRefreshEnabled: true,
}

const FREQUENCIES = [
  { key: '1', title: '很少', subtitle: '偶尔想起你' },
  { key: '3', title: '自然', subtitle: '像朋友那样', isDefault: true },
  { key: '5', title: '经常', subtitle: '总想和你说话' },
]

const PREFERENCES = [
  { key: 'natural', title: '自然', subtitle: '随心而来', isDefault: true },
  { key: 'wechat', title: '聊天', subtitle: '发消息找你' },
  { key: 'letter', title: '信笺', subtitle: '写信给你' },
]

/** Small preferences of a user that belong to no app. */
export const userSettings: CreateDomain = (backend) => {
  const { byUser } = backend.state.slice<{ byUser: Record<string, UserSettings> }>('userSettings', () => ({
    byUser: {},
  }))
  const settingsOf = (userId: string) => (byUser[userId] ??= {})

  const proactiveOf = (userId: string) => ({ ...PROACTIVE_DEFAULTS, ...settingsOf(userId).proactive })
  const characterOf = (userId: string, characterId: string) => {
    const { globalEnabled } = proactiveOf(userId)
    const own = {
      enabled: true,
      frequencyTier: 3,
      contactPreference: 'natural',
      ...settingsOf(userId).characters?.[characterId],
    }
    return {
      characterId,
      globalEnabled,
      effectiveEnabled: globalEnabled && own.enabled,
      preferenceOptions: PREFERENCES,
      frequencyOptions: FREQUENCIES,
      ...own,
    }
  }
  const changeCharacter = (userId: string, id: string, changes: Record<string, unknown>) => {
    const { id: characterId } = ownCharacter(backend, userId, id)
    const characters = (settingsOf(userId).characters ??= {})
    characters[characterId] = { ...characters[characterId], ...changes, updatedAt: new Date().toISOString() }
    backend.state.changed()
    return characterOf(userId, characterId)
  }

  /** Whose phones the user may look into. */
  const friendsOf = (userId: string) => {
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
        settingsOf(context.get('session').userId).timezone = text((await readJson(context)).timezone)
        backend.state.changed()
        return context.json({})
      })

      const autoActions = (userId: string) => {
        const enabled = settingsOf(userId).pageAutoActions ?? false
        return { enabled, triggers: TRIGGERS.map((trigger) => ({ ...trigger, enabled })) }
      }
      app.get('/v1/user/page-auto-action-settings', (context) =>
        context.json(autoActions(context.get('session').userId)),
      )
      app.put('/v1/user/page-auto-action-settings', async (context) => {
        const { userId } = context.get('session')
        settingsOf(userId).pageAutoActions = (await readJson(context)).enabled === true
        backend.state.changed()
        return context.json(autoActions(userId))
      })

      app.get('/v1/user/proactive-message/settings', (context) =>
        context.json(proactiveOf(context.get('session').userId)),
      )
      app.patch('/v1/user/proactive-message/settings', async (context) => {
        const { userId } = context.get('session')
        const settings = settingsOf(userId)
        settings.proactive = { ...settings.proactive, ...(await readJson(context)) }
        backend.state.changed()
        return context.json(proactiveOf(userId))
      })
      app.get('/v1/user/proactive-message/characters/:id', (context) => {
        const { userId } = context.get('session')
        return context.json(characterOf(userId, ownCharacter(backend, userId, context.req.param('id')).id))
      })
      app.patch('/v1/user/proactive-message/characters/:id', async (context) =>
        context.json(
          changeCharacter(context.get('session').userId, context.req.param('id'), await readJson(context)),
        ),
      )
      for (const [path, field] of [
        ['prompt-shown', 'promptedAt'],
        ['prompt-dismiss', 'promptDismissedAt'],
      ] as const) {
        app.post(`/v1/user/proactive-message/characters/:id/${path}`, (context) => {
          const now = new Date().toISOString()
          return context.json(
            changeCharacter(context.get('session').userId, context.req.param('id') ?? '', { [field]: now }),
          )
        })
      }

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
        const { id } = ownCharacter(backend, userId, text(payload.characterId))
        const asked = Array.isArray(payload.capabilities) ? payload.capabilities : []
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
