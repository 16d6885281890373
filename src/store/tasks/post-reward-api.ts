/*
 * Talks to the server about rewards for posted links and for official codes. Two request functions
 * carry the calls, one for each family of paths, and the answers are turned into the record types
 * the views read. Lists pass through `listOf` and flags are compared with a literal, while the
 * records themselves are cast without a check of their fields. Errors are not caught here, so they
 * reach the caller.
 */
import { createMeRequest } from '@/account/data/me-request'
import { loadNativeAppInfo } from '@/platform/native-app-info'
import { listOf, textOf, trimmedText, type Dictionary } from '@/platform/read-values'
import { inviteRewardFetch } from '../invites/invite-reward-api'
import type {
  OfficialCodeCampaignItem,
  PostCampaign,
  PostLinkRewardsSummary,
  PostSubmission,
  TaskPostItem,
} from './post-reward-records'

const POSTS = '/v1/post-link-rewards'
const CODES = '/v1/official-code-rewards'
/** Tells the server that this client can claim with one tap. */
const CAPABILITIES = { capabilities: 'direct_claim' }

const officialCodeRewardFetch = createMeRequest('official_code_reward')
/**
 * The key is encoded so that a slash or question mark in it stays within its one path segment.
 */
const campaignPath = (key: string) => `${POSTS}/campaigns/${encodeURIComponent(key)}`

/** Some tasks are only for some phones. */
async function buildInfo(): Promise<Record<string, string | null>> {
  // Without a platform both fields are left out. With one, an empty build number is sent as null.
  const { platform, nativeAppBuildNumber } = await loadNativeAppInfo()
  return platform ? { platform, build: nativeAppBuildNumber || null } : {}
}

export async function getPostLinkRewardsMe(): Promise<PostLinkRewardsSummary> {
  // A missing campaign becomes null, and the banner shows on a literal `true` alone.
  const { reward, campaign, historyBannerEnabled, listedCampaigns } = await inviteRewardFetch(`${POSTS}/me`)
  return {
    reward: reward as PostLinkRewardsSummary['reward'],
    campaign: (campaign as PostCampaign | undefined) ?? null,
    historyBannerEnabled: historyBannerEnabled === true,
    listedCampaigns: listOf(listedCampaigns) as PostCampaign[],
  }
}

export async function getPostLinkCampaign(key: string) {
  const answer = await inviteRewardFetch(campaignPath(key))
  // A campaign counts as read-only unless the server says `false` outright, so a missing field
  // blocks rather than allows.
  return { campaign: answer.campaign as PostCampaign, readonly: answer.readonly !== false }
}

export async function submitPostLink(key: string, submissionUrl: string, withBuild = false): Promise<void> {
  const build = withBuild ? await buildInfo() : {}
  const call = { method: 'POST', body: { submissionUrl, ...build }, once: true } as const
  await inviteRewardFetch(`${campaignPath(key)}/submissions`, call)
}

/** Where a task lies that has a page outside. */
export async function requestPostTaskPageHandoff(key: string): Promise<string> {
  const path = `${campaignPath(key)}/page-handoff`
  // `openTaskPage` takes an empty result to mean that there is no link.
  return trimmedText((await inviteRewardFetch(path, { method: 'POST', body: await buildInfo() })).url)
}

export async function listTaskRewards(): Promise<TaskPostItem[]> {
  const query = await buildInfo()
  return listOf((await inviteRewardFetch(`${POSTS}/task-rewards`, { query })).items) as TaskPostItem[]
}

export async function listPostLinkSubmissions(
  query: { limit: number; offset: number },
  signal: AbortSignal,
): Promise<{ items: PostSubmission[]; next: number | null }> {
  const { items, nextOffset } = await inviteRewardFetch(`${POSTS}/submissions`, { query, signal })
  // The type is tested, not the truth of the value, so an offset of 0 would survive; null means
  // there is no further page.
  return {
    items: listOf(items) as PostSubmission[],
    next: typeof nextOffset === 'number' ? nextOffset : null,
  }
}

export async function markPostLinkNotificationsRead(): Promise<void> {
  await inviteRewardFetch(`${POSTS}/me/notifications/read`, { method: 'POST' })
}

export async function getOfficialCodeRewardsMe(): Promise<OfficialCodeCampaignItem[]> {
  const { campaigns } = await officialCodeRewardFetch(`${CODES}/me`, { query: CAPABILITIES })
  return listOf(campaigns) as OfficialCodeCampaignItem[]
}

export interface OfficialCodeRedeemResult {
  status: string
  message: string
}

/**
 * Typed codes and one-tap claims share this endpoint: the body holds either `code` or
 * `campaignId`, and the claim alone adds the capabilities to its query.
 */
async function redeem(body: Dictionary, query?: Record<string, string>): Promise<OfficialCodeRedeemResult> {
  const answer = await officialCodeRewardFetch(`${CODES}/redeem`, { method: 'POST', query, body })
  return { status: textOf(answer.status), message: textOf(answer.message) }
}

export const redeemOfficialCode = (code: string) => redeem({ code })
export const claimOfficialCodeReward = (campaignId: string) => redeem({ campaignId }, CAPABILITIES)
