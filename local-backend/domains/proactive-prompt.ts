/*
 * Decides whether a chat should show the question that lets its character write first. The route
 * finds the conversation for the asking account, derives the character from the other member, and
 * then weighs that character's settings and the number of messages. It changes nothing itself; a
 * dismissal stored by the settings domain is what ends the question.
 */
import { accountOf } from '../chat/message-routes'
import { conversationFor } from '../chat/delivery'
import { messagesIn } from '../chat/records'
import type { CreateDomain } from '../context'
import { findByVirtualAccount } from './characters'
import { proactiveSettingOf } from './proactive-settings'

/** Somebody who has hardly been spoken to doesn't ask. */
const LEAST_MESSAGES = 6

/** A character that may not write first asks once, in its chat, whether it may after all. */
export const proactivePrompt: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/rerazozivuriv/conversations/:id/proactive-permission-prompt', (context) => {
      const account = accountOf(backend, context)
      const conversation = conversationFor(backend, account, context.req.param('id'))
      const others = conversation.memberAccounts.filter((each) => each !== account)
      // More than one other member means a group, and no single character could ask there.
      const character = others.length === 1 ? findByVirtualAccount(backend, others[0]!) : null
      const setting = character && proactiveSettingOf(backend, character)
      const isClose = messagesIn(backend, conversation.conversationLocalId).length >= LEAST_MESSAGES
      // Characters are enabled by default, so this passes only after somebody has turned one off.
      // Messages of both sides count: with 5 the answer is still no, with 6 it can be yes.
      if (!character || !isClose || setting?.enabled !== false || setting.promptDismissedAt) {
        return context.json({ show: false })
      }
      const { id: characterId, displayName } = character
      return context.json({
        show: true,
        characterId,
        displayName,
        title: `${displayName} 想主动找你聊天`,
        body: '同意后，Ta 想起你时会先给你发消息。你随时可以在聊天设置里关闭。',
      })
    })
  },
})
