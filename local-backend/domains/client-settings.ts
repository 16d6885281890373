/*
 * Serves the list of settings entries to show, which is the fixed list of ids minus the hidden
 * ones. The hidden ids live in the backend's state, where a control route replaces them and the
 * next read of the list takes them into account.
 */
import type { CreateDomain } from '../context'
import { readJson } from '../http'

/**
 * The order here is the order of the answer, since filtering keeps it.
 */
const SETTING_IDS = [
  'model-switch',
  'battery-store',
  'marketing-activities',
  'my-coupons',
  'invite-rewards',
  'post-link-rewards',
  'official-code-rewards',
  'daily-login-reward',
  'ad-reward',
  'identity-my',
  'my-wallet',
  'identity-worldbook',
  'identity-advanced-management',
  'display-preferences',
  'auto-trigger-prefs',
  'page-auto-action',
  'chat-settings',
  'conversation-summary',
  'push-notifications',
  'display-mode',
  'haptics',
  'theme-library',
  'wallpaper-library',
  'home-widgets',
  'dock-layout',
  'update-notes',
  'partner-program',
  'real-name-verification',
  'account-management',
  'legal-user-agreement',
  'legal-privacy',
  'legal-llm-data-processing',
  'legal-algorithm-info',
  'legal-paid-services',
  'legal-personal-info-inventory',
  'legal-sdk-inventory',
  'legal-content-report',
  'software-address',
  'youth-mode',
  'logout',
]

/** Which entries the settings show. */
export const clientSettings: CreateDomain = (backend) => {
  const state = backend.state.slice('clientSettings', () => ({ hidden: [] as string[] }))
  return {
    open: ['/v1/client-settings'],
    routes(app) {
      app.get('/v1/client-settings', (context) =>
        context.json({
          items: SETTING_IDS.filter((id) => !state.hidden.includes(id)).map((settingId) => ({ settingId })),
        }),
      )
    },
    control(app) {
      app.post('/client-settings', async (context) => {
        const { hidden } = await readJson(context)
        // The new list replaces the old one instead of adding to it, and anything but an array
        // hides nothing. An id that is not in the list above is kept but has no effect.
        state.hidden = Array.isArray(hidden) ? hidden.map(String) : []
        backend.state.changed()
        return context.json(state)
      })
    },
  }
}
