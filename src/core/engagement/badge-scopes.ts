export const POST_LINK_REWARDS_BADGE_SCOPE = 'settings.post-link-rewards'
export const OFFICIAL_CODE_REWARDS_BADGE_SCOPE = 'settings.official-code-rewards'
export const UPDATE_NOTES_BADGE_SCOPE = 'settings.update-notes'
export const DAILY_LOGIN_REWARD_BADGE_SCOPE = 'settings.daily-login-reward'
export const PARTNER_PROGRAM_BADGE_SCOPE = 'settings.partner-program'

/** Whatever can wait behind the settings app. */
export const SETTINGS_BADGE_SCOPES = [
  'settings.feedback',
  POST_LINK_REWARDS_BADGE_SCOPE,
  OFFICIAL_CODE_REWARDS_BADGE_SCOPE,
  UPDATE_NOTES_BADGE_SCOPE,
  DAILY_LOGIN_REWARD_BADGE_SCOPE,
  PARTNER_PROGRAM_BADGE_SCOPE,
]

/** What the phone's launcher adds up when the server sends no count of its own. */
export const LAUNCHER_BADGE_SCOPES = [
  'shell.app.wechat',
  'shell.app.char_manager',
  'shell.app.veridezi',
  'shell.app.vidavodidoraredezid',
  'shell.app.jianmian',
  'shell.app.tarvo',
  'shell.app.corvaneletter',
  ...SETTINGS_BADGE_SCOPES.filter((scope) => scope !== PARTNER_PROGRAM_BADGE_SCOPE),
]
