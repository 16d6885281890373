/*
 * Forwards calls to the theme service with the current token and keeps the phone's cached look in
 * step with the answers. Simple calls are wrapped in a table; the functions below it also unwrap
 * an answer, reload the shell or write to the appearance caches. Applying or removing a package
 * runs in three steps: read the default chat background, change the package on the server, then
 * renew the look. The renewal relies on the cache entry that the first step left.
 */
import {
  backgroundCacheKey,
  bumpAppearanceRevision,
  bumpSurfaceAppearanceRevision,
  getRuntimeBackground,
  hasRuntimeBackground,
  setRuntimeBackground,
  setSurfaceAppearance,
} from '@/appearance/data/appearance-runtime'
import { applyDefaultChatBackground, chatBackgroundRevision } from '@/appearance/data/conversation-background'
import {
  APPEARANCE_SURFACES,
  isAppearanceSurface,
  type AppearanceSurface,
  type AppearanceValues,
} from '@/appearance/data/presentation-record'
import type { AppearanceGroup, BackgroundSurface } from '@/appearance/data/theme-records'
import { ThemesApi } from '@/appearance/data/themes-api'
import { getAccessToken } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'
import { coreIfBuilt } from './instances'
import { currentShellMaskId, loadShell, useTheme } from './shell-profile'

const DEFAULT_CHAT = 'wechat.default_chat'

/**
 * Holds no token: that is fetched anew and passed along with each call, so one instance serves
 * whoever is signed in.
 */
let api: ThemesApi | null = null

function signedIn(): { api: ThemesApi; token: string } {
  // Checked before the token, so a call made too early is told apart from one made while signed
  // out.
  if (!coreIfBuilt()) throw new Error('theme-service-not-initialized')
  api ??= new ThemesApi(apiOrigin())
  const token = getAccessToken()
  if (!token) throw new Error('no-access-token')
  return { api, token }
}

/** A call of the service, made with the token of whoever is signed in then. */
const forward =
  <Args extends unknown[], Answer>(
    method: (this: ThemesApi, token: string, ...args: Args) => Promise<Answer>,
  ) =>
  async (...args: Args): Promise<Answer> => {
    // Asked for inside the async call, not while the table below is built. So the module loads
    // without a session, and a missing one comes out as a rejected promise.
    const { api, token } = signedIn()
    // The method was taken off the prototype, so it needs the instance given back as its this.
    return method.call(api, token, ...args)
  }

/** The same for calls that name their record first. */
const forwardFor =
  <Args extends unknown[], Answer>(
    method: (this: ThemesApi, id: string, token: string, ...args: Args) => Promise<Answer>,
  ) =>
  async (id: string, ...args: Args): Promise<Answer> => {
    const { api, token } = signedIn()
    // The token goes in second place: getPreset('p') calls the service with 'p' and then the
    // token.
    return method.call(api, id, token, ...args)
  }

/**
 * The prototype yields the methods and their types before an instance exists.
 */
const service = ThemesApi.prototype
/**
 * Pick the wrapper by the method's first parameter: forwardFor where an id leads, forward where
 * the token does. Both are strings, so the compiler may accept the wrong one.
 */
const calls = {
  getPreset: forwardFor(service.getPreset),
  createPreset: forward(service.createPreset),
  deletePreset: forwardFor(service.deletePreset),
  clonePreset: forwardFor(service.clonePreset),
  registerWallpaper: forward(service.registerWallpaper),
  updateWallpaper: forwardFor(service.updateWallpaper),
  deleteWallpaper: forwardFor(service.deleteWallpaper),
  getBackgroundPreference: forward(service.getBackgroundPreference),
  setBackgroundPreference: forward(service.setBackgroundPreference),
  getScopedBackgroundPreference: forward(service.getScopedBackgroundPreference),
  setScopedBackgroundPreference: forward(service.setScopedBackgroundPreference),
  listBeautyPackages: forward(service.listBeautyPackages),
  getBeautyPackage: forward(service.getBeautyPackage),
  deleteBeautyPackage: forward(service.deleteBeautyPackage),
  getCurrentBeautySnapshot: forward(service.getCurrentBeautySnapshot),
  captureBeautyPackage: forward(service.captureBeautyPackage),
  shareBeautyPackage: forward(service.shareBeautyPackage),
  importBeautyPackage: forward(service.importBeautyPackage),
  previewBeautyPackageImport: forward(service.previewBeautyPackageImport),
}

async function listSlots() {
  return (await forward(service.listSlots)()).items
}

async function listPresets() {
  return (await forward(service.listPresets)()).items
}

async function listWallpapers() {
  return (await forward(service.listWallpapers)()).items
}

async function presetImpact(presetId: string) {
  return (await forwardFor(service.presetImpact)(presetId)).affected
}

async function wallpaperImpact(wallpaperId: string) {
  return (await forwardFor(service.wallpaperImpact)(wallpaperId)).affected
}

async function updatePreset(presetId: string, body: Parameters<ThemesApi['updatePreset']>[2]) {
  const preset = await forwardFor(service.updatePreset)(presetId, body)
  const maskId = currentShellMaskId.value
  // Only the preset that the shell shows right now calls for a reload. The reload is awaited, so
  // its failure rejects the call although the preset is saved.
  if (maskId && useTheme().currentPresetId.value === presetId) await loadShell(maskId)
  return preset
}

async function getAppearancePreference(group: AppearanceGroup, characterId: string) {
  const preference = await forward(service.getAppearancePreference)(group, characterId)
  // Only surfaces have a place in this cache; other groups are just returned. The revision is not
  // raised by a mere read, so renewAppearance does that itself.
  if (isAppearanceSurface(group)) setSurfaceAppearance(characterId, group, preference.values)
  return preference
}

async function setAppearancePreference(
  group: AppearanceGroup,
  body: { characterId: string; values: AppearanceValues },
) {
  const preference = await forward(service.setAppearancePreference)(group, body)
  if (isAppearanceSurface(group)) {
    // The server's values are stored, not those that were sent. They go in before the revision
    // rises, so whoever reads again because of it finds them.
    setSurfaceAppearance(body.characterId, group, preference.values)
    bumpSurfaceAppearanceRevision(group)
  } else {
    // A group that is no surface shows by way of the shell, which is loaded again instead.
    await loadShell(body.characterId)
  }
  return preference
}

async function applyBeautyPackage(packageId: string, characterId: string) {
  // Has to run before the change: afterwards the server would name only the new picture, and
  // nobody could tell which conversations had followed the old one.
  await rememberDefaultChatBackground(characterId)
  const applied = await forward(service.applyBeautyPackage)(packageId, characterId)
  await renewLook(characterId)
  return applied
}

async function removeCurrentBeautyPackage(characterId: string) {
  await rememberDefaultChatBackground(characterId)
  const answer = await forward(service.removeCurrentBeautyPackage)(characterId)
  await renewLook(characterId)
  return answer
}

/** So that the conversations which show it can be told after the change. */
async function rememberDefaultChatBackground(characterId: string): Promise<void> {
  try {
    const { imageUrl } = await calls.getBackgroundPreference(DEFAULT_CHAT, characterId)
    // No picture is kept as '', the same form that renewBackground compares with.
    setRuntimeBackground(backgroundCacheKey(characterId, DEFAULT_CHAT), imageUrl ?? '')
  } catch {
    // then what the phone knows already must do
  }
}

/** Everything that a package may have changed; a failed reload of the home screen is told at the end. */
async function renewLook(characterId: string): Promise<void> {
  // Settled rather than awaited directly, so that a failure is held back and the surfaces below
  // are still renewed.
  const [home] = await Promise.allSettled([loadShell(characterId)])
  const backgrounds = ['wechat.conversation_list', DEFAULT_CHAT, 'jianmian.default_session'] as const
  // Each surface stands alone: one that fails keeps its former look, and its error is dropped.
  await Promise.allSettled([
    ...APPEARANCE_SURFACES.map((surface) => renewAppearance(surface, characterId)),
    ...backgrounds.map((surface) => renewBackground(surface, characterId)),
  ])
  // By now the rest is renewed. The caller gets this error even though the package change went
  // through on the server.
  if (home.status === 'rejected') throw home.reason
}

async function renewAppearance(surface: AppearanceSurface, characterId: string): Promise<void> {
  // This fills the cache first; if it fails, the revision stays as it was.
  await getAppearancePreference(surface, characterId)
  bumpSurfaceAppearanceRevision(surface)
}

async function renewBackground(surface: BackgroundSurface, characterId: string): Promise<void> {
  const url = (await calls.getBackgroundPreference(surface, characterId)).imageUrl ?? ''
  const key = backgroundCacheKey(characterId, surface)
  // Read before anything is written, since this is the picture that conversations may still show.
  const former = getRuntimeBackground(key)
  // Conversations are told only when the former default is known and differs. From old.jpg to
  // new.jpg, old.jpg is passed as the picture to replace; with an equal or unknown former one,
  // only the cache is written.
  if (surface === DEFAULT_CHAT && hasRuntimeBackground(key) && former !== url) {
    applyDefaultChatBackground(characterId, [former], url)
  } else {
    setRuntimeBackground(key, url)
  }
  if (surface === 'wechat.conversation_list') bumpAppearanceRevision()
  if (surface === DEFAULT_CHAT) chatBackgroundRevision()
}

/** The theme service for screens; what it reads or saves shows on the phone at once. */
export function useThemeLibrary() {
  // The functions after the spread do more than pass a call on: they unwrap the answer or renew
  // what the phone shows.
  return {
    ...calls,
    listSlots,
    listPresets,
    listWallpapers,
    presetImpact,
    wallpaperImpact,
    updatePreset,
    getAppearancePreference,
    setAppearancePreference,
    applyBeautyPackage,
    removeCurrentBeautyPackage,
  }
}
