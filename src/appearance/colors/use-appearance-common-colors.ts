import { onBeforeUnmount, onMounted, reactive, ref } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { normalizeColorHex } from './color-math'
import { loadCommonColors, recordCommonColor, removeCommonColor } from './common-colors'

export type ColorEnd = 'from' | 'to'

/** The colour that is being chosen; `id` is the editor's own name for it. */
export interface CommonColorFocus {
  id: string | null
  end: ColorEnd
}

const colors = ref<string[]>([])
const focus = reactive<CommonColorFocus>({ id: null, end: 'from' })
let paletteOf: string | null | undefined
let editors = 0
/** Read anew once all editors have closed. */
let isOutdated = true

function ensurePalette(): void {
  const userId = getSessionUserId()
  if (!isOutdated && userId === paletteOf) return
  colors.value = loadCommonColors(userId)
  paletteOf = userId
  isOutdated = false
}

const isFocused = (id: string, end?: ColorEnd): boolean =>
  focus.id === id && (end === undefined || focus.end === end)

function selectFocus(id: string | null, end: ColorEnd = 'from'): void {
  Object.assign(focus, { id, end })
}

function toggleFocus(id: string, end: ColorEnd = 'from'): void {
  selectFocus(isFocused(id, end) ? null : id, end)
}

/** The order on screen stays until the editors have closed, so that nothing moves under the finger. */
function recordAndRefresh(color: unknown): string | null {
  const hex = normalizeColorHex(color)
  if (hex) recordCommonColor(hex)
  return hex
}

function removeAndRefresh(color: unknown): void {
  const hex = normalizeColorHex(color)
  if (!hex) return
  removeCommonColor(hex)
  colors.value = colors.value.filter((each) => each !== hex)
  if (!colors.value.length) colors.value = loadCommonColors()
}

/** One palette and one colour in focus for all editors on screen. */
export function useAppearanceCommonColors() {
  ensurePalette()
  onMounted(() => {
    editors += 1
    ensurePalette()
  })
  onBeforeUnmount(() => {
    editors = Math.max(0, editors - 1)
    if (editors) return
    isOutdated = true
    selectFocus(null)
  })
  return { colors, focus, selectFocus, toggleFocus, isFocused, recordAndRefresh, removeAndRefresh }
}
