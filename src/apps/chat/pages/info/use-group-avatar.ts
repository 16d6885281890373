/*
 * Sets or resets a group's picture and decides which one is shown. `shownAvatar` prefers the local
 * preview, then the address from the roster, which is hidden while a reset runs. Both actions
 * share one task, so neither starts while the other is busy.
 */
import { computed, nextTick, onBeforeUnmount, ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { uploadImage } from '@/ui/media/upload-image'
import type { ChatInfo } from './use-chat-info'
import { useTask } from '@/ui/friends/use-task'

/** A group's own picture. A new one shows at once, and goes on showing until the server's has loaded. */
export function useGroupAvatar({ conversationId, myAccount, roster }: ChatInfo) {
  const wechat = useWechat()
  const { isRunning: isBusy, run } = useTask()
  const preview = ref('')
  const isResetting = ref(false)
  const customAvatar = computed(() => roster.value?.groupAvatarUrl?.trim() ?? '')
  const shownAvatar = computed(() => preview.value || (isResetting.value ? '' : customAvatar.value))

  const store = (objectKey: string | null) =>
    wechat.setGroupAvatar(conversationId.value, myAccount.value, objectKey)

  async function showPreview(url: string): Promise<void> {
    const before = preview.value
    preview.value = url
    // The page has to let go of the old blob address before it is revoked, so the new value is
    // rendered first.
    await nextTick()
    URL.revokeObjectURL(before)
  }

  async function pickAvatar(file: File): Promise<void> {
    if (isBusy.value) return
    const url = URL.createObjectURL(file)
    void showPreview(url)
    await run(async () => {
      try {
        await store((await uploadImage(file, 'group-avatar')).objectKey)
      } catch (error) {
        void showPreview('')
        // Thrown again so that the task learns of the failure too.
        throw error
      }
    }, '头像上传失败')
    // After a failure or an unmount the preview is no longer `url`, and both steps are skipped.
    // Otherwise the server's picture is loaded before the preview goes, so that no gap shows.
    if (preview.value === url && customAvatar.value) await loadPicture(customAvatar.value)
    if (preview.value === url) await showPreview('')
  }

  async function resetAvatar(): Promise<void> {
    if (isBusy.value) return
    void showPreview('')
    isResetting.value = true
    // The flag is lowered after a failure too, and the custom picture shows again.
    await run(() => store(null).finally(() => (isResetting.value = false)), '恢复失败')
  }

  // Without this, the blob of a preview still on show would stay in memory.
  onBeforeUnmount(() => void showPreview(''))
  return { customAvatar, shownAvatar, isBusy, pickAvatar, resetAvatar }
}

/** Resolves when it's there, or can't be had. */
function loadPicture(url: string): Promise<void> {
  const picture = new Image()
  picture.src = url
  return picture.decode().catch(() => undefined)
}
