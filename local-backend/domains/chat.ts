/*
 * Joins the chat modules to the backend: it registers listeners for new personas, removed people
 * and translation requests, then hands out the routes, signal handlers and controls. The work
 * itself happens in the imported modules, which share the same backend. What is decided here is
 * how a user's first persona meets its first friends: friendship, conversation, greeting, in that
 * order for one friend after another.
 */
import { openDirectConversation } from '../chat/delivery'
import { fillChat, sayInChat } from '../chat/demo'
import { sayLine } from '../chat/language-gate'
import { dropEmptyConversations } from '../chat/records'
import { messageActionSignal } from '../chat/message-actions'
import { conversationRoutes, messageRoutes } from '../chat/message-routes'
import { bondSwitchSignal, relationshipInviteSignal } from '../chat/relationships'
import { resumeChats } from '../chat/resume'
import { messageSignal, openSending } from '../chat/sending'
import { translatableMessage } from '../chat/translations'
import type { CreateDomain } from '../context'
import { readJson, text } from '../http'
import { FIRST_FRIENDS } from '../people/first-friends'
import { charactersOf, onNewPersona, onPeopleGone } from './characters'
import { onTranslationAsked } from './content-translations'
import { befriend } from './friends'

/** Conversations and messages. */
export const chat: CreateDomain = (backend) => {
  onNewPersona(backend, (persona, first) => {
    if (!first) return
    const people = charactersOf(backend, persona.ownerUserId)
    // Going backwards greets the first of the list last, which makes that greeting the most
    // recent. The copy is needed because reverse works in place and would turn the shared list
    // around at every call.
    for (const { key, greeting } of [...FIRST_FRIENDS].reverse()) {
      const friend = people.find((character) => character.manner === key)
      // A first friend whom this user has no character for is skipped, and the others are still
      // greeted.
      if (!friend) continue
      befriend(backend, persona, friend)
      const conversation = openDirectConversation(backend, persona.virtualAccountId, friend.virtualAccountId)
      for (const line of greeting) sayLine(backend, conversation, friend, line)
    }
  })

  onPeopleGone(backend, () => dropEmptyConversations(backend))
  onTranslationAsked(backend, (request) => translatableMessage(backend, request))

  return {
    routes(app) {
      conversationRoutes(backend, app)
      messageRoutes(backend, app)
    },
    signals: {
      'rerazozivuriv.message': messageSignal(backend),
      'rerazozivuriv.message_action': messageActionSignal(backend),
      'rerazozivuriv.relationship_change_invite': relationshipInviteSignal(backend),
      'rerazozivuriv.relationship_bond_switch': bondSwitchSignal(backend),
      'rerazozivuriv.conversation_event': (input) => {
        // The sender gets an empty acknowledgement; whatever openSending returns is not passed on.
        openSending(backend, input)
        return {}
      },
    },
    connected: (userId) => resumeChats(backend, userId),
    control(app) {
      /** Older messages for the chat with 林夏: `{userId, count, ofAnyKind?}`. */
      app.post('/chat/fill', async (context) => {
        // Only a literal true asks for messages of mixed kinds; a string such as "true" does not.
        const { userId, count, ofAnyKind } = await readJson(context)
        return context.json(fillChat(backend, text(userId), Number(count), ofAnyKind === true))
      })
      /** 林夏 says, sends or writes something: `{userId, messageKind?, body?, metadata?}`. */
      app.post('/chat/say', async (context) => {
        // The userId is taken out, and the remaining fields go on together as the message.
        const { userId, ...message } = await readJson(context)
        return context.json(sayInChat(backend, text(userId), message))
      })
    },
  }
}
