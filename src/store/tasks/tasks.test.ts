/*
 * Checks the pure helpers for tasks: finding and shortening links, who may submit, how grants are
 * summed up in words, and what the cards offer. No server or component is involved, so each case
 * is plain input and expected output.
 */
import { expect, test } from 'vitest'
import { extractPostLink, isValidPostLink, shortLinkText } from './post-links'
import { canSubmitPostLink, engagementRewardSummary, postCampaignPeriodText } from './post-reward-display'
import { taskPostCardView, taskRewardCardView } from './task-views'

// Text that is a link as a whole keeps its final dot, as in the third row. A link found inside
// other text loses the punctuation behind it, as in the fourth.
test.each([
  ['看看这篇 https://a.cn/x?y=1。超好看', 'https://a.cn/x?y=1'],
  ['复制打开 https://a.cn/x，看看【标题】', 'https://a.cn/x'],
  ['https://a.cn/x.', 'https://a.cn/x.'],
  ['(https://a.cn/x), ok', 'https://a.cn/x'],
  ['没有链接', ''],
])('%s', (pasted, link) => {
  expect(extractPostLink(pasted)).toBe(link)
})

test('a link has its limits, and a short form', () => {
  const long = `https://a.cn/${'x'.repeat(1987)}`
  expect([isValidPostLink(long), isValidPostLink(`${long}x`)]).toEqual([true, false])
  expect(shortLinkText('https://www.a.cn/')).toBe('a.cn')
  // The short form `a.cn/` plus 60 letters is 65 long and is cut to 41 characters and an ellipsis.
  expect(shortLinkText(`https://a.cn/${'x'.repeat(60)}`)).toHaveLength(42)
})

test('only a campaign that pays takes links', () => {
  const campaign = (amount?: number, enabled = true) => ({
    campaignKey: 'a',
    enabled: true,
    components: amount === undefined ? [] : [{ componentType: 'base_post', enabled, amount }],
  })
  const summary = {
    reward: { enabled: true, amount: 5 },
    campaign: null,
    historyBannerEnabled: false,
    listedCampaigns: [],
  }
  // In order: a base amount of 0 pays nothing; no base part falls back to the summary's 5; a
  // disabled part is skipped and gives 5 too; no campaign at all is refused.
  const allowed = [campaign(0), campaign(), campaign(0, false), null].map((each) =>
    canSubmitPostLink(summary, each),
  )
  expect(allowed).toEqual([false, true, true, false])
  // A time without a zone is read as local, so the day is the 3rd wherever the test runs.
  expect(postCampaignPeriodText({ ...campaign(), endsAt: '2026-04-03T12:00:00' })).toBe('4/3 结束')
})

test('of equal tiers the later payment gives the name', () => {
  const paid = (componentType: string, name = '', more = {}) => ({
    status: 'GRANTED',
    componentType,
    componentSnapshot: { name },
    targetCumulativeAmount: 20,
    ...more,
  })
  // All three share the target 20, so order alone decides between the two tiers.
  const grants = [paid('base_post'), paid('engagement_tier', '100赞'), paid('engagement_tier', '200赞')]
  expect(engagementRewardSummary(grants)).toBe('基础发帖奖励 · 互动按最高档「200赞」计，升档后补发差额')
  expect(engagementRewardSummary([{ ...grants[0]!, status: 'PENDING' }])).toBe('')
})

test.each([
  [{ remaining: 0, submissionStatus: 'REJECTED' }, '已满', false],
  [{ submissionStatus: 'APPROVING' }, '审核中', false],
  [{ submissionStatus: 'REJECTED' }, '已驳回', true],
  [{ remaining: null }, '去提交', true],
])('a task %j', (task, statusLabel, showSubmit) => {
  expect(taskPostCardView(task)).toMatchObject({ statusLabel, showSubmit })
})

// The first row has an address but no link label, since a direct claim needs no visit. The last
// shows that a granted reward offers neither action.
test.each([
  [{ claimMode: 'direct', actionUrl: 'https://a.cn' }, null, '', '立即领取'],
  [{ taskType: 'link_code', actionUrl: 'https://a.cn' }, null, '去关注', '填写任务码'],
  [{ taskType: 'link_code', actionUrl: 'https://a.cn' }, { status: 'GRANTED' }, '', ''],
])('a reward for %j, %j', (campaign, redeemed, linkLabel, redeemLabel) => {
  const view = taskRewardCardView({ campaign: { id: '1', ...campaign }, reward: {}, redeemed })
  expect(view).toMatchObject({ linkLabel, redeemLabel })
})
