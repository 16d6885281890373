/*
 * Lists the pages of the letters app and the one it starts with, each wrapped as a lazy import,
 * and offers one further page in a map of its own.
 */
import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'

export const lettersApp = {
  appId: 'corvaneletter',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./mailbox/LetterMailboxPage.vue')),
    Reader: lazyPage(() => import('./reader/LetterReaderPage.vue')),
    Compose: lazyPage(() => import('./compose/LetterComposePage.vue')),
  },
} satisfies AppRegistration

/** Shown by the chat app. */
export const chatLetterPages = {
  RelationshipLetter: lazyPage(() => import('./chat-letter/RelationshipLetterPage.vue')),
} satisfies AppPages
