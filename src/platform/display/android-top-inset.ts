export interface StatusBarInfo {
  visible?: boolean
  /** Whether the page runs beneath the bar. */
  overlays?: boolean
  /** In CSS pixels. */
  height?: number
}

interface Viewport {
  screenHeight: number
  innerHeight: number
  /** Old web views report `overlays` wrongly, so there the window's height is asked as well. */
  crossCheck: boolean
  /** The phone said that the page begins below the bar. */
  topClear: boolean
}

/** How many pixels of the page lie beneath the status bar; null when the phone doesn't say. */
export function measureTopInset(info: StatusBarInfo, viewport: Viewport): number | null {
  const { visible, overlays, height } = info
  if (viewport.topClear || visible === false) return 0
  if (typeof height !== 'number' || !Number.isFinite(height) || height < 0) return null
  const noRoomAbove = viewport.screenHeight - viewport.innerHeight < height
  return overlays !== false || (viewport.crossCheck && noRoomAbove) ? Math.round(height) : 0
}
