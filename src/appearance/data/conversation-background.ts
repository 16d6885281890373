/*
 * Finds the background picture of a conversation and keeps its address in the runtime cache. The
 * conversation's own wallpaper comes first, then an address in the chat preferences, then the
 * character's default. Answers arrive late, so a refresh takes a token before it asks and stores
 * the result only if no write was counted meanwhile. A new default is also copied to the cached
 * conversations that showed the old one.
 */
import { ref } from 'vue'
import {
  backgroundCacheKey,
  getRuntimeBackground,
  hasRuntimeBackground,
  knownBackgroundKeys,
  setRuntimeBackground,
} from './appearance-runtime'
import {
  backgroundWriteToken,
  countConversationBackgroundWrite,
  isBackgroundWriteCurrent,
  markCharacterBackgroundWrite,
} from './background-writes'
import { CONVERSATION_BACKGROUND } from './presentation-record'
import type { ThemesApi } from './themes-api'

const DEFAULT_CHAT = 'wechat.default_chat'
const LEGACY_BACKGROUND_PREF = 'rerazozivuriv.chatBackgroundUrl'

/**
 * Drops the leading token from a call's type: `(token, a, b) => R` becomes `(a, b) => R`. The
 * facade types below thus follow the API when its other parameters change.
 */
type WithoutToken<Call> = Call extends (token: string, ...args: infer Args) => infer Answer
  ? (...args: Args) => Answer
  : never

/** What is needed of the theme facade. */
export interface BackgroundLibrary {
  getBackgroundPreference: WithoutToken<ThemesApi['getBackgroundPreference']>
  getScopedBackgroundPreference: WithoutToken<ThemesApi['getScopedBackgroundPreference']>
}

/** What is needed of the chat facade. */
export interface ScopedPrefsReader {
  fetchScopedPrefs(
    virtualAccountId: string,
    subjectType: 'conversation',
    subjectId: string,
  ): Promise<Record<string, unknown>>
}

export interface ConversationBackgroundRequest {
  themeLibrary: BackgroundLibrary
  wechat: ScopedPrefsReader
  characterId: string
  virtualAccountId: string
  conversationLocalId: string
}

/**
 * Only 'scoped' carries a wallpaper id, and only 'empty' has '' as its address.
 */
export interface ConversationBackgroundResolution {
  source: 'scoped' | 'default' | 'empty' | 'legacy'
  imageUrl: string
  wallpaperId: string | null
}

/** Rises when conversations may show another background than before. */
export const defaultChatBackgroundRevision = ref(0)

export function chatBackgroundRevision(): void {
  // Only the change matters to whoever watches this; the number itself says nothing.
  defaultChatBackgroundRevision.value += 1
}

/**
 * The conversation id must stay at the end: with '' as the id this gives the common start of the
 * character's conversation keys, which `applyDefaultChatBackground` searches by.
 */
export function conversationBackgroundKey(characterId: string, conversationLocalId: string): string {
  return backgroundCacheKey(characterId, CONVERSATION_BACKGROUND + conversationLocalId)
}

export function getConversationBackground(characterId: string, conversationLocalId: string): string {
  return getRuntimeBackground(conversationBackgroundKey(characterId, conversationLocalId))
}

/**
 * A conversation without a picture is cached as '', so an empty address can't tell whether it was
 * looked up; this can.
 */
export function hasConversationBackground(characterId: string, conversationLocalId: string): boolean {
  return hasRuntimeBackground(conversationBackgroundKey(characterId, conversationLocalId))
}

export function setConversationBackgroundCache(
  characterId: string,
  conversationLocalId: string,
  url: string,
): void {
  setRuntimeBackground(conversationBackgroundKey(characterId, conversationLocalId), url)
}

/** To be called before a conversation's own new background is stored. */
export function markConversationBackgroundWrite(characterId: string, conversationLocalId: string): void {
  // Uses the same key as the token in `refreshConversationBackground`, so a refresh already under
  // way for this conversation finds its token outdated.
  countConversationBackgroundWrite(conversationBackgroundKey(characterId, conversationLocalId))
}

/** Every address under which the default may be on screen now. */
export function defaultChatBackgroundUrls(characterId: string, url?: string): string[] {
  const key = backgroundCacheKey(characterId, DEFAULT_CHAT)
  const shown = hasRuntimeBackground(key) ? [getRuntimeBackground(key)] : []
  // The set drops a repeated address. With a.png cached and b.png given, both are returned; with
  // nothing cached and no address given, the list is empty.
  return [...new Set(url === undefined ? shown : [...shown, url])]
}

/** Conversations that showed the old default follow to the new one; those with their own keep it. */
export function applyDefaultChatBackground(characterId: string, oldUrls: string[], newUrl: string): void {
  // Counted for the whole character and before the cache changes, since conversations that follow
  // the default may have a refresh under way.
  markCharacterBackgroundWrite(characterId)
  setRuntimeBackground(backgroundCacheKey(characterId, DEFAULT_CHAT), newUrl)
  // Covers only conversations already in the cache; others will meet the new default when they are
  // first resolved.
  const conversations = knownBackgroundKeys().filter((key) =>
    key.startsWith(conversationBackgroundKey(characterId, '')),
  )
  // Following is decided by address alone. If '' is among the old addresses, conversations cached
  // without a picture follow as well.
  const followers = conversations.filter((key) => oldUrls.includes(getRuntimeBackground(key)))
  for (const key of followers) setRuntimeBackground(key, newUrl)
}

export async function fetchDefaultChatBackground(
  themeLibrary: Pick<BackgroundLibrary, 'getBackgroundPreference'>,
  characterId: string,
): Promise<string> {
  // A missing picture becomes ''. A failed request is passed on to the caller, so it can't be
  // mistaken for having no default.
  return (await themeLibrary.getBackgroundPreference(DEFAULT_CHAT, characterId)).imageUrl ?? ''
}

/** Set by former versions, which knew no wallpapers. */
export async function fetchLegacyConversationBackground(
  wechat: ScopedPrefsReader,
  virtualAccountId: string,
  conversationLocalId: string,
): Promise<string> {
  const prefs = await wechat.fetchScopedPrefs(virtualAccountId, 'conversation', conversationLocalId)
  const url = prefs[LEGACY_BACKGROUND_PREF]
  // Preferences may hold any type, so anything but text counts as unset. Blank text is trimmed to
  // '' and lets the default through.
  return typeof url === 'string' ? url.trim() : ''
}

export async function resolveConversationBackground(
  request: ConversationBackgroundRequest,
): Promise<ConversationBackgroundResolution> {
  const { themeLibrary, wechat, characterId, virtualAccountId, conversationLocalId } = request
  const own = await themeLibrary.getScopedBackgroundPreference(
    'wechat.conversation',
    characterId,
    'conversation',
    conversationLocalId,
  )
  // Id and address must both be there; an own setting with only one of them goes on to the
  // default.
  if (!own.inherited && own.wallpaperId && own.imageUrl) {
    return { source: 'scoped', imageUrl: own.imageUrl, wallpaperId: own.wallpaperId }
  }
  // The older preference is asked only when the conversation has no setting of its own. With
  // `inherited` false and no wallpaper, the default applies and this request is saved.
  if (own.inherited) {
    const legacy = await fetchLegacyConversationBackground(wechat, virtualAccountId, conversationLocalId)
    if (legacy) return { source: 'legacy', imageUrl: legacy, wallpaperId: null }
  }
  const imageUrl = await fetchDefaultChatBackground(themeLibrary, characterId)
  return { source: imageUrl ? 'default' : 'empty', imageUrl, wallpaperId: null }
}

/** Answers null, and stores nothing, when somebody chose another background while this was asked. */
export async function refreshConversationBackground(
  request: ConversationBackgroundRequest,
): Promise<string | null> {
  const { characterId, conversationLocalId } = request
  const key = conversationBackgroundKey(characterId, conversationLocalId)
  // Must be taken before the first await, or a choice made during the requests would go unnoticed.
  const token = backgroundWriteToken(characterId, key)
  const { imageUrl } = await resolveConversationBackground(request)
  // Nothing is awaited between this test and the store below, so no other write can slip in
  // between. If a request fails, neither line runs and the cached address stays.
  if (!isBackgroundWriteCurrent(characterId, key, token)) return null
  setConversationBackgroundCache(characterId, conversationLocalId, imageUrl)
  return imageUrl
}
