/*
 * Holds the page action settings of the current user in module state shared by all callers.
 * Callers await `ensurePageAutoActionSettingsLoaded` before they read the refs; it loads once and
 * lets simultaneous callers share one request. A change of user resets the state, and answers that
 * belong to the earlier user are dropped.
 */
import { readonly, ref, shallowRef } from 'vue'
import { forgetOnUserChange, getSessionUserId } from '@/core/session/access'
import { settingsRequest } from './settings-http'

export interface PageAutoActionTrigger {
  triggerKey: string
  labelForUser: string
  enabled: boolean
  cooldownSec: number
}

const PATH = '/v1/user/page-auto-action-settings'

const enabled = ref(false)
const triggers = shallowRef<PageAutoActionTrigger[]>([])
let loaded = false
/**
 * The request that callers of `ensurePageAutoActionSettingsLoaded` share; a direct refresh doesn't
 * pass through here.
 */
let inFlight: Promise<void> | null = null

/**
 * An entry without key, label or numeric cooldown is left out. The cooldown becomes whole seconds
 * from 0 up: 2.7 turns into 2, and -5 into 0.
 */
function normalizeTrigger(value: unknown): PageAutoActionTrigger[] {
  const raw = (value ?? {}) as Partial<PageAutoActionTrigger>
  const { triggerKey, labelForUser, cooldownSec } = raw
  if (typeof triggerKey !== 'string' || typeof labelForUser !== 'string' || typeof cooldownSec !== 'number')
    return []
  return [
    {
      triggerKey,
      labelForUser,
      enabled: raw.enabled === true,
      cooldownSec: Math.max(0, Math.floor(cooldownSec)),
    },
  ]
}

export async function refreshPageAutoActionSettings(): Promise<void> {
  const userId = getSessionUserId()
  const answer = await settingsRequest({ path: PATH, label: '加载自动执行页面操作设置失败', brief: true })
  // The user may have changed during the request; writing now would show one user's settings to
  // another.
  if (getSessionUserId() !== userId) return
  const raw = (answer ?? {}) as { enabled?: unknown; triggers?: unknown }
  enabled.value = raw.enabled === true
  triggers.value = Array.isArray(raw.triggers) ? raw.triggers.flatMap(normalizeTrigger) : []
  loaded = true
}

export function ensurePageAutoActionSettingsLoaded(): Promise<void> {
  if (loaded) return Promise.resolve()
  if (inFlight) return inFlight
  const request = refreshPageAutoActionSettings().finally(() => {
    // After a reset a newer request may hold this place, and the older one must not clear it. A
    // failed request clears it too, so the next caller tries again.
    if (inFlight === request) inFlight = null
  })
  inFlight = request
  return request
}

/**
 * The ref changes only after the request has succeeded, so a failed save leaves the old value in
 * place.
 */
export async function setPageAutoActionEnabled(on: boolean): Promise<void> {
  const userId = getSessionUserId()
  await settingsRequest({
    path: PATH,
    method: 'PUT',
    body: { enabled: on },
    label: '保存自动执行页面操作设置失败',
  })
  if (getSessionUserId() !== userId) return
  enabled.value = on
  loaded = true
}

export function resetPageAutoActionState(): void {
  enabled.value = false
  triggers.value = []
  loaded = false
  inFlight = null
}
forgetOnUserChange(resetPageAutoActionState)

/** Whether characters may act on pages by themselves, and on which occasions. */
export function usePageAutoActionSettings() {
  return {
    enabled: readonly(enabled),
    triggers: readonly(triggers),
    refresh: refreshPageAutoActionSettings,
    ensureLoaded: ensurePageAutoActionSettingsLoaded,
    setEnabled: setPageAutoActionEnabled,
  }
}
