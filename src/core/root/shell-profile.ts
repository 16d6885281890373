/*
 * Holds the home screen and theme of the persona shown, as shared refs that useShell() and
 * useTheme() hand out. Data comes from the cache through hydrateShell() or from the server through
 * loadShell(), and both pass it to applyShellData(), which fills the refs and updates the DOM and
 * the background. Changes go through change(), which takes an answer over only while the same
 * scope is shown and then rewrites the cache. A load counter and a scope key of user, persona and
 * surface keep late answers away from a screen they weren't asked for.
 */
import { computed, readonly, ref, shallowRef } from 'vue'
import {
  backgroundCacheKey,
  hydrateAppearanceRuntime,
  resetAppearanceRuntime,
  setRuntimeBackground,
} from '@/appearance/data/appearance-runtime'
import { applyResolvedSlotsToDom } from '@/appearance/data/resolved-slots'
import { loadThemeFontDeferred } from '@/appearance/data/ui-fonts'
import { getAccessToken, sessionUserId } from '@/core/session/access'
import { readShellCache, shellScopeKey, writeShellCache } from '@/core/shell-profile/shell-cache'
import {
  isValidShellData,
  validateDockAppIds,
  validateScreenLayout,
  validateWidgetLayout,
  type ResolvedThemeSlots,
  type ShellAppEntry,
  type ShellData,
  type ShellProfile,
  type ShellWidgetPlacement,
} from '@/core/shell-profile/shell-data'
import {
  ShellProfileApi,
  type ShellProfilePatch,
  type ShellRequest,
} from '@/core/shell-profile/shell-profile-api'
import { apiOrigin, clientSurface } from '@/platform/api-origin'
import { refreshNativeVersionGate } from '@/platform/native-app-info'

/**
 * Shallow refs react to a new value, not to a change inside it: lists and the profile have to be
 * replaced as a whole.
 */
const apps = shallowRef<ShellAppEntry[]>([])
const dockAppIds = shallowRef<string[]>([])
const screenLayout = shallowRef<string[][]>([])
const widgetLayout = shallowRef<ShellWidgetPlacement[]>([])
const profile = shallowRef<ShellProfile | null>(null)
const loading = ref(false)
const renderable = ref(false)

export const resolvedSlots = shallowRef<ResolvedThemeSlots>({})
const wallpaperUrl = ref<string | null>(null)
const currentThemePresetId = ref<string | null>(null)
const themePresetSource = ref<string | null>(null)
const currentWallpaperId = ref<string | null>(null)

export const currentShellMaskId = ref<string | null>(null)
/**
 * Belongs together with currentShellMaskId; the key also tells apart the same persona under
 * another user or surface.
 */
let currentShellScopeKey: string | null = null
let shellLoadSeq = 0

export interface ShellLoadResult {
  status: 'applied' | 'empty' | 'superseded'
  appCount: number
  screenCount: number
}

/**
 * Null while nobody is signed in.
 */
const scopeKeyFor = (maskId: string) =>
  sessionUserId.value ? shellScopeKey(sessionUserId.value, maskId, clientSurface()) : null

async function requestFor(maskId: string): Promise<ShellRequest> {
  return {
    maskId,
    accessToken: getAccessToken() ?? '',
    surface: clientSurface(),
    nativeAppVersion: await refreshNativeVersionGate(),
  }
}

function showTheme(theme: ShellProfile): void {
  resolvedSlots.value = theme.resolvedSlots ?? {}
  wallpaperUrl.value = theme.wallpaperUrl ?? null
  currentThemePresetId.value = theme.themePresetId ?? null
  themePresetSource.value = theme.themePresetSource ?? null
  currentWallpaperId.value = theme.wallpaperId ?? null
}

/** The slots at once, and again when the theme's own font has arrived. */
function applyTheme(): void {
  // Remembered for the font callback, which may come after a switch and must not touch the next
  // persona's theme.
  const maskId = currentShellMaskId.value
  applyResolvedSlotsToDom(resolvedSlots.value)
  loadThemeFontDeferred(resolvedSlots.value, () => {
    if (currentShellMaskId.value === maskId) applyResolvedSlotsToDom(resolvedSlots.value)
  })
}

function showDesktopBackground(maskId: string): void {
  setRuntimeBackground(backgroundCacheKey(maskId, 'shell.desktop'), wallpaperUrl.value ?? '')
}

export function applyShellData(maskId: string, data: ShellData): void {
  apps.value = data.apps
  dockAppIds.value = data.dockAppIds
  screenLayout.value = data.screenLayout
  widgetLayout.value = data.widgetLayout
  profile.value = data.profile
  showTheme(data.profile)
  // Worked out anew for each set of data, since cached data is applied without a check beforehand.
  renderable.value = isValidShellData(data, maskId)
  // Reads wallpaperUrl, so showTheme() must have run.
  showDesktopBackground(maskId)
  applyTheme()
}

export async function loadShell(maskId: string): Promise<ShellLoadResult> {
  const userId = sessionUserId.value
  const key = scopeKeyFor(maskId)
  // Must come before the counter is raised: without a cache entry hydrateShell() may call
  // clearShell(), which raises it too. From 4, the clearing gives 5 and this load takes 6; had it
  // taken its number first, it would count itself as superseded.
  if (key && key !== currentShellScopeKey) hydrateShell(maskId)
  const seq = ++shellLoadSeq
  loading.value = true
  currentShellMaskId.value = maskId
  currentShellScopeKey = key

  // Both checks are needed. A newer load or clearShell() raises the counter, while hydrating
  // another persona from the cache changes just the key.
  const isSuperseded = () => seq !== shellLoadSeq || currentShellScopeKey !== key
  const superseded: ShellLoadResult = { status: 'superseded', appCount: 0, screenCount: 0 }
  try {
    const data = await new ShellProfileApi(apiOrigin()).fetchShellData(await requestFor(maskId))
    if (isSuperseded()) return superseded
    const counts = { appCount: data.apps.length, screenCount: data.screenLayout.length }
    // Unusable data is reported with its counts but neither shown nor stored, so the home screen
    // on display stays.
    if (!isValidShellData(data, maskId)) return { status: 'empty', ...counts }
    applyShellData(maskId, data)
    // Stored under the user who started the load, not under whoever is signed in by now.
    writeShellCache(userId, maskId, clientSurface(), data)
    return { status: 'applied', ...counts }
  } catch (error) {
    // A load that has been overtaken doesn't bother its caller with its failure.
    if (isSuperseded()) return superseded
    throw error
  } finally {
    // An older load that ends late leaves the flag to the newer one, which may still be waiting.
    if (seq === shellLoadSeq) loading.value = false
  }
}

/** Shows the persona's last known home screen; answers whether there was one. */
export function hydrateShell(maskId: string | null | undefined): boolean {
  const userId = sessionUserId.value
  if (!userId || !maskId) return false
  const key = scopeKeyFor(maskId)
  const cached = readShellCache(userId, maskId, clientSurface())
  if (!cached) {
    // Without a cache entry, another persona's screen has to go, but a reload of the same scope
    // keeps what is shown.
    if (key !== currentShellScopeKey) clearShell()
    hydrateAppearanceRuntime(userId, maskId)
    return false
  }
  if (key !== currentShellScopeKey) resetAppearanceRuntime()
  hydrateAppearanceRuntime(userId, maskId)
  // Set before applyShellData(), because applyTheme() remembers this id for its font callback;
  // with the old id the callback would skip the update.
  currentShellMaskId.value = maskId
  currentShellScopeKey = key
  applyShellData(maskId, cached)
  // A cached entry that fails validation gives false, although its data has been applied.
  return renderable.value
}

export function clearShell(): void {
  // Makes a load in flight superseded, so its answer can't refill the screen just cleared.
  shellLoadSeq += 1
  currentShellMaskId.value = null
  currentShellScopeKey = null
  apps.value = []
  dockAppIds.value = []
  screenLayout.value = []
  widgetLayout.value = []
  profile.value = null
  // The fields left out here become null in showTheme(), which clears wallpaper and preset along
  // with the slots.
  showTheme({ characterId: '', resolvedSlots: {} })
  renderable.value = false
  applyResolvedSlotsToDom({})
  resetAppearanceRuntime()
}

export function isRenderableFor(maskId: string | null | undefined): boolean {
  return (
    Boolean(sessionUserId.value && maskId) &&
    renderable.value &&
    currentShellMaskId.value === maskId &&
    currentShellScopeKey === scopeKeyFor(maskId as string)
  )
}

function persistCurrentShell(): void {
  const maskId = currentShellMaskId.value
  // Without a profile there is no complete home screen to store.
  if (!maskId || !profile.value) return
  writeShellCache(sessionUserId.value, maskId, clientSurface(), {
    apps: apps.value,
    dockAppIds: dockAppIds.value,
    screenLayout: screenLayout.value,
    widgetLayout: widgetLayout.value,
    profile: profile.value,
  })
}

/**
 * Sends a change of the home screen. The answer is taken over while that home screen is still shown: another
 * persona's, or the next user's, must not receive it.
 */
async function change(
  send: (api: ShellProfileApi, request: ShellRequest) => Promise<ShellProfile>,
  takeOver: (updated: ShellProfile) => void,
): Promise<ShellProfile | null> {
  // Both are read before the first wait: the request must go to this persona, and the key is what
  // the answer is checked against.
  const maskId = currentShellMaskId.value
  const scopeKey = currentShellScopeKey
  if (!maskId || !getAccessToken()) return null
  const updated = await send(new ShellProfileApi(apiOrigin()), await requestFor(maskId))
  // The caller still gets the server's answer; the refs and the cache stay as they are.
  if (currentShellScopeKey !== scopeKey) return updated
  profile.value = updated
  // Goes before persistCurrentShell(), which stores the contents of the refs and would otherwise
  // save the old layout.
  takeOver(updated)
  persistCurrentShell()
  return updated
}

/**
 * The dock changes after the server has answered, not before, and takes over the ids that were
 * sent.
 */
async function updateDock(ids: string[]): Promise<void> {
  await change(
    (api, request) => api.updateDockAppIds(request, ids),
    () => (dockAppIds.value = ids),
  )
}

export function patchShellProfile(body: ShellProfilePatch): Promise<ShellProfile | null> {
  return change(
    (api, request) => api.patchShellProfile(request, body),
    (updated) => {
      // An answer without extras is validated as an empty object.
      const { extras = {} } = updated
      showTheme(updated)
      dockAppIds.value = validateDockAppIds(extras)
      screenLayout.value = validateScreenLayout(extras)
      widgetLayout.value = validateWidgetLayout(extras)
      applyTheme()
    },
  )
}

function patchShellWallpaperUrl(wallpaperId: string | null, url: string | null): void {
  wallpaperUrl.value = url
  currentWallpaperId.value = wallpaperId
  // The profile is copied because its shallow ref wouldn't notice a changed field, and because the
  // cache stores the profile too.
  if (profile.value) profile.value = { ...profile.value, wallpaperId, wallpaperUrl: url }
  if (currentShellMaskId.value) showDesktopBackground(currentShellMaskId.value)
  persistCurrentShell()
}

const visibleApps = computed(() => apps.value.filter((app) => !app.shell?.hidden))
/**
 * Keeps the order of the ids and drops those that are unknown or hidden: ['chat', 'x'] with just
 * chat visible gives the chat entry alone.
 */
const visibleOf = (ids: string[]) =>
  ids.flatMap((id) => visibleApps.value.find((app) => app.appId === id) ?? [])

export function useShell() {
  return {
    apps,
    dockAppIds,
    screenLayout,
    widgetLayout,
    profile,
    loading,
    wallpaperUrl,
    resolvedSlots,
    currentThemePresetId,
    currentWallpaperId,
    renderable: readonly(renderable),
    visibleApps: () => visibleApps.value,
    dockApps: () => visibleOf(dockAppIds.value),
    // Pages with no visible app disappear, so positions can differ from screenLayout: if the
    // middle one of three pages is empty, the page at index 2 moves to 1.
    screenApps: () => screenLayout.value.map(visibleOf).filter((page) => page.length > 0),
    homeWidgets: () => widgetLayout.value,
    hydrateShell,
    isRenderableFor,
    loadShell,
    clearShell,
    patchShellWallpaperUrl,
    updateDock,
    patchShellProfile,
  }
}

/**
 * Hands the theme refs out read-only, unlike useShell(), where most of the refs can be written.
 */
export function useTheme() {
  return {
    resolvedSlots: readonly(resolvedSlots),
    wallpaperUrl: readonly(wallpaperUrl),
    currentPresetId: readonly(currentThemePresetId),
    currentPresetSource: readonly(themePresetSource),
    currentWallpaperId: readonly(currentWallpaperId),
    applyResolvedSlotsToDom,
    getSlot: (key: string): string | null => resolvedSlots.value[key] ?? null,
  }
}
