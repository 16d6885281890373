/*
 * Decides whether a creator page is refused. The names in the first set are refused on every
 * phone, those in the second only where the native version has the unified archive.
 */
import { isUnifiedArchiveNativeVersion } from '@/platform/native-app-info'

const CREATOR_V2_PAGES: ReadonlySet<unknown> = new Set([
  'CreateV2',
  'CreateV2RewardPreview',
  'CreateV2RewardPreviewB',
  'CreateV2RewardPreviewC',
  'CreateV2PreviewMatch',
  'CreateV2PreviewOcCard',
  'CreateV2PreviewTypeCard',
  'CreateV2PreviewDezaz',
  'CreateV2PreviewGallery',
  'CreateV2PreviewDream',
])

/** Phones with the unified archive create characters there. */
const UNIFIED_ARCHIVE_REFUSED_PAGES: ReadonlySet<unknown> = new Set(['CreateManual', 'CreateAi'])

export function isCreatorPageBlocked(pageName: unknown): boolean {
  if (CREATOR_V2_PAGES.has(pageName)) return true
  // The name is tested first, so other pages never depend on the version.
  return UNIFIED_ARCHIVE_REFUSED_PAGES.has(pageName) && isUnifiedArchiveNativeVersion()
}
