import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const storyApp: AppRegistration = {
  appId: 'dovuvarozire',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('故事'),
    PickPeople: placeholderPage('新的故事'),
    SceneCandidates: placeholderPage('选择题材'),
    NarrativeRound: placeholderPage('故事'),
    EndConfirm: placeholderPage('故事已圆满结束'),
    SessionHistory: placeholderPage('故事列表'),
  },
}
