/*
 * Registers a function with the call layer instead of fixed headers, so that the acting target and
 * the virtual account are read when the function runs and not at installation.
 */
import { clientSurface, toClientSurfaceHeader } from '@/platform/api-origin'
import { clientBuildId } from '@/platform/build-id'
import { addCallHeaders } from '@/platform/call-api'
import { getActingVirtualAccountId, getChagangTargetCharacterId } from './acting-identity'

/** From now on every call to the server says who acts and which client asks. */
export function installIdentityHeaders(): void {
  addCallHeaders(identityHeaders)
}

function identityHeaders(): Record<string, string> {
  const actingCharacterId = getChagangTargetCharacterId()
  const virtualAccountId = getActingVirtualAccountId()?.trim()
  // Spreading an empty string, null or undefined adds no key, so a header without a value is left
  // out. An account id of spaces alone trims to '' and is dropped too.
  return {
    ...(actingCharacterId && { 'X-Acting-Character-Id': actingCharacterId }),
    ...(virtualAccountId && { 'X-Virtual-Account-Id': virtualAccountId }),
    ...(clientBuildId && { 'X-Corvane-Client-Build-Id': clientBuildId }),
    'X-Corvane-Client-Surface': toClientSurfaceHeader(clientSurface()),
  }
}
