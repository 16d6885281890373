/**
 * Looks up the glyph and colours of a settings entry by its id. Two tables feed one map, built
 * once when the module loads: the first gives each tone its colours, the second sorts the ids
 * under the tones with a glyph for each. The type of valid ids is derived from the second table,
 * so a new entry there extends the type, the map and the exported list together.
 */
export interface SettingsIconSpec {
  iconClass: string
  iconBg: string
  iconColor: string
  iconTone: string
  iconEmoji: string
  iconUrl: string
}

type Tone = readonly [name: string, background: string, glyph: string]

/**
 * The first element is the name that ends up in iconTone. It can differ from the key, as with
 * batteryPurple, whose name is "purple".
 */
const TONES = {
  modelAi: ['model-ai', '#FFEFB0', '#3C2A24'],
  inviteReward: ['invite-reward', '#FFF6D1', '#7A5C12'],
  pushNotify: ['push-notify', '#FEE500', '#3C2A24'],
  widgets: ['widgets', '#E2F0E8', '#2F6B52'],
  identity: ['identity', '#F6EADF', '#6B4A34'],
  account: ['account', '#E6DDD3', '#211D1A'],
  batteryPurple: ['purple', '#E4D4FF', '#7C3AED'],
  taskReward: ['task-reward', '#F6EADF', '#6B4A34'],
  warm: ['warm', '#F3EDE6', '#3C2A24'],
} satisfies Record<string, Tone>

/**
 * The check at the end demands a group for each tone and refuses unknown ones. It doesn't notice
 * an id that stands in two groups: the later group would overwrite the earlier in the map.
 */
const GLYPHS = {
  modelAi: { 'model-switch': 'ph-brain' },
  batteryPurple: { 'battery-store': 'ph-battery-charging' },
  inviteReward: {
    'marketing-activities': 'ph-tag',
    'my-coupons': 'ph-ticket',
    'my-wallet': 'ph-wallet',
    'invite-rewards': 'ph-gift',
    'post-link-rewards': 'ph-note-pencil',
    'daily-login-reward': 'ph-calendar-check',
    'ad-reward': 'ph-play-circle',
  },
  taskReward: { 'official-code-rewards': 'ph-list-checks' },
  widgets: { 'home-widgets': 'ph-squares-four' },
  pushNotify: { 'push-notifications': 'ph-bell-simple' },
  identity: {
    'identity-my': 'ph-user-focus',
    'identity-worldbook': 'ph-book-open-text',
    'identity-worldbook-add': 'ph-plus',
    'identity-advanced-management': 'ph-users-three',
  },
  account: {
    'update-notes': 'ph-info',
    'local-options': 'ph-wrench',
    'partner-program': 'ph-handshake',
    'account-management': 'ph-user-circle-gear',
    'youth-mode': 'ph-shield-check',
    'real-name-verification': 'ph-identification-badge',
    'emergency-contact': 'ph-first-aid',
    logout: 'ph-sign-out',
    username: 'ph-identification-card',
    nickname: 'ph-user-circle',
    email: 'ph-envelope-simple',
    phone: 'ph-device-mobile',
    password: 'ph-lock-key',
    changeEmail: 'ph-envelope-simple-open',
    unbindEmail: 'ph-envelope-simple-x',
    deleteAccount: 'ph-user-circle-minus',
  },
  warm: {
    feedback: 'ph-chat-teardrop-text',
    'theme-library': 'ph-palette',
    'wallpaper-library': 'ph-image-square',
    'chat-wallpaper-library': 'ph-chats-circle',
    'dock-layout': 'ph-rectangles-two',
    'display-mode': 'ph-circle-half',
    haptics: 'ph-vibrate',
    'display-preferences': 'ph-eye-slash',
    'chat-settings': 'ph-chat-circle-dots',
    'page-auto-action': 'ph-magic-wand',
    'auto-trigger-prefs': 'ph-sparkle',
    'legal-and-agreements': 'ph-scales',
    'legal-user-agreement': 'ph-file-text',
    'legal-privacy': 'ph-shield-check',
    'legal-llm-data-processing': 'ph-robot',
    'legal-algorithm-info': 'ph-list-bullets',
    'legal-paid-services': 'ph-credit-card',
    'legal-personal-info-inventory': 'ph-clipboard-text',
    'legal-sdk-inventory': 'ph-puzzle-piece',
    'legal-content-report': 'ph-warning-circle',
    'software-address': 'ph-buildings',
  },
} satisfies Record<keyof typeof TONES, Record<string, string>>

/**
 * The condition is always true and is there to make the type distribute over the union of groups.
 * A plain keyof on the union would keep just the keys that all groups share, which is none.
 */
type IdsOf<Group> = Group extends unknown ? Extract<keyof Group, string> : never
export type SettingsIconId = IdsOf<(typeof GLYPHS)[keyof typeof GLYPHS]>

const ICONS = new Map<string, SettingsIconSpec>()
// Object.keys is typed as plain strings, so the cast restores the tone names needed to index both
// tables.
for (const tone of Object.keys(GLYPHS) as (keyof typeof GLYPHS)[]) {
  const [iconTone, iconBg, iconColor] = TONES[tone]
  for (const [id, glyph] of Object.entries(GLYPHS[tone])) {
    const iconClass = `ph-bold ${glyph}`
    // For example, haptics in the group warm becomes "ph-bold ph-vibrate" on #F3EDE6 in #3C2A24,
    // with the tone "warm".
    ICONS.set(id, { iconClass, iconBg, iconColor, iconTone, iconEmoji: '', iconUrl: '' })
  }
}

/** The icon of a settings entry; nothing for an id that has none. */
export function settingsIcon(id: string): SettingsIconSpec | undefined {
  // Callers get the map's own record, not a copy, so changing it would change the icon wherever it
  // is used.
  return ICONS.get(id)
}

/**
 * Has to stay below the loop, which fills the map. The order is that of the groups and their
 * entries: model-switch, battery-store, marketing-activities and so on.
 */
export const settingsIconIds = [...ICONS.keys()]
