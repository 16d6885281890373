import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

/** Finding characters and creating them. */
export const marketplaceApp: AppRegistration = {
  appId: 'tuijian',
  defaultPage: 'Layout',
  dockHomePages: ['Layout'],
  pages: {
    Layout: placeholderPage('推荐'),
    Detail: placeholderPage('详细档案'),
    CreateManual: placeholderPage('创建角色'),
    CreateAi: placeholderPage('创建角色'),
    CreateWish: placeholderPage('许愿瓶'),
    CreateWriter: placeholderPage('创建角色'),
  },
}
