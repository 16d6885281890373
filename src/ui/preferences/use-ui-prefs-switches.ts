import { computed, readonly, ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { patchMe } from '@/core/profile/patch-me'
import { mergeMeUser, meUser, type MeUser } from '@/platform/me-record'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

type UiPrefs = MeUser['uiPrefs']

/**
 * The user's preferences for a page of switches: a change shows at once and goes back when it isn't kept.
 * The user is told why, or `failure` if one is given.
 */
export function useUiPrefsSwitches({ failure }: { failure?: string } = {}) {
  const saving = ref(false)

  async function save(uiPrefs: UiPrefs, success = ''): Promise<void> {
    const me = meUser.value
    if (!me || saving.value) return
    saving.value = true
    mergeMeUser({ uiPrefs }, me.id)
    try {
      if (!(await patchMe({ uiPrefs }))) throw new Error('保存失败，请重试')
      showCwGlobalToast(success)
    } catch (error) {
      mergeMeUser({ uiPrefs: me.uiPrefs }, me.id)
      showCwGlobalToast(failure || errorSentence(error, '保存失败，请重试'))
    } finally {
      saving.value = false
    }
  }

  return { uiPrefs: computed<UiPrefs>(() => meUser.value?.uiPrefs ?? {}), saving: readonly(saving), save }
}
