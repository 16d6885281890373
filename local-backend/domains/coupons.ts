/*
 * Lists marketing activities, lets users claim their coupons, and turns coupons of the Apple kind
 * into offer codes. The coupon records and the codes are kept by the imported modules; the code
 * here checks requests, pages lists and shapes answers. A claim goes from activity to template to
 * a stored coupon, which the later routes find again through ownCoupon. Claiming, using and
 * redeeming await the state's written() before they answer.
 */
import { randomUUID } from 'node:crypto'
import { userOf } from '../accounts/users'
import type { CreateDomain } from '../context'
import { appleCouponForClient, assignCode, isAppleCoupon, redeemCode, secretOf } from '../coupons/offer-codes'
import {
  couponsOf,
  dropCouponsOf,
  giveCoupon,
  ownCoupon,
  statusOf,
  templateOf,
  type StoredCoupon,
} from '../coupons/records'
import { ApiFailure, readJson, text } from '../http'
import { COUPON_ACTIVITIES, type CouponActivity, type PayChannel } from '../people/coupon-activities'
import { onPeopleGone } from './characters'

const DAY_MS = 24 * 60 * 60 * 1000

/** The records behind `afterId`, and where the next page begins. */
function pageOf<T>(records: T[], idOf: (record: T) => string, query: Record<string, string>) {
  // An unknown afterId gives -1 + 1 = 0, so the list starts from the beginning instead of failing.
  const from = query.afterId ? records.findIndex((record) => idOf(record) === query.afterId) + 1 : 0
  // A limit that is missing, 0 or no number means 20; 500 becomes 100 and -5 becomes 1. With 45
  // records and a limit of 20, the pages cover 0 to 19, 20 to 39 and 40 to 44.
  const to = from + Math.min(100, Math.max(1, Number(query.limit) || 20))
  const page = records.slice(from, to)
  // When more records follow, the page has at least one, so its last element exists. A page that
  // ends exactly at the last record gives null.
  return { page, nextAfterId: to < records.length ? idOf(page[page.length - 1]!) : null }
}

/**
 * An unavailable coupon gives its status as the reason too, so the two cannot disagree.
 */
function couponForClient(coupon: StoredCoupon) {
  const { couponId, templateId, validFrom, validUntil } = coupon
  const { name: templateName, description } = templateOf(coupon)
  const status = statusOf(coupon)
  const couponKind = isAppleCoupon(coupon) ? 'APPLE_OFFER_CODE' : 'CHECKOUT'
  return {
    couponId,
    templateId,
    templateName,
    description,
    status,
    validFrom,
    validUntil,
    couponKind,
    rules: { kind: couponKind },
    unavailableReason: status === 'AVAILABLE' ? null : status,
  }
}

/** Activities hand out coupons; those for the App Store turn into a code for one product. */
export const coupons: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => dropCouponsOf(backend, userId))

  // getMonth() counts from 0 in the server's time zone, so 10 is November, in any year. Comparing
  // with undefined keeps January, which is 0, a real limit.
  const isOpen = ({ onlyInMonth }: CouponActivity): boolean =>
    onlyInMonth === undefined || new Date().getMonth() === onlyInMonth
  // Days are full spans of 24 hours since the account was made, not calendar days: 7 means
  // 604,800,000 ms. Without a minimum the user is not looked up.
  const isFor = (userId: string, { minDaysHere = 0 }: CouponActivity): boolean =>
    minDaysHere === 0 || Date.now() - Date.parse(userOf(backend, userId).createdAt) >= minDaysHere * DAY_MS

  // An activity that is closed or does not fit the user is still shown, with flags saying so.
  // claim applies the same two tests, so the flags and the refusal agree.
  function activityForClient(userId: string, activity: CouponActivity) {
    const { activityId, version, name, subtitle, body, templates } = activity
    // Renamed to keep it apart from the activity's own version above.
    const templateVersions = templates.map(({ templateId, version: of }) => ({ templateId, version: of }))
    return {
      activity: {
        activityId,
        version,
        name,
        claimAvailable: isOpen(activity),
        display: { title: name, subtitle, body },
        rules: { couponSelection: { templateVersions } },
      },
      eligibility: { matched: isFor(userId, activity) },
    }
  }

  /** The same key gives the same coupon; each template gives one to everybody. */
  function claim(userId: string, body: Record<string, unknown>): StoredCoupon {
    const key = text(body.idempotencyKey)
    if (!key || body.quantity !== 1) throw new ApiFailure(400, 'invalid_claim')
    const own = couponsOf(backend, userId)
    // Looked up before the activity is checked, so a repeated request gets its coupon even if the
    // activity has closed or changed since. Further down it would be refused as already claimed.
    const earlier = own.find((coupon) => coupon.claim.key === key)
    if (earlier) return earlier
    const activity = COUPON_ACTIVITIES.find(({ activityId }) => activityId === body.activityId)
    const template = activity?.templates.find(({ templateId }) => templateId === body.templateId)
    if (!activity || !template) throw new ApiFailure(404, 'activity_not_found')
    // The client names the versions it saw; if either has changed since, it has to load the
    // activity again.
    if (activity.version !== body.activityVersion || template.version !== body.templateVersion) {
      throw new ApiFailure(409, 'activity_changed')
    }
    if (!isOpen(activity) || !isFor(userId, activity)) throw new ApiFailure(409, 'activity_unavailable')
    // Nothing is awaited between this check and giveCoupon, so two claims with different keys
    // cannot both pass it.
    if (own.some(({ templateId }) => templateId === template.templateId)) {
      throw new ApiFailure(409, 'coupon_already_claimed')
    }
    return giveCoupon(backend, userId, template, key)
  }

  return {
    routes(app) {
      const activities = '/v1/marketing/activities'
      app.get(activities, (context) => {
        const { userId } = context.get('session')
        const query = context.req.query()
        // A missing or unknown channel matches no activity and gives an empty list, not an error.
        const open = COUPON_ACTIVITIES.filter(({ channels }) =>
          channels.includes(query.channel as PayChannel),
        )
        const { page, nextAfterId } = pageOf(open, ({ activityId }) => activityId, query)
        const records = page.map((activity) => activityForClient(userId, activity))
        return context.json({ records, hasMore: nextAfterId !== null, nextAfterId })
      })
      app.get(`${activities}/:id`, (context) => {
        const activity = COUPON_ACTIVITIES.find(({ activityId }) => activityId === context.req.param('id'))
        if (!activity) throw new ApiFailure(404, 'activity_not_found')
        return context.json(activityForClient(context.get('session').userId, activity))
      })

      const own = '/v1/marketing/coupons'
      app.get(own, (context) => {
        const all = couponsOf(backend, context.get('session').userId)
        const { page, nextAfterId } = pageOf(all, ({ couponId }) => couponId, context.req.query())
        return context.json({
          records: page.map(couponForClient),
          hasMore: nextAfterId !== null,
          nextAfterId,
        })
      })
      app.post(`${own}/claim`, async (context) => {
        const { couponId, claim: claimed } = claim(context.get('session').userId, await readJson(context))
        await backend.state.written()
        // Read from the stored claim, so a repeated request is answered with the same ids as the
        // first.
        const { requestId, batchId } = claimed
        return context.json({ requestId, batchId, couponIds: [couponId], status: 'SUCCESS' })
      })
      app.get(`${own}/:id`, (context) =>
        context.json(
          couponForClient(ownCoupon(backend, context.get('session').userId, context.req.param('id'))),
        ),
      )

      const apple = '/v1/marketing/apple-offer-code-coupons'
      // A coupon of the other kind is refused even when it is the user's own, so none reaches
      // assignCode or secretOf.
      const ownApple = (userId: string, id: string) => {
        const coupon = ownCoupon(backend, userId, id)
        if (!isAppleCoupon(coupon)) throw new ApiFailure(404, 'NOT_FOUND_OR_NOT_OWNED')
        return coupon
      }
      app.get(apple, (context) => {
        // Filtered before paging, so pages are full and afterId has to name an Apple coupon; any
        // other id starts the list again.
        const all = couponsOf(backend, context.get('session').userId).filter(isAppleCoupon)
        const { page, nextAfterId } = pageOf(all, ({ couponId }) => couponId, context.req.query())
        return context.json({ records: page.map(appleCouponForClient), nextAfterId })
      })
      app.get(`${apple}/:id`, (context) =>
        context.json(appleCouponForClient(ownApple(context.get('session').userId, context.req.param('id')))),
      )
      app.post(`${apple}/:id/use`, async (context) => {
        const coupon = ownApple(context.get('session').userId, context.req.param('id'))
        // The product is chosen when the coupon is used, not when it is claimed.
        const assigned = assignCode(backend, coupon, text((await readJson(context)).productId))
        await backend.state.written()
        return context.json(assigned)
      })
      app.get(`${apple}/:id/secret`, (context) =>
        context.json(secretOf(ownApple(context.get('session').userId, context.req.param('id')))),
      )
    },
    control(app) {
      app.post('/apple/redeem', async (context) => {
        // Upper case before the search, so a code typed in small letters is looked up like one in
        // capitals.
        const transaction = redeemCode(backend, text((await readJson(context)).code).toUpperCase())
        await backend.state.written()
        return context.json({ transaction })
      })
      /** `{userId, templateId?, count?, fate?}`: coupons without an activity, 25 of them unless told otherwise. */
      app.post('/coupons', async (context) => {
        const { userId, templateId, count, fate } = await readJson(context)
        const { id } = userOf(backend, text(userId))
        const templates = COUPON_ACTIVITIES.flatMap((activity) => activity.templates)
        // A known templateId is used for every coupon. Otherwise the templates take turns: with
        // three of them, the fourth coupon has the first template again. Each gets a random key,
        // so that no client's claim key finds it, and the check for one coupon per template is not
        // made here.
        const given = Array.from({ length: Number(count) || 25 }, (_none, at) => {
          const template = templates.find((each) => each.templateId === templateId)
          return giveCoupon(
            backend,
            id,
            template ?? templates[at % templates.length]!,
            randomUUID(),
            (text(fate) || null) as StoredCoupon['fate'],
          )
        })
        return context.json({ couponIds: given.map(({ couponId }) => couponId) })
      })
    },
  }
}
