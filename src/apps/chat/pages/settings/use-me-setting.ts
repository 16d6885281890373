/*
 * Saves one chat preference of the session's user: the new value is merged into the shared user
 * record first, then sent, and the old one is merged back on failure. One save runs at a time for
 * all fields.
 */
import { readonly, ref } from 'vue'
import { patchMe } from '@/core/profile/patch-me'
import { getSessionUserId } from '@/core/session/access'
import { meUser, mergeMeUser, type MeUser } from '@/platform/me-record'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

type ChatPreference = 'autoReply' | 'wechatReplyDelayMode' | 'autoTranslate'

/** How all characters answer. A change shows in the chats at once, and goes back when it can't be saved. */
export function useMeSetting() {
  const isSaving = ref(false)

  async function save<Field extends ChatPreference>(field: Field, value: MeUser[Field]): Promise<void> {
    const userId = getSessionUserId()
    const before = meUser.value?.[field]
    // Without a known old value there would be nothing to go back to, and an unchanged one needs
    // no request.
    if (!userId || isSaving.value || before === undefined || before === value) return
    isSaving.value = true
    mergeMeUser({ [field]: value }, userId)
    try {
      await patchMe({ [field]: value })
    } catch {
      mergeMeUser({ [field]: before }, userId)
      showCwGlobalToast('保存失败，请重试')
    } finally {
      isSaving.value = false
    }
  }

  return { isSaving: readonly(isSaving), save }
}
