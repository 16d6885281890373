import { readonly, ref } from 'vue'
import { isVersionAtLeast } from '@/platform/version-compare'

const MIN_NATIVE_VERSION = [1, 10, 4]

const supported = ref(false)

/** Whether this phone app can show what a character looks like; screens leave the photos out otherwise. */
export const referencePhotosSupported = readonly(supported)

export function updateReferencePhotosSupported(nativeVersion: string): boolean {
  supported.value = isVersionAtLeast(nativeVersion, MIN_NATIVE_VERSION)
  return supported.value
}
