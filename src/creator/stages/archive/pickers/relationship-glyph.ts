import type { CreateFlowState } from '../../../flow/create-flow-state'

/** A relationship that the form doesn't list stands for itself. */
export const relationshipGlyph = ({ relationshipIcons }: CreateFlowState, value: string): string =>
  relationshipIcons[value] ?? 'ph-link'
