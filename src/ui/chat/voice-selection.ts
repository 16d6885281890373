/*
 * Opens the voice picker, takes its choice back through route props and saves it to the character.
 * The picker gets the route key of the page that opened it; when a commit appears in that page's
 * props, the watcher hands it to the page's apply function, one commit at a time. Afterwards it
 * clears the props and, for a voice, tells the waiting picker whether the save worked.
 */
import { onMounted, watch } from 'vue'
import { CHAT_APP_ID } from '@/apps/chat/data/chat-state'
import type { Character } from '@/characters/data/character'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { trimmedText } from '@/platform/read-values'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  emptyVoiceCommitProps,
  readVoiceSelectionCommit,
  resolveVoiceSelectionCommit,
  VOICE_SELECTION_COMMIT_SKIP,
  type VoiceSelectionCommit,
} from './voice-selection-commits'

export interface VoiceSelectionOptions {
  languageOnly?: boolean
  ownerId?: string
}

/**
 * Of the answer only the skip value is looked at; a throw or a rejection counts as not saved.
 */
export type ApplyVoiceSelection = (
  voiceId: string | null,
  commonLanguage: string | null | undefined,
  options: VoiceSelectionOptions,
) => unknown

const CHARACTER_APP_ID = 'char_manager'

/** Opens the voice picker for a character; the choice comes back to the page that is open now. */
export async function openVoiceSelect(characterId: string, ownerId = ''): Promise<boolean> {
  const { currentRoute, navigate } = useShellNavigation()
  const id = characterId.trim()
  // Read before the request, so that a change of page meanwhile doesn't alter where the choice
  // goes back to.
  const { appId, pageName, routeKey } = currentRoute.value
  const parentRouteKey = routeKey.trim()
  if (!id || !parentRouteKey) return false
  let character: Character
  try {
    character = await useCharactersRest().getCharacter(id)
  } catch {
    showCwGlobalToast('暂时无法打开声音')
    return false
  }
  const { common_language: language, gender } = character.structuredProfile ?? {}
  // The picker opens within the chat app only from its 'Layout' page, and within the character app
  // from everywhere else.
  const routeAppId = appId === CHAT_APP_ID && pageName === 'Layout' ? CHAT_APP_ID : CHARACTER_APP_ID
  navigate(routeAppId, 'VoiceSelect', {
    parentRouteKey,
    selectedVoiceId: character.ttsVoiceId ?? null,
    commonLanguage: typeof language === 'string' ? language : '',
    characterGender: typeof gender === 'string' ? gender : '',
    routeAppId,
    ...(ownerId.trim() && { voiceSetupOwnerId: ownerId.trim() }),
  })
  return true
}

/** Saves a chosen voice, or a language alone, to a character. */
export async function applyCharacterVoiceSelection(
  characterId: string,
  voiceId: string | null,
  commonLanguage: string | null | undefined,
  { languageOnly = false }: VoiceSelectionOptions = {},
): Promise<Character> {
  const id = characterId.trim()
  const language = trimmedText(commonLanguage)
  // A language that comes along with a voice choice isn't passed on here; that call takes only the
  // voice id.
  return languageOnly && language
    ? saveCharacterLanguage(id, language)
    : useCharactersRest().updateCharacterVoice(id, voiceId)
}

/** The language is part of the profile, which is saved as a whole. Without a voice the character keeps its own. */
export async function saveCharacterLanguage(
  id: string,
  language: string,
  voiceId?: string | null,
): Promise<Character> {
  const api = useCharactersRest()
  // Read anew, because the whole profile is sent back and stale data would overwrite its other
  // fields.
  const character = await api.getCharacter(id)
  const editorTemplateKey = trimmedText(character.editorTemplateKey)
  if (!editorTemplateKey) throw new Error('编辑模板缺失，无法修改角色语言')
  const { displayName, worldbookId, structuredProfile, ttsVoiceId } = character
  // An omitted voiceId sends the stored voice again, while an explicit null is sent as null.
  return api.updateWithOptionalAvatarFromEditor(
    id,
    {
      displayName,
      worldbookId: worldbookId ?? null,
      editorTemplateKey,
      structuredProfile: { ...structuredProfile, common_language: language },
      ttsVoiceId: voiceId === undefined ? (ttsVoiceId ?? null) : voiceId,
    },
    null,
  )
}

/** Hands every choice that arrives on the page's props to `apply`, one after the other. */
export function watchVoiceSelectionCommit(routeKey: string, apply: ApplyVoiceSelection): void {
  const { routeStack, patchRouteProps } = useShellNavigation()
  const propsNow = () => routeStack.value.find((entry) => entry.routeKey === routeKey)?.props
  // Token of the commit queued last: the deep watch also runs for other props, and must not queue
  // the same commit twice.
  let lastToken = 0
  let chain = Promise.resolve()

  async function take({ token, voiceId, commonLanguage, kind, ownerId }: VoiceSelectionCommit) {
    let isSaved = true
    try {
      const options = { languageOnly: kind === 'languageOnly', ...(ownerId && { ownerId }) }
      const answer = await apply(voiceId, commonLanguage, options)
      // Props and waiter stay untouched, so that another watcher of the same page can still take
      // the commit.
      if (answer === VOICE_SELECTION_COMMIT_SKIP) return
    } catch (error) {
      // Caught here, since a rejected chain would skip the commits queued after this one.
      console.warn('[cw-voice] choice not saved', error)
      isSaved = false
    }
    const now = readVoiceSelectionCommit(propsNow())
    // If a newer commit came in during the save, its token differs and its props stay for its own
    // turn.
    if (!now || now.token === token) patchRouteProps(routeKey, emptyVoiceCommitProps())
    if (kind === 'voice') resolveVoiceSelectionCommit(token, isSaved)
  }

  function check(): void {
    const commit = readVoiceSelectionCommit(propsNow())
    if (!commit || commit.token === lastToken) return
    lastToken = commit.token
    chain = chain.then(() => take(commit))
  }

  // The page may be built with a commit already in its props, which the watch below would not
  // report, as it reacts only to changes.
  onMounted(check)
  watch(propsNow, check, { deep: true })
}
