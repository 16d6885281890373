/*
 * Registers the app's pages by name with Layout as the default; each page component is imported
 * lazily, through its own loader.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const collectApp = {
  appId: 'radezazeravavu',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./shelf/CollectLayout.vue')),
    Folder: lazyPage(() => import('./reader/CollectFolderPage.vue')),
    NotebookEditor: lazyPage(() => import('./editor/CollectNotebookEditorPage.vue')),
    Detail: lazyPage(() => import('./detail/CollectDetailPage.vue')),
  },
} satisfies AppRegistration
