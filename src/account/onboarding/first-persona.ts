import type { CharacterEditorPayload } from '@/characters/data/character'
import type { CharactersApi } from '@/characters/data/characters-api'
import { createCharacterOnce } from '@/characters/data/create-character-once'

/** Pauses before the account is asked again whether it knows its persona. */
const ASK_AGAIN_MS = [0, 600, 1500, 3000]

interface FirstPersonaDeps {
  rest: Pick<
    CharactersApi,
    'createWithOptionalAvatarFromEditor' | 'updateWithOptionalAvatarFromEditor' | 'listCharacters'
  >
  userId: () => string
  refreshMe: () => Promise<{ activeMaskCharacterId: string | null } | null>
  wait?: (ms: number) => Promise<unknown>
  /** Called once, when the persona is complete. */
  onCreated: () => void
}

/**
 * Gives a new user their first persona. However often it is tried again, there is only ever one: what an
 * earlier attempt has made, even one whose answer was lost, is gone on with.
 */
export function createFirstPersonaMaker(deps: FirstPersonaDeps) {
  const { rest, userId, refreshMe, onCreated } = deps
  const { wait = (ms) => new Promise((resolve) => setTimeout(resolve, ms)) } = deps
  const creation = createCharacterOnce(rest)
  let attempted = false
  let complete = false

  async function make(payload: CharacterEditorPayload, avatar: File): Promise<void> {
    if (attempted) {
      const [existing] = await rest.listCharacters({ ownerUserId: userId(), characterType: 'persona' })
      if (existing) creation.goOnWith(existing)
    }
    attempted = true
    await creation.save(payload, avatar)
    complete = true
    onCreated()
  }

  return async (payload: CharacterEditorPayload, avatar: File): Promise<void> => {
    if (!complete) await make(payload, avatar)
    for (const pause of ASK_AGAIN_MS) {
      if (pause) await wait(pause)
      const me = await refreshMe().catch(() => null)
      if (me?.activeMaskCharacterId) return
    }
    throw new Error('身份已创建，网络恢复后再点一次「进入」')
  }
}
