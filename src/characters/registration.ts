import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const charactersApp: AppRegistration = {
  appId: 'char_manager',
  defaultPage: 'Home',
  pages: {
    Home: placeholderPage('通讯录'),
    Profile: placeholderPage('角色主页'),
    BondChanges: placeholderPage('羁绊变化'),
    ProfileEditor: placeholderPage('角色资料'),
    MomentRecords: placeholderPage('此刻记录'),
    MemoryEditor: placeholderPage('编辑记忆'),
  },
}

export const identitiesApp: AppRegistration = {
  appId: 'mask_manager',
  defaultPage: 'Home',
  pages: {
    Home: placeholderPage('身份'),
    WorldbookEditor: placeholderPage('编辑世界设定'),
  },
}

export const characterMomentApp: AppRegistration = {
  appId: 'character_moment',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('Ta的此刻'),
  },
}

/** Shown by the settings app. */
export const characterSettingsPages: AppPages = {
  CharacterWidgetSettings: lazyPage(() => import('./life/widgets/CharacterWidgetSettingsPage.vue')),
  AnniversaryWidgetSettings: lazyPage(() => import('./life/widgets/AnniversaryWidgetSettingsPage.vue')),
  AnniversaryWidgetCardEditor: lazyPage(() => import('./life/widgets/AnniversaryWidgetCardEditorPage.vue')),
  AnniversaryWidgetResults: lazyPage(() => import('./life/widgets/AnniversaryWidgetResultsPage.vue')),
  MyIdentity: placeholderPage('我的身份'),
  MyWorldbook: placeholderPage('世界书'),
  WorldbookEntryEditor: placeholderPage('编辑设定'),
  IdentityAdvancedManagement: placeholderPage('多身份和世界管理'),
}
