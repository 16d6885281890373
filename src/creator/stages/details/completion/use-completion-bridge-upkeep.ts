import { onBeforeUnmount, watch } from 'vue'
import type { CreateFlowState } from '../../../flow/create-flow-state'
import type { DetailedBlocks } from '../use-detailed-blocks'
import { applyCompletionResult } from './apply-completion'
import { buildCompletionSnapshot } from './completion-snapshot'
import {
  resetWriterDetailCompletionBridge,
  useWriterDetailCompletionBridge,
} from './detail-completion-bridge'

/** Tells the flow's frame what is written and what isn't, as long as the stage is there. */
export function useCompletionBridgeUpkeep(rp: CreateFlowState, detailed: DetailedBlocks): void {
  const bridge = useWriterDetailCompletionBridge()
  if (!bridge) return
  const { blocks, isReady } = detailed
  const snapshot = (reroll: boolean) => (isReady.value ? buildCompletionSnapshot(rp, detailed, reroll) : null)

  watch(
    () => [blocks.value, isReady.value, rp.profile, rp.displayName],
    () => {
      const now = buildCompletionSnapshot(rp, detailed, false)
      Object.assign(bridge, {
        snapshot,
        apply: (items, reroll) => applyCompletionResult(rp, detailed, items, reroll),
        blankCount: now.blanks.length,
        filledCount: now.filled.length,
        ready: isReady.value,
      } satisfies typeof bridge)
    },
    { immediate: true },
  )
  onBeforeUnmount(() => resetWriterDetailCompletionBridge(bridge))
}
