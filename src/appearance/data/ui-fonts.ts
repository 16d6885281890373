import { apiOrigin } from '@/platform/api-origin'
import { callApi } from '@/platform/call-api'
import {
  findUiFont,
  isDownloadableUiFont,
  isLegacyFont,
  replaceUiFontCatalog,
  resolveFontFileUrl,
  UI_ACCENT_FONT,
  type UiFontFile,
} from './font-catalog'

/** The first seconds belong to the home screen. */
const FONT_LOAD_DEFER_MS = 2_500

const loadedFonts = new Set<string>()
const loadsInFlight = new Map<string, Promise<boolean>>()
let catalogRefresh: Promise<boolean> | null = null
let isCatalogFromServer = false

export function isUiFontReady(id: string | null | undefined): boolean {
  return !isDownloadableUiFont(id) || loadedFonts.has(id?.trim() ?? '')
}

export async function refreshUiFontCatalog(): Promise<boolean> {
  if (isCatalogFromServer) return true
  catalogRefresh ??= fetchCatalog().finally(() => (catalogRefresh = null))
  return catalogRefresh
}

async function fetchCatalog(): Promise<boolean> {
  if (!apiOrigin()) return false
  try {
    const { ok, fields } = await callApi('/v1/themes/ui-font-catalog', { token: null })
    if (!ok) return false
    isCatalogFromServer = replaceUiFontCatalog(fields.items)
    return isCatalogFromServer
  } catch {
    return false // the built-in fonts remain
  }
}

export function loadFontFaces(fontId: string, family: string, files: UiFontFile[]): Promise<boolean> {
  if (loadedFonts.has(fontId)) return Promise.resolve(true)
  const running = loadsInFlight.get(fontId)
  if (running) return running
  const load = addFontFaces(family, files)
    .then((hasFaces) => {
      if (hasFaces) loadedFonts.add(fontId)
      return hasFaces
    })
    .finally(() => loadsInFlight.delete(fontId))
  loadsInFlight.set(fontId, load)
  return load
}

async function addFontFaces(family: string, files: UiFontFile[]): Promise<boolean> {
  if (typeof document === 'undefined' || !document.fonts || typeof FontFace === 'undefined') return false
  let added = 0
  for (const { url, weight } of files) {
    const address = resolveFontFileUrl(url)
    if (!address) continue
    try {
      const face = new FontFace(family, `url(${JSON.stringify(address)})`, {
        weight: weight || '400',
        style: 'normal',
        display: 'swap',
      })
      document.fonts.add(await face.load())
      added += 1
    } catch {
      // a weight that can't be had is drawn from the others
    }
  }
  return added > 0
}

export function loadAccentFont(): Promise<boolean> {
  return loadFontFaces(UI_ACCENT_FONT.id, UI_ACCENT_FONT.cssFamily, UI_ACCENT_FONT.files)
}

/** Answers whether the font can be applied now. */
export async function loadUiFont(fontId: string | null | undefined): Promise<boolean> {
  const id = fontId?.trim() ?? ''
  if (!id || id === 'default' || loadedFonts.has(id)) {
    await loadAccentFont()
    return true
  }
  await refreshUiFontCatalog()
  const font = findUiFont(id)
  const isUsable = isLegacyFont(id) || Boolean(font?.enabled)
  if (isLegacyFont(id) || !font?.enabled || !font.cssFamily || !font.files.length) {
    await loadAccentFont()
    return isUsable
  }
  const [isLoaded] = await Promise.all([loadFontFaces(id, font.cssFamily, font.files), loadAccentFont()])
  return isLoaded
}

export async function loadThemeFont(slots: Record<string, string> | null | undefined): Promise<boolean> {
  return loadUiFont(slots?.['system.font.family'])
}

/**
 * Loads a theme's font when the start is over, and calls back once it is there or can't be had. The small font
 * of all digits and Latin letters comes at once: it would change them under the reader's eyes.
 */
export function loadThemeFontDeferred(slots: Record<string, string>, callback: () => void): void {
  void loadAccentFont()
  setTimeout(async () => {
    await loadThemeFont(slots).catch(() => false)
    try {
      callback()
    } catch (error) {
      console.warn('[cw-theme] the look was not renewed', error)
    }
  }, FONT_LOAD_DEFER_MS)
}
