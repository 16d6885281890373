/*
 * Uploads the chosen picture, creates the character and then opens the conversation that came with
 * it. The picture lives in the shared session, so it survives the page, while its preview URL
 * belongs to this page and is revoked with it. Creating and opening fail separately: `created`
 * remembers a success, so a second call skips straight to the chat.
 */
import { onBeforeUnmount, ref } from 'vue'
import { editorSaveErrorText } from '@/characters/data/editor-save-error-text'
import { ROLE_SUMMARY_NPC_DEFAULT } from '@/characters/data/profile-limits'
import { isBondModeUpdateRequired } from '@/characters/life/data/bond-mode'
import { errorSentence } from '@/core/error-sentence'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import { uploadAvatar } from '../avatar-upload'
import { bumpCharacterListRefresh } from '../data/character-list-refresh'
import { createTuijianCharacter, type CreatedCharacter } from '../data/create-character'
import { useTuijianFriendAction } from '../marketplace/use-tuijian-friend-action'
import { aiCreateSession } from './ai-create-draft'
import type { NewSomebody } from './use-ai-preview'

/** Makes a character of whoever was written, and opens their chat. */
export function useAiCreate() {
  const { openWechatConversationAfterLeaving } = useTuijianFriendAction()
  const { currentRoute } = useShellNavigation()
  const { alert } = useDialog()
  const sheet = useSensitiveSaveSheet()
  // Taken once at setup, so that it can be compared later with whatever route is current by then.
  const routeKey = useRouteFrameKey()
  const saving = ref(false)
  const previewUrl = ref('')
  let created: CreatedCharacter | null = null

  // Object URLs hold on to their file until they are revoked, so the old one is given back before
  // a new one is made. Null takes the picture away.
  function pickAvatar(file: File | null): void {
    if (previewUrl.value) URL.revokeObjectURL(previewUrl.value)
    aiCreateSession.avatar = file
    previewUrl.value = file ? URL.createObjectURL(file) : ''
  }
  // Makes a new preview URL for a picture chosen on an earlier visit, as the old URL was revoked
  // when that page was unmounted.
  pickAvatar(aiCreateSession.avatar)
  onBeforeUnmount(() => previewUrl.value && URL.revokeObjectURL(previewUrl.value))

  async function tellFailure(error: unknown): Promise<void> {
    // A blocked save is handed to the sheet and a required bond mode update gets no alert here;
    // what is left is told in words.
    if (isSensitiveSaveError(error)) return sheet.onSaveBlocked()
    if (isBondModeUpdateRequired(error)) return
    const code = error instanceof Error ? error.message : ''
    const text = editorSaveErrorText(code, { roleSummaryMaxLength: ROLE_SUMMARY_NPC_DEFAULT })
    // When the lookup hands the code back unchanged it had no text for it, so the sentence is made
    // from the error itself.
    await alert(text === code ? errorSentence(error, '创建失败，请重试') : text)
  }

  /** Once the character is there, trying again only opens the chat. */
  async function create(somebody: NewSomebody): Promise<void> {
    if (saving.value) return
    // Set before the first await, so a second tap finds it and returns.
    saving.value = true
    try {
      if (!created) {
        // An upload that throws goes to the catch below, and no character is created in that
        // attempt.
        const avatarObjectKey = await uploadAvatar(aiCreateSession.avatar)
        created = await createTuijianCharacter({ ...somebody, avatarObjectKey })
        bumpCharacterListRefresh()
        // Comes after the creation has succeeded, so a failure before it leaves answers and
        // picture in place. It also closes the session, and later saves of the draft are ignored.
        aiCreateSession.clear()
      }
    } catch (error) {
      // Released here because the return skips the `finally` of the second block, and before the
      // alert is awaited.
      saving.value = false
      return tellFailure(error)
    }
    try {
      // Whoever has gone on meanwhile isn't called back.
      if (currentRoute.value.routeKey === routeKey) {
        openWechatConversationAfterLeaving(created.conversationLocalId)
      }
    } catch (error) {
      // Has a block of its own, since the character exists by now and the message for a failed
      // creation would be untrue.
      await alert(`角色已创建，但打开聊天会话失败：${errorSentence(error)}`)
    } finally {
      saving.value = false
    }
  }

  return { saving, previewUrl, sheet, pickAvatar, create }
}
