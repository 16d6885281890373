/*
 * Finds the phone's maker from the browser text and, on Android, also from the model name in the
 * device snapshot.
 */
import { ref, type Ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { getCachedDeviceSnapshot } from '@/platform/startup-recovery'
import { detectYouthSandboxBrand, type YouthSandboxBrand } from './youth-sandbox-brand'

/** The maker of this phone. Android phones name their model, which takes a moment. */
export function useDeviceSandboxBrand(): Readonly<Ref<YouthSandboxBrand>> {
  const ua = navigator.userAgent
  const isAndroid = detectPlatformRuntime().platform === 'android'
  // Android starts as 'other' and may change once the snapshot arrives, so callers must follow the
  // ref rather than read it once.
  const brand = ref(isAndroid ? 'other' : detectYouthSandboxBrand({ ua, modelName: '' }))
  if (isAndroid) {
    void getCachedDeviceSnapshot().then(({ modelName }) => {
      brand.value = detectYouthSandboxBrand({ ua, modelName: typeof modelName === 'string' ? modelName : '' })
    })
  }
  return brand
}
