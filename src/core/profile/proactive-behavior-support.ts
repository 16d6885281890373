import { readonly, ref, type Ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import type { NativeAppInfo } from '@/platform/injected-app-info'
import { currentNativeAppInfo, loadNativeAppInfo } from '@/platform/native-app-info'

/** From this build on the phone app can show what characters do by themselves. */
const MIN_NATIVE_BUILD = 190003

let answer: boolean | null = null

/** Null while the phone hasn't said which build it runs. */
export function peekProactiveBehaviorSupport(): boolean | null {
  if (answer !== null) return answer
  if (!detectPlatformRuntime().nativeShell) return true
  const info = currentNativeAppInfo()
  return info && isBuildNewEnough(info)
}

export async function isProactiveBehaviorSupported(): Promise<boolean> {
  answer ??= await loadNativeAppInfo().then(isBuildNewEnough, () => false)
  return answer
}

/** Null until it's known. */
export function useProactiveBehaviorSupport(): Readonly<Ref<boolean | null>> {
  const isSupported = ref(peekProactiveBehaviorSupport())
  if (isSupported.value === null) {
    void isProactiveBehaviorSupported().then((answered) => (isSupported.value = answered))
  }
  return readonly(isSupported)
}

function isBuildNewEnough({ platform, nativeAppBuildNumber }: NativeAppInfo): boolean {
  return platform === 'web' || Number.parseInt(nativeAppBuildNumber.trim(), 10) >= MIN_NATIVE_BUILD
}
