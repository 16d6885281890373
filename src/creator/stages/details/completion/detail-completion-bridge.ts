/*
 * Defines the object through which the flow's frame and the stage reach each other, and hands it
 * down by injection. It starts out inert, is filled while a stage is mounted and made inert again
 * by the reset. Check ready first: the inert snapshot gives null, and the inert apply reports
 * 'unchanged' without having done anything.
 */
import { inject, provide, shallowReactive, type InjectionKey } from 'vue'
import type { CompletionItem } from '../merge-completion-blocks'

/** What the server is told before it writes the rest. */
export interface WriterDetailCompletionRequest {
  profile: Record<string, string>
  filled: { key: string; title: string; content: string }[]
  blanks: { key: string; title: string; maxLength: number; inSummary: boolean }[]
  limits: {
    pageMax: number
    pageUsed: number
    summaryMax: number
    summaryUsed: number
    filledBlockCount: number
  }
}

export type CompletionOutcome = 'applied' | 'unchanged' | 'rejected'

/** Joins the flow's frame, which asks the server, with the stage that knows the texts. */
export interface WriterDetailCompletionBridge {
  ready: boolean
  blankCount: number
  filledCount: number
  snapshot: (reroll: boolean) => WriterDetailCompletionRequest | null
  apply: (items: readonly CompletionItem[], reroll: boolean) => CompletionOutcome
}

const BRIDGE: InjectionKey<WriterDetailCompletionBridge> = Symbol('writer-detail-completion')

const withoutStage = (): WriterDetailCompletionBridge => ({
  ready: false,
  blankCount: 0,
  filledCount: 0,
  snapshot: () => null,
  apply: () => 'unchanged',
})

export function provideWriterDetailCompletionBridge(): WriterDetailCompletionBridge {
  // Reactive at the top level, so that assigning ready or a count wakes the watchers that read it.
  const bridge = shallowReactive(withoutStage())
  provide(BRIDGE, bridge)
  return bridge
}

/** None outside the flow's frame. */
export const useWriterDetailCompletionBridge = (): WriterDetailCompletionBridge | null => inject(BRIDGE, null)

/**
 * Overwrites the members in place, because others hold on to this same object.
 */
export const resetWriterDetailCompletionBridge = (bridge: WriterDetailCompletionBridge): void =>
  void Object.assign(bridge, withoutStage())
