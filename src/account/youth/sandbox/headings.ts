/*
 * Gives each view of the small desk its heading texts; the Record type makes a view without an
 * entry a compile error.
 */
import type { YouthSandboxView } from './use-youth-sandbox'

interface Heading {
  /** At the top right, where a phone shows its signal. */
  place: string
  /**
   * In an open thread the page test finds the storyteller's name as the title instead.
   */
  title: string
  subtitle?: string
}

export const YOUTH_SANDBOX_HEADINGS: Record<YouthSandboxView, Heading> = {
  desk: { place: '故事会', title: '适龄小桌面', subtitle: '点图标就能逛' },
  contacts: { place: '故事会', title: '故事会' },
  chat: { place: '故事会', title: '适龄故事', subtitle: '适龄故事 · 点选篇目' },
  lesson: { place: '故事会', title: '今日日课' },
  mailbox: { place: '信箱', title: '信箱' },
  note: { place: '信箱', title: '短笺' },
  letter: { place: '信箱', title: '一封信', subtitle: '拆开之后' },
  about: { place: '关于', title: '关于' },
}
