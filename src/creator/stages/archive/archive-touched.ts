import { toRaw } from 'vue'
import type { CreateFlowState } from '../../flow/create-flow-state'

const touched = new WeakSet<object>()

/** Whether the user has changed a creation's archive themselves. It outlives the stage. */
export const isArchiveTouched = (rp: CreateFlowState): boolean => touched.has(toRaw(rp))

export function setArchiveTouched(rp: CreateFlowState, isTouched: boolean): void {
  if (isTouched) touched.add(toRaw(rp))
  else touched.delete(toRaw(rp))
}
