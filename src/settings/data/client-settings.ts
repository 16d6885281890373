/*
 * Keeps the set of setting ids that the server lets this client show. It lives at module level, so
 * each caller of `useClientSettings` sees the same set and flags. Until a `load` succeeds the set
 * is empty and `canShowSetting` answers false.
 */
import { readonly, ref, shallowRef } from 'vue'
import { clientSurface, toClientSurfaceHeader } from '@/platform/api-origin'
import { callApi } from '@/platform/call-api'

const visibleIds = shallowRef<ReadonlySet<string>>(new Set())
const loading = ref(false)
const loaded = ref(false)

async function load(): Promise<void> {
  loading.value = true
  try {
    const query = { surface: toClientSurfaceHeader(clientSurface()) }
    const { ok, status, fields } = await callApi('/v1/client-settings', { query, token: null })
    if (!ok) throw new Error(`fetch client settings failed: ${status}`)
    const { items } = fields as { items?: { settingId: string }[] }
    // Replaced whole, since a shallow ref notices only a new set. An answer without `items`
    // empties it; a refusal throws earlier and keeps the old one.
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
