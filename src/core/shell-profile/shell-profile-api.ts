/*
 * Reads a persona's home screen from the server and sends changes to it. Requests go through one
 * private helper, which puts the persona into the path and adds token, surface and app version. An
 * answer that isn't ok becomes an exception with its status, and so does a layout that fails
 * validation.
 */
import { toClientSurfaceHeader, type ClientSurface } from '@/platform/api-origin'
import { callApi, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import {
  validateDockAppIds,
  validateScreenLayout,
  validateWidgetLayout,
  type ShellAppEntry,
  type ShellData,
  type ShellProfile,
} from './shell-data'

/** Whose home screen is asked for, and by whom. */
export interface ShellRequest {
  maskId: string
  accessToken: string
  surface: ClientSurface
  nativeAppVersion: string
}

/** What changes of a home screen. Each key of `extras` that is sent replaces the former one whole. */
export interface ShellProfilePatch {
  extras?: object
  themePresetId?: string | null
}

export class ShellProfileApi {
  constructor(private readonly httpBase: string) {}

  /**
   * The caller's options are spread first, so token, query and headers set here win over the same
   * keys in `call`.
   */
  private call(request: ShellRequest, path: string, call?: ApiCall): Promise<ApiAnswer> {
    const { maskId, accessToken, surface, nativeAppVersion } = request
    const version = nativeAppVersion.trim()
    // Encoding keeps the persona in one path segment: 'a/b' becomes 'a%2Fb'.
    return callApi(`${this.httpBase}/v1/characters/${encodeURIComponent(maskId)}/${path}`, {
      ...call,
      token: accessToken,
      query: { surface: toClientSurfaceHeader(surface) },
      headers: version ? { 'x-native-app-version': version } : {},
    })
  }

  async fetchShellData(request: ShellRequest): Promise<ShellData> {
    // Both requests run at the same time. When both answers are bad, the error names
    // registered-apps, because that one is checked first.
    const [apps, profile] = await Promise.all([
      this.call(request, 'registered-apps'),
      this.call(request, 'shell/profile'),
    ])
    if (!apps.ok) throw new Error(`fetch registered-apps failed: ${apps.status}`)
    if (!profile.ok) throw new Error(`fetch shell/profile failed: ${profile.status}`)
    const { items } = apps.fields as { items?: ShellAppEntry[] | null }
    const received = profile.fields as unknown as ShellProfile
    const extras = received.extras ?? {}
    // Missing lists and slots become empty ones, so the result can be a screen without apps.
    // isValidShellData isn't asked here; writeShellCache would decline to store such a screen.
    return {
      apps: items ?? [],
      dockAppIds: validateDockAppIds(extras),
      screenLayout: validateScreenLayout(extras),
      widgetLayout: validateWidgetLayout(extras),
      profile: { ...received, resolvedSlots: received.resolvedSlots ?? {} },
    }
  }

  async patchShellProfile(request: ShellRequest, body: ShellProfilePatch): Promise<ShellProfile> {
    const answer = await this.call(request, 'shell/profile', { method: 'PATCH', body })
    if (!answer.ok) throw new Error(`patchShellProfile failed: ${answer.status} ${answer.text}`)
    return answer.json as ShellProfile
  }

  /**
   * Sends dockAppIds as the only key, which keeps the layouts and the other extras out of the
   * patch.
   */
  updateDockAppIds(request: ShellRequest, dockAppIds: string[]): Promise<ShellProfile> {
    return this.patchShellProfile(request, { extras: { dockAppIds } })
  }
}
