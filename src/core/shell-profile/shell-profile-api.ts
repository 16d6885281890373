import { toClientSurfaceHeader, type ClientSurface } from '@/platform/api-origin'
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

function shellRequestHeaders({ accessToken, nativeAppVersion }: ShellRequest): Record<string, string> {
  const version = nativeAppVersion.trim()
  return { Authorization: `Bearer ${accessToken}`, ...(version && { 'x-native-app-version': version }) }
}

export class ShellProfileApi {
  constructor(private readonly httpBase: string) {}

  private url({ maskId, surface }: ShellRequest, path: string): string {
    const query = `surface=${toClientSurfaceHeader(surface)}`
    return `${this.httpBase}/v1/characters/${encodeURIComponent(maskId)}/${path}?${query}`
  }

  async fetchShellData(request: ShellRequest): Promise<ShellData> {
    const headers = shellRequestHeaders(request)
    const [apps, profile] = await Promise.all([
      fetch(this.url(request, 'registered-apps'), { headers }),
      fetch(this.url(request, 'shell/profile'), { headers }),
    ])
    if (!apps.ok) throw new Error(`fetch registered-apps failed: ${apps.status}`)
    if (!profile.ok) throw new Error(`fetch shell/profile failed: ${profile.status}`)
    const { items } = (await apps.json()) as { items?: ShellAppEntry[] | null }
    const received = (await profile.json()) as ShellProfile
    const extras = received.extras ?? {}
    return {
      apps: items ?? [],
      dockAppIds: validateDockAppIds(extras),
      screenLayout: validateScreenLayout(extras),
      widgetLayout: validateWidgetLayout(extras),
      profile: { ...received, resolvedSlots: received.resolvedSlots ?? {} },
    }
  }

  async patchShellProfile(request: ShellRequest, body: ShellProfilePatch): Promise<ShellProfile> {
    const response = await fetch(this.url(request, 'shell/profile'), {
      method: 'PATCH',
      headers: { ...shellRequestHeaders(request), 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    })
    if (!response.ok) {
      throw new Error(`patchShellProfile failed: ${response.status} ${await response.text().catch(() => '')}`)
    }
    return (await response.json()) as ShellProfile
  }

  updateDockAppIds(request: ShellRequest, dockAppIds: string[]): Promise<ShellProfile> {
    return this.patchShellProfile(request, { extras: { dockAppIds } })
  }
}
