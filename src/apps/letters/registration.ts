import type { AppPages, AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const lettersApp: AppRegistration = {
  appId: 'corvaneletter',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('信笺'),
    Reader: placeholderPage('来信'),
    Compose: placeholderPage('写信'),
  },
}

/** Shown by the chat app. */
export const chatLetterPages: AppPages = {
  RelationshipLetter: placeholderPage('回信'),
}
