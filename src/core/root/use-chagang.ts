/*
 * Lists the characters whose phones can be looked into, and bundles that list with entering and
 * leaving the acting target. A listed entry already has the shape that enter takes, so a screen
 * can pass it straight on. The target itself lives in the session module, so all callers share
 * one.
 */
import { readonly } from 'vue'
import { getAccessToken } from '@/core/session/access'
import {
  chagangActingTarget,
  clearChagangActingTarget,
  setChagangActingTarget,
  useEffectiveMask,
  type ActingTarget,
} from '@/core/session/acting-identity'
import { callApi } from '@/platform/call-api'
import { listOf, textOf, trimmedText } from '@/platform/read-values'

export async function listInspectableNpcs(): Promise<ActingTarget[]> {
  // Without a token the list fails here, before any request is made.
  if (!getAccessToken()) throw new Error('未登录，无法拉取 NPC 列表')
  const { ok, status, fields } = await callApi('/v1/chagang/inspectable-npcs')
  if (!ok) {
    const code = textOf(fields.error)
    const detail = code && `（${code}）`
    const failure = new Error(textOf(fields.message) || `拉取 NPC 列表失败：HTTP ${status}${detail}`)
    // The code travels on the error too, so callers can branch on it without parsing the text.
    throw Object.assign(failure, { code })
  }
  const items = listOf(fields.items) as Partial<ActingTarget>[]
  return items
    .map(({ characterId, virtualAccountId, displayName, avatarUrl }) => ({
      characterId: trimmedText(characterId),
      virtualAccountId: trimmedText(virtualAccountId),
      displayName: displayName ?? null,
      avatarUrl: avatarUrl ?? null,
    }))
    .filter(({ characterId, virtualAccountId }) => characterId && virtualAccountId)
}

/** Inspect mode: looking into a character's phone and acting as them. */
export function useChagang() {
  // The target is handed out readonly; it changes through enter and exit.
  return {
    target: readonly(chagangActingTarget),
    acting: useEffectiveMask().acting,
    enter: setChagangActingTarget,
    exit: clearChagangActingTarget,
    listInspectableNpcs,
  }
}
