/*
 * Writes letters that come by themselves and passes them to `keep`, when a bond reaches another
 * stage or when an hourly look at the calendar finds a festival. The user's settings, the writer's
 * settings and the quiet hours decide in both cases. The calendar keeps no record of its own: it
 * sees from the stored letters whether a persona already got one today.
 */
import type { Backend } from '../context'
import { charactersOf, findCharacter, type CharacterRecord } from '../domains/characters'
import { areFriends } from '../domains/friends'
import { isQuietNow, proactiveSettingOf, proactiveSettingsOf } from '../domains/proactive-settings'
import { bondBetween, onBondRisen, stageOf } from '../life/bond-growth'
import { festivalOn } from '../people/occasion-letters'
import { lettersIn } from './records'
import { occasionLetterOf, type Writing } from './writing'

const WRITING_MS = 12_000
const HOUR_MS = 60 * 60 * 1000

type Keep = (
  writing: Writing,
  mailboxKey: 'bond' | 'festival',
  persona: CharacterRecord,
  writer: CharacterRecord,
) => void

/** Letters that nobody asked for: when two people have come closer, and on a festival. */
export function writeOnOccasions(backend: Backend, keep: Keep): void {
  const mayWrite = (writer: CharacterRecord): boolean => {
    const all = proactiveSettingsOf(backend, writer.ownerUserId)
    const { enabled, letterEnabled } = proactiveSettingOf(backend, writer)
    // An unset `letterEnabled` counts as yes; only an explicit false stops this writer.
    return all.letterGlobalEnabled && enabled && letterEnabled !== false && !isQuietNow(all)
  }

  onBondRisen(backend, (persona, writer, { from, to }) => {
    // Growth within one stage brings no letter. Permission is checked at the moment of the rise,
    // not again after the pause.
    if (stageOf(from) === stageOf(to) || !mayWrite(writer)) return
    backend.later(WRITING_MS, () => keep(occasionLetterOf('bond', writer, persona), 'bond', persona, writer))
  })

  // Sorts by falling experience, so 90 comes before 40. Friends who may not write are filtered out
  // first, which lets the next closest take over; with nobody left the result is undefined.
  function closestTo(persona: CharacterRecord): CharacterRecord | undefined {
    const closeness = (friend: CharacterRecord) => bondBetween(backend, persona, friend).experience
    return charactersOf(backend, persona.ownerUserId)
      .filter(({ characterType }) => characterType === 'npc')
      .filter((each) => areFriends(backend, persona.virtualAccountId, each.virtualAccountId))
      .filter(mayWrite)
      .sort((one, other) => closeness(other) - closeness(one))[0]
  }

  function lookAtCalendar(): void {
    const today = new Date()
    const day = festivalOn(today)
    const { letters } = lettersIn(backend)
    // Compares calendar days in the server's own time zone.
    const isOfToday = (time: string) => new Date(time).toDateString() === today.toDateString()
    // Only personas who already have some letter are considered, each once; on an ordinary day the
    // loop has nothing to do.
    for (const personaId of day ? new Set(letters.map((letter) => letter.personaId)) : []) {
      const persona = findCharacter(backend, personaId)
      // Keeps the hourly looks from writing a second festival letter on the same day.
      const isWritten = letters.some(
        (letter) =>
          letter.personaId === personaId && letter.mailboxKey === 'festival' && isOfToday(letter.createdAt),
      )
      const writer = persona && !persona.deletedAt && !isWritten && closestTo(persona)
      if (writer) keep(occasionLetterOf('festival', writer, persona, day!), 'festival', persona, writer)
    }
    // The next look is planned only after this one has finished, so two never overlap.
    backend.later(HOUR_MS, lookAtCalendar)
  }
  // In instant mode the calendar is never looked at, so this self-renewing timer doesn't start.
  if (!backend.settings.instant) backend.later(WRITING_MS, lookAtCalendar)
}
