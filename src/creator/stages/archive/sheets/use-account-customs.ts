import { shallowRef, watch } from 'vue'
import { meUser } from '@/platform/me-record'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { normalizeWriterCustomLibrary } from '../../../data/customs/custom-library'
import { ensureWriterCustomLibrary, readWriterCustomLibrary } from '../../../data/customs/writer-customs'

/** What the user has written for earlier characters, as long as a sheet is open. */
export function useAccountCustoms(isOpen: () => boolean) {
  const library = shallowRef(normalizeWriterCustomLibrary(null))
  const userId = () => meUser.value?.id ?? ''

  function load(): void {
    library.value = userId() ? readWriterCustomLibrary(userId()) : normalizeWriterCustomLibrary(null)
  }

  watch(
    [isOpen, userId],
    async ([open, user]) => {
      if (!open) return
      load()
      if (!user) return
      await ensureWriterCustomLibrary(user)
      if (isOpen() && userId() === user) load()
    },
    { immediate: true, flush: 'sync' },
  )

  /** The change shows at once, whether or not the account can take it now. */
  async function change(work: (userId: string) => Promise<boolean>): Promise<void> {
    if (!userId()) return
    const saving = work(userId())
    load()
    const isSaved = await saving
    if (isOpen()) load()
    if (!isSaved) showCwGlobalToast('没能保存到账号，已留在本机')
  }

  return { library, change }
}
