/*
 * Loads the chat page, its pictures and the conversation's background ahead of time, so that a new
 * character's chat can open without a visible build-up. A warm-up is shared per acting character
 * and may start long before the chat is opened. Opening waits for it, then for the conversation's
 * own look and the saved tail, but only up to a limit. After that the chat replaces the top page,
 * provided the caller still finds its page there.
 */
import { refreshConversationBackground } from '@/appearance/data/conversation-background'
import { preloadImageAndWait } from '@/appearance/data/background-images'
import { enterChatAtSavedTail } from '@/core/root/enter-chat-at-saved-tail'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useWechat } from '@/core/root/use-wechat'
import { getActingCharacterId, getActingVirtualAccountId } from '@/core/session/acting-identity'
import { forgetWith } from '@/core/session/forgetting'
import { isLazyPage, resolveAppPage } from '@/shell/navigation/app-registry'
import { CHAT_APP_ID, CHAT_LAYOUT_PAGE } from '@/shell/navigation/route-entry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

const IMAGE_VALUE = 'image:'
/** A picture that doesn't come holds nobody up for longer. */
const LONGEST_WAIT_MS = 3000

/** By the character as whom the user acts. */
const warmUps = new Map<string, Promise<void>>()
// Warm-ups belong to the user who started them, so another user begins with none.
forgetWith('user', () => warmUps.clear())

async function loadChatPage(): Promise<void> {
  const page = resolveAppPage(CHAT_APP_ID, CHAT_LAYOUT_PAGE)
  if (isLazyPage(page)) await page.loader()
}

async function loadDefaultBackground(characterId: string): Promise<void> {
  const { imageUrl } = await useThemeLibrary().getBackgroundPreference('wechat.default_chat', characterId)
  if (imageUrl?.trim()) await preloadImageAndWait(imageUrl)
}

async function loadAppearance(characterId: string): Promise<void> {
  const { getAppearancePreference } = useThemeLibrary()
  const groups = await Promise.all(
    (['wechat.chat', 'wechat.page'] as const).map((group) => getAppearancePreference(group, characterId)),
  )
  // Only values that start with the prefix are pictures; the others need no loading. The prefix is
  // cut off below, so 'image:abc' loads 'abc'.
  const urls = groups
    .flatMap(({ values }) => Object.values(values))
    .filter((value) => value.startsWith(IMAGE_VALUE))
  await Promise.all(urls.map((value) => preloadImageAndWait(value.slice(IMAGE_VALUE.length))))
}

async function warmUp(characterId: string): Promise<void> {
  // All three start at once. allSettled lets each finish when another fails, so a warm-up resolves
  // even then and callers needn't catch.
  const parts = [loadChatPage(), loadDefaultBackground(characterId), loadAppearance(characterId)]
  const failed = (await Promise.allSettled(parts)).some(({ status }) => status === 'rejected')
  // Runs after an await, hence after warmUpActingChat has stored the promise; a failed warm-up
  // can't stay behind in the map.
  if (failed) warmUps.delete(characterId) // the next call tries again
}

/** Fetches what the chat needs while the user still looks at the new character. */
export function warmUpActingChat(): Promise<void> {
  const characterId = getActingCharacterId()?.trim()
  if (!characterId) return Promise.resolve()
  // Calls during or after a successful warm-up get the same promise, so nothing is fetched twice.
  const running = warmUps.get(characterId) ?? warmUp(characterId)
  warmUps.set(characterId, running)
  return running
}

async function loadConversationLook(conversationLocalId: string): Promise<void> {
  const characterId = getActingCharacterId()
  const virtualAccountId = getActingVirtualAccountId()
  if (!characterId || !virtualAccountId) return
  const url = await refreshConversationBackground({
    themeLibrary: useThemeLibrary(),
    wechat: useWechat(),
    characterId,
    virtualAccountId,
    conversationLocalId,
  })
  if (url) await preloadImageAndWait(url)
}

async function prepareChat(conversationLocalId: string): Promise<void> {
  // The tail is entered last, when page and pictures have been tried.
  await warmUpActingChat()
  await loadConversationLook(conversationLocalId).catch(() => undefined) // the chat shows its usual ground then
  await enterChatAtSavedTail(conversationLocalId)
}

/** Puts the finished chat in place of the page that made its character, if that is still the one on top. */
export async function openCreatedChat(conversationLocalId: string, isOnTop: () => boolean): Promise<void> {
  const id = conversationLocalId.trim()
  if (!id) return
  // Ends only the waiting: preparation that takes longer than 3000 ms goes on behind the opened
  // chat.
  const enough = new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT_MS))
  await Promise.race([prepareChat(id), enough])
  // Asked after the wait, since the user may have left the page in the meantime.
  if (!isOnTop()) return
  useShellNavigation().replaceTopWithWechatChat(id, { transition: 'none' })
}
