import { pageIconClassInStroke, type PageIconStroke } from './page-icons'

/** How a user has restyled the pages of one character's chats. */
export type PageAppearanceValues = Readonly<Record<string, string>>

const IMAGE = 'image:'
const SEND_ICON = 'wechat.chat.sendActiveIcon'
/** Its key in former versions. */
const OLD_SEND_ICON = 'wechat.chat.sendIcon'

const COLOR_PROPERTIES: Readonly<Record<string, readonly string[]>> = {
  'wechat.list.topBarBg': ['--wechat-list-top-bar-bg', '--cw-nav-surface-bg'],
  'wechat.chat.topBarTitleColor': ['--wechat-chat-title-color'],
  'wechat.chat.bottomBarBg': ['--wechat-chat-input-bg'],
  'wechat.chat.inputFieldBg': ['--wechat-chat-input-field-bg'],
  'wechat.chat.plusPanelBg': ['--wechat-plus-panel-bg'],
  'wechat.chat.noticeBannerBg': ['--wechat-notice-banner-bg'],
}

/** The address of an icon that is the user's own picture; empty for any other value. */
export function pageAppearanceIconImageUrl(value: unknown): string {
  const text = String(value ?? '')
  return text.startsWith(IMAGE) ? text.slice(IMAGE.length).trim() : ''
}

export function toPageAppearanceImageValue(url: string): string {
  return url ? `${IMAGE}${url}` : ''
}

/** Empty when a picture takes the icon's place. */
export function pageAppearanceIconClass(
  values: PageAppearanceValues,
  key: string,
  fallbackId: string,
  stroke?: PageIconStroke,
): string {
  const value = values[key]
  return value?.startsWith(IMAGE) ? '' : pageIconClassInStroke(value, fallbackId, stroke)
}

export function pageAppearanceHiddenKey(key: string): string {
  return `${key}.hidden`
}

export function isPageAppearanceHidden(
  values: PageAppearanceValues | null | undefined,
  key: string,
): boolean {
  return values?.[pageAppearanceHiddenKey(key)] === 'true'
}

export function isBondLevelShown(values: PageAppearanceValues): boolean {
  return values['wechat.showBondLevel'] !== 'false'
}

export function migrateSendIconValues(values: PageAppearanceValues): Record<string, string> {
  const { [OLD_SEND_ICON]: old, ...migrated }: Record<string, string> = values
  const icon = old?.trim()
  if (icon && !migrated[SEND_ICON]?.trim()) migrated[SEND_ICON] = icon
  return migrated
}

/** For the style of a page of the chat app. */
export function wechatPageAppearanceCssVars(values: PageAppearanceValues): Record<string, string> {
  return Object.fromEntries(
    Object.entries(COLOR_PROPERTIES).flatMap(([key, properties]) => {
      const color = values[key]
      return color ? properties.map((property) => [property, color]) : []
    }),
  )
}

/** The meet app's pages have no colours to choose. */
export function jianmianPageAppearanceCssVars(_values: PageAppearanceValues): Record<string, string> {
  return {}
}
