import type { Component } from 'vue'
import { viewPart } from '@/ui/loading/view-part'

/**
 * The stages by their index. Each gets `rp` and `errorMessage`; `WriterStageView` says what else.
 * An element that edits a field carries the field's key as `data-create-field`, so that the flow finds it.
 */
export const writerStageViews: readonly Component[] = [
  viewPart(() => import('../stages/archive/WriterProfileArchiveStage.vue')),
  viewPart(() => import('../stages/details/WriterDetailedSettingStage.vue')),
  viewPart(() => import('../stages/voice/WriterVoiceStage.vue')),
  viewPart(() => import('../stages/portrait/WriterPortraitStage.vue')),
  viewPart(() => import('../stages/relationship/WriterRelationshipBondStage.vue')),
]
