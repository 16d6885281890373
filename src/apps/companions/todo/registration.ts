import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const todoApp: AppRegistration = {
  appId: 'ziverorozuz',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('待办'),
    CompletedList: placeholderPage('已完成'),
    Breakdown: placeholderPage('拆解计划'),
    BreakdownEditor: placeholderPage('编辑计划'),
  },
}
