/*
 * Declares the pages of three apps and a further set of settings pages as plain data for the
 * shell. Each import stands inside a function, so a page's module is requested when its loader is
 * called and not when this module is read.
 */
import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'

/**
 * The satisfies check holds the object to the registration type but keeps its exact page keys in
 * the inferred type.
 */
export const charactersApp = {
  appId: 'char_manager',
  defaultPage: 'Home',
  pages: {
    Home: lazyPage(() => import('./life/contacts/NpcManagerPage.vue')),
    Profile: lazyPage(() => import('./life/home/NpcProfilePage.vue')),
    BondChanges: lazyPage(() => import('./life/bond/CharacterBondChangesPage.vue')),
    MomentRecords: lazyPage(() => import('./life/moments/CharacterMomentRecordsPage.vue')),
    MemoryEditor: lazyPage(() => import('./life/memory/CharacterMemoryEditorPage.vue')),
  },
} satisfies AppRegistration

/**
 * Helpers such as tellPageBelow compare app ids and page names as plain strings, so a renamed id
 * or key must also change wherever it is passed as text.
 */
export const identitiesApp = {
  appId: 'mask_manager',
  defaultPage: 'Home',
  pages: {
    Home: lazyPage(() => import('./identity/MaskAppShell.vue')),
    WorldbookEditor: lazyPage(() => import('./worlds/WorldbookEditorPage.vue')),
  },
} satisfies AppRegistration

/**
 * The default page has to name a key of the page map, which here is Layout and not Home.
 */
export const characterMomentApp = {
  appId: 'character_moment',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./life/moments/CharacterMomentLayout.vue')),
  },
} satisfies AppRegistration

/** Shown by the settings app. */
export const characterSettingsPages = {
  CharacterWidgetSettings: lazyPage(() => import('./life/widgets/CharacterWidgetSettingsPage.vue')),
  AnniversaryWidgetSettings: lazyPage(() => import('./life/widgets/AnniversaryWidgetSettingsPage.vue')),
  AnniversaryWidgetCardEditor: lazyPage(() => import('./life/widgets/AnniversaryWidgetCardEditorPage.vue')),
  AnniversaryWidgetResults: lazyPage(() => import('./life/widgets/AnniversaryWidgetResultsPage.vue')),
  MyIdentity: lazyPage(() => import('./identity/MyIdentityPage.vue')),
  MyWorldbook: lazyPage(() => import('./worlds/MyWorldbookPage.vue')),
  WorldbookEntryEditor: lazyPage(() => import('./worlds/WorldbookEntryEditorPage.vue')),
  IdentityAdvancedManagement: lazyPage(() => import('./identity/IdentityAdvancedManagementPage.vue')),
} satisfies AppPages
