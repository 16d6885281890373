/*
 * Shows a hint about automatic translation and notes in the given storage that it was seen. The
 * stored mark holds across calls, whereas `isShowing` bars a second dialog while the first is
 * still open.
 */
import type { KeyValueStorage } from '@/platform/storage'
import type { DialogOptions } from '@/ui/dialog/use-dialog'

export const MANUAL_TRANSLATE_TIP_KEY = 'rerazozivuriv.manual_translate.auto_tip_v1'

let isShowing = false

/** Tells once that messages can also be translated by themselves. */
export async function maybeShowAutoTranslateTip(
  isAutoTranslateOn: boolean,
  alert: (options: DialogOptions) => Promise<void>,
  storage: KeyValueStorage,
): Promise<void> {
  if (isAutoTranslateOn || isShowing || isAutoTranslateTipSeen(storage)) return
  isShowing = true
  // If the dialog rejects, the flag is released but the mark below is not reached, so the tip can
  // come again.
  await alert({
    title: '提示',
    message: '手动翻译太累？自动翻译可以在【设置】-【聊天设置】中开启',
    confirmText: '知道了',
  }).finally(() => (isShowing = false))
  markAutoTranslateTipSeen(storage)
}

function isAutoTranslateTipSeen(storage: KeyValueStorage): boolean {
  try {
    return storage.getItem(MANUAL_TRANSLATE_TIP_KEY) === '1'
  } catch {
    // Storage that cannot be read counts as not seen.
    return false
  }
}

function markAutoTranslateTipSeen(storage: KeyValueStorage): void {
  try {
    storage.setItem(MANUAL_TRANSLATE_TIP_KEY, '1')
  } catch {
    // It's told once more.
  }
}
