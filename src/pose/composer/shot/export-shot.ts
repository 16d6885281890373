/*
 * Exports the selfie view as a PNG and hands it to the share sheet, or downloads it where sharing
 * isn't possible or fails. The disabled button keeps a second export from starting during the
 * first. Disposal is checked after the frame and again after the export, so a composer that is
 * gone by then shares nothing.
 */
import type { Composer } from '../composer'
import { closePanels } from '../dock/panels'
import { setText } from '../elements'
import { setEditMode } from '../view/edit-mode'
import { setComposerView } from '../view/switch-view'
import { downloadBlob, shareFile } from './share-or-download'

const FILE_NAME = 'couple-selfie-1080x1920.png'

async function exportPicture(composer: Composer): Promise<void> {
  const { app, state, showToast } = composer
  if (state.editMode) setEditMode(composer, false)
  closePanels(composer)
  setComposerView(composer, 'selfie')
  // Lets a frame pass after the view has changed before the picture is asked for.
  await new Promise(requestAnimationFrame)
  if (composer.isDisposed) return
  const blob = await app.exportBlob()
  if (composer.isDisposed) return
  const outcome = await shareFile(new File([blob], FILE_NAME, { type: 'image/png' }), '双人姿势作品')
  // A cancelled share matches none of these lines and ends quietly. A failed one downloads without
  // a toast.
  if (outcome === 'shared') showToast('已打开系统保存 / 分享')
  if (outcome === 'failed' || outcome === 'unusable') downloadBlob(blob, FILE_NAME)
  if (outcome === 'unusable') showToast('已导出 1080 × 1920 PNG')
}

/** Without a dock the picture is the result. */
export async function exportShot(composer: Composer): Promise<void> {
  const button = composer.find<HTMLButtonElement>('#export-button')
  if (!button || button.disabled) return
  button.disabled = true
  setText(button, '正在生成 1080 × 1920')
  try {
    await exportPicture(composer)
  } catch (error) {
    if (composer.isDisposed) return
    console.error('[cw-pose] nothing exported', error)
    composer.showToast('导出失败，请重试')
  } finally {
    // Runs after the early return in `catch` too, so the button never stays locked.
    button.disabled = false
    setText(button, '导出 1080 × 1920')
  }
}
