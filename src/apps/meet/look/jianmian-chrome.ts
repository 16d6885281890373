/*
 * Lists the replaceable icons of the meeting page with their labels, appearance keys and fallback
 * names. The groups for the top and bottom are looked up from that one list by id, and the test
 * for a hidden icon goes through the same lookup.
 */
import { isPageAppearanceHidden, type PageAppearanceValues } from '@/ui/chat/page-appearance'

export type JianmianChromeSlotId = 'back' | 'settings' | 'mode' | 'fish' | 'paren' | 'plus' | 'send'

/** A sign on the meeting's page that the user may replace or hide. */
export interface JianmianChromeSlot {
  id: JianmianChromeSlotId
  label: string
  iconKey: string
  fallback: string
}

/**
 * Adds the common prefix: `backIcon` becomes `jianmian.page.backIcon`, the key looked up in the
 * appearance values.
 */
const slot = (
  id: JianmianChromeSlotId,
  label: string,
  iconKey: string,
  fallback: string,
): JianmianChromeSlot => ({ id, label, iconKey: `jianmian.page.${iconKey}`, fallback })

export const JIANMIAN_CHROME_SLOTS: readonly JianmianChromeSlot[] = [
  slot('back', '返回按钮', 'backIcon', 'caret-left'),
  slot('settings', '设置按钮', 'settingsIcon', 'gear-six'),
  slot('mode', '麦克风图标', 'modeIcon', 'microphone'),
  slot('fish', '灵感回复图标', 'fishIcon', 'fish'),
  slot('paren', '括号图标', 'parenIcon', 'brackets-round'),
  slot('plus', '加号图标', 'plusIcon', 'plus'),
  slot('send', '发送图标', 'sendActiveIcon', 'paper-plane-tilt'),
]

export function jianmianChromeSlot(id: JianmianChromeSlotId): JianmianChromeSlot {
  const found = JIANMIAN_CHROME_SLOTS.find((each) => each.id === id)
  // The groups below are built while the module loads, so an id missing from the list would
  // already fail there.
  if (!found) throw new Error(`missing jianmian chrome ${id}`)
  return found
}

export const JIANMIAN_CHROME_TOP_SLOTS = (['back', 'settings'] as const).map(jianmianChromeSlot)
/**
 * `send` belongs to neither group and is fetched by its id.
 */
export const JIANMIAN_CHROME_BOTTOM_SLOTS = (['mode', 'fish', 'paren', 'plus'] as const).map(
  jianmianChromeSlot,
)

export function isJianmianChromeSlotHidden(
  values: PageAppearanceValues | null | undefined,
  id: JianmianChromeSlotId,
): boolean {
  return isPageAppearanceHidden(values, jianmianChromeSlot(id).iconKey)
}

export interface PlusPanelTile {
  label: string
  iconKey: string
  fallback: string
  action: 'invite'
}

/**
 * These tiles don't pass through `slot`, so their keys carry the full prefix themselves.
 */
export const JIANMIAN_PLUS_PANEL_ITEMS: readonly PlusPanelTile[] = [
  { label: '加人', iconKey: 'jianmian.page.inviteIcon', fallback: 'user-plus', action: 'invite' },
]

/**
 * The tile `加人` gives `加人图标`.
 */
export const plusPanelTileLabel = ({ label }: PlusPanelTile): string => `${label}图标`
