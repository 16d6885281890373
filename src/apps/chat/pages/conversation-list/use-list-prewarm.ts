/*
 * Fetches ahead for the conversation list: messages of the first rows, rosters of groups, bond
 * levels, backgrounds of visible rows, and messages and background of a row being touched.
 * Watchers drive most of it as the rows, the persona and the rendered window change, while the
 * caller starts the loading of levels for the whole list. Messages and rosters wait until the rows
 * are confirmed, so that nothing is fetched for rows about to be replaced.
 */
import { watch, type Ref } from 'vue'
import {
  defaultChatBackgroundRevision,
  getConversationBackground,
  refreshConversationBackground,
} from '@/appearance/data/conversation-background'
import { preloadImage } from '@/appearance/data/background-images'
import { isBondLevelUnknown, loadNpcBondLevels } from '@/characters/life/data/bond-levels'
import { useRelationshipProgressionApi } from '@/core/root/use-relationship-progression-api'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import type { useWechat } from '@/core/root/use-wechat'
import type { ConversationSummary } from '../../data/rules/conversation-summary'

const FIRST_ROWS = 5
/** More levels aren't answered at once. */
const LEVELS_AT_ONCE = 200

type Rows = Readonly<Ref<readonly ConversationSummary[]>>

export interface ListPrewarmSources {
  wechat: Pick<
    ReturnType<typeof useWechat>,
    'conversations' | 'groupRosterFor' | 'loadGroupRoster' | 'prewarmMessages' | 'fetchScopedPrefs'
  >
  characterId: () => string
  account: Readonly<Ref<string>>
  rendered: Rows
  visible: Rows
  /** The rows may still change altogether. */
  isUnconfirmed: () => boolean
}

/** Fetches what the rows show beside their texts, and what the next tap will need. */
export function useListPrewarm(sources: ListPrewarmSources) {
  const { wechat, characterId, account, rendered, visible, isUnconfirmed } = sources
  const themeLibrary = useThemeLibrary()
  const progression = useRelationshipProgressionApi()
  // Groups whose roster has been asked for under the present account, so that scrolling doesn't
  // ask again, even after a failure.
  const askedRosters = new Set<string>()

  function loadLevels(rows: readonly ConversationSummary[]): void {
    // Groups and direct rows without a peer id yield an empty array, which flatMap drops. The cut
    // comes afterwards, so it counts characters and not rows: of 250 conversations with 30 groups,
    // the first 200 of 220 ids are asked for.
    const ids = rows.flatMap((row) => (row.conversationKind === 'direct' && row.directPeerCharacterId) || [])
    const fetchLevels = (npcIds: string[]) => progression.fetchNpcLevels(npcIds)
    void loadNpcBondLevels(fetchLevels, characterId(), ids.slice(0, LEVELS_AT_ONCE))
  }

  /** An image that is decoded before its chat opens shows without a flash. */
  function preloadBackgrounds(rows: readonly ConversationSummary[]): void {
    const urls = rows.map((row) => getConversationBackground(characterId(), row.conversationLocalId))
    // The set makes rows that share a background ask for it once.
    for (const url of new Set(urls)) if (url) preloadImage(url)
  }

  function prewarmRow(conversationLocalId: string): void {
    // Opening the chat asks again and says what went wrong.
    wechat.prewarmMessages(conversationLocalId).catch(() => undefined)
  }

  async function prewarmBackground(conversationLocalId: string): Promise<void> {
    const character = characterId()
    const known = getConversationBackground(character, conversationLocalId)
    if (known) return preloadImage(known)
    // Only a chat without a known background gets this far, and the refresh needs both a character
    // and an account.
    if (!character || !account.value) return
    const request = { themeLibrary, wechat, characterId: character, virtualAccountId: account.value }
    const url = await refreshConversationBackground({ ...request, conversationLocalId })
    if (url) preloadImage(url)
  }

  watch(account, () => askedRosters.clear())
  // While the rows are unconfirmed the source is null and the callback does nothing. Confirmation
  // changes the source, and the first five rows are prewarmed then.
  watch(
    () => (isUnconfirmed() ? null : wechat.conversations()),
    (rows) => rows?.slice(0, FIRST_ROWS).forEach((row) => prewarmRow(row.conversationLocalId)),
    { immediate: true },
  )
  watch(
    () => (isUnconfirmed() ? null : rendered.value),
    (rows) => {
      if (!rows) return
      for (const { conversationKind, conversationLocalId: id } of rows) {
        if (conversationKind !== 'group' || wechat.groupRosterFor(id) || askedRosters.has(id)) continue
        askedRosters.add(id)
        // Its avatar does without; the next persona asks again.
        wechat.loadGroupRoster(id, account.value).catch(() => undefined)
      }
      // Up to 200 conversations fit into the one request of loadBondLevels. In a longer list, say
      // of 250, rows are looked up as they are rendered, if their level is still unknown.
      if (wechat.conversations().length <= LEVELS_AT_ONCE) return
      const unknown = rows.filter((row) => isBondLevelUnknown(characterId(), row.directPeerCharacterId ?? ''))
      if (unknown.length) loadLevels(unknown)
    },
    { immediate: true },
  )
  // The callback uses only the rows; the character and the revision are watched so that the
  // backgrounds are looked up again while the rows stay the same.
  watch([visible, characterId, defaultChatBackgroundRevision], ([rows]) => preloadBackgrounds(rows), {
    immediate: true,
  })

  return {
    loadBondLevels: () => loadLevels(wechat.conversations()),
    /** A finger is on the row. */
    touchRow({ conversationLocalId }: ConversationSummary): void {
      prewarmRow(conversationLocalId)
      prewarmBackground(conversationLocalId).catch(() => undefined)
    },
  }
}
