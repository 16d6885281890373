import { matchSmallCommand } from '../../src/apps/chat/room/small-commands/match-small-command'
import type { SmallCommandId } from '../../src/apps/chat/room/small-commands/small-commands'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { topicOf, type Topic } from '../people/topics'
import { membersOf, type Conversation } from './records'
import { onUserMessage } from './sending'

export interface Told {
  text: string
  character: CharacterRecord
  persona: CharacterRecord
  conversation: Conversation
}

/** What the user writes to a character in a chat between the two. */
export function onTold(backend: Backend, act: (told: Told) => void): void {
  onUserMessage(backend, ({ body, messageKind, senderVirtualAccountId }, conversation) => {
    if (messageKind !== 'text' || conversation.kind !== 'direct') return
    const members = membersOf(backend, conversation)
    const persona = members.find(({ virtualAccountId }) => virtualAccountId === senderVirtualAccountId)
    const character = members.find(({ characterType }) => characterType === 'npc')
    if (persona && character) act({ text: body, character, persona, conversation })
  })
}

/** The user asks for it in words of their own. */
export function onWish(backend: Backend, wish: Topic, act: (told: Told) => void): void {
  onTold(backend, (told) => {
    if (!matchSmallCommand(told.text) && topicOf(told.text) === wish) act(told)
  })
}

/** The user asks a character for something by one of the phone's small commands. */
export function onSmallCommand(backend: Backend, id: SmallCommandId, act: (told: Told) => void): void {
  onTold(backend, (told) => {
    if (matchSmallCommand(told.text)?.id === id) act(told)
  })
}
