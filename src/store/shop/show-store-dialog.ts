import { getClientDialog } from '../data/client-dialogs'
import { isShowableClientDialog } from '../data/price-rules'
import type { StorePage } from './store-page'

/** Resolves with the action of the dialog's button once it is closed, '' when the server has no dialog. */
export async function showStoreDialog(
  page: StorePage,
  sceneId: string,
  isStillNeeded: () => boolean = () => true,
): Promise<string> {
  const dialog = await getClientDialog(sceneId).catch(() => null)
  if (!isShowableClientDialog(dialog) || !page.isMounted() || !isStillNeeded()) return ''
  await page.alert(dialog.title, dialog.body, dialog.primaryText.trim())
  return dialog.primaryAction
}
