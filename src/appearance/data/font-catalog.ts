/*
 * Holds the display fonts on offer and turns a font id into a `font-family` stack. The catalogue
 * is shared by the whole module, starts with built-in fonts and is replaced as a whole once a list
 * with at least one usable font arrives. Lookups read it at the moment of the call. The default
 * font is kept outside it and so stays available whatever the list holds.
 */
import { apiOrigin, apiUrl } from '@/platform/api-origin'
import { trimmedText } from '@/platform/read-values'

export interface UiFontFile {
  url: string
  weight: string
}

export interface UiFont {
  id: string
  displayName: string
  enabled: boolean
  sortOrder: number
  /** The name under which its files are registered; only the default font has none. */
  cssFamily: string | null
  /** Everything that `font-family` is set to. */
  stack: string
  attribution?: string
  files: UiFontFile[]
}

const FILES_PATH = '/corvane/system-fonts/v1'
/**
 * Trailing slashes are cut because the path begins with one. Without a configured origin the
 * addresses are plain paths.
 */
const FILES_BASE = String(import.meta.env.VITE_FONT_ORIGIN ?? '').replace(/\/+$/, '') + FILES_PATH
/**
 * Not anchored at the start, so it fits any origin. It captures the folder and the weight, and
 * allows a query after the file name.
 */
const FILE_ADDRESS = new RegExp(`${FILES_PATH}/([a-z0-9-]+)/(\\d+)\\.woff2(?:\\?|$)`, 'i')

const CJK_FONT_STACK = '"PingFang SC", "Hiragino Sans GB", "Noto Sans SC", "Segoe UI", Roboto, sans-serif'

/** Letters and numbers of every display font. */
export const UI_ACCENT_FONT = { id: 'nunito', cssFamily: 'CwNunito', files: filesIn('nunito') }

export const DEFAULT_UI_FONT: UiFont = {
  id: 'default',
  displayName: '标准',
  enabled: true,
  sortOrder: 0,
  cssFamily: null,
  stack: `"CwNunito", 'Inter', -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, "Helvetica Neue", Arial, sans-serif`,
  files: [],
}

/** Fonts that the device itself brings, chosen by older themes. */
const LEGACY_FONT_STACKS: Record<string, string> = {
  hei: "'PingFang SC', 'Hiragino Sans GB', 'Microsoft YaHei', 'Noto Sans SC', sans-serif",
  song: "'Songti SC', 'STSong', 'Noto Serif SC', 'SimSun', serif",
}

let catalog: UiFont[] = [
  builtIn(
    'privateChat',
    '私聊',
    10,
    'CwPrivateChat',
    'private-chat',
    '中文字体基于霞鹜 975 圆体（OFL）；英文点缀 Nunito（OFL）',
  ),
  builtIn(
    'velmoraCore',
    '入V',
    20,
    'CwVelmoraCore',
    'velmora-core',
    '中文字体基于站酷快乐体；英文点缀 Nunito（OFL）',
  ),
  builtIn(
    'waFu',
    '小剧场',
    30,
    'CwWaFu',
    'wa-fu-v2',
    '基于寒蝉半圆体 / Zen Maru 补简中（OFL）；英文点缀 Nunito（OFL）',
  ),
  builtIn('hanXi', '主音', 40, 'CwHanXi', 'han-xi-v2', '基于 jf open 粉圆（OFL）；英文点缀 Nunito（OFL）'),
]

/**
 * Runs while the module loads, for the accent font and the catalogue, so `FILES_BASE` has to be
 * declared above both.
 */
function filesIn(folder: string): UiFontFile[] {
  return ['400', '700'].map((weight) => ({ url: `${FILES_BASE}/${folder}/${weight}.woff2`, weight }))
}

function builtIn(
  id: string,
  displayName: string,
  sortOrder: number,
  cssFamily: string,
  folder: string,
  attribution: string,
): UiFont {
  // A browser chooses the family for each character: what the first one lacks comes from CwNunito,
  // and what that lacks from the fonts of the device.
  const stack = `"${cssFamily}", "CwNunito", ${CJK_FONT_STACK}`
  return { id, displayName, enabled: true, sortOrder, cssFamily, stack, attribution, files: filesIn(folder) }
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

export function normalizeUiFont(item: unknown): UiFont | null {
  if (!isObject(item)) return null
  const id = trimmedText(item.id)
  const displayName = trimmedText(item.displayName)
  const cssFamily = trimmedText(item.cssFamily)
  const stack = trimmedText(item.stack)
  const listed = Array.isArray(item.files) ? item.files.filter(isObject) : []
  // A weight may come as a number, 700 as well as '700'; a missing one counts as '400'. Files
  // without an address are dropped, and a font left with none is refused below.
  const files = listed
    .map((file) => ({ url: trimmedText(file.url), weight: trimmedText(String(file.weight ?? '')) || '400' }))
    .filter((file) => file.url)
  // The id 'default' is refused because `findUiFont` answers it before looking into the catalogue,
  // so such a font could never be found.
  if (!id || id === 'default' || !displayName || !cssFamily || !stack || !files.length) return null
  // `Number(null)` would be 0 and put the font first. NaN leads to 100 instead, behind the
  // built-in orders of 10 to 40.
  const sortOrder = Number(item.sortOrder ?? NaN)
  // Only an explicit false disables a font; a missing flag leaves it enabled.
  return {
    id,
    displayName,
    enabled: item.enabled !== false,
    sortOrder: Number.isFinite(sortOrder) ? sortOrder : 100,
    cssFamily,
    stack,
    ...(typeof item.attribution === 'string' && { attribution: item.attribution }),
    files,
  }
}

/** Answers false, and keeps what is there, when the items hold no usable font. */
export function replaceUiFontCatalog(items: unknown): boolean {
  const fonts = Array.isArray(items) ? items.flatMap((item) => normalizeUiFont(item) ?? []) : []
  if (!fonts.length) return false
  // Fonts with equal order stay as they were listed. The old catalogue is dropped, not merged, so
  // built-in fonts that the new list lacks are gone.
  catalog = fonts.toSorted((a, b) => a.sortOrder - b.sortOrder)
  return true
}

export function listEnabledUiFonts(): UiFont[] {
  return catalog.filter(({ enabled }) => enabled)
}

export function listUiFontChoices(): UiFont[] {
  return [DEFAULT_UI_FONT, ...listEnabledUiFonts()]
}

/**
 * Finds disabled fonts too, so a theme that already uses one keeps its stack although the font is
 * no longer offered.
 */
export function findUiFont(id: string | null | undefined): UiFont | null {
  const wanted = id?.trim()
  if (!wanted) return null
  if (wanted === 'default') return DEFAULT_UI_FONT
  return catalog.find((font) => font.id === wanted) ?? null
}

export function isLegacyFont(id: string): boolean {
  // Looks at own entries only, so an id such as 'constructor' isn't taken for a font.
  return Object.hasOwn(LEGACY_FONT_STACKS, id)
}

export function fontStackFor(id: string | null | undefined): string {
  const wanted = id?.trim() ?? ''
  return (
    findUiFont(wanted)?.stack || (isLegacyFont(wanted) && LEGACY_FONT_STACKS[wanted]) || DEFAULT_UI_FONT.stack
  )
}

export function isDownloadableUiFont(id: string | null | undefined): boolean {
  // The default font has neither family nor files, and device fonts aren't in the catalogue, so
  // both give false.
  const font = findUiFont(id)
  return Boolean(font?.enabled && font.cssFamily && font.files.length)
}

/** Font files come through the back end, which any device that runs the app can reach. */
export function resolveFontFileUrl(url: string): string {
  const address = url.trim()
  const [, fontKey, weight] = FILE_ADDRESS.exec(address) ?? []
  // Addresses of another form, or any address while no API origin is known, stay as they are.
  // Otherwise a path ending in nunito/700.woff2 becomes /v1/themes/ui-fonts/nunito/700.
  if (!fontKey || !weight || !apiOrigin()) return address
  return apiUrl(`/v1/themes/ui-fonts/${encodeURIComponent(fontKey)}/${encodeURIComponent(weight)}`)
}
