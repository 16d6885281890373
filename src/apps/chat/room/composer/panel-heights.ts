const LEAST = 228
const MOST = 320
const AROUND_CONTENT = 28
const ABOVE_KEYBOARD = 4

export function panelHeightForContent(contentPx: number): number {
  return Math.max(LEAST, Math.ceil(contentPx) + AROUND_CONTENT)
}

/** The panel's own frame and the full height of what scrolls in it. */
export function measuredPanelHeight(panel: {
  panelClientHeight: number
  bodyClientHeight: number
  bodyScrollHeight: number
}): number {
  const frame = Math.max(0, panel.panelClientHeight - panel.bodyClientHeight)
  return panelHeightForContent(frame + panel.bodyScrollHeight)
}

/** The height of the small-command panel in the composer, above a keyboard when there is one. */
export function composerPanelHeight(place: {
  measuredContentPx: number
  keyboardInsetPx: number
  viewportHeightPx: number
  composerTopPx: number
  composerBaseAboveAccessoryPx: number
}): number {
  const wanted = Math.min(MOST, Math.max(LEAST, Math.ceil(place.measuredContentPx)))
  if (place.keyboardInsetPx <= 0) return wanted
  const room =
    place.viewportHeightPx -
    place.keyboardInsetPx -
    place.composerTopPx -
    place.composerBaseAboveAccessoryPx -
    ABOVE_KEYBOARD
  return room > 0 ? Math.min(wanted, Math.max(LEAST, Math.round(room))) : wanted
}
