import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { applyCharacterVoiceSelection, openVoiceSelect, watchVoiceSelectionCommit } from './voice-selection'
import { newVoiceSetupOwnerId, sameNonEmptyId, VOICE_SELECTION_COMMIT_SKIP } from './voice-selection-commits'
import { useDialog } from '@/ui/dialog/use-dialog'

/** For a character who can't call yet: asks for a voice, and saves the one that is chosen. */
export function useVoiceSetup() {
  const { confirm } = useDialog()
  /** For whom this page has opened the picker; other pages watch the same route. */
  let asked: { ownerId: string; characterId: string } | null = null

  watchVoiceSelectionCommit(useRouteFrameKey(), (voiceId, language, options) => {
    if (!asked || !sameNonEmptyId(options.ownerId, asked.ownerId)) return VOICE_SELECTION_COMMIT_SKIP
    return applyCharacterVoiceSelection(asked.characterId, voiceId, language, options)
  })

  return async function promptVoiceSetup(characterId: string, message?: string): Promise<void> {
    if (!(await confirm({ title: '配置声音', message, confirmText: '配置声音', cancelText: '取消' }))) return
    const ownerId = newVoiceSetupOwnerId()
    asked = { ownerId, characterId }
    if (!(await openVoiceSelect(characterId, ownerId))) asked = null
  }
}
