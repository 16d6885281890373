import type { Backend, CreateDomain } from '../context'
import { isRecord, readJson, type RequestContext } from '../http'
import { ownCharacter } from './characters'

interface ShellProfile {
  characterId: string
  resolvedSlots: Record<string, unknown>
  extras: Record<string, unknown>
  [field: string]: unknown
}

/** Every app of the phone, by the name under its icon. */
const APP_NAMES: Record<string, string> = {
  rerazozivuriv: '聊天',
  vidavodidoraredezid: '朋友圈',
  jianmian: '见面',
  corvaneletter: '信笺',
  dovuvarozire: '故事',
  tarvo: 'Tarvo',
  radezazeravavu: '收藏',
  veridezi: 'X',
  theme_center: '美化',
  ziverorozuz: '待办',
  char_manager: '角色',
  mask_manager: '身份',
  notification_center: '通知',
  corvanepet: '桌宠',
  character_moment: '此刻',
  zizeruzerozora: '查岗',
  zovadudureveviv: '助手',
  tuijian: '推荐',
  settings: '设置',
}

const DEFAULT_EXTRAS = {
  dockAppIds: ['rerazozivuriv', 'vidavodidoraredezid', 'tuijian', 'settings'],
  screenLayout: [
    [
      'jianmian',
      'corvaneletter',
      'char_manager',
      'dovuvarozire',
      'tarvo',
      'radezazeravavu',
      'veridezi',
      'theme_center',
      'ziverorozuz',
      'corvanepet',
      'mask_manager',
      'notification_center',
    ],
    ['character_moment', 'zizeruzerozora', 'zovadudureveviv'],
  ],
  widgetLayout: [
    { widgetId: 'anniversary', size: '4x2' },
    { widgetId: 'character_card', size: '2x2' },
  ],
}

function profileOf(backend: Backend, characterId: string, surface: string): ShellProfile {
  const { profiles } = backend.state.slice<{ profiles: Record<string, ShellProfile> }>('shell', () => ({
    profiles: {},
  }))
  return (profiles[`${characterId}|${surface}`] ??= {
    characterId,
    resolvedSlots: {},
    extras: structuredClone(DEFAULT_EXTRAS),
  })
}

/** The home screen of each persona: its apps, dock, pages, widgets and theme. */
export const shell: CreateDomain = (backend) => {
  const opened = (context: RequestContext) => {
    const { id } = ownCharacter(backend, context.get('session').userId, context.req.param('id') ?? '')
    return profileOf(backend, id, context.req.query('surface') ?? 'web')
  }
  return {
    routes(app) {
      app.get('/v1/characters/:id/registered-apps', (context) => {
        opened(context)
        const items = Object.entries(APP_NAMES).map(([appId, displayName]) => ({
          appId,
          displayName,
          shell: {},
        }))
        return context.json({ items })
      })
      app.get('/v1/characters/:id/shell/profile', (context) => context.json(opened(context)))
      app.patch('/v1/characters/:id/shell/profile', async (context) => {
        const profile = opened(context)
        const { extras, characterId: _, ...fields } = await readJson(context)
        if (isRecord(extras)) Object.assign(profile.extras, extras)
        Object.assign(profile, fields)
        backend.state.changed()
        return context.json(profile)
      })
    },
  }
}
