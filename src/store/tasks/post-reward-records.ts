export interface PostRewardComponent {
  componentType: string
  enabled: boolean
  amount?: number
}

export interface PostCampaign {
  campaignKey: string
  enabled: boolean
  displayTitle?: string
  name?: string
  displayDescription?: string
  displayImageUrl?: string
  components?: PostRewardComponent[]
  startsAt?: string | null
  endsAt?: string | null
}

export interface PostLinkRewardsSummary {
  reward: { enabled: boolean; amount?: number }
  campaign: PostCampaign | null
  historyBannerEnabled: boolean
  listedCampaigns: PostCampaign[]
}

/** One payment of a submission. */
export interface PostRewardGrant {
  status: string
  componentType?: string
  /** `engagement_delta`: the difference when a higher tier was reached later. */
  grantKind?: string
  amount?: number
  targetCumulativeAmount?: number
  componentSnapshot?: { name?: string; cumulativeAmount?: number; amount?: number }
}

export interface PostSubmission {
  id: string
  status: string
  createdAt: string
  submissionUrl: string
  campaignSnapshot?: { displayTitle?: string; display_title?: string; name?: string } | null
  rewardAmount?: number
  rewardDetails?: PostRewardGrant[]
  rejectReason?: string
}

export interface TaskPostBlock {
  type: string
  urls?: string[]
  url?: string
  label?: string
  text?: string
}

export interface TaskPostItem {
  campaignKey: string
  title: string
  rewardText?: string
  slotsText?: string
  /** Only 0 means that it is full. */
  remaining: number | null
  submissionStatus?: string
  rejectReason?: string
  /** The task lies on a page outside. */
  opensExternalPage?: boolean
  blocks?: TaskPostBlock[]
}

export interface OfficialCodeCampaignItem {
  campaign: {
    id: string
    /** `direct`: one tap is enough; else a task code is entered. */
    claimMode?: string
    taskType?: string
    actionUrl?: string
    actionLabel?: string
    displayTitle?: string
    name?: string
    displayDescription?: string
    imageUrl?: string
    defaultRewardAmount?: number
  }
  reward: { amount?: number; dailyLimit?: boolean }
  redeemed: { status: string; rewardAmount?: number; code?: string } | null
}
