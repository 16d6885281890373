import type { ConversationSummary } from './conversation-summary'
import { cutText } from './cut-text'

const PREVIEW_LENGTH = 160
const MEMBER_NAMES_LENGTH = 48
const ALERTS = ['[未接通话]', '[未读]']

export function conversationTitle(row: ConversationSummary): string {
  return row.conversationKind === 'group' ? groupTitle(row) : directTitle(row)
}

function groupTitle({ groupName, groupMemberNamesPreview }: ConversationSummary): string {
  const members = groupMemberNamesPreview?.trim() ?? ''
  const shortened =
    members.length > MEMBER_NAMES_LENGTH ? `${cutText(members, MEMBER_NAMES_LENGTH)}…` : members
  return groupName?.trim() || shortened || '群聊'
}

function directTitle(row: ConversationSummary): string {
  const remark = row.directPeerWechatRemark?.trim()
  if (remark) return remark
  const name = row.directPeerDisplayName?.trim()
  if (name) return row.directPeerDeleted ? `${name}（已删除）` : name
  return row.lastSenderDisplayName?.trim() || '聊天'
}

/** The last message as the list shows it; in a group with the one who wrote it. */
export function conversationPreviewLine(row: ConversationSummary): string {
  const preview = cutText(row.lastPreview ?? '', PREVIEW_LENGTH)
  const isSaid = preview !== '' && row.lastSide !== 'system' && !row.isSystemLine
  if (row.conversationKind === 'direct' || !isSaid) return preview
  if (row.lastSide === 'user') return `你：${preview}`
  if (row.lastSenderDeleted) return `已删除的角色：${preview}`
  return `${row.lastSenderDisplayName?.trim() || '对方'}：${preview}`
}

/** The same, with a missed call or an unheard memo apart so that it can be shown as an alert. */
export function conversationPreviewWithAlert(row: ConversationSummary): {
  alert: string | null
  text: string
} {
  const line = conversationPreviewLine(row)
  const alert = ALERTS.find((prefix) => line.startsWith(prefix)) ?? null
  return { alert, text: line.slice(alert?.length ?? 0) }
}
