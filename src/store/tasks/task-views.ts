/*
 * Works out what a task card shows, for post tasks and for official code rewards. Both functions
 * are pure: they map the server's status to a label, then decide from it which actions are still
 * offered. Statuses they don't know are treated as a task still to be done.
 */
import { trimmedText } from '@/platform/read-values'
import type { OfficialCodeCampaignItem, TaskPostItem } from './post-reward-records'

export interface TaskPostView {
  status: 'full' | 'pending' | 'approved' | 'failed' | 'rejected' | 'open'
  statusLabel: string
  slotsText: string
  showSubmit: boolean
  rejectReason: string
  actionLabel: string
}

/** How far somebody has come with a post task; a full one is full whatever they sent. */
export function taskPostCardView(task: Partial<TaskPostItem>): TaskPostView {
  const view = (status: TaskPostView['status'], statusLabel: string, showSubmit = false): TaskPostView => ({
    status,
    statusLabel,
    slotsText: task.slotsText ?? '',
    showSubmit,
    rejectReason: status === 'rejected' ? (task.rejectReason ?? '') : '',
    actionLabel: showSubmit ? '去完成' : '',
  })
  // Tested before the submission status, so it wins over it. Null or a missing number is not 0 and
  // leaves the task open.
  if (task.remaining === 0) return view('full', '已满')
  switch (task.submissionStatus) {
    case 'PENDING':
    case 'APPROVING':
      return view('pending', '审核中')
    case 'APPROVED':
      return view('approved', '已通过')
    case 'GRANT_FAILED':
      return view('failed', '发放失败')
    case 'REJECTED':
      return view('rejected', '已驳回', true)
    default:
      return view('open', '去提交', true)
  }
}

const BADGES: Readonly<Record<string, { badge: string; tone: string }>> = {
  GRANTED: { badge: '已领取', tone: 'success' },
  PENDING: { badge: '发放中', tone: 'pending' },
  FAILED: { badge: '领取失败', tone: 'error' },
}

export function taskRewardCardView({ campaign, reward, redeemed }: OfficialCodeCampaignItem) {
  // No redemption looks up '' and falls through to the open badge.
  const { badge, tone } = BADGES[redeemed?.status ?? ''] ?? { badge: '待完成', tone: 'open' }
  // A failed claim is not over, so its button stays for another try.
  const isOver = tone === 'success' || tone === 'pending'
  const isDirect = campaign.claimMode === 'direct'
  // What was really paid goes before what was promised. Without a redemption this is NaN, which
  // fails `> 0`, as does a paid amount of 0; a `reward.amount` of 3 then gives 3.
  const given = Number(redeemed?.rewardAmount)
  const amount = given > 0 ? given : Number(reward.amount ?? campaign.defaultRewardAmount ?? 0) || 0
  const hasLink = !isDirect && campaign.taskType === 'link_code' && trimmedText(campaign.actionUrl) !== ''
  return {
    badge,
    tone,
    title: trimmedText(campaign.displayTitle) || trimmedText(campaign.name) || '未命名任务',
    description: trimmedText(campaign.displayDescription),
    imageUrl: trimmedText(campaign.imageUrl),
    rewardText: amount > 0 ? `+${amount} ${reward.dailyLimit === true ? '限时' : ''}小电池` : '',
    linkLabel: !isOver && hasLink ? trimmedText(campaign.actionLabel) || '去关注' : '',
    redeemLabel: isOver ? '' : isDirect ? '立即领取' : '填写任务码',
  }
}
