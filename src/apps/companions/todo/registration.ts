import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const todoApp = {
  appId: 'ziverorozuz',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./TodoLayout.vue')),
    CompletedList: lazyPage(() => import('./TodoCompletedListPage.vue')),
    Breakdown: lazyPage(() => import('./TodoBreakdownPage.vue')),
    BreakdownEditor: lazyPage(() => import('./TodoBreakdownEditorPage.vue')),
  },
} satisfies AppRegistration
