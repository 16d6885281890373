import { getSessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { CollectViewer } from '@/ui/collect/message-contents'

/** As whom the user puts messages into the notebook. */
export function collectViewer(): CollectViewer {
  const { characterId, displayName } = useEffectiveMask()
  return {
    userId: getSessionUserId(),
    viewerCharacterId: characterId.value,
    viewerDisplayName: displayName.value,
  }
}
