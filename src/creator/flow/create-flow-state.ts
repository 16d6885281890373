import { onMounted, reactive } from 'vue'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { watchVoiceSelectionCommit } from '@/ui/chat/voice-selection'
import { createNameDraws } from './flow-names'
import { createFlowSteps } from './flow-steps'
import { createTemplateLoader } from './flow-template'
import { createFlowValues } from './flow-values'
import { createFlowViews } from './flow-views'

export interface CreateFlowOptions {
  /** Takes the form from the cache and gives no age of its own. */
  writerMode?: boolean
  applyEmptyDefaults?: boolean
  autoLoad?: boolean
  /** Runs before a chosen voice is taken over; its failure leaves the old one. */
  onCommitVoice?: (voiceId: string | null) => unknown
}

export type CreateFlowState = ReturnType<typeof createFlowState>

/**
 * One character on its way: what is written, the form behind it, and all that the stages do with it.
 * It belongs to the page component that creates it.
 */
export function createFlowState(options: CreateFlowOptions = {}) {
  const { writerMode = false, applyEmptyDefaults = true, autoLoad = true, onCommitVoice } = options
  const values = createFlowValues()
  const views = createFlowViews(values)
  const { loading, errorMsg, loadTemplate } = createTemplateLoader(values, { writerMode, applyEmptyDefaults })

  watchVoiceSelectionCommit(useRouteFrameKey(), async (voiceId, commonLanguage, { languageOnly }) => {
    if (!languageOnly) await onCommitVoice?.(voiceId)
    if (commonLanguage?.trim()) values.setField('common_language', commonLanguage.trim())
    if (!languageOnly) values.ttsVoiceId.value = voiceId
  })
  if (autoLoad) onMounted(() => void loadTemplate())

  return reactive({
    ...values,
    ...views,
    ...createFlowSteps(values, views),
    ...createNameDraws({ values, loading, genderField: views.genderField }),
    loading,
    errorMsg,
    loadTemplate,
  })
}
