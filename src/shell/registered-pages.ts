/*
 * Gives the type checker the page map of each app id below, by merging keys into the navigator's
 * RegisteredPages interface. It consists of types alone, so nothing here runs, loads a feature or
 * registers an app; the runtime counterpart is registrations.ts. Neither list is derived from the
 * other, so a page map that one feature lends to another's app has to be added in both places.
 */
import type { accountSettingsPages } from '@/account/registration'
import type { appearanceSettingsPages, chatWallpaperPages, themeApp } from '@/appearance/registration'
import type { chatApp, chatSettingsPages, notificationCenterApp } from '@/apps/chat/registration'
import type { collectApp } from '@/apps/collect/registration'
import type { assistantApp } from '@/apps/companions/assistant/registration'
import type { inspectApp } from '@/apps/companions/inspect/registration'
import type { petApp } from '@/apps/companions/pet/registration'
import type { todoApp } from '@/apps/companions/todo/registration'
import type { friendCircleApp, friendCircleBeautifyPages } from '@/apps/feeds/friendcircle/registration'
import type { xApp } from '@/apps/feeds/x/registration'
import type { chatLetterPages, lettersApp } from '@/apps/letters/registration'
import type { meetApp, meetBeautifyPages } from '@/apps/meet/registration'
import type { storyApp } from '@/apps/story/registration'
import type { tarvoApp } from '@/apps/tarvo/registration'
import type {
  characterMomentApp,
  characterSettingsPages,
  charactersApp,
  identitiesApp,
} from '@/characters/registration'
import type { characterEditorPages, marketplaceApp } from '@/creator/registration'
import type { couplePhotoPages } from '@/pose/registration'
import type { settingsApp } from '@/settings/registration'
import type { storePages } from '@/store/registration'
import type { previewApp } from '@/ui/preview/registration'
import type { characterVoicePages, voiceCallPages } from '@/voice/registration'

/**
 * Takes the page map out of an app's type. Constants such as storePages are page maps already, so
 * below they are intersected without it.
 */
type PagesOf<App extends { pages: object }> = App['pages']

/** The navigator checks each page that is opened by name against this. */
declare module '@/shell/navigation/page-types' {
  // The imports above make this a module, so the block extends the existing page-types module
  // instead of declaring a new one.
  interface RegisteredPages {
    common: PagesOf<typeof previewApp>
    /**
     * The intersection accepts a page name from any of the six maps. It doesn't object to a name
     * that two maps share; withPages in registrations.ts does, with an error at load time.
     */
    rerazozivuriv: PagesOf<typeof chatApp> &
      typeof characterVoicePages &
      typeof voiceCallPages &
      typeof chatLetterPages &
      typeof couplePhotoPages &
      typeof chatWallpaperPages
    settings: PagesOf<typeof settingsApp> &
      typeof storePages &
      typeof accountSettingsPages &
      typeof appearanceSettingsPages &
      typeof characterSettingsPages &
      typeof chatSettingsPages
    theme_center: PagesOf<typeof themeApp> & typeof meetBeautifyPages & typeof friendCircleBeautifyPages
    /**
     * characterVoicePages also stands under rerazozivuriv. Pages are looked up by app id and name
     * together, so one map can serve several apps.
     */
    char_manager: PagesOf<typeof charactersApp> & typeof characterVoicePages & typeof characterEditorPages
    mask_manager: PagesOf<typeof identitiesApp>
    notification_center: PagesOf<typeof notificationCenterApp>
    dovuvarozire: PagesOf<typeof storyApp>
    zizeruzerozora: PagesOf<typeof inspectApp>
    veridezi: PagesOf<typeof xApp>
    tuijian: PagesOf<typeof marketplaceApp> & typeof characterVoicePages
    jianmian: PagesOf<typeof meetApp>
    corvaneletter: PagesOf<typeof lettersApp>
    ziverorozuz: PagesOf<typeof todoApp>
    radezazeravavu: PagesOf<typeof collectApp>
    tarvo: PagesOf<typeof tarvoApp>
    vidavodidoraredezid: PagesOf<typeof friendCircleApp>
    corvanepet: PagesOf<typeof petApp>
    character_moment: PagesOf<typeof characterMomentApp>
    zovadudureveviv: PagesOf<typeof assistantApp>
  }
}
