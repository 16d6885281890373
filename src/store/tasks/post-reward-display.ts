/*
 * Turns campaigns, submissions and their grants into the amounts and texts that are shown. Its
 * functions keep no state and fall back to a default where data is missing. Grants are narrowed to
 * the `GRANTED` ones before anything is summed or named, so a payment still under way counts
 * nowhere.
 */
import { trimmedText } from '@/platform/read-values'
import type {
  PostCampaign,
  PostLinkRewardsSummary,
  PostRewardGrant,
  PostSubmission,
} from './post-reward-records'

const UNNAMED = '发帖奖励'

/**
 * The first enabled `base_post` part decides. Its amount may be 0 and then stays 0, since `??`
 * gives way to the fallback for null and undefined alone.
 */
export function basePostRewardAmount({ components = [] }: PostCampaign, fallback: number): number {
  const base = components.find(({ enabled, componentType }) => enabled && componentType === 'base_post')
  return Number(base?.amount ?? fallback)
}

export function canSubmitPostLink(
  { reward }: PostLinkRewardsSummary,
  campaign: PostCampaign | null,
): boolean {
  if (!reward.enabled || !campaign?.enabled) return false
  return basePostRewardAmount(campaign, reward.amount ?? 0) > 0
}

export const postCampaignTitle = (campaign: PostCampaign | null | undefined): string =>
  trimmedText(campaign?.displayTitle) || trimmedText(campaign?.name) || UNNAMED
export const postCampaignDescription = (campaign: PostCampaign): string =>
  trimmedText(campaign.displayDescription)
export const postSubmissionCampaignTitle = ({ campaignSnapshot: campaign }: PostSubmission): string =>
  trimmedText(campaign?.displayTitle || campaign?.display_title) || trimmedText(campaign?.name) || UNNAMED

export function postCampaignPeriodText({ startsAt, endsAt }: PostCampaign): string {
  // A missing date becomes '' first, because `new Date(null)` would be a valid day in 1970. Month
  // and day are those of the local time zone.
  const [start, end] = [startsAt, endsAt].map((value) => {
    const day = new Date(value ?? '')
    return Number.isNaN(day.getTime()) ? '' : `${day.getMonth() + 1}/${day.getDate()}`
  })
  if (start && end) return `${start} 至 ${end}`
  if (start) return `${start} 开始`
  return end ? `${end} 结束` : '长期活动'
}

/** "03-05 08:07" */
export function formatPostRecordTime(value: string): string {
  const time = new Date(value)
  if (Number.isNaN(time.getTime())) return ''
  const two = (part: number) => String(part).padStart(2, '0')
  return `${two(time.getMonth() + 1)}-${two(time.getDate())} ${two(time.getHours())}:${two(time.getMinutes())}`
}

const STATUSES: Readonly<Record<string, { text: string; tone: string }>> = {
  APPROVED: { text: '已通过', tone: 'approved' },
  APPROVING: { text: '发放中', tone: 'approving' },
  REJECTED: { text: '已驳回', tone: 'rejected' },
  GRANT_FAILED: { text: '发放失败', tone: 'failed' },
}
/**
 * A status that is not in the table is shown as waiting for review.
 */
export const postSubmissionStatus = (status: string) =>
  STATUSES[status] ?? { text: '待审核', tone: 'pending' }

const granted = (grants: readonly PostRewardGrant[] | undefined) =>
  (grants ?? []).filter(({ status }) => status === 'GRANTED')

export function sumGrantedRewardAmount(grants: readonly PostRewardGrant[] | undefined): number {
  return granted(grants).reduce((sum, { amount }) => sum + (Number(amount) || 0), 0)
}

/**
 * The total a grant brings its tier up to, taken from the first field that is a positive number.
 * With a target of 0 and a snapshot `cumulativeAmount` of 20 the result is 20; the grant's own
 * amount comes last, since for a later difference it is just a part of the total.
 */
function targetOf({ targetCumulativeAmount, componentSnapshot, amount }: PostRewardGrant): number {
  const targets = [targetCumulativeAmount, componentSnapshot?.cumulativeAmount, componentSnapshot?.amount]
  return targets.find((each) => Number.isFinite(each) && each! > 0) ?? (Number(amount) || 0)
}

/** What a submission was paid for; of equal tiers the later payment gives the name. */
export function engagementRewardSummary(grants: readonly PostRewardGrant[] | undefined): string {
  const paid = granted(grants)
  // The strict `<` lets an equal target replace the best so far: 10, 20, 20 ends at the last
  // grant, while 20, 10 stays at the first.
  const tier = paid
    .filter(
      ({ componentType, grantKind }) =>
        componentType === 'engagement_tier' || grantKind === 'engagement_delta',
    )
    .reduce<PostRewardGrant | null>(
      (best, grant) => (best && targetOf(grant) < targetOf(best) ? best : grant),
      null,
    )
  const unnamed = tier?.componentType === 'base_post' ? '基础发帖奖励' : '互动奖励'
  // Parts that don't apply are false or null and are dropped before joining, so no separator is
  // left over and no payment gives ''.
  return [
    paid.some(({ componentType }) => componentType === 'base_post') && '基础发帖奖励',
    tier && `互动按最高档「${trimmedText(tier.componentSnapshot?.name) || unnamed}」计，升档后补发差额`,
  ]
    .filter(Boolean)
    .join(' · ')
}
