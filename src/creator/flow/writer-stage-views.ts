import { defineAsyncComponent, type Component } from 'vue'

const RETRIES = 2

const lazyStage = (loader: () => Promise<Component>): Component =>
  defineAsyncComponent({
    loader,
    suspensible: false,
    onError: (_error, retry, fail, attempts) => (attempts <= RETRIES ? retry() : fail()),
  })

/**
 * The stages by their index. Each gets `rp` and `errorMessage`; `WriterStageView` says what else.
 * An element that edits a field carries the field's key as `data-create-field`, so that the flow finds it.
 */
export const writerStageViews: readonly Component[] = [
  lazyStage(() => import('../stages/archive/WriterProfileArchiveStage.vue')),
  lazyStage(() => import('../stages/details/WriterDetailedSettingStage.vue')),
  lazyStage(() => import('../stages/voice/WriterVoiceStage.vue')),
  lazyStage(() => import('../stages/portrait/WriterPortraitStage.vue')),
  lazyStage(() => import('../stages/relationship/WriterRelationshipBondStage.vue')),
]
