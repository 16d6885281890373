/*
 * Puts notebooks in display order and leaves the given array as it was.
 */
import type { CollectFolder } from './collect-records'

/** The newest notebook lies in front. */
export function sortCollectFolders(folders: readonly CollectFolder[]): CollectFolder[] {
  // An unreadable date makes the difference NaN, which is falsy, so sortOrder decides.
  return [...folders].sort(
    (a, b) =>
      Date.parse(b.createdAt) - Date.parse(a.createdAt) ||
      b.sortOrder - a.sortOrder ||
      (a.id < b.id ? 1 : -1),
  )
}
