/*
 * Lets the user choose a colour scheme that shows before the server has confirmed it. The
 * preference is computed from the user record, so a choice is made visible by writing to that
 * record, the stored preference and the page together. The save follows; if it fails, the same
 * three are written back.
 */
import { computed, readonly, ref } from 'vue'
import { authSession, getAuthSession } from '@/platform/auth-session'
import {
  applyEffectiveColorScheme,
  persistColorSchemePreference,
  runDisplayModeTransition,
} from '@/platform/display/color-scheme'
import {
  colorSchemeSummaryLabel,
  resolveDisplayModePreferenceFromUiPrefs,
  resolveEffectiveColorScheme,
  systemPrefersDark,
  type ColorSchemePreference,
} from '@/platform/display/color-scheme-preference'
import { mergeMeUser, meUser, type MeUser } from '@/platform/me-record'
import { isStillSignedIn, saveUiChoice } from './save-ui-choice'

/**
 * Outside the composable, so all its users share one lock and two saves of the scheme can't
 * overlap.
 */
const saving = ref(false)

/** Day, night or as the phone has it. Shown at once, and taken back when the server doesn't keep it. */
export function useColorSchemeSetting() {
  const preference = computed(() =>
    resolveDisplayModePreferenceFromUiPrefs(
      meUser.value?.uiPrefs,
      meUser.value?.id ?? authSession.value?.userId ?? null,
    ),
  )

  async function setColorScheme(next: ColorSchemePreference): Promise<boolean> {
    // Must be read before `show`, which changes the record that the preference comes from.
    const previous = preference.value
    if (next === previous) return true
    const session = getAuthSession()
    const me = meUser.value
    // Refused before anything is shown, so there is nothing to take back.
    if (saving.value || !me || !session) return false
    saving.value = true
    show(me.id, next, { ...me.uiPrefs, colorScheme: next })
    try {
      await saveUiChoice(session, 'colorScheme', next)
      return true
    } catch {
      // After a log-out or with another token, a rollback would write old choices over a record
      // that is no longer this session's.
      if (isStillSignedIn(session)) show(me.id, previous, withFormerScheme(me.uiPrefs))
      return false
    } finally {
      saving.value = false
    }
  }

  return {
    preference,
    summaryLabel: computed(() => colorSchemeSummaryLabel(preference.value)),
    saving: readonly(saving),
    setColorScheme,
  }
}

function show(userId: string, preference: ColorSchemePreference, uiPrefs: MeUser['uiPrefs']): void {
  runDisplayModeTransition(() => {
    persistColorSchemePreference(preference, userId)
    applyEffectiveColorScheme(resolveEffectiveColorScheme(preference, systemPrefersDark()), { preference })
    mergeMeUser({ uiPrefs }, userId)
  })
}

/** Whoever had made no choice has none again; other preferences may have changed meanwhile. */
function withFormerScheme(before: MeUser['uiPrefs']): MeUser['uiPrefs'] {
  // Starts from the record as it is now, not from `before`, so a language chosen during the save
  // survives. The scheme alone is taken out, and put back only if there was one.
  const { colorScheme: _refused, ...others } = meUser.value?.uiPrefs ?? {}
  return 'colorScheme' in before ? { ...others, colorScheme: before.colorScheme } : others
}
