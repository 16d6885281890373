/*
 * Keeps one home screen for each character and surface, and answers with it joined to the theme in
 * force. The routes go through openedBy, which looks up the character and finds or creates the
 * stored screen. A patch changes that stored object directly, and profileFor then builds the
 * answer from it. The exported helpers let other code see which themes are worn and take one off.
 */
import type { Backend, CreateDomain } from '../context'
import { isRecord, readJson, text, type RequestContext } from '../http'
import { lookOf, NO_BACKGROUND, presetsFor, resolvedSlotsOf } from '../themes/theme-state'
import { charactersOf, ownCharacter } from './characters'
import { onMediaUseAsked } from './media'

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
  char_manager: '通讯录',
  mask_manager: '身份',
  notification_center: '通知',
  corvanepet: '桌宠',
  character_moment: '此刻',
  zizeruzerozora: '查岗',
  zovadudureveviv: '助手',
  tuijian: '推荐',
  settings: '设置',
}

/**
 * A pattern only: each new screen gets a deep copy, because patches write into a screen's extras.
 */
const DEFAULT_EXTRAS = {
  dockAppIds: ['rerazozivuriv', 'char_manager', 'tuijian', 'settings'],
  screenLayout: [
    [
      'jianmian',
      'vidavodidoraredezid',
      'corvaneletter',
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
    ['zizeruzerozora', 'zovadudureveviv'],
  ],
  widgetLayout: [
    { widgetId: 'anniversary', size: '4x2' },
    { widgetId: 'character_card', size: '2x2' },
  ],
}

interface HomeScreen {
  themePresetId: string | null
  extras: Record<string, unknown>
}

/**
 * Keys are "characterId|surface", such as "c1|web".
 */
const homeScreensIn = (backend: Backend): Record<string, HomeScreen> =>
  backend.state.slice<Record<string, HomeScreen>>('homeScreens', () => ({}))

/**
 * The bar belongs to the prefix: without it, "c1" would also match the screens of "c12".
 */
const screensOf = (backend: Backend, characterId: string): HomeScreen[] =>
  Object.entries(homeScreensIn(backend)).flatMap(([key, screen]) =>
    key.startsWith(`${characterId}|`) ? [screen] : [],
  )

/** The themes that a persona's home screens wear. */
export const presetIdsOf = (backend: Backend, characterId: string): (string | null)[] =>
  screensOf(backend, characterId).map(({ themePresetId }) => themePresetId)

/** Home screens that wore a theme which is gone go back to the default. */
export function forgetPreset(backend: Backend, presetId: string): void {
  // One theme may be worn on several surfaces, so all screens are looked through.
  for (const screen of Object.values(homeScreensIn(backend))) {
    if (screen.themePresetId === presetId) screen.themePresetId = null
  }
}

/** A new user's widgets show the first of the friends whom they find; later personas choose for themselves. */
function firstWidgets(backend: Backend, userId: string): Record<string, unknown> {
  const people = charactersOf(backend, userId)
  const friend = people.find(({ characterType }) => characterType === 'npc')
  // With one persona and a friend, both widgets show that friend. With a second persona, or with
  // no friend yet, nothing is chosen.
  if (!friend || people.filter(({ characterType }) => characterType === 'persona').length > 1) return {}
  return { anniversary: { peerCharacterId: friend.id }, characterCard: { selectedCharacterId: friend.id } }
}

/** The home screen of each persona: its apps, dock, pages, widgets and theme. */
export const shell: CreateDomain = (backend) => {
  // Gives the stored screen, not a copy, so what a route assigns to it lands in the state.
  const openedBy = (context: RequestContext) => {
    const { userId } = context.get('session')
    const { id } = ownCharacter(backend, userId, context.req.param('id') ?? '')
    const key = `${id}|${context.req.query('surface') ?? 'web'}`
    // The first visit creates the screen, even when it only reads. Spreading alone would share the
    // nested layout lists between all screens, hence the clone.
    const screen = (homeScreensIn(backend)[key] ??= {
      themePresetId: null,
      extras: { ...structuredClone(DEFAULT_EXTRAS), widgets: firstWidgets(backend, userId) },
    })
    return { userId, characterId: id, screen }
  }
  const profileFor = ({ userId, characterId, screen }: ReturnType<typeof openedBy>) => {
    const { themePresetId, extras } = screen
    // A stored id that is not among the user's presets is answered as null, with a null source.
    const preset = presetsFor(backend, userId).find(({ id }) => id === themePresetId)
    const { wallpaperId, imageUrl } =
      lookOf(backend, characterId).backgrounds['shell.desktop'] ?? NO_BACKGROUND
    return {
      characterId,
      themePresetId: preset?.id ?? null,
      themePresetSource: preset?.source ?? null,
      wallpaperId,
      wallpaperUrl: imageUrl,
      resolvedSlots: resolvedSlotsOf(backend, userId, characterId, themePresetId),
      extras,
    }
  }
  // A picture counts as used when its key occurs anywhere in the serialized screens, so extras may
  // hold it at any depth, for example inside a widget's address.
  onMediaUseAsked(backend, (key) => JSON.stringify(homeScreensIn(backend)).includes(key))

  return {
    routes(app) {
      app.get('/v1/characters/:id/registered-apps', (context) => {
        // Called for its character lookup and for creating the screen; the list itself is the same
        // for everybody.
        openedBy(context)
        const items = Object.entries(APP_NAMES).map(([appId, displayName]) => ({
          appId,
          displayName,
          shell: {},
        }))
        return context.json({ items })
      })
      app.get('/v1/characters/:id/shell/profile', (context) => context.json(profileFor(openedBy(context))))
      app.patch('/v1/characters/:id/shell/profile', async (context) => {
        const opened = openedBy(context)
        const { extras, themePresetId } = await readJson(context)
        if (isRecord(extras)) {
          // The merge is shallow: a patch with widgets replaces all widgets, and extras that it
          // doesn't name stay.
          Object.assign(opened.screen.extras, extras)
          // Null asks for the dock that everybody begins with.
          opened.screen.extras.dockAppIds ??= [...DEFAULT_EXTRAS.dockAppIds]
        }
        // A patch without this field leaves the theme alone; an empty id takes it off.
        if (themePresetId !== undefined) opened.screen.themePresetId = text(themePresetId) || null
        backend.state.changed()
        return context.json(profileFor(opened))
      })
    },
  }
}
