import { readonly, ref, shallowRef } from 'vue'
import { apiUrl, clientSurface, toClientSurfaceHeader } from '@/platform/api-origin'

const visibleIds = shallowRef<ReadonlySet<string>>(new Set())
const loading = ref(false)
const loaded = ref(false)

async function load(): Promise<void> {
  loading.value = true
  try {
    const surface = encodeURIComponent(toClientSurfaceHeader(clientSurface()))
    const response = await fetch(apiUrl(`/v1/client-settings?surface=${surface}`))
    if (!response.ok) throw new Error(`fetch client settings failed: ${response.status}`)
    const { items } = (await response.json()) as { items?: { settingId: string }[] }
    visibleIds.value = new Set(items?.map(({ settingId }) => settingId))
    loaded.value = true
  } finally {
    loading.value = false
  }
}

/** Which settings this client may show; the server decides. */
export function useClientSettings() {
  return {
    loading: readonly(loading),
    loaded: readonly(loaded),
    canShowSetting: (settingId: string) => visibleIds.value.has(settingId),
    load,
  }
}
