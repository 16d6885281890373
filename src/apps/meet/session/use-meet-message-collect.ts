/*
 * Builds the notebook input for a row from the row itself, the signed-in user and the mask in
 * effect. The same builder serves the collecting and the check whether a row can be collected, so
 * both follow the same rules.
 */
import { COLLECT_MESSAGE_UNAVAILABLE_TEXT } from '@/apps/collect/data/collect-texts'
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import { getSessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { refused } from '@/ui/collect/collect-rules'
import { useCollectToNotebook } from '@/ui/collect/use-collect-to-notebook'
import type { MeetMessageRow } from '../data/meet-rows'
import { buildMeetCollectInput } from './meet-collect-input'

/** Lines of the meeting go into the user's notebook. */
export function useMeetMessageCollect(
  rows: () => readonly MeetMessageRow[],
  isTranslationPending: () => boolean,
) {
  const mask = useEffectiveMask()
  // User and mask are read on each call, so a changed mask counts at once.
  const inputOf = (row: MeetMessageRow, translationPending = isTranslationPending()): CollectInputResult =>
    buildMeetCollectInput(row, {
      userId: getSessionUserId(),
      viewerCharacterId: mask.characterId.value,
      viewerDisplayName: mask.displayName.value,
      translationPending,
    })
  const collecting = useCollectToNotebook({
    resolveInput(messageId) {
      // Looked up by id when collecting, since the row may have gone since it was offered.
      const row = rows().find((each) => each.messageId === messageId)
      return row ? inputOf(row) : refused(COLLECT_MESSAGE_UNAVAILABLE_TEXT)
    },
  })
  return {
    ...collecting,
    isCollectable: (row: MeetMessageRow, translationPending: boolean): boolean =>
      inputOf(row, translationPending).ok,
  }
}
