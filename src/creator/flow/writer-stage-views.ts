import type { Component } from 'vue'
import type { PartLoader } from '@/ui/loading/optional-part'
import { viewPart } from '@/ui/loading/view-part'

const loaders: readonly PartLoader<Component>[] = [
  () => import('../stages/archive/WriterProfileArchiveStage.vue'),
  () => import('../stages/details/WriterDetailedSettingStage.vue'),
  () => import('../stages/voice/WriterVoiceStage.vue'),
  () => import('../stages/portrait/WriterPortraitStage.vue'),
  () => import('../stages/relationship/WriterRelationshipBondStage.vue'),
]

/**
 * The stages by their index. Each gets `rp` and `errorMessage`; `WriterStageView` says what else.
 * An element that edits a field carries the field's key as `data-create-field`, so that the flow finds it.
 */
export const writerStageViews: readonly Component[] = loaders.map((load) => viewPart(load))

/** While the user writes in one stage the next one is fetched, which opens at once then. */
export const fetchWriterStage = (index: number): void => void loaders[index]?.().catch(() => undefined)
