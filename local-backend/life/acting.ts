import { voiceIdOf } from '../chat/voices'
import { createBackendEvent } from '../backend-event'
import { callOf } from '../calls/records'
import { openDirectConversation } from '../chat/delivery'
import type { Conversation } from '../chat/records'
import type { Backend } from '../context'
import { activePersonaOf, type CharacterRecord } from '../domains/characters'
import { areFriends, assertNotBlocked } from '../domains/friends'
import { isQuietNow, proactiveSettingOf, proactiveSettingsOf } from '../domains/proactive-settings'

/** The ways in which a character may come to the user unasked. */
export const WAYS = ['wechat', 'friendcircle', 'voice', 'letter', 'jianmian'] as const
export type Way = (typeof WAYS)[number]

export interface Actor {
  character: CharacterRecord
  persona: CharacterRecord
  conversation: Conversation
}

const acted = createBackendEvent<[way: Way, actor: Actor], boolean>()

/** Each domain says how it is done in its way; false when there was nothing to do. */
export function onActing(backend: Backend, way: Way, act: (actor: Actor) => boolean | void): void {
  acted.on(backend, (asked, actor) => asked === way && act(actor) !== false)
}

/** Whether the user lets this character come in this way, and now. */
export function mayActUnasked(backend: Backend, character: CharacterRecord, way: Way): boolean {
  const all = proactiveSettingsOf(backend, character.ownerUserId)
  const own = proactiveSettingOf(backend, character)
  if (!own.enabled || isQuietNow(all) || callOf(backend, character.ownerUserId)) return false
  const isAllowed: Record<Way, boolean> = {
    wechat: all.globalEnabled,
    friendcircle: all.friendcircleGlobalEnabled,
    voice: all.voiceGlobalEnabled && own.voiceCallEnabled === true && voiceIdOf(character) !== null,
    letter: all.letterGlobalEnabled && own.letterEnabled === true,
    jianmian: all.jianmianGlobalEnabled && own.jianmianEnabled,
  }
  return isAllowed[way]
}

/** Somebody does something of their own accord; null when nothing is allowed or there is nothing to do. */
export function actUnasked(backend: Backend, character: CharacterRecord, asked?: Way): Way | null {
  const persona = activePersonaOf(backend, character.ownerUserId)
  if (!persona || character.deletedAt) return null
  const [mine, theirs] = [persona.virtualAccountId, character.virtualAccountId]
  if (!areFriends(backend, mine, theirs)) return null
  try {
    assertNotBlocked(backend, mine, theirs)
  } catch {
    return null
  }
  const { contactPreference } = proactiveSettingOf(backend, character)
  const liked = WAYS.find((way) => way === contactPreference) ?? 'wechat'
  const others = [...WAYS].sort(() => Math.random() - 0.5)
  const order = asked ? [asked] : Math.random() < 0.6 ? [liked, ...others] : [...others, liked]
  const actor = { character, persona, conversation: openDirectConversation(backend, mine, theirs) }
  return (
    order.find(
      (way) => mayActUnasked(backend, character, way) && acted.emit(backend, way, actor).includes(true),
    ) ?? null
  )
}
