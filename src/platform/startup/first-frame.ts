import {
  readAuthUserIdFromStorage,
  resolveFirstFrameDisplayMode,
  systemPrefersDark,
  writeColorSchemeToDocument,
} from '../display/color-scheme-preference'
import { preloadFirstPage } from './first-page-links'

/** The build puts this script into the page itself: it runs before the first frame and before any module. */
export function applyFirstFrameDisplayModeToDocument(): void {
  const { effective } = resolveFirstFrameDisplayMode(readAuthUserIdFromStorage(), systemPrefersDark())
  writeColorSchemeToDocument(effective)
}

try {
  applyFirstFrameDisplayModeToDocument()
  if (readAuthUserIdFromStorage()) preloadFirstPage()
} catch {
  // the page then starts as its markup has it, and the app sets the scheme when it loads
}
