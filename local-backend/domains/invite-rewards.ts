/*
 * Pays coins to two accounts when one enters the other's invite code. A code is derived from the
 * account id and entered in the shared state the first time its owner asks for it, and redeeming
 * looks it up there. Redeeming refuses the account's own code and a second redemption, compares
 * the devices of both sides to settle the status, stores the invitation and then pays. The reading
 * routes show the stored invitations from the inviter's side, and a control route sets the flags
 * that they report.
 */
import { createHash, randomUUID } from 'node:crypto'
import { userOf } from '../accounts/users'
import { giveAsset } from '../battery/assets'
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { activePersonaOf, onPeopleGone } from './characters'
import { devicesOf } from './sessions'

/**
 * Each side gets this much, so one granted invitation gives out 100 in total. Invitations store no
 * amount: a changed value also changes what older records show.
 */
const AMOUNT = 50
const TITLE = '邀请奖励'

interface Invitation {
  id: string
  inviterId: string
  inviteeId: string
  /**
   * Copied from the inviter's flag at redemption, so a later change of the flag doesn't move old
   * invitations in or out of the `mirel` scope.
   */
  inviterWasMirel: boolean
  /**
   * A suppressed invitation pays nothing, yet it is stored, counts for the inviter and uses up the
   * invitee's one redemption.
   */
  status: 'GRANTED' | 'SUPPRESSED'
  createdAt: string
}

interface Invites {
  invitations: Invitation[]
  /** Codes with their owners; a code is made when it is first asked for. */
  codes: Record<string, string>
  mirel: Record<string, boolean>
  /**
   * By account id, the text sent as `serviceQq`. An empty one is falsy and hides the hold again.
   */
  riskHold: Record<string, string>
}

/** A friend's code pays both sides, once for each account. */
export const inviteRewards: CreateDomain = (backend) => {
  const state = backend.state.slice<Invites>('inviteRewards', () => ({
    invitations: [],
    codes: {},
    mirel: {},
    riskHold: {},
  }))
  onPeopleGone(backend, (userId) => {
    // Whoever was invited by them stays invited: nobody is paid for a second code.
    state.invitations = state.invitations.filter(({ inviteeId }) => inviteeId !== userId)
    // Without its entry the code of a departed account no longer resolves, and entering it gives a
    // 404.
    for (const [code, owner] of Object.entries(state.codes)) if (owner === userId) delete state.codes[code]
    backend.state.changed()
  })

  // The same id gives the same six hex digits each time. The map is kept for the way back, from a
  // code to its owner, which a hash can't give.
  function codeOf(userId: string): string {
    const code = createHash('sha256').update(userId).digest('hex').slice(0, 6).toUpperCase()
    if (!state.codes[code]) {
      state.codes[code] = userId
      backend.state.changed()
    }
    return code
  }
  const nameOf = (userId: string): string => activePersonaOf(backend, userId)?.displayName ?? '好友'
  // Invitations are appended, so the reversed list has the newest first. A scope other than
  // `mirel` doesn't narrow it.
  const recordsOf = (userId: string, scope?: string) =>
    state.invitations
      .filter((each) => each.inviterId === userId && (scope !== 'mirel' || each.inviterWasMirel))
      .toReversed()
  const toWire = ({ id, inviteeId, inviterWasMirel, status, createdAt }: Invitation) => ({
    id,
    inviteeDisplayName: nameOf(inviteeId),
    inviterWasMirel,
    status,
    createdAt,
    rewardAmount: status === 'GRANTED' ? AMOUNT : 0,
  })

  // Codes are stored in capitals, so a code typed in small letters is found too. The warning and
  // the redemption both come through here and refuse the same codes.
  function inviterOf(userId: string, given: unknown): string {
    const inviterId = state.codes[text(given).toUpperCase()]
    if (!inviterId) throw new ApiFailure(404, 'invite_code_not_found', '没有找到这个邀请码')
    if (inviterId === userId) throw new ApiFailure(400, 'invite_code_own', '不能填写自己的邀请码')
    return inviterId
  }
  /** Both accounts have been used on one phone. */
  const looksLikeOnePerson = (userId: string, inviterId: string): boolean =>
    devicesOf(backend, userId).some((device) => devicesOf(backend, inviterId).includes(device))

  return {
    routes(app) {
      const base = '/v1/invite-rewards'
      app.get(`${base}/me`, (context) => {
        const { userId } = context.get('session')
        // There is at most one, because redeeming refuses a second.
        const own = state.invitations.find(({ inviteeId }) => inviteeId === userId)
        const records = recordsOf(userId)
        const mirelRecords = recordsOf(userId, 'mirel')
        const isMirel = state.mirel[userId] === true
        return context.json({
          inviteCode: codeOf(userId),
          reward: { enabled: true, amount: AMOUNT },
          invitedCount: records.length,
          previewRecords: records.slice(0, 3).map(toWire),
          mirel: isMirel,
          ...(isMirel && {
            mirelInvitedCount: mirelRecords.length,
            mirelPreviewRecords: mirelRecords.slice(0, 3).map(toWire),
            mirelBanner: { show: true, text: '本周期的邀请会在周日结算' },
          }),
          ...(own && {
            redeemed: {
              status: own.status,
              rewardAmount: own.status === 'GRANTED' ? AMOUNT : 0,
              inviterDisplayName: nameOf(own.inviterId),
            },
          }),
          ...(state.riskHold[userId] && { riskHold: { serviceQq: state.riskHold[userId] } }),
        })
      })
      app.get('/v1/invite-fission/invite-page-banner', (context) =>
        context.json({ show: true, text: '每邀请一位好友，你们都能充上电' }),
      )
      app.get(`${base}/records`, (context) => {
        const { limit, offset, scope } = context.req.query()
        const records = recordsOf(context.get('session').userId, scope)
        // A missing or unreadable offset counts as 0 and a missing limit as 30; limits are held
        // between 1 and 100. With 45 records and no limit, offset 0 gives 30 items and
        // `nextOffset` 30, and offset 30 gives the last 15 and null.
        const from = Math.max(0, Number(offset) || 0)
        const to = from + Math.min(100, Math.max(1, Number(limit) || 30))
        return context.json({
          items: records.slice(from, to).map(toWire),
          total: records.length,
          nextOffset: to < records.length ? to : null,
        })
      })
      // Changes nothing: the client can ask this before it redeems.
      app.post(`${base}/redeem-warning`, async (context) => {
        const { userId } = context.get('session')
        const inviterId = inviterOf(userId, (await readJson(context)).inviteCode)
        return context.json({ warn: looksLikeOnePerson(userId, inviterId) })
      })
      app.post(`${base}/redeem`, async (context) => {
        const { userId } = context.get('session')
        const inviterId = inviterOf(userId, (await readJson(context)).inviteCode)
        // Nothing is awaited between this check and the push, so two requests at the same time
        // can't both pass.
        if (state.invitations.some(({ inviteeId }) => inviteeId === userId)) {
          throw new ApiFailure(409, 'invite_already_redeemed', '已经填写过邀请码了')
        }
        const status = looksLikeOnePerson(userId, inviterId) ? 'SUPPRESSED' : 'GRANTED'
        state.invitations.push({
          id: randomUUID(),
          inviterId,
          inviteeId: userId,
          inviterWasMirel: state.mirel[inviterId] === true,
          status,
          createdAt: new Date().toISOString(),
        })
        // For a suppressed invitation the list is empty and nobody is paid.
        for (const each of status === 'GRANTED' ? [userId, inviterId] : []) {
          giveAsset(backend, each, { assetType: 'COIN', amount: AMOUNT, kind: 'reward', title: TITLE })
        }
        backend.state.changed()
        return context.json({ status, rewardAmount: status === 'GRANTED' ? AMOUNT : 0 })
      })
    },
    control(app) {
      /** `{userId, mirel?, riskHold?}`: the partner identity, and the number of whom to write to. */
      app.post('/invites', async (context) => {
        const { userId, mirel, riskHold } = await readJson(context)
        const { id } = userOf(backend, text(userId))
        // A field that is absent or of another type leaves the stored value as it was.
        if (typeof mirel === 'boolean') state.mirel[id] = mirel
        if (typeof riskHold === 'string') state.riskHold[id] = riskHold
        backend.state.changed()
        return context.json({ inviteCode: codeOf(id) })
      })
    },
  }
}
