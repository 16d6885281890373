/*
 * Declares the whole settings menu as data: sections in display order, with entries that carry an
 * id, a title, an icon and often a page. Nothing is filtered here; `useSettingsMenu` makes reduced
 * copies by id and drops an emptied section unless it `stays`. For most entries the id is the link
 * to the server's list, so renaming one hides the entry until the server sends the new name.
 */
import type { RouteProps } from '@/shell/navigation/route-entry'
import { DAILY_CHARGING_DISPLAY_NAME } from '@/store/daily-charging/use-daily-charging-flow'
import type { SettingsIconId } from '@/ui/components/settings-icons'

export interface MenuEntry {
  /** The server decides by this id whether the entry is shown. */
  id: string
  /**
   * May be '' where the text comes from elsewhere: 'partner-program' has none here, and
   * `useSettingsNews` supplies one.
   */
  title: string
  /**
   * Kept apart from the id because two entries can share a picture: 'conversation-summary' wears
   * the icon of 'chat-settings'.
   */
  icon: SettingsIconId
  /** Of the settings app. An entry without one does something else. */
  page?: string
  /**
   * Values that go with the page, such as the surface and the title that the wallpaper entry
   * names.
   */
  props?: RouteProps
  /** Whose number, when there is one, puts a dot on the entry. */
  badge?: string
}

/**
 * A heading with its entries. If none of the four entries of '身份管理' is allowed, the heading goes
 * with them, while '通知' remains as a bare heading.
 */
export interface MenuSection {
  title: string
  /**
   * Filtering takes entries out but never moves them, so this is also the order on screen.
   */
  entries: MenuEntry[]
  /** Its heading stands also above nothing. */
  stays?: boolean
}

/** The legal page is there as soon as one of its documents is. */
export const LEGAL_IDS = [
  'legal-user-agreement',
  'legal-privacy',
  'legal-llm-data-processing',
  'legal-algorithm-info',
  'legal-paid-services',
  'legal-personal-info-inventory',
  'legal-sdk-inventory',
  'legal-content-report',
  'software-address',
]

/**
 * Spread last in `entry`, so it can replace even the id: `{ id: 'conversation-summary' }` beats
 * the 'chat-settings' given first. An entry whose id is no icon name has to be written this way,
 * since the first argument must be a known icon.
 */
type Rest = Partial<MenuEntry>

/** Most entries wear the icon of their own id. */
const entry = (id: SettingsIconId, title: string, page?: string, rest?: Rest): MenuEntry => ({
  id,
  icon: id,
  title,
  page,
  ...rest,
})

/**
 * A new entry normally appears once the server lists its id. Three go another way in
 * `useSettingsMenu`: 'legal-and-agreements' follows LEGAL_IDS, 'ad-reward' the caller's answer and
 * 'local-options' the kind of phone. These ids are spelled out there as plain strings, so a rename
 * here has to be made there as well.
 */
export const SETTINGS_MENU: readonly MenuSection[] = [
  {
    title: 'AI 服务',
    entries: [
      entry('model-switch', '切换模型', 'ModelSwitch'),
      entry('battery-store', '小电池商城'),
      entry('marketing-activities', '领券中心', 'MarketingActivities'),
      entry('my-coupons', '我的优惠券', 'MyCoupons'),
    ],
  },
  {
    title: '奖励与任务',
    entries: [
      entry('invite-rewards', '邀请奖励', 'InviteRewards'),
      entry('post-link-rewards', '发帖奖励', 'PostLinkRewards', { badge: 'settings.post-link-rewards' }),
      entry('official-code-rewards', '任务奖励', 'OfficialCodeReward', {
        badge: 'settings.official-code-rewards',
      }),
      entry('daily-login-reward', DAILY_CHARGING_DISPLAY_NAME, 'DailyLoginReward', {
        badge: 'settings.daily-login-reward',
      }),
      entry('ad-reward', '看广告奖励'),
    ],
  },
  {
    title: '身份管理',
    entries: [
      entry('identity-my', '我的身份', 'MyIdentity'),
      entry('my-wallet', '我的Orvil卡', 'MyWallet'),
      entry('identity-worldbook', '世界书', 'MyWorldbook'),
      entry('identity-advanced-management', '多身份和世界管理', 'IdentityAdvancedManagement'),
    ],
  },
  {
    title: '聊天',
    stays: true,
    entries: [
      entry('display-preferences', '隐藏 AI 辅助文案'),
      entry('auto-trigger-prefs', '允许主动行为', 'AutoTriggerPrefs'),
      entry('page-auto-action', '自动生成查岗内容', 'PageAutoActionSettings'),
      entry('chat-settings', '聊天设置', 'ChatSettings'),
      entry('chat-settings', '发生事件记忆', 'ConversationSummarySettings', { id: 'conversation-summary' }),
    ],
  },
  {
    title: '通知',
    stays: true,
    entries: [entry('push-notifications', '通知与推送', 'PushNotifications')],
  },
  {
    title: '个性化',
    stays: true,
    entries: [
      entry('display-mode', '显示模式', 'DisplayModeSettings'),
      entry('haptics', '震动', 'HapticsSettings'),
      entry('theme-library', '主题', 'ThemeLibrary'),
      entry('wallpaper-library', '桌面壁纸', 'WallpaperLibrary', {
        props: { surfaceKey: 'shell.desktop', title: '桌面壁纸' },
      }),
      entry('home-widgets', '小组件', 'HomeWidgetsSettings'),
      entry('dock-layout', '桌面 Dock', 'DockLayoutSettings'),
    ],
  },
  {
    title: '账号与关于',
    stays: true,
    entries: [
      entry('update-notes', '关于Velmora', 'UpdateNotes', { badge: 'settings.update-notes' }),
      entry('partner-program', '', 'PartnerProgram', { badge: 'settings.partner-program' }),
      entry('real-name-verification', '实名认证', 'RealNameVerification'),
      entry('account-management', '账号管理', 'AccountManagement'),
      entry('legal-and-agreements', '法律与协议', 'LegalAndAgreements'),
      entry('youth-mode', '未成年人模式', 'YouthModeSettings'),
      entry('local-options', '兼容设置', 'LocalOptions'),
      entry('logout', '退出登录'),
    ],
  },
]
