/*
 * Keeps a due time for each character and, once a minute, lets those whose time has come do
 * something unasked. The times live in the saved `living` slice: a connection or a request for the
 * next tick creates a missing one, and `tick` replaces it after each deed. It also supplies the
 * deed for the `wechat` channel, which writes opening lines into the conversation. With
 * `settings.instant` on, the clock never starts, and `/living/act` on the control side makes
 * somebody act at once.
 */
import { sayLine } from '../chat/language-gate'
import { messagesIn } from '../chat/records'
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { actUnasked, onActing, WAYS } from '../life/acting'
import { openingOf } from '../writer'
import { charactersOf, findCharacter, onPeopleGone, ownCharacter, type CharacterRecord } from './characters'
import { proactiveSettingOf } from './proactive-settings'

const MINUTE_MS = 60_000
/** Between two deeds of one character, by how often the user likes it. */
const PAUSE_MINUTES = [480, 300, 180, 90, 45]
/**
 * Tiers count from 1, so tier 3 is the third entry above, 180 minutes.
 */
const DEFAULT_TIER = 3
/**
 * The first pause is this times a random factor from 1 to 4, so a new character acts some 8 to 32
 * minutes after being planned.
 */
const FIRST_AFTER_MINUTES = 8
/** A time that passed while the server was off is let go. */
const MISSED_AFTER_MS = 3 * MINUTE_MS

/** Characters live on while nobody looks: each does something of their own accord in a rhythm of their own. */
export const living: CreateDomain = (backend) => {
  // Character id to due time in epoch milliseconds.
  const next = backend.state.slice<Record<string, number>>('living', () => ({}))
  onPeopleGone(backend, () => {
    for (const id of Object.keys(next)) if (!findCharacter(backend, id)) delete next[id]
  })

  const rhythmOf = (character: CharacterRecord): number => {
    const tier = proactiveSettingOf(backend, character).frequencyTier ?? DEFAULT_TIER
    // The pause varies by a quarter either way, so that characters of one tier drift apart. Tier 5
    // gives 45 minutes times 0.75 to 1.25, about 34 to 56 minutes. A tier outside the table falls
    // back to 180.
    return (PAUSE_MINUTES[tier - 1] ?? 180) * MINUTE_MS * (0.75 + Math.random() * 0.5)
  }
  const plan = (character: CharacterRecord, pause = rhythmOf(character)): number => {
    next[character.id] = Date.now() + pause
    backend.state.changed()
    return next[character.id]!
  }
  // Reading can write: a character without a time gets a first one here, and an existing time is
  // kept as it is.
  const timeOf = (character: CharacterRecord): number =>
    next[character.id] ?? plan(character, FIRST_AFTER_MINUTES * MINUTE_MS * (1 + Math.random() * 3))

  function tick(): void {
    for (const id of Object.keys(next)) {
      const character = findCharacter(backend, id)
      // Deleting inside the loop is fine because `Object.keys` has made its own list beforehand.
      if (!character || character.deletedAt) delete next[id]
      else if (Date.now() >= next[id]!) {
        // Ticks come a minute apart, so a due time is normally met well within the three minutes.
        // One that is, say, an hour old brings no deed, but `plan` still gives the character a new
        // time.
        if (Date.now() - next[id]! < MISSED_AFTER_MS) actUnasked(backend, character)
        plan(character)
      }
    }
    // The next tick is set after the work of this one, so two ticks don't overlap.
    backend.later(MINUTE_MS, tick)
  }
  // Tests have no time of their own and ask by the control side.
  if (!backend.settings.instant) backend.later(MINUTE_MS, tick)

  onActing(backend, 'wechat', ({ character, conversation }) => {
    const messages = messagesIn(backend, conversation.conversationLocalId)
    const last = messages.at(-1)
    // If the character itself had the last word, the user still owes an answer, and `openingOf` is
    // told since when. In an empty conversation `last` is undefined and nobody waits.
    const isWaiting = last?.senderVirtualAccountId === character.virtualAccountId
    const lines = openingOf(character, {
      answered: messages.map(({ body }) => body),
      ...(isWaiting && { waitingSince: Date.parse(last.createdAt) }),
    })
    for (const line of lines) sayLine(backend, conversation, character, line)
    // False tells the caller that nothing was said, as when there was no line to open with.
    return lines.length > 0
  })

  return {
    connected(userId) {
      for (const each of charactersOf(backend, userId)) if (each.characterType === 'npc') timeOf(each)
    },
    routes(app) {
      app.get('/v1/characters/:id/living-next-tick', (context) => {
        const character = ownCharacter(backend, context.get('session').userId, context.req.param('id'))
        if (character.characterType === 'persona') throw new ApiFailure(404, 'living_instance_not_found')
        const { enabled } = proactiveSettingOf(backend, character)
        // `nextTickAt` is a real time even when the status is paused, since `timeOf` doesn't look
        // at the setting.
        return context.json({
          nextTickAt: new Date(timeOf(character)).toISOString(),
          status: enabled ? 'enabled' : 'paused',
          proactiveChannelPaused: false,
          proactiveBatteryPaused: false,
        })
      })
    },
    control(app) {
      /** Somebody acts at once: `{userId, channel?, characterId?}`; answers what was done, or null. */
      app.post('/living/act', async (context) => {
        const { userId, channel, characterId } = await readJson(context)
        // An unknown or absent channel becomes undefined, which leaves the choice of way to
        // `actUnasked`.
        const way = WAYS.find((each) => each === channel)
        const friends = charactersOf(backend, text(userId)).filter(
          ({ id, characterType }) => characterType === 'npc' && (!characterId || id === characterId),
        )
        // Friends are tried in order until one does something, so one call brings at most one
        // deed.
        for (const character of friends) {
          const done = actUnasked(backend, character, way)
          if (done) return context.json({ characterId: character.id, channel: done })
        }
        return context.json({ characterId: null, channel: null })
      })
    },
  }
}
