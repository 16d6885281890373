/*
 * Pays users in two ways: for links to posts, which are approved after a short wait, and for
 * official tasks, which pay at once for a tap or a code. A link is checked by the submission
 * route, stored as PENDING and handed to `follow`, whose timer calls `review` to settle it, pay
 * and notify. The control endpoint can settle it earlier through the same `review`. Official tasks
 * go through `take`, which records the time in `taken`. Both records live in one state slice, and
 * the badges are computed from them.
 */
import { drawPoster } from '../art/posters'
import { svgAnswer } from '../art/svg-answer'
import { randomUUID } from 'node:crypto'
import { deliver } from '../accounts/delivery'
import { giveAsset, giveLimitedBatteries } from '../battery/assets'
import type { Backend, CreateDomain } from '../context'
import { notify } from '../engagement/notify'
import { announceSummary, onBadgesAsked } from '../engagement/summary'
import { ApiFailure, readJson, text } from '../http'
import { OFFICIAL_TASKS, POST_CAMPAIGNS, POST_TASKS, type OfficialTask } from '../people/reward-tasks'
import { onPeopleGone } from './characters'

const REVIEWED_AFTER_MS = 20_000
const TITLE = '发帖奖励'
const DAY_MS = 24 * 60 * 60 * 1000

interface Submission {
  id: string
  userId: string
  campaignKey: string
  submissionUrl: string
  /**
   * Leaves PENDING once, in `review`, and doesn't change after that. REJECTED gives back the place
   * and the link, so the user may try again; GRANT_FAILED goes on holding both.
   */
  status: 'PENDING' | 'APPROVED' | 'REJECTED' | 'GRANT_FAILED'
  rejectReason?: string
  createdAt: string
  /**
   * The badge counts a submission while this is false and the status is no longer PENDING.
   */
  isRead: boolean
}

interface Rewards {
  /**
   * Oldest first. New ones are pushed at the end, and finding a user's latest submission depends
   * on that order.
   */
  submissions: Submission[]
  /** By user: which tasks were rewarded, and when. */
  taken: Record<string, Record<string, number>>
}

/** Links of posts are reviewed and paid; tasks give their reward for a tap or a code. */
export const taskRewards: CreateDomain = (backend) => {
  const state = backend.state.slice<Rewards>('taskRewards', () => ({ submissions: [], taken: {} }))
  onPeopleGone(backend, (userId) => {
    state.submissions = state.submissions.filter((each) => each.userId !== userId)
    delete state.taken[userId]
    backend.state.changed()
  })
  // The first badge is a count of settled, unread submissions. The second is only a flag: three
  // open tasks still give 1. A daily task lights it again once its day is over.
  onBadgesAsked(backend, (userId) => ({
    'settings.post-link-rewards': submissionsOf(userId).filter(
      ({ isRead, status }) => !isRead && status !== 'PENDING',
    ).length,
    'settings.official-code-rewards': OFFICIAL_TASKS.filter((task) => !isTaken(userId, task)).length ? 1 : 0,
  }))
  // Gives submissions still pending at creation a new timer. They wait the full time again, as the
  // time already passed isn't deducted.
  for (const submission of state.submissions.filter(({ status }) => status === 'PENDING')) follow(submission)

  function submissionsOf(userId: string): Submission[] {
    // Newest first. `toReversed` makes a copy, so the stored order stays intact, but the
    // submissions inside are the stored objects themselves.
    return state.submissions.filter((each) => each.userId === userId).toReversed()
  }
  const campaignOf = (key: string) => {
    // Campaigns and tasks share one key space here; if a key were in both lists, the campaign
    // would win.
    const found = [...POST_CAMPAIGNS, ...POST_TASKS].find(({ campaignKey }) => campaignKey === key)
    if (!found) throw new ApiFailure(404, 'campaign_not_found', '活动不存在')
    return found
  }
  /** Places that are left; null when there is no limit. */
  function placesOf({ campaignKey, places }: (typeof POST_TASKS)[number]): number | null {
    const sent = state.submissions.filter((each) => each.campaignKey === campaignKey)
    // Pending submissions hold a place too, and those of all users count. With 10 places and 12
    // submissions, 3 of them rejected, 9 are used and 1 is left. The result stops at 0 even if the
    // limit is lowered below what is used.
    const used = sent.filter(({ status }) => status !== 'REJECTED').length
    return places === null ? null : Math.max(0, places - used)
  }
  /** A task is paid once for each user, and only while it has room. */
  function refuseTask(userId: string, key: string): void {
    const task = POST_TASKS.find(({ campaignKey }) => campaignKey === key)
    // Ordinary campaigns aren't in `POST_TASKS`, so they pass with neither a limit per user nor a
    // limit on places.
    if (!task) return
    // Looking at the newest one is enough, because another try is let through only after a
    // rejection.
    const [latest] = submissionsOf(userId).filter(({ campaignKey }) => campaignKey === key)
    if (latest && latest.status !== 'REJECTED') throw new ApiFailure(409, 'task_taken', '已经提交过了')
    // An unlimited task has null places, which is not equal to 0 and so passes.
    if (placesOf(task) === 0) throw new ApiFailure(409, 'task_full', '名额已满')
  }
  const isTaken = (userId: string, { id, dailyLimit }: OfficialTask): boolean => {
    const at = state.taken[userId]?.[id]
    // A task without a daily limit stays taken for good. A daily one reopens 24 hours after it was
    // taken, not at midnight: taken at 22:00, it is open again at 22:00 the next day.
    return at !== undefined && (!dailyLimit || Date.now() - at < DAY_MS)
  }

  function follow(submission: Submission): void {
    backend.later(REVIEWED_AFTER_MS, () => {
      // The user may have been removed during the wait, which takes the submission out of the
      // list; it must then be neither paid nor notified about.
      if (state.submissions.includes(submission)) review(backend, submission, 'APPROVED')
    })
  }

  function review(of: Backend, submission: Submission, status: Submission['status'], reason = ''): void {
    // Keeps a submission from being paid twice: after a review by hand the timer still fires, and
    // it stops here.
    if (submission.status !== 'PENDING') return
    const { userId, campaignKey } = submission
    // Looked up before anything changes, so an unknown campaign key throws while the submission is
    // still PENDING.
    const { amount } = campaignOf(campaignKey)
    submission.status = status
    if (reason) submission.rejectReason = reason
    if (status === 'APPROVED')
      giveAsset(of, userId, { assetType: 'COIN', amount, kind: 'reward', title: TITLE })
    // Rejected and failed submissions share one message. The reason isn't part of it; it is kept
    // on the submission and shown in the lists.
    notify(of, userId, {
      title: TITLE,
      body: status === 'APPROVED' ? `审核通过，${amount} 个小电池已到账` : '有一条提交需要你看看',
      source: 'settings',
      category: 'post_link_reward',
      target: 'settings_post_reward_records',
      params: {},
    })
    of.state.changed()
    announceSummary(of, userId)
  }

  // Checks, records and pays in one go with no await between, so a second request can't slip in
  // after the check. The time is recorded before the reward is given.
  function take(userId: string, task: OfficialTask) {
    if (isTaken(userId, task)) throw new ApiFailure(409, 'reward_taken', '已经领取过了')
    ;(state.taken[userId] ??= {})[task.id] = Date.now()
    // Daily tasks pay in limited batteries, the others in the ordinary COIN asset.
    if (task.dailyLimit) giveLimitedBatteries(backend, userId, task.amount, task.title)
    else
      giveAsset(backend, userId, {
        assetType: 'COIN',
        amount: task.amount,
        kind: 'reward',
        title: task.title,
      })
    backend.state.changed()
    return { status: 'GRANTED' }
  }

  const campaignToWire = (
    { campaignKey, title, description, amount, endsAt, poster }: (typeof POST_CAMPAIGNS)[number],
    address: string,
  ) => ({
    campaignKey,
    enabled: !endsAt,
    displayTitle: title,
    displayDescription: description,
    displayImageUrl: poster && new URL(`/media/posts/${campaignKey}.svg`, address).href,
    endsAt,
    components: [{ componentType: 'base_post', enabled: true, amount }],
  })
  // The first campaign without an end date is the current one. The list must contain one, because
  // the `/me` route reads its amount unconditionally.
  const current = POST_CAMPAIGNS.find(({ endsAt }) => !endsAt)!
  const past = POST_CAMPAIGNS.filter(({ endsAt }) => endsAt)

  return {
    routes(app) {
      const posts = '/v1/post-link-rewards'
      app.get(`${posts}/me`, (context) =>
        context.json({
          reward: { enabled: true, amount: current.amount },
          campaign: campaignToWire(current, context.req.url),
          historyBannerEnabled: true,
          listedCampaigns: past.map((each) => campaignToWire(each, context.req.url)),
        }),
      )
      app.get('/media/posts/:file', (context) => {
        const key = context.req.param('file').replace(/\.svg$/, '')
        // The empty object lets a single `poster` check cover both an unknown key and a campaign
        // without a poster. Once it passes, a campaign was found, which is why `amount!` holds.
        const { poster, amount } = POST_CAMPAIGNS.find(({ campaignKey }) => campaignKey === key) ?? {}
        if (!poster) throw new ApiFailure(404, 'not_found')
        return svgAnswer(drawPoster({ ...poster, amount: amount! }))
      })
      app.get(`${posts}/campaigns/:key`, (context) => {
        // Searches the campaigns alone, so the key of a task gives a 404 here although the
        // submission route accepts it.
        const campaign = POST_CAMPAIGNS.find(({ campaignKey }) => campaignKey === context.req.param('key'))
        if (!campaign) throw new ApiFailure(404, 'campaign_not_found', '活动不存在')
        return context.json({
          campaign: campaignToWire(campaign, context.req.url),
          readonly: campaign !== current,
        })
      })
      app.post(`${posts}/campaigns/:key/submissions`, async (context) => {
        const { userId } = context.get('session')
        // Accepts campaigns and tasks alike; `refuseTask` then applies the extra limits to tasks
        // only.
        const { campaignKey, endsAt } = campaignOf(context.req.param('key'))
        if (endsAt) throw new ApiFailure(409, 'campaign_closed', '活动已结束')
        refuseTask(userId, campaignKey)
        const submissionUrl = text((await readJson(context)).submissionUrl)
        // Requires http or https in any letter case, followed by at least one character and no
        // white space.
        if (!/^https?:\/\/\S+$/i.test(submissionUrl))
          throw new ApiFailure(400, 'invalid_link', '请输入正确的链接')
        // A link can be used once across all users and campaigns, until it is rejected. The
        // comparison is exact, so the same address with a trailing slash counts as another link.
        if (
          state.submissions.some((each) => each.submissionUrl === submissionUrl && each.status !== 'REJECTED')
        ) {
          throw new ApiFailure(409, 'link_taken', '这个链接已经提交过了')
        }
        const submission: Submission = {
          id: randomUUID(),
          userId,
          campaignKey,
          submissionUrl,
          status: 'PENDING',
          createdAt: new Date().toISOString(),
          isRead: false,
        }
        state.submissions.push(submission)
        backend.state.changed()
        follow(submission)
        return context.json({ id: submission.id })
      })
      app.post(`${posts}/campaigns/:key/page-handoff`, (context) => {
        // A key that is unknown, or a task without a page, gets an empty `url` instead of an
        // error.
        const task = POST_TASKS.find(({ campaignKey }) => campaignKey === context.req.param('key'))
        return context.json({ url: task?.page ?? '' })
      })
      app.get(`${posts}/task-rewards`, (context) => {
        const own = submissionsOf(context.get('session').userId)
        return context.json({
          items: POST_TASKS.map((task) => {
            const { campaignKey, title, amount, page, blocks } = task
            const places = placesOf(task)
            // `own` is newest first, so this finds the latest try, and a new submission after a
            // rejection hides the old reason.
            const sent = own.find((each) => each.campaignKey === campaignKey)
            return {
              campaignKey,
              title,
              rewardText: `+${amount} 小电池`,
              slotsText: places === null ? '' : `还剩 ${places} 个名额`,
              remaining: places,
              ...(sent && { submissionStatus: sent.status, rejectReason: sent.rejectReason }),
              opensExternalPage: Boolean(page),
              blocks,
            }
          }),
        })
      })
      app.get(`${posts}/submissions`, (context) => {
        const { limit, offset } = context.req.query()
        const own = submissionsOf(context.get('session').userId)
        const from = Math.max(0, Number(offset) || 0)
        // The page size is kept between 1 and 100: "500" becomes 100, "-5" becomes 1, and "0" or a
        // missing value becomes 30. With 45 submissions, an offset of 30 and a limit of 10 give
        // items 30 to 39 and a next offset of 40.
        const to = from + Math.min(100, Math.max(1, Number(limit) || 30))
        return context.json({
          items: own
            .slice(from, to)
            .map(({ campaignKey, id, status, rejectReason, createdAt, submissionUrl }) => {
              // Title and amount come from today's campaign lists, not from the submission. Keys
              // that were ever submitted to must therefore stay in those lists, or this lookup
              // throws and the whole request fails.
              const { title, amount } = campaignOf(campaignKey)
              const isPaid = status === 'APPROVED'
              return {
                id,
                status,
                rejectReason,
                createdAt,
                submissionUrl,
                campaignSnapshot: { displayTitle: title },
                rewardAmount: isPaid ? amount : 0,
                rewardDetails: isPaid ? [{ status: 'GRANTED', componentType: 'base_post', amount }] : [],
              }
            }),
          nextOffset: to < own.length ? to : null,
        })
      })
      app.post(`${posts}/me/notifications/read`, (context) => {
        const { userId } = context.get('session')
        for (const submission of submissionsOf(userId)) submission.isRead = true
        backend.state.changed()
        announceSummary(backend, userId)
        return context.json({})
      })

      const codes = '/v1/official-code-rewards'
      // Kept in memory and not in the state, so after a restart the codes are delivered again on a
      // user's first visit.
      const told = new Set<string>()
      app.get(`${codes}/me`, (context) => {
        const { userId } = context.get('session')
        for (const { title, code } of told.has(userId) ? [] : OFFICIAL_TASKS) {
          if (code) deliver(title, `任务码 ${code}`)
        }
        told.add(userId)
        // The code itself is sent only with a redeemed task; before that the client learns from
        // `claimMode` that one is needed.
        return context.json({
          campaigns: OFFICIAL_TASKS.map((task) => ({
            campaign: {
              id: task.id,
              claimMode: task.code ? 'code' : 'direct',
              taskType: task.link ? 'link_code' : '',
              actionUrl: task.link,
              displayTitle: task.title,
              displayDescription: task.description,
            },
            reward: { amount: task.amount, dailyLimit: task.dailyLimit === true },
            redeemed: isTaken(userId, task)
              ? { status: 'GRANTED', rewardAmount: task.amount, code: task.code }
              : null,
          })),
        })
      })
      app.post(`${codes}/redeem`, async (context) => {
        const { userId } = context.get('session')
        const { code, campaignId } = await readJson(context)
        // A task with a code is matched by that code alone, so sending its `campaignId` doesn't
        // redeem it. Only tasks without a code are found by id.
        const task = OFFICIAL_TASKS.find((each) =>
          each.code ? each.code === text(code) : each.id === text(campaignId),
        )
        if (!task) throw new ApiFailure(404, 'task_code_not_found', '任务码不对，再看一眼')
        return context.json(take(userId, task))
      })
    },
    control(app) {
      /** Reviews the user's newest link at once: `{userId, status, reason?}`. */
      app.post('/post-links/review', async (context) => {
        const { userId, status, reason } = await readJson(context)
        const submission = submissionsOf(text(userId)).find((each) => each.status === 'PENDING')
        // Narrows the free text to a final status. PENDING isn't among them, so asking for it
        // gives the same 404 as having no pending submission.
        const known = (['APPROVED', 'REJECTED', 'GRANT_FAILED'] as const).find((each) => each === status)
        if (!submission || !known) throw new ApiFailure(404, 'submission_not_found')
        review(backend, submission, known, text(reason))
        return context.json({ id: submission.id })
      })
    },
  }
}
