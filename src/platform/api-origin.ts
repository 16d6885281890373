import { detectPlatformRuntime } from './bridge'
import { LocalStorageAdapter } from './storage'

export type ClientSurface = 'native' | 'web'

type ApiEnvironmentId = 'test' | 'formal'

interface ApiEnvironment {
  id: ApiEnvironmentId
  label: string
  origin: string
}

export interface ApiEnvironmentInfo {
  canOverride: boolean
  currentId: ApiEnvironmentId | 'packaged' | 'unknown'
  currentLabel: string
  currentOrigin: string
  overrideId: ApiEnvironmentId | null
  environments: readonly ApiEnvironment[]
}

/** Without a setting the server that gave the page also answers its requests. */
const PRODUCTION_ORIGIN =
  originSetting(import.meta.env.VITE_API_ORIGIN) || (globalThis.location?.origin ?? '')

/** For developers' builds, which may choose their server on the phone. A release leaves all three unset. */
const OVERRIDE_ALLOWED = import.meta.env.VITE_API_OVERRIDE === '1'
const OVERRIDE_KEY = String(import.meta.env.VITE_API_OVERRIDE_KEY ?? 'cw.apiEnvironment')
const ENVIRONMENTS: readonly ApiEnvironment[] = [
  { id: 'test', label: '测服', origin: originSetting(import.meta.env.VITE_API_TEST_ORIGIN) },
  { id: 'formal', label: '正式服', origin: PRODUCTION_ORIGIN },
]

/** The one back end that this client speaks to, without a trailing slash. */
export function apiOrigin(): string {
  return chosenEnvironment()?.origin || PRODUCTION_ORIGIN
}

/** Where the system's own music and voices lie. */
export function mediaOrigin(): string {
  return originSetting(import.meta.env.VITE_MEDIA_ORIGIN) || apiOrigin()
}

export function apiUrl(path: string): string {
  return apiOrigin() + (path.startsWith('/') ? path : `/${path}`)
}

export function gatewayWsUrl(): string {
  const url = new URL(apiOrigin())
  const scheme = url.protocol === 'https:' ? 'wss:' : 'ws:'
  return `${scheme}//${url.host}/v1/gateway/ws`
}

export function getApiEnvironmentInfo(): ApiEnvironmentInfo {
  const chosen = chosenEnvironment()
  const currentOrigin = apiOrigin()
  return {
    canOverride: canOverride(),
    ...(chosen ? { currentId: chosen.id, currentLabel: chosen.label } : packagedEnvironment(currentOrigin)),
    currentOrigin,
    overrideId: chosen?.id ?? null,
    environments: ENVIRONMENTS,
  }
}

export function clientSurface(): ClientSurface {
  return detectPlatformRuntime().nativeShell ? 'native' : 'web'
}

/** The server knows both phones under one name. */
export function toClientSurfaceHeader(surface: string): 'ios_native' | 'web' {
  return surface === 'native' ? 'ios_native' : 'web'
}

function packagedEnvironment(origin: string): Pick<ApiEnvironmentInfo, 'currentId' | 'currentLabel'> {
  if (!origin) return { currentId: 'unknown', currentLabel: '未知' }
  const known = ENVIRONMENTS.find((environment) => environment.origin === origin)
  return known
    ? { currentId: known.id, currentLabel: `${known.label}（包内默认）` }
    : { currentId: 'packaged', currentLabel: '包内默认' }
}

function chosenEnvironment(): ApiEnvironment | null {
  if (!canOverride()) return null
  try {
    const id = new LocalStorageAdapter().getItem(OVERRIDE_KEY)
    return ENVIRONMENTS.find((environment) => environment.id === id) ?? null
  } catch {
    return null // a page without storage has no choice to remember
  }
}

function canOverride(): boolean {
  return OVERRIDE_ALLOWED && detectPlatformRuntime().nativeShell
}

function originSetting(value: unknown): string {
  return typeof value === 'string' ? value.trim().replace(/\/+$/, '') : ''
}
