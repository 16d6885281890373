/*
 * Stores what characters may do unasked, in one map by user and one by character, and answers for
 * other domains whether that time is quiet. The maps hold just the changes; readers lay them over
 * the defaults, so a missing field takes its default. Requests pass through settingsFrom or
 * characterSettingFrom, which pick out the known fields, before being merged into the stored
 * entry. Every answer is then built anew from the merged state.
 */
import { voiceIdOf } from '../chat/voices'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, isRecord, readJson } from '../http'
import { charactersOf, findCharacter, onPeopleGone, ownCharacter, type CharacterRecord } from './characters'

const SWITCHES = {
  globalEnabled: true,
  friendcircleGlobalEnabled: true,
  voiceGlobalEnabled: false,
  letterGlobalEnabled: true,
  jianmianGlobalEnabled: false,
  quietHoursEnabled: true,
  autoMemoryEnabled: true,
  momentAutoRefreshEnabled: true,
}
/**
 * Used for the quiet hours until the user sets some, and also sent to the client as a suggestion.
 */
const SUGGESTED_HOURS = { start: '23:00', end: '06:00' }
const DEFAULT_TIER = 3

interface Settings extends Partial<typeof SWITCHES> {
  quietHours?: { start: string; end: string }
  quietHoursTimezone?: string
  updatedAt?: string
}

interface CharacterSetting {
  enabled: boolean
  /**
   * Null stands for no choice made yet, which differs from a plain false.
   */
  voiceCallEnabled: boolean | null
  letterEnabled: boolean | null
  jianmianEnabled: boolean
  autoMemoryEnabled: boolean
  /**
   * Null leaves the frequency to the default tier.
   */
  frequencyTier: number | null
  contactPreference: string | null
  promptedAt?: string
  promptDismissedAt?: string
  updatedAt?: string
}

const CHARACTER_DEFAULTS: CharacterSetting = {
  enabled: true,
  voiceCallEnabled: null,
  letterEnabled: null,
  jianmianEnabled: true,
  autoMemoryEnabled: true,
  frequencyTier: null,
  contactPreference: null,
}

const FREQUENCIES = [
  { key: '1', title: '很少', subtitle: '偶尔想起你' },
  { key: '2', title: '较少', subtitle: '隔几天问候一次' },
  { key: '3', title: '自然', subtitle: '像朋友那样', isDefault: true },
  { key: '4', title: '较多', subtitle: '每天都想见你' },
  { key: '5', title: '经常', subtitle: '总想和你说话' },
]

const PREFERENCES = [
  { key: 'natural', title: '自然', subtitle: '随心而来', isDefault: true },
  { key: 'wechat', title: '聊天', subtitle: '更爱发消息找你' },
  { key: 'friendcircle', title: '朋友圈', subtitle: '更爱发动态给你看' },
  { key: 'voice', title: '语音通话', subtitle: '更想听见你的声音' },
  { key: 'letter', title: '来信', subtitle: '更爱给你写信' },
]

const sliceIn = (backend: Backend) =>
  backend.state.slice('proactiveSettings', () => ({
    byUser: {} as Record<string, Settings>,
    byCharacter: {} as Record<string, Partial<CharacterSetting>>,
  }))

/**
 * Returns a fresh object, so changing the result stores nothing; changes go through
 * changeCharacter.
 */
export function proactiveSettingOf(backend: Backend, { id }: CharacterRecord): CharacterSetting {
  return { ...CHARACTER_DEFAULTS, ...sliceIn(backend).byCharacter[id] }
}

export function proactiveSettingsOf(backend: Backend, userId: string) {
  return { ...SWITCHES, ...sliceIn(backend).byUser[userId] }
}

/** Whether it is the time in which no character stirs, on the user's own clock. */
export function isQuietNow(settings: ReturnType<typeof proactiveSettingsOf>, now = new Date()): boolean {
  const { quietHoursEnabled, quietHours, quietHoursTimezone } = settings
  // The switch comes first, so stored hours survive while it is off.
  if (!quietHoursEnabled) return false
  const { start, end } = quietHours ?? SUGGESTED_HOURS
  // Gives a padded 24-hour time such as 06:05, which compares correctly as a string. Without a
  // stored zone, the runtime's own zone applies.
  const time = now.toLocaleTimeString('en-GB', {
    timeZone: quietHoursTimezone,
    hour: '2-digit',
    minute: '2-digit',
  })
  // The start is inclusive and the end exclusive. From 23:00 to 06:00 the start is the larger
  // string, so the span crosses midnight and either half suffices: 23:30 passes the first test,
  // 05:59 the second, and 12:00 neither.
  return start < end ? time >= start && time < end : time >= start || time < end
}

/** What the characters may do unasked: all together, and each. */
export const proactiveSettings: CreateDomain = (backend) => {
  // These references are held as long as the domain lives, so entries are replaced inside the maps
  // and never the maps themselves.
  const { byUser, byCharacter } = sliceIn(backend)
  onPeopleGone(backend, () => {
    for (const id of Object.keys(byCharacter)) if (!findCharacter(backend, id)) delete byCharacter[id]
  })
  const now = () => new Date().toISOString()

  function settingsAnswer(userId: string) {
    const people = charactersOf(backend, userId).filter(({ characterType }) => characterType === 'npc')
    return {
      ...proactiveSettingsOf(backend, userId),
      enabledCount: people.filter((each) => proactiveSettingOf(backend, each).enabled).length,
      totalCount: people.length,
      quietHoursUserConfigured: byUser[userId]?.quietHours !== undefined,
      suggestedQuietHours: SUGGESTED_HOURS,
      defaultFrequencyTier: DEFAULT_TIER,
    }
  }

  function characterAnswer(character: CharacterRecord) {
    const own = proactiveSettingOf(backend, character)
    const { globalEnabled } = proactiveSettingsOf(backend, character.ownerUserId)
    return {
      characterId: character.id,
      globalEnabled,
      effectiveEnabled: globalEnabled && own.enabled,
      preferenceOptions: PREFERENCES,
      frequencyOptions: FREQUENCIES,
      ...own,
    }
  }

  function changeCharacter(character: CharacterRecord, changes: Partial<CharacterSetting>) {
    // Merges into the stored part alone and not into the defaults, so fields nobody touched keep
    // following CHARACTER_DEFAULTS.
    byCharacter[character.id] = { ...byCharacter[character.id], ...changes, updatedAt: now() }
    backend.state.changed()
    return characterAnswer(character)
  }

  return {
    routes(app) {
      app.get('/v1/user/proactive-message/settings', (context) =>
        context.json(settingsAnswer(context.get('session').userId)),
      )
      app.patch('/v1/user/proactive-message/settings', async (context) => {
        const { userId } = context.get('session')
        const changes = settingsFrom(await readJson(context))
        const people = charactersOf(backend, userId)
        // Nobody could call.
        if (changes.voiceGlobalEnabled && !people.some(voiceIdOf)) changes.voiceGlobalEnabled = false
        // The old entry is read after the body has arrived, so a change made by another request in
        // the meantime is kept.
        byUser[userId] = { ...byUser[userId], ...changes, updatedAt: now() }
        backend.state.changed()
        return context.json(settingsAnswer(userId))
      })

      const path = '/v1/user/proactive-message/characters/:id'
      app.get(path, (context) =>
        context.json(
          characterAnswer(ownCharacter(backend, context.get('session').userId, context.req.param('id'))),
        ),
      )
      app.patch(path, async (context) => {
        const character = ownCharacter(backend, context.get('session').userId, context.req.param('id'))
        const changes = characterSettingFrom(await readJson(context))
        // Unlike the global switch, which is quietly turned back, asking for calls from one
        // character without a voice is an error. Switching calls off works either way.
        if (changes.voiceCallEnabled && !voiceIdOf(character)) throw new ApiFailure(409, 'voice_missing')
        return context.json(changeCharacter(character, changes))
      })
      // Both marks differ just in the field they stamp, and the constant tuple keeps those names
      // typed as keys of CharacterSetting. Posting again overwrites the earlier time.
      for (const [mark, field] of [
        ['prompt-shown', 'promptedAt'],
        ['prompt-dismiss', 'promptDismissedAt'],
      ] as const) {
        app.post(`${path}/${mark}`, (context) => {
          const id = context.req.param('id') ?? ''
          const character = ownCharacter(backend, context.get('session').userId, id)
          return context.json(changeCharacter(character, { [field]: now() }))
        })
      }
    },
  }
}

/** The switches that the request names, as far as they are some. */
function switchesFrom(body: Record<string, unknown>, names: readonly string[]): Record<string, boolean> {
  // A value that is not a boolean, such as null or "true", is dropped without an error and leaves
  // the stored one as it was.
  return Object.fromEntries(
    names.flatMap((name) => (typeof body[name] === 'boolean' ? [[name, body[name]]] : [])),
  )
}

function settingsFrom(body: Record<string, unknown>): Settings {
  const changes: Settings = switchesFrom(body, Object.keys(SWITCHES))
  const { quietHours: hours, quietHoursTimezone: zone } = body
  if (isRecord(hours)) {
    const { start, end } = hours
    // Equal times are refused because isQuietNow would take them for a span across midnight that
    // covers the whole day.
    if (!isTime(start) || !isTime(end) || start === end) throw new ApiFailure(400, 'invalid_quiet_hours')
    changes.quietHours = { start, end }
  }
  // An unknown zone is ignored rather than refused, so the previous one stays in force.
  if (typeof zone === 'string' && isTimeZone(zone)) changes.quietHoursTimezone = zone
  return changes
}

function characterSettingFrom(body: Record<string, unknown>): Partial<CharacterSetting> {
  const switches = ['enabled', 'voiceCallEnabled', 'letterEnabled', 'jianmianEnabled', 'autoMemoryEnabled']
  const changes: Partial<CharacterSetting> = switchesFrom(body, switches)
  const { frequencyTier: tier, contactPreference: preference } = body
  // Compared as text, so 3 and "3" both end up as the number 3. Null clears the choice, and a tier
  // that is absent or out of range changes nothing.
  if (tier === null || FREQUENCIES.some(({ key }) => key === String(tier))) {
    changes.frequencyTier = tier === null ? null : Number(tier)
  }
  const chosen = PREFERENCES.find(({ key }) => key === preference)
  if (chosen) changes.contactPreference = chosen.key
  return changes
}

/**
 * Insists on two digits for the hour, because the comparison of strings in isQuietNow would
 * otherwise put 9:00 after 23:00.
 */
const isTime = (value: unknown): value is string =>
  typeof value === 'string' && /^([01]\d|2[0-3]):[0-5]\d$/.test(value)

/**
 * The Intl constructor throws on a zone it does not know. Testing it before storing keeps
 * isQuietNow from throwing later on every call.
 */
function isTimeZone(zone: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en-GB', { timeZone: zone }))
  } catch {
    return false
  }
}
