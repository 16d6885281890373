/*
 * Adds and removes ids by putting a new set into the ref, so that watchers notice the change even
 * when the ref is shallow.
 */
import type { Ref } from 'vue'

export type IdSet = Ref<ReadonlySet<string>>

export function addId(ids: IdSet, id: string): void {
  ids.value = new Set([...ids.value, id])
}

export function removeId(ids: IdSet, id: string): void {
  ids.value = new Set([...ids.value].filter((each) => each !== id))
}
