import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const xApp: AppRegistration = {
  appId: 'veridezi',
  defaultPage: 'Shell',
  pages: {
    Shell: placeholderPage('X'),
    Layout: placeholderPage('X'),
    BloggerProfile: placeholderPage('博主'),
    MyProfile: placeholderPage('我的主页'),
    Search: placeholderPage('搜索'),
    TrendingDetail: placeholderPage('热搜榜'),
    PostDetail: placeholderPage('帖子详情'),
    PostCompose: placeholderPage('发布'),
    EditProfile: placeholderPage('编辑资料'),
    DmConversation: placeholderPage('私信'),
  },
}
