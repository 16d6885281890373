/*
 * Turns each operation of the theme service into one HTTP request. The methods build a path and,
 * where needed, a body, and all of them go through request, which adds the base address and the
 * token. A refused request becomes an Error with its status attached; otherwise the parsed answer
 * is returned as the type the method promises. The class keeps no state besides the base address,
 * so calls don't depend on each other's order.
 */
import { callApi, type ApiCall } from '@/platform/call-api'
import { textOf } from '@/platform/read-values'
import type {
  AppearanceGroup,
  AppearancePreference,
  BackgroundPreference,
  BackgroundSurface,
  BeautyPackage,
  BeautySnapshot,
  ScopedBackgroundPreference,
  ThemeImpact,
  ThemePreset,
  ThemeSlot,
  Wallpaper,
} from './theme-records'
import type { AppearanceValues } from './presentation-record'

/**
 * Starts with a slash, so httpBase has to come without one at its end.
 */
const BASE = '/v1/themes'
const PACKAGES = `${BASE}/beauty-packages`

/**
 * Encodes slashes too, so an id stays one part of the path: 'a/b c' becomes 'a%2Fb%20c'.
 */
const segment = encodeURIComponent
/**
 * URLSearchParams does the escaping, so values go in raw: 'id&1' becomes 'id%261'. Running them
 * through segment first would encode them twice.
 */
const query = (fields: Record<string, string>) => `?${new URLSearchParams(fields)}`
/**
 * For changes that carry a body but no once mark, unlike create.
 */
const json = (method: ApiCall['method'], body: object): ApiCall => ({ method, body })
/** What makes something new, once however often it is asked for. */
const create = (body: object): ApiCall => ({ method: 'POST', body, once: true })

/** The theme service: slots, presets, wallpapers, each persona's preferences, and packages of a whole look. */
export class ThemesApi {
  constructor(private readonly httpBase: string) {}

  /**
   * T is a promise to the compiler only; the answer isn't compared with it.
   */
  private async request<T>(path: string, token: string, call: ApiCall = {}): Promise<T> {
    // The token comes after the spread, so nothing in the call can replace it. The json taken out
    // here is the parsed answer and hides the helper of the same name within this method.
    const { ok, status, text, json, fields } = await callApi(this.httpBase + path, { ...call, token })
    if (!ok) {
      // The service's own message comes first. Without one the text names the request, as in 'GET
      // /v1/themes/slots failed: 500 ' for an empty answer; a call without a method is reported as
      // GET.
      const said = textOf(fields.message) || `${call.method ?? 'GET'} ${path} failed: ${status} ${text}`
      // The status sits on the error itself, so callers can tell failures apart without reading
      // the message.
      throw Object.assign(new Error(said), { status })
    }
    return json as T
  }

  listSlots(token: string) {
    return this.request<{ items: ThemeSlot[] }>(`${BASE}/slots`, token)
  }

  listPresets(token: string) {
    return this.request<{ items: ThemePreset[] }>(`${BASE}/presets`, token)
  }

  /**
   * The preset and wallpaper methods that take an id want it before the token, while the package
   * methods want the token first. Both are strings, so the compiler won't notice a swap.
   */
  getPreset(presetId: string, token: string) {
    return this.request<ThemePreset>(`${BASE}/presets/${segment(presetId)}`, token)
  }

  createPreset(token: string, body: Pick<ThemePreset, 'displayName' | 'values'>) {
    return this.request<ThemePreset>(`${BASE}/presets`, token, create(body))
  }

  updatePreset(
    presetId: string,
    token: string,
    body: Partial<Pick<ThemePreset, 'displayName' | 'description' | 'values'>>,
  ) {
    return this.request<ThemePreset>(`${BASE}/presets/${segment(presetId)}`, token, json('PATCH', body))
  }

  /**
   * Typed as void, yet a body in the answer would still come through; an empty 204 gives
   * undefined.
   */
  deletePreset(presetId: string, token: string) {
    return this.request<void>(`${BASE}/presets/${segment(presetId)}`, token, { method: 'DELETE' })
  }

  presetImpact(presetId: string, token: string) {
    return this.request<ThemeImpact>(`${BASE}/presets/${segment(presetId)}/impact`, token)
  }

  /**
   * The source is named in the path and the new name in the body. It makes a new preset, hence
   * create with its once mark.
   */
  clonePreset(presetId: string, token: string, displayName: string) {
    const path = `${BASE}/presets/${segment(presetId)}/clone`
    return this.request<ThemePreset>(path, token, create({ displayName }))
  }

  listWallpapers(token: string) {
    return this.request<{ items: Wallpaper[] }>(`${BASE}/wallpapers`, token)
  }

  /**
   * Sends the address of an image and not the image itself, so the picture must already have an
   * address.
   */
  registerWallpaper(token: string, body: Pick<Wallpaper, 'displayName' | 'imageUrl' | 'objectKey'>) {
    return this.request<Wallpaper>(`${BASE}/wallpapers`, token, create(body))
  }

  updateWallpaper(wallpaperId: string, token: string, body: Partial<Wallpaper>) {
    return this.request<Wallpaper>(`${BASE}/wallpapers/${segment(wallpaperId)}`, token, json('PATCH', body))
  }

  deleteWallpaper(wallpaperId: string, token: string) {
    return this.request<void>(`${BASE}/wallpapers/${segment(wallpaperId)}`, token, { method: 'DELETE' })
  }

  wallpaperImpact(wallpaperId: string, token: string) {
    return this.request<ThemeImpact>(`${BASE}/wallpapers/${segment(wallpaperId)}/impact`, token)
  }

  /**
   * Reading puts the character into the query, while setBackgroundPreference below puts it into
   * the body; the path is the same for both.
   */
  getBackgroundPreference(token: string, surface: BackgroundSurface, characterId: string) {
    const path = `${BASE}/background-preferences/${segment(surface)}${query({ characterId })}`
    return this.request<BackgroundPreference>(path, token)
  }

  /**
   * A wallpaperId of null is a valid choice and is sent as such, so don't filter it out as if it
   * were missing.
   */
  setBackgroundPreference(
    token: string,
    surface: BackgroundSurface,
    body: { characterId: string; wallpaperId: string | null },
  ) {
    const path = `${BASE}/background-preferences/${segment(surface)}`
    return this.request<BackgroundPreference>(path, token, json('PATCH', body))
  }

  /**
   * The scope narrows the preference to one conversation of the character. Its result also says
   * whether the background is inherited, which the plain preference can't.
   */
  getScopedBackgroundPreference(
    token: string,
    surface: 'wechat.conversation',
    characterId: string,
    scopeType: 'conversation',
    scopeId: string,
  ) {
    const path = `${BASE}/scoped-background-preferences/${segment(surface)}`
    const scope = query({ characterId, scopeType, scopeId })
    return this.request<ScopedBackgroundPreference>(path + scope, token)
  }

  setScopedBackgroundPreference(
    token: string,
    surface: 'wechat.conversation',
    body: { characterId: string; scopeType: 'conversation'; scopeId: string; wallpaperId: string | null },
  ) {
    const path = `${BASE}/scoped-background-preferences/${segment(surface)}`
    return this.request<ScopedBackgroundPreference>(path, token, json('PATCH', body))
  }

  getAppearancePreference(token: string, group: AppearanceGroup, characterId: string) {
    const path = `${BASE}/appearance-preferences/${segment(group)}${query({ characterId })}`
    return this.request<AppearancePreference>(path, token)
  }

  /**
   * Takes the shell groups as well as the five surfaces, so this accepts more than the
   * presentation record can keep.
   */
  setAppearancePreference(
    token: string,
    group: AppearanceGroup,
    body: { characterId: string; values: AppearanceValues },
  ) {
    const path = `${BASE}/appearance-preferences/${segment(group)}`
    return this.request<AppearancePreference>(path, token, json('PATCH', body))
  }

  /**
   * The current package comes beside the list and is null when there is none.
   */
  listBeautyPackages(token: string, characterId: string) {
    const path = PACKAGES + query({ characterId })
    return this.request<{ items: BeautyPackage[]; current: BeautyPackage | null }>(path, token)
  }

  getBeautyPackage(token: string, packageId: string) {
    return this.request<BeautyPackage>(`${PACKAGES}/${segment(packageId)}`, token)
  }

  deleteBeautyPackage(token: string, packageId: string) {
    return this.request<void>(`${PACKAGES}/${segment(packageId)}`, token, { method: 'DELETE' })
  }

  getCurrentBeautySnapshot(token: string, characterId: string) {
    const path = `${PACKAGES}/current-snapshot${query({ characterId })}`
    return this.request<{ snapshot: BeautySnapshot }>(path, token)
  }

  captureBeautyPackage(token: string, body: { characterId: string; displayName: string }) {
    return this.request<BeautyPackage>(`${PACKAGES}/capture`, token, create(body))
  }

  /**
   * A POST without a body, so no content type goes along, and without the once mark that create
   * would set.
   */
  shareBeautyPackage(token: string, packageId: string) {
    return this.request<BeautyPackage>(`${PACKAGES}/${segment(packageId)}/share`, token, { method: 'POST' })
  }

  /**
   * Importing makes a package, so it goes through create with the code in the body. The preview
   * below is a plain GET with the code as an encoded part of the path.
   */
  importBeautyPackage(token: string, shareCode: string) {
    return this.request<BeautyPackage>(`${PACKAGES}/import`, token, create({ shareCode }))
  }

  previewBeautyPackageImport(token: string, shareCode: string) {
    return this.request<BeautyPackage>(`${PACKAGES}/import-preview/${segment(shareCode)}`, token)
  }

  /**
   * Uses json and not create, so applying the same package again carries no once mark.
   */
  applyBeautyPackage(token: string, packageId: string, characterId: string) {
    const path = `${PACKAGES}/${segment(packageId)}/apply`
    return this.request<BeautyPackage>(path, token, json('POST', { characterId }))
  }

  /**
   * The answer has no promised shape, so a caller must check it before using it.
   */
  removeCurrentBeautyPackage(token: string, characterId: string) {
    return this.request<unknown>(`${PACKAGES}/remove-current`, token, json('POST', { characterId }))
  }
}
