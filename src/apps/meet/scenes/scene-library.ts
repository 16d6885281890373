/**
 * Limits and texts for the list of saved places.
 */
export const SCENE_LIST_LIMIT = 50
/** The characters choose the place. */
export const UNSPECIFIED_SCENE = 'unspecified'

/**
 * A limit of 0 or less, or a number that isn't finite, never counts as full.
 */
export function isSceneLibraryFull(total: number, maxPerMask: number): boolean {
  return Number.isFinite(total) && Number.isFinite(maxPerMask) && maxPerMask > 0 && total >= maxPerMask
}

export function sceneLimitMessage(isDraftSaved: boolean): string {
  return isDraftSaved ? '请删除一些后继续添加，本次草稿已保存' : '请删除一些后继续添加'
}
