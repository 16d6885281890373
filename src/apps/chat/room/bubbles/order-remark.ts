import { trimmedText } from '@/platform/read-values'
import type { ChatMessageMetadata } from '../../data/rules/chat-message'

/** What the character was asked to mind, in Chinese for who wants everything translated. */
export function orderRemark(metadata: ChatMessageMetadata | null | undefined, isTranslated: boolean): string {
  const translated = isTranslated ? trimmedText(metadata?.takeoutRemarkZh) : ''
  const remark = translated || trimmedText(metadata?.takeoutRemark)
  return remark && `备注：${remark}`
}
