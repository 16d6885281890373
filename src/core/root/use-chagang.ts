import { readonly } from 'vue'
import { getAccessToken } from '@/core/session/access'
import {
  chagangActingTarget,
  clearChagangActingTarget,
  getActingCharacterId,
  setChagangActingTarget,
  useEffectiveMask,
  type ActingTarget,
} from '@/core/session/acting-identity'
import { apiUrl } from '@/platform/api-origin'
import { serviceInUse } from './app-services'

/** Orders are listed per acting character, so the list goes when somebody else acts. */
function changeActing(change: () => void): void {
  const before = getActingCharacterId()
  change()
  if (getActingCharacterId() !== before) serviceInUse('tarvo')?.actions.clearOrderList()
}

export function enterChagang(target: Partial<ActingTarget>): void {
  changeActing(() => setChagangActingTarget(target))
}

export function exitChagang(): void {
  changeActing(clearChagangActingTarget)
}

export async function listInspectableNpcs(): Promise<ActingTarget[]> {
  const token = getAccessToken()
  if (!token) throw new Error('未登录，无法拉取 NPC 列表')
  const response = await fetch(apiUrl('/v1/chagang/inspectable-npcs'), {
    headers: { Authorization: `Bearer ${token}` },
  })
  const body = (await response.json().catch(() => ({}))) as {
    items?: Partial<ActingTarget>[]
    message?: string
    error?: string
  }
  if (!response.ok) {
    const detail = body.error ? `（${body.error}）` : ''
    const failure = new Error(body.message || `拉取 NPC 列表失败：HTTP ${response.status}${detail}`)
    throw Object.assign(failure, { code: body.error })
  }
  return (body.items ?? []).flatMap(({ characterId, virtualAccountId, displayName, avatarUrl }) =>
    typeof characterId === 'string' && typeof virtualAccountId === 'string'
      ? [{ characterId, virtualAccountId, displayName: displayName ?? null, avatarUrl: avatarUrl ?? null }]
      : [],
  )
}

/** Inspect mode: looking into a character's phone and acting as them. */
export function useChagang() {
  return {
    target: readonly(chagangActingTarget),
    acting: useEffectiveMask().acting,
    enter: enterChagang,
    exit: exitChagang,
    listInspectableNpcs,
  }
}
