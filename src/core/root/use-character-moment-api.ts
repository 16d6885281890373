/*
 * Keeps a single CharacterMomentApi for all callers and offers some of its calls as plain
 * functions. Each function asks for the shared instance when it is called, so importing them
 * builds nothing.
 */
import { CharacterMomentApi } from '@/characters/life/data/character-moment-api'
import { getAccessToken } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'

let api: CharacterMomentApi | null = null

export function useCharacterMomentApi(): CharacterMomentApi {
  // The token getter is passed on uncalled, so the instance need not be rebuilt for a new token.
  // The origin is read once, at the first use, and stays.
  api ??= new CharacterMomentApi(apiOrigin(), getAccessToken)
  return api
}

type Moments = CharacterMomentApi

/**
 * The signatures are borrowed from the class, so a wrapper that no longer fits its method fails to
 * compile.
 */
export const fetchCharacterMomentAutoRefreshSummary: Moments['fetchAutoRefreshSummary'] = () =>
  useCharacterMomentApi().fetchAutoRefreshSummary()
export const getCharacterMomentAutoRefreshPref: Moments['fetchAutoRefreshPref'] = (id) =>
  useCharacterMomentApi().fetchAutoRefreshPref(id)
export const setCharacterMomentAutoRefreshPref: Moments['setAutoRefreshPref'] = (id, enabled) =>
  useCharacterMomentApi().setAutoRefreshPref(id, enabled)
export const setAllCharacterMomentAutoRefreshPrefs: Moments['setAllAutoRefreshPrefs'] = (enabled) =>
  useCharacterMomentApi().setAllAutoRefreshPrefs(enabled)
export const getFriendcircleAutoPostPref: Moments['fetchFriendcircleAutoPostPref'] = (id, signal) =>
  useCharacterMomentApi().fetchFriendcircleAutoPostPref(id, signal)
export const setFriendcircleAutoPostPref: Moments['setFriendcircleAutoPostPref'] = (id, enabled, dismiss) =>
  useCharacterMomentApi().setFriendcircleAutoPostPref(id, enabled, dismiss)
export const setFriendcircleAutoPostVisibility: Moments['setFriendcircleAutoPostVisibility'] = (id, shown) =>
  useCharacterMomentApi().setFriendcircleAutoPostVisibility(id, shown)
