/*
 * Holds the tabs and texts of the package preview and turns a snapshot's picture into a CSS
 * background.
 */
import type { BeautySnapshot } from '../data/theme-records'

export const BEAUTY_PREVIEW_TABS = [
  { value: 'desktop', label: '桌面' },
  { value: 'wechat', label: '聊天' },
  { value: 'jianmian', label: '见面' },
  { value: 'friendcircle', label: '朋友圈' },
] as const
export type BeautyPreviewTab = (typeof BEAUTY_PREVIEW_TABS)[number]['value']

export const EXPORT_SCOPE_TEXT = '包含当前的桌面壁纸、桌面图标、聊天、见面与朋友圈页面美化。'
export const PREVIEW_SCOPE_TEXT = '含桌面壁纸、桌面图标、聊天、见面与朋友圈页面美化。'

/** The picture behind a screen, under a thin veil. */
export function previewBackground(
  snapshot: BeautySnapshot,
  surface: keyof BeautySnapshot['backgrounds'],
): { backgroundImage?: string } {
  const url = snapshot.backgrounds?.[surface]?.imageUrl
  // Without a picture the style stays empty, so not even the veil is drawn.
  if (!url) return {}
  const veil = 'rgb(255 255 255 / 12%)'
  // Two equal colour stops make a flat layer, and the layer listed first lies on top. A double
  // quote in the address is escaped, or it would end the CSS string early.
  return { backgroundImage: `linear-gradient(${veil}, ${veil}), url("${url.replaceAll('"', '\\"')}")` }
}
