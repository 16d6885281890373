import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const collectApp: AppRegistration = {
  appId: 'radezazeravavu',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('我的手帐'),
    Folder: placeholderPage('手帐'),
    NotebookEditor: placeholderPage('编辑手帐'),
    Detail: placeholderPage('收藏'),
  },
}
