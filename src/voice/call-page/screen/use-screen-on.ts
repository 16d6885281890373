/*
 * Keeps the native screen-on setting in line with a wanted value, and does nothing where the
 * native plugin is absent. Changes and app resumes go through apply(), which sends one request at
 * a time.
 */
import { onScopeDispose, watch } from 'vue'
import { useAppLifecycle } from '@/platform/app-lifecycle'
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'

interface KeepScreenOnPlugin {
  setEnabled(options: { enabled: boolean }): Promise<unknown>
}

const PLUGIN = 'KeepScreenOn'

/** The screen stays on for as long as `isWanted` says. */
export function useScreenOn(isWanted: () => boolean): void {
  if (!detectPlatformRuntime().nativeShell || !isPluginAvailable(PLUGIN)) return
  let wanted = false
  // Null means unknown. It equals neither true nor false, so the next apply() sends a request.
  let applied: boolean | null = false
  let isAsking = false

  async function apply(): Promise<void> {
    if (isAsking) return
    isAsking = true
    // Loops because wanted may change during the wait, when another apply() returns at once and
    // leaves the change to this one.
    while (applied !== wanted) {
      const enabled = wanted
      try {
        await getPlugin<KeepScreenOnPlugin>(PLUGIN).setEnabled({ enabled })
        applied = enabled
      } catch {
        // The next change asks again.
        applied = null
        break
      }
    }
    isAsking = false
  }

  function want(next: boolean): void {
    wanted = next
    void apply()
  }

  watch(isWanted, want, { immediate: true })
  useAppLifecycle({
    onResume() {
      applied = null
      void apply()
    },
  })
  onScopeDispose(() => want(false))
}
