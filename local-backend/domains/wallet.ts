import { openDirectConversation } from '../chat/delivery'
import type { CreateDomain } from '../context'
import { readJson, text } from '../http'
import { firstFriendOf } from '../people/first-friend'
import { expireEnvelopes, resumeEnvelopes, sendMoney } from '../wallet/envelopes'
import { closeWallet, openCard, walletAccountOf } from '../wallet/ledger'
import { onPeopleGone } from './characters'

/** The user's play money. What travels in chats is sent and taken by the chat's own signals. */
export const wallet: CreateDomain = (backend) => {
  onPeopleGone(backend, (userId) => closeWallet(backend, userId))
  return {
    routes(app) {
      app.get('/v1/wechat-wallet/account', (context) =>
        context.json({ account: walletAccountOf(backend, context.get('session').userId) }),
      )
      app.post('/v1/wechat-wallet/open-card', (context) =>
        context.json({ account: openCard(backend, context.get('session').userId) }),
      )
    },
    connected: (userId) => resumeEnvelopes(backend, userId),
    control(app) {
      /** 林夏 sends the user money: `{userId, kind?, amount?, text?}`, the amount in whole units. */
      app.post('/wallet/give', async (context) => {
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
