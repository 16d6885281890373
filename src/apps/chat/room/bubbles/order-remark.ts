import type { ChatMessageMetadata } from '../../data/rules/chat-message'
import { trimmedText } from '../../data/rules/read-values'

/** What the character was asked to mind, in Chinese for who wants everything translated. */
export function orderRemark(metadata: ChatMessageMetadata | null | undefined, isTranslated: boolean): string {
  const translated = isTranslated ? trimmedText(metadata?.takeoutRemarkZh) : ''
  const remark = translated || trimmedText(metadata?.takeoutRemark)
  return remark && `备注：${remark}`
}
