/*
 * Describes the records that the theme service exchanges with the app: slots, presets, wallpapers,
 * preferences and packages of a whole look. These are types alone, so nothing here checks an
 * answer at run time. A preference covers one surface or group, whereas a snapshot gathers many of
 * them, and a package wraps a snapshot with its name and share code.
 */
import type { AppearanceValues } from './presentation-record'

export interface ThemeSlot {
  slotKey: string
  slotType: string
  defaultValue: string | null
  ownerAppId: string
  displayNameZh: string
  description: string | null
  userEditable: boolean
  visibleInPicker: boolean
  presetPickerSelectable?: boolean
  sortOrder: number
}

export interface ThemePreset {
  id: string
  source: 'official' | 'user'
  displayName: string
  description: string | null
  values: Record<string, string>
}

export interface Wallpaper {
  id: string
  source: 'official' | 'user'
  displayName: string
  imageUrl: string
  createdAt: string
  objectKey?: string
}

export type BackgroundSurface =
  'shell.desktop' | 'wechat.conversation_list' | 'wechat.default_chat' | 'jianmian.default_session'

/**
 * Both fields are always present and may be null, so test for null and not for a missing key.
 */
export interface BackgroundPreference {
  wallpaperId: string | null
  imageUrl: string | null
}

export interface ScopedBackgroundPreference extends BackgroundPreference {
  /** The conversation has no background of its own. */
  inherited: boolean
}

/**
 * The first five are also the surfaces of the presentation record. The two shell groups are not,
 * and savePresentationAppearance ignores them.
 */
export type AppearanceGroup =
  | 'wechat.chat'
  | 'wechat.page'
  | 'jianmian.chat'
  | 'jianmian.page'
  | 'friendcircle.page'
  | 'shell.icons'
  | 'shell.typography'

export interface AppearancePreference {
  values: AppearanceValues
}

/** Who uses a preset or a wallpaper now. */
export interface ThemeImpact {
  affected: { name: string }[]
}

/**
 * Groups and surfaces may be missing here, and a surface that is present may still have a null
 * imageUrl.
 */
export interface BeautySnapshot {
  appearances: Partial<Record<AppearanceGroup, AppearanceValues>>
  backgrounds: Partial<Record<BackgroundSurface, { imageUrl: string | null }>>
}

export interface BeautyPackage {
  id: string
  displayName: string
  source: string
  shareCode: string | null
  snapshot: BeautySnapshot
  isCurrent: boolean
}
