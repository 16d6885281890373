import { apiOrigin, clientSurface, toClientSurfaceHeader } from '@/platform/api-origin'
import { clientBuildId } from '@/platform/build-id'
import { getActingVirtualAccountId, getChagangTargetCharacterId } from './acting-identity'

let installed = false

/** From now on every request to the own back end says who acts and which client asks. */
export function installIdentityFetchWrapper(): void {
  if (installed) return
  installed = true
  if (typeof window === 'undefined' || typeof window.fetch !== 'function') return
  const previous = window.fetch.bind(window)
  const origins = ownOrigins()
  window.fetch = (input, init) => {
    if (!isOwnRequest(input, origins)) return previous(input, init)
    const headers = new Headers(init?.headers ?? (input instanceof Request ? input.headers : undefined))
    for (const [name, value] of Object.entries(identityHeaders())) {
      if (!headers.has(name)) headers.set(name, value)
    }
    return previous(input, { ...init, headers })
  }
}

/** For the requests that don't go through `fetch`, such as uploads that tell how far they are. */
export function identityHeaders(): Record<string, string> {
  const actingCharacterId = getChagangTargetCharacterId()
  const virtualAccountId = getActingVirtualAccountId()?.trim()
  return {
    ...(actingCharacterId && { 'X-Acting-Character-Id': actingCharacterId }),
    ...(virtualAccountId && { 'X-Virtual-Account-Id': virtualAccountId }),
    ...(clientBuildId && { 'X-Corvane-Client-Build-Id': clientBuildId }),
    'X-Corvane-Client-Surface': toClientSurfaceHeader(clientSurface()),
  }
}

function ownOrigins(): Set<string> {
  const origins = new Set([window.location.origin])
  try {
    origins.add(new URL(apiOrigin(), window.location.href).origin)
  } catch {
    // Without a readable API origin only the page's own requests count.
  }
  return origins
}

/** Compares whole origins: "https://api.example.com.other.test" only begins like the own one. */
function isOwnRequest(input: RequestInfo | URL, origins: Set<string>): boolean {
  const address = input instanceof Request ? input.url : String(input)
  try {
    const url = new URL(address, window.location.href)
    return !/^https?:$/.test(url.protocol) || origins.has(url.origin)
  } catch {
    return true
  }
}
