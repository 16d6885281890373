import type { AppPages } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

/** Shown by the chat app. */
export const couplePhotoPages = {
  Rudedir: placeholderPage('合照'),
} satisfies AppPages
