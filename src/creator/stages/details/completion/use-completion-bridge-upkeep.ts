/*
 * Fills the injected bridge with the stage's counts, readiness and functions, keeps them current
 * and empties it on unmount. Each snapshot remembers the texts as they stood, and apply later
 * compares with them, so that what the user wrote in the meantime can be told from what the server
 * already knew.
 */
import { onBeforeUnmount, watch } from 'vue'
import type { CreateFlowState } from '../../../flow/create-flow-state'
import type { DetailedBlocks } from '../use-detailed-blocks'
import type { CompletionItem } from '../merge-completion-blocks'
import { applyCompletionResult } from './apply-completion'
import { buildCompletionSnapshot } from './completion-snapshot'
import {
  resetWriterDetailCompletionBridge,
  useWriterDetailCompletionBridge,
} from './detail-completion-bridge'

const FIELD_KEYS = ['catchphrase', 'expression_style', 'speaking_style']

/** Tells the flow's frame what is written and what isn't, as long as the stage is there. */
export function useCompletionBridgeUpkeep(rp: CreateFlowState, detailed: DetailedBlocks): void {
  const bridge = useWriterDetailCompletionBridge()
  if (!bridge) return
  const { blocks, isReady } = detailed
  /** As they stood when the server was asked; a page that was loaded again doesn't know. */
  let asked: Map<string, string> | null = null
  const textsNow = () =>
    new Map([
      ...blocks.value.map(({ id, content }): [string, string] => [id, content.trim()]),
      ...FIELD_KEYS.map((key): [string, string] => [key, rp.text(key)]),
    ])

  function snapshot(reroll: boolean) {
    if (!isReady.value) return null
    asked = textsNow()
    return buildCompletionSnapshot(rp, detailed, reroll)
  }
  function apply(items: readonly CompletionItem[], reroll: boolean) {
    // With a snapshot, a text is newer if it differs from the remembered one: '旧' turned into '新'
    // is, '旧 ' isn't, and a block added since is. After a reload there is nothing to compare with,
    // so any text counts as newer, except on a reroll.
    const isNewer = (key: string, text: string) =>
      text.trim() !== '' && (asked ? asked.get(key) !== text.trim() : !reroll)
    return applyCompletionResult(rp, detailed, items, reroll, isNewer)
  }

  // Not a deep watch: it reacts when the blocks or the profile are replaced.
  watch(
    () => [blocks.value, isReady.value, rp.profile, rp.displayName],
    () => {
      const now = buildCompletionSnapshot(rp, detailed, false)
      Object.assign(bridge, {
        snapshot,
        apply,
        blankCount: now.blanks.length,
        filledCount: now.filled.length,
        ready: isReady.value,
      } satisfies typeof bridge)
    },
    { immediate: true },
  )
  onBeforeUnmount(() => resetWriterDetailCompletionBridge(bridge))
}
