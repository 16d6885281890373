/*
 * Registers the HTTP routes through which a user reads a play-money account, its ledger and the
 * details of money messages, and opens a card. Those handlers take the user id from the session,
 * while the two control routes read it from the request body. Money is sent from two places here,
 * both ending in `sendMoney`: a small command that waits before it pays, and a control route that
 * pays at once. Balances and envelopes live behind the imported wallet functions, so nothing is
 * stored here.
 */
import { openDirectConversation } from '../chat/delivery'
import { onSmallCommand } from '../chat/small-commands'
import type { CreateDomain } from '../context'
import { readJson, text } from '../http'
import { TRANSFER_NOTES } from '../people/command-answers'
import { firstFriendOf } from '../people/first-friend'
import { expireEnvelopes, resumeEnvelopes, sendMoney } from '../wallet/envelopes'
import { closeWallet, openCard, walletAccountOf } from '../wallet/ledger'
import { ledgerPage, ledgerSummaries } from '../wallet/ledger-pages'
import { moneyDetail } from '../wallet/message-detail'
import { onPeopleGone } from './characters'

/**
 * An exact 'week' selects weeks; a missing or unknown value falls back to 'month' instead of
 * failing the request.
 */
const granularityOf = (value: string | undefined) =>
  value === 'week' ? ('week' as const) : ('month' as const)

/** The user's play money. What travels in chats is sent and taken by the chat's own signals. */
export const wallet: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => closeWallet(backend, userId))
  onSmallCommand(backend, 'transfer_me', ({ character, conversation }) => {
    // Checked when the command arrives. The delayed callback below does not look at the flag
    // again.
    if (!character.wechatWalletEnabled) return
    backend.later(8000, () => {
      // The amount is a string with two decimals, from "2.00" up to about 52: a random 0.5 gives 2
      // + 25, so "27.00".
      sendMoney(backend, {
        conversation,
        senderAccount: character.virtualAccountId,
        kind: 'transfer',
        amount: (2 + Math.random() * 50).toFixed(2),
        text: TRANSFER_NOTES[Math.floor(Math.random() * TRANSFER_NOTES.length)]!,
        clientMessageId: null,
      })
    })
  })
  return {
    routes(app) {
      app.get('/v1/wechat-wallet/account', (context) =>
        context.json({ account: walletAccountOf(backend, context.get('session').userId) }),
      )
      app.post('/v1/wechat-wallet/open-card', (context) =>
        context.json({ account: openCard(backend, context.get('session').userId) }),
      )
      app.get('/v1/wechat-wallet/ledger', (context) => {
        const { limit, offset, periodGranularity } = context.req.query()
        // Missing, zero or non-numeric input takes the defaults, and the rest is rounded down and
        // clamped: a limit of 500 becomes 100, -5 becomes 1, and an offset of -3 becomes 0.
        const page = {
          limit: Math.min(100, Math.max(1, Math.floor(Number(limit) || 50))),
          offset: Math.max(0, Math.floor(Number(offset) || 0)),
          granularity: granularityOf(periodGranularity),
        }
        return context.json(ledgerPage(backend, context.get('session').userId, page))
      })
      app.get('/v1/wechat-wallet/ledger/summaries', (context) => {
        const { granularity, periodKeys } = context.req.query()
        // Splitting an empty string yields one empty key, and doubled commas yield more; the
        // filter drops them, so "a,,b" asks for a and b.
        const keys = text(periodKeys).split(',').filter(Boolean)
        const { userId } = context.get('session')
        return context.json(ledgerSummaries(backend, userId, granularityOf(granularity), keys))
      })
      app.get('/v1/wechat-wallet/messages/:id', (context) => {
        const account = text(context.req.query('forVirtualAccountId'))
        const { userId } = context.get('session')
        return context.json({ detail: moneyDetail(backend, userId, context.req.param('id'), account) })
      })
    },
    connected: (userId) => resumeEnvelopes(backend, userId),
    control(app) {
      /** 林夏 sends the user money: `{userId, kind?, amount?, text?}`, the amount in whole units. */
      app.post('/wallet/give', async (context) => {
        // The note is renamed because `text` is already the imported helper used below. The
        // default of 5.2 applies when the amount is left out, not when it is null.
        const { userId, kind, amount = 5.2, text: note } = await readJson(context)
        const { friend, persona } = firstFriendOf(backend, text(userId))
        const message = sendMoney(backend, {
          conversation: openDirectConversation(backend, persona.virtualAccountId, friend.virtualAccountId),
          senderAccount: friend.virtualAccountId,
          kind: kind === 'transfer' ? 'transfer' : 'red_packet',
          amount,
          text: text(note) || '恭喜发财，大吉大利',
          clientMessageId: null,
        })
        return context.json({ messageId: message.id })
      })
      /** Lets a day pass for everything that nobody has taken yet. */
      app.post('/wallet/expire', async (context) => {
        expireEnvelopes(backend, text((await readJson(context)).userId))
        return context.json({})
      })
    },
  }
}
