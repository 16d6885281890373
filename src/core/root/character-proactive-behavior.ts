/*
 * Combines a character's message, meeting and call settings with the automatic posts into one yes
 * or no, and throws on a malformed answer rather than taking it for "off".
 */
import { fetchUserProactiveMessageCharacterSettingRaw } from '@/core/profile/proactive-settings'
import { getFriendcircleAutoPostPref } from './use-character-moment-api'

function known(value: unknown): boolean {
  if (typeof value !== 'boolean') throw new Error('invalid_proactive_behavior_settings')
  return value
}

/** Whether a character does anything unasked. Letters don't count. */
export async function getCharacterProactiveBehaviorEnabled(
  characterId: string,
  signal?: AbortSignal,
): Promise<boolean> {
  const answer = await fetchUserProactiveMessageCharacterSettingRaw(characterId, signal)
  const { enabled, jianmianEnabled, voiceCallEnabled } = (answer ?? {}) as Record<string, unknown>
  const channels = [
    known(enabled),
    known(jianmianEnabled),
    voiceCallEnabled === null ? false : known(voiceCallEnabled),
  ]
  // The second request is made only when the first three are all off.
  return channels.includes(true) || known((await getFriendcircleAutoPostPref(characterId, signal)).enabled)
}
