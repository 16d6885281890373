/*
 * Watches the room's messages for images that are blocked for want of people's pictures. For the
 * people in them it asks once whether reference photos exist and records the answer in the shared
 * presence store, and it loads the upload page ahead of time. openChatPhotoUpload() then navigates
 * to that page with the names the room can supply.
 */
import { watch, type Ref } from 'vue'
import {
  referencePhotoPresenceVersion,
  setReferencePhotoPresenceIfCurrent,
} from '@/characters/data/reference-photo-presence'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { trimmedText } from '@/platform/read-values'
import { isLazyPage, resolveAppPage } from '@/shell/navigation/app-registry'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { CHAT_APP_ID } from '../../data/chat-state'
import type { ChatMessage } from '../../data/rules/chat-message'
import { imagePeopleOf } from '../bubbles/npc-image-rules'
import { npcImageCastCharacterIds } from '../bubbles/npc-image-texts'
import type { RoomConversation } from '../contracts'

const UPLOAD_PAGE = 'ChatPhotoUpload'

/** Some photos can only be taken when there are pictures of the people in them. */
export function useReferencePhotos(room: RoomConversation) {
  const { listCharacterReferencePhotos } = useCharactersRest()
  const { navigate } = useShellNavigation()
  const mask = useEffectiveMask()
  // Filled before the request goes out, so that message changes during it don't ask a second time.
  const asked = new Set<string>()
  let isPreloaded = false

  async function ask(characterId: string): Promise<void> {
    if (asked.has(characterId)) return
    asked.add(characterId)
    // Taken before the request, so that the store can refuse an answer that was overtaken by a
    // newer change.
    const version = referencePhotoPresenceVersion(characterId)
    try {
      const { photos } = await listCharacterReferencePhotos(characterId)
      setReferencePhotoPresenceIfCurrent(characterId, version, photos.length > 0)
    } catch {
      asked.delete(characterId) // asked again with the next change
    }
  }

  watch(
    room.messages as Readonly<Ref<readonly ChatMessage[]>>,
    (messages) => {
      const waiting = messages.filter(lacksPhotos)
      // The Set merges people who appear in several blocked images.
      for (const id of new Set(waiting.flatMap(imagePeopleOf))) void ask(id)
      if (waiting.length) preloadUploadPage()
    },
    { immediate: true },
  )

  function preloadUploadPage(): void {
    if (isPreloaded) return
    isPreloaded = true
    const page = resolveAppPage(CHAT_APP_ID, UPLOAD_PAGE)
    // The flag is already set while loading and is taken back on failure, so a later change of
    // messages tries again.
    if (isLazyPage(page)) page.loader().catch(() => (isPreloaded = false))
  }

  /** The names that the room knows. */
  function castCharacterNames(messageId: string): Record<string, string> {
    const sender = room.messages.value.find(({ id }) => id === messageId)
    // Covers the message's sender and the user's own mask; pairs lacking an id or a name are
    // dropped. If both have the same id, the mask's name wins, because the later pair overwrites
    // the earlier one.
    const known = [
      [sender?.senderCharacterId, sender?.senderDisplayName],
      [mask.characterId.value, mask.displayName.value],
    ]
    return Object.fromEntries(known.filter(([id, name]) => id && name) as [string, string][])
  }

  return {
    openChatPhotoUpload({ messageId, characterIds }: { messageId: string; characterIds: string[] }): void {
      if (room.isReadOnly.value || !messageId || !characterIds.length) return
      const characterNames = castCharacterNames(messageId)
      navigate(CHAT_APP_ID, UPLOAD_PAGE, { messageId, characterIds, characterNames })
    },
  }
}

function lacksPhotos(message: ChatMessage): boolean {
  const { metadata } = message
  if (metadata?.imageGenerateStatus !== 'blocked') return false
  // A blocked image counts when it has a cast hint and at least one cast character, or when the
  // block reason itself names a missing character.
  const isCast = trimmedText(metadata.imageCastHint) !== '' && npcImageCastCharacterIds(message).length > 0
  return isCast || metadata.imageBlockReason === 'missing_character'
}
