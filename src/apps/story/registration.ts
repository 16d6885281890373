/*
 * Hands the shell one app id, the page to open by default and six pages by name; an arrow function
 * wraps each import, so a page's code loads only when that function runs.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const storyApp = {
  appId: 'dovuvarozire',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./StoryLayout.vue')),
    PickPeople: lazyPage(() => import('./PickPeoplePage.vue')),
    SceneCandidates: lazyPage(() => import('./SceneCandidatesPage.vue')),
    NarrativeRound: lazyPage(() => import('./NarrativeRoundPage.vue')),
    EndConfirm: lazyPage(() => import('./EndConfirmPage.vue')),
    SessionHistory: lazyPage(() => import('./SessionHistoryPage.vue')),
  },
} satisfies AppRegistration
