import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { applyCharacterVoiceSelection, openVoiceSelect, watchVoiceSelectionCommit } from './voice-selection'
import { newVoiceSetupOwnerId, sameNonEmptyId, VOICE_SELECTION_COMMIT_SKIP } from './voice-selection-commits'
import { useDialog } from '@/ui/dialog/use-dialog'

/** For whom a page has opened the picker, by route: a page may be built anew before the choice is made. */
const askedBy = new Map<string, { ownerId: string; characterId: string }>()

/** For a character who can't call yet: asks for a voice, and saves the one that is chosen. */
export function useVoiceSetup() {
  const { confirm } = useDialog()
  const routeKey = useRouteFrameKey()

  watchVoiceSelectionCommit(routeKey, (voiceId, language, options) => {
    const asked = askedBy.get(routeKey)
    if (!asked || !sameNonEmptyId(options.ownerId, asked.ownerId)) return VOICE_SELECTION_COMMIT_SKIP
    return applyCharacterVoiceSelection(asked.characterId, voiceId, language, options)
  })

  return async function promptVoiceSetup(characterId: string, message?: string): Promise<void> {
    if (!(await confirm({ title: '配置声音', message, confirmText: '配置声音', cancelText: '取消' }))) return
    const ownerId = newVoiceSetupOwnerId()
    askedBy.set(routeKey, { ownerId, characterId })
    if (!(await openVoiceSelect(characterId, ownerId))) askedBy.delete(routeKey)
  }
}
