/*
 * Reads and changes the interface language of the user who is signed in. The shown value is
 * computed from the user record, or from the platform's own setting while there is no record. A
 * change switches the texts first, then goes into the record, then is saved; when a step throws,
 * the record and the texts go back.
 */
import { computed, readonly, ref } from 'vue'
import { getAuthSession } from '@/platform/auth-session'
import {
  getInterfaceLanguage,
  interfaceLanguageFromUiPrefs,
  setInterfaceLanguage as switchTexts,
  type InterfaceLanguage,
} from '@/platform/display/interface-language'
import { mergeMeUser, meUser } from '@/platform/me-record'
import { isStillSignedIn, saveUiChoice } from './save-ui-choice'

/**
 * Shared by all callers, so that two of them can't change the language at the same time.
 */
const saving = ref(false)

/** The script that the phone's own texts are shown in. */
export function useInterfaceLanguageSetting() {
  const preference = computed(() =>
    meUser.value ? (interfaceLanguageFromUiPrefs(meUser.value.uiPrefs) ?? 'system') : getInterfaceLanguage(),
  )

  async function setInterfaceLanguage(next: InterfaceLanguage): Promise<boolean> {
    const previous = preference.value
    if (next === previous) return true
    const session = getAuthSession()
    const userId = meUser.value?.id
    if (saving.value || !userId || !session) return false
    const show = (interfaceLanguage: InterfaceLanguage) =>
      mergeMeUser({ uiPrefs: { ...meUser.value?.uiPrefs, interfaceLanguage } }, userId)
    saving.value = true
    try {
      if (!(await switchTexts(next, userId))) return false
      show(next)
      await saveUiChoice(session, 'interfaceLanguage', next)
      return true
    } catch {
      // After a sign-out nothing goes back, since the record may belong to somebody else by then.
      if (isStillSignedIn(session)) {
        show(previous)
        await switchTexts(previous, userId)
      }
      return false
    } finally {
      saving.value = false
    }
  }

  return { preference, saving: readonly(saving), setInterfaceLanguage }
}
