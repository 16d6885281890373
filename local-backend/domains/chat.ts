import { deliver, openDirectConversation } from '../chat/delivery'
import { conversationRoutes, messageRoutes } from '../chat/message-routes'
import { openSending, messageSignal } from '../chat/sending'
import type { CreateDomain } from '../context'
import { FIRST_FRIENDS } from '../people/first-friends'
import { charactersOf, onNewPersona } from './characters'
import { befriend } from './friends'

/** Conversations and messages. */
export const chat: CreateDomain = (backend) => {
  onNewPersona(backend, (persona, first) => {
    if (!first) return
    const people = charactersOf(backend, persona.ownerUserId)
    for (const { key, greeting } of [...FIRST_FRIENDS].reverse()) {
      const friend = people.find((character) => character.manner === key)
      if (!friend) continue
      befriend(backend, persona, friend)
      const conversation = openDirectConversation(backend, persona.virtualAccountId, friend.virtualAccountId)
      for (const body of greeting) {
        deliver(backend, conversation, {
          senderVirtualAccountId: friend.virtualAccountId,
          messageKind: 'text',
          body,
        })
      }
    }
  })

  return {
    routes(app) {
      conversationRoutes(backend, app)
      messageRoutes(backend, app)
    },
    signals: {
      'rerazozivuriv.message': messageSignal(backend),
      'rerazozivuriv.conversation_event': (input) => {
        openSending(backend, input)
        return {}
      },
    },
  }
}
