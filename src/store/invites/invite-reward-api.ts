/*
 * Sends the invitation requests and brings their answers into a fixed shape. Unusable counts
 * become 0 and lists go through listOf, but the records inside are only cast, not checked. A
 * failed request reaches the caller, except in getInvitePageBanner, which turns it into ''.
 */
import { createMeRequest } from '@/account/data/me-request'
import { listOf, textOf, trimmedText, type Dictionary } from '@/platform/read-values'

export interface CopySegment {
  text: string
  highlight: boolean
}

export interface InviteTips {
  title: string
  lines: string[]
  footnote: string
}

/** The server's own words; each part may be missing. */
export interface InviteCopy {
  /**
   * These stay unknown because getInviteRewardsMe passes them on as received; resolveInviteCopy
   * narrows them.
   */
  minePerk?: unknown
  redeemPerk?: unknown
  redeemNote?: unknown
  tips?: unknown
}

export interface InviteRecord {
  id: string
  inviteeDisplayName?: string | null
  /** Made under the partner identity. */
  inviterWasMirel?: boolean
  status: string
  createdAt: string
  rewardAmount: number
  fissionBonusLine?: string | null
}

export interface InviteRewardsSummary {
  inviteCode: string
  reward: { enabled: boolean; amount: number }
  invitedCount: number
  previewRecords: InviteRecord[]
  mirel?: boolean
  mirelInvitedCount?: number
  mirelPreviewRecords?: InviteRecord[]
  copy?: InviteCopy | null
  mirelCopy?: InviteCopy | null
  mirelBanner?: { show?: boolean; text?: string } | null
  redeemed?: {
    status: string
    rewardAmount: number
    inviterDisplayName: string
    fissionBonusLine?: string | null
  } | null
  riskHold?: { serviceQq: string } | null
}

export interface InviteRecordPage {
  items: InviteRecord[]
  total: number
  /**
   * The offset to ask for next; null ends the list.
   */
  next: number | null
}

export const inviteRewardFetch = createMeRequest('invite_reward')

/** The parts that every page reads exist, whatever came. */
export async function getInviteRewardsMe(): Promise<InviteRewardsSummary> {
  const answer = await inviteRewardFetch('/v1/invite-rewards/me')
  // The cast checks nothing. A missing reward comes out as disabled with an amount of 0, and only
  // a literal true enables it.
  const reward = answer.reward as Dictionary | undefined
  // The spread has to come first so that the normalised fields replace the raw ones. Optional
  // parts such as copy, redeemed and riskHold pass through as they came.
  return {
    ...answer,
    inviteCode: textOf(answer.inviteCode),
    reward: { enabled: reward?.enabled === true, amount: Number(reward?.amount) || 0 },
    invitedCount: Number(answer.invitedCount) || 0,
    previewRecords: listOf(answer.previewRecords) as InviteRecord[],
    mirelInvitedCount: Number(answer.mirelInvitedCount) || 0,
    mirelPreviewRecords: listOf(answer.mirelPreviewRecords) as InviteRecord[],
  }
}

/** '' when there is nothing to say, or nobody answers. */
export async function getInvitePageBanner(): Promise<string> {
  try {
    // Awaited inside the try, so that a rejected request ends in the catch instead of reaching the
    // caller.
    const { show, text } = await inviteRewardFetch('/v1/invite-fission/invite-page-banner')
    return show === true ? trimmedText(text) : ''
  } catch {
    return ''
  }
}

export async function listInviteRewardRecords(
  query: { limit: number; offset: number; scope?: 'mirel' },
  signal: AbortSignal,
): Promise<InviteRecordPage> {
  const { items, total, nextOffset } = await inviteRewardFetch('/v1/invite-rewards/records', {
    query,
    signal,
  })
  // An offset of 0 is still a number and is kept; a missing one becomes null.
  return {
    items: listOf(items) as InviteRecord[],
    total: Number(total) || 0,
    next: typeof nextOffset === 'number' ? nextOffset : null,
  }
}

/** Whether the two accounts look like one person's. */
export async function checkInviteRedeemWarning(inviteCode: string): Promise<boolean> {
  const { warn } = await inviteRewardFetch('/v1/invite-rewards/redeem-warning', {
    method: 'POST',
    body: { inviteCode },
  })
  // An answer without a clear yes or no is an error, not a no, so useRedeem stops before the code
  // is sent.
  if (typeof warn !== 'boolean') throw new Error('invite_reward_warning_invalid')
  return warn
}

export async function redeemInviteCode(inviteCode: string) {
  const { status, message, rewardAmount } = await inviteRewardFetch('/v1/invite-rewards/redeem', {
    method: 'POST',
    body: { inviteCode },
  })
  // An empty message lets useRedeem choose its own sentence by status.
  return { status: textOf(status), message: textOf(message), rewardAmount: Number(rewardAmount) || 0 }
}
