import { updateReferencePhotosSupported } from '@/characters/data/reference-photo-support'
import {
  currentNativeAppInfo,
  knownNativeAppVersion,
  refreshNativeVersionGate,
  setKnownNativeAppVersion,
  startNativeAppVersionLookup,
} from '@/platform/native-app-info'

/** The phone app's version decides what screens offer and is stated at the first connection. */
export function primeNativeVersion(): void {
  const version = currentNativeAppInfo()?.nativeAppVersion
  if (version) {
    setKnownNativeAppVersion(version)
    updateReferencePhotosSupported(version)
  }
  startNativeAppVersionLookup(async () => {
    const found = (await refreshNativeVersionGate()) || knownNativeAppVersion()
    updateReferencePhotosSupported(found)
    return found
  })
}
