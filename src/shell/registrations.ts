/*
 * Builds the list of apps and registers it with the navigator as a side effect of being imported.
 * An app that takes in pages of other features goes through withPages, which merges the page maps
 * into a copy; the others are listed as their features export them. The list is built while the
 * module loads, so a page name that occurs twice in one merged app stops the load before the
 * registration at the end runs.
 */
import { accountSettingsPages } from '@/account/registration'
import { appearanceSettingsPages, chatWallpaperPages, themeApp } from '@/appearance/registration'
import { chatApp, chatSettingsPages, notificationCenterApp } from '@/apps/chat/registration'
import { collectApp } from '@/apps/collect/registration'
import { assistantApp } from '@/apps/companions/assistant/registration'
import { inspectApp } from '@/apps/companions/inspect/registration'
import { petApp } from '@/apps/companions/pet/registration'
import { todoApp } from '@/apps/companions/todo/registration'
import { friendCircleApp, friendCircleBeautifyPages } from '@/apps/feeds/friendcircle/registration'
import { xApp } from '@/apps/feeds/x/registration'
import { chatLetterPages, lettersApp } from '@/apps/letters/registration'
import { meetApp, meetBeautifyPages } from '@/apps/meet/registration'
import { storyApp } from '@/apps/story/registration'
import { tarvoApp } from '@/apps/tarvo/registration'
import {
  characterMomentApp,
  characterSettingsPages,
  charactersApp,
  identitiesApp,
} from '@/characters/registration'
import { characterEditorPages, marketplaceApp } from '@/creator/registration'
import { couplePhotoPages } from '@/pose/registration'
import { settingsApp } from '@/settings/registration'
import { registerApp } from '@/shell/navigation/app-registry'
import type { AppPages, AppRegistration } from '@/shell/navigation/app-registry'
import { storePages } from '@/store/registration'
import { previewApp } from '@/ui/preview/registration'
import { characterVoicePages, voiceCallPages } from '@/voice/registration'

/** Adds pages that other features build for this app. Each page has one owner. */
function withPages(app: AppRegistration, ...guests: AppPages[]): AppRegistration {
  // Merging by entries keeps both copies of a shared name visible; an object spread would let the
  // later one replace the earlier in silence.
  const pages = [app.pages, ...guests].flatMap((each) => Object.entries(each))
  const names = pages.map(([name]) => name)
  // indexOf gives the first position of a name, so a different index means a repeat. For the names
  // A, B, A the last has index 2 but first position 0, and A is reported.
  const doubled = names.find((name, index) => names.indexOf(name) !== index)
  if (doubled) throw new Error(`${app.appId}: the page ${doubled} is registered twice`)
  // The imported app object stays as it was, without the guest pages.
  return { ...app, pages: Object.fromEntries(pages) }
}

/**
 * characterVoicePages goes to both chatApp and charactersApp. The check for doubles looks at one
 * app at a time, so that is allowed.
 */
export const apps: AppRegistration[] = [
  previewApp,
  withPages(
    chatApp,
    characterVoicePages,
    voiceCallPages,
    chatLetterPages,
    couplePhotoPages,
    chatWallpaperPages,
  ),
  withPages(
    settingsApp,
    storePages,
    accountSettingsPages,
    appearanceSettingsPages,
    characterSettingsPages,
    chatSettingsPages,
  ),
  withPages(themeApp, meetBeautifyPages, friendCircleBeautifyPages),
  withPages(charactersApp, characterVoicePages, characterEditorPages),
  identitiesApp,
  notificationCenterApp,
  storyApp,
  inspectApp,
  xApp,
  marketplaceApp,
  meetApp,
  lettersApp,
  todoApp,
  collectApp,
  tarvoApp,
  friendCircleApp,
  petApp,
  characterMomentApp,
  assistantApp,
]

/** Makes every page of the phone known to the navigator. */
apps.forEach(registerApp)
